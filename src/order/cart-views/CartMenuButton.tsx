/*
 * Draws a right-aligned label with a chevron as one button, and hands its view to the parent
 * through ref so that a menu can be anchored to it. Which label is shown and what a press does are
 * left to the parent.
 */
import type { Ref } from 'react';
import { StyleSheet, type View } from 'react-native';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { cartStyles } from './cartStyles';

interface Props {
  /**
   * Set on the pressable itself, so that what is measured is the whole button and not just its
   * text.
   */
  ref: Ref<View>;
  label: string;
  accessibilityLabel: string;
  onPress: () => void;
}

/** Names what is chosen, and opens the menu under it. */
export function CartMenuButton({ ref, label, accessibilityLabel, onPress }: Props) {
  return (
    <Pressable
      ref={ref}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && cartStyles.pressed]}
    >
      <Text numberOfLines={2} style={styles.label}>
        {label}
      </Text>
      <ChevronDownIcon color={normalColors.grayText} />
    </Pressable>
  );
}

/**
 * Two lines of label take 2 x 19 = 38, which fits into the minimum height of 45.
 */
const styles = StyleSheet.create({
  button: {
    flexGrow: 1,
    flexShrink: 1,
    minHeight: 45,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 8,
  },
  label: { flexShrink: 1, fontSize: 16, lineHeight: 19, textAlign: 'right', color: normalColors.emphasis },
});
