/*
 * Draws a date beside a calendar icon as one button; it holds no state and leaves opening a picker
 * to `onPress`.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { formStyles } from '#/ui/form/formStyles';
import { CalendarIcon } from '#/ui/icons/CalendarIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';

interface Props {
  /**
   * Not drawn: it only goes into the accessibility label, ahead of the date.
   */
  label: string;
  date: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

export function DateBox({ label, date, onPress, style }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label} ${date}`}
      onPress={onPress}
      style={[styles.box, style]}
    >
      <Text style={formStyles.text}>{date}</Text>
      <CalendarIcon width={18} height={18} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: { flex: 1, height: 44, flexDirection: 'row', alignItems: 'center' },
});
