/*
 * Turns a whole form row into one button that shows a date and calls the page when pressed. It
 * holds no date itself, so the text changes only when the page passes a new one.
 */
import { Keyboard, type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { CalendarIcon } from '../icons/CalendarIcon';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { FormRow, type FormRowProps } from './FormRow';
import { formStyles } from './formStyles';

interface Props extends Pick<FormRowProps, 'label' | 'required' | 'longestLabel'> {
  /** In the user's form. */
  date: string;
  /** Opens the page's picker, which takes the keyboard's place. */
  onPress: () => void;
  style?: StyleProp<TextStyle>;
}

/** A row whose day is picked. */
export function DateRow({ date, onPress, style, ...row }: Props) {
  const t = useTranslate();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t(row.label)}
      onPress={() => {
        // Comes first, so the keyboard is dismissed before the page opens its picker.
        Keyboard.dismiss();
        onPress();
      }}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <FormRow {...row}>
        <Text style={[formStyles.text, style]}>{date}</Text>
        <CalendarIcon width={18} height={18} />
      </FormRow>
    </Pressable>
  );
}

const styles = StyleSheet.create({ pressed: { opacity: 0.8 } });
