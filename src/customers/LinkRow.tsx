/*
 * Draws one pressable row: an icon, a label with an optional second line, an optional value and a
 * chevron. It keeps no state, and a press goes straight to the caller's onPress. The text column
 * takes all the free width, which pushes the value and the chevron to the right edge.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  icon: ReactNode;
  label: string;
  /** A line of its own under the label. */
  secondLine?: string;
  /**
   * Placed directly in the row and not inside a Text, so plain text has to come already wrapped in
   * a Text element.
   */
  value?: ReactNode;
  onPress: () => void;
}

export function LinkRow({ icon, label, secondLine, value, onPress }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {icon}
      <View style={styles.texts}>
        <Text style={styles.label}>{label}</Text>
        {secondLine ? <Text style={styles.secondLine}>{secondLine}</Text> : null}
      </View>
      {value}
      <ChevronRightIcon />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBgColor },
  texts: { flex: 1, gap: 2 },
  label: { fontSize: 15, color: normalColors.emphasis },
  secondLine: { fontSize: 12, color: normalColors.grayText },
});
