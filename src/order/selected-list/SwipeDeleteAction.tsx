import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import type { SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';
import { useTranslate } from '#/ui/language/useTranslate';
import { SingleOpenSwipeAction } from '#/ui/swipe/SingleOpenSwipeAction';
import { normalColors } from '#/ui/theme';

interface Props {
  children: ReactNode;
  /** Without it the row can't be swiped. */
  onDelete?: () => void;
  accessibilityLabel: string;
}

/** A row that uncovers its delete button. */
export function SwipeDeleteAction({ children, onDelete, accessibilityLabel }: Props) {
  if (!onDelete) return children;
  return (
    <DeletableRow onDelete={onDelete} accessibilityLabel={accessibilityLabel}>
      {children}
    </DeletableRow>
  );
}

function DeletableRow({ children, onDelete, accessibilityLabel }: Props) {
  const t = useTranslate();
  const row = useRef<SwipeableMethods>(null);
  const isOpen = useRef(false);

  // Lists draw another line in the same row: it must not begin open.
  useEffect(
    () => () => {
      if (isOpen.current) row.current?.reset();
      isOpen.current = false;
    },
    [accessibilityLabel],
  );

  return (
    <SingleOpenSwipeAction
      ref={row}
      overshootRight={false}
      closeOnTouchOutside={true}
      styles={{ actionButton: styles.button, actionText: styles.text }}
      right={[
        { text: t('delete'), accessibilityLabel, backgroundColor: normalColors.danger, onPress: onDelete },
      ]}
      onSwipeableWillOpen={() => {
        isOpen.current = true;
      }}
      onSwipeableClose={() => {
        isOpen.current = false;
      }}
    >
      {children}
    </SingleOpenSwipeAction>
  );
}

const styles = StyleSheet.create({
  button: { minWidth: 68 },
  text: { fontSize: 16 },
});
