/*
 * Wraps a row in a swipe row with one translated delete button, or returns the children as they
 * are when there is no delete handler.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { SwipeRow } from '#/ui/swipe/SwipeRow';
import { normalColors } from '#/ui/theme';

interface Props {
  children: ReactNode;
  /** Without it the row can't be swiped. */
  onDelete?: () => void;
  /**
   * Also given to the swipe row as its shownKey; SizeRow builds it from the line's key.
   */
  accessibilityLabel: string;
}

/** A row that uncovers its delete button. */
export function SwipeDeleteAction({ children, onDelete, accessibilityLabel }: Props) {
  // Called before the early return, since React needs the same hooks at each render even when
  // onDelete comes or goes.
  const t = useTranslate();
  if (!onDelete) return children;
  return (
    <SwipeRow
      shownKey={accessibilityLabel}
      styles={{ actionButton: styles.button, actionText: styles.text }}
      buttons={[
        { text: t('delete'), accessibilityLabel, backgroundColor: normalColors.danger, onPress: onDelete },
      ]}
    >
      {children}
    </SwipeRow>
  );
}

const styles = StyleSheet.create({
  button: { minWidth: 68 },
  text: { fontSize: 16 },
});
