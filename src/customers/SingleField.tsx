/*
 * Draws one form row with a label and a text input, and exports the styles of that row. The text
 * lives with the caller: typing goes out through onChange and comes back as value. On focus the
 * row's View is handed over, so that the caller can bring it into view.
 */
import { useRef } from 'react';
import { Keyboard, StyleSheet, type TextInputProps, View } from 'react-native';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

export interface SingleFieldProps {
  label: string;
  value: string;
  keyboardType?: TextInputProps['keyboardType'];
  /**
   * The input is controlled, so the caller has to store the text and pass it back as value;
   * otherwise the typing doesn't last.
   */
  onChange: (text: string) => void;
  /** Hands over the row that has to stay visible. */
  onFocus: (row: View | null) => void;
}

/** One line of a form: the label at the left, the text at the right. */
export function SingleField({ label, value, keyboardType, onChange, onFocus }: SingleFieldProps) {
  // The View is marked collapsable={false} because Android may otherwise leave out a view that
  // serves layout alone, and the caller would have nothing to measure.
  const row = useRef<View>(null);
  // Lets a tap on the label put the cursor into the input.
  const input = useRef<TextInputHandle>(null);
  return (
    <View ref={row} collapsable={false} style={singleFieldStyles.row}>
      <Text numberOfLines={2} style={singleFieldStyles.label} onPress={() => input.current?.focus()}>
        {label}
      </Text>
      <TextInput
        ref={input}
        value={value}
        accessibilityLabel={label}
        keyboardType={keyboardType}
        returnKeyType="done"
        onChangeText={onChange}
        onFocus={() => onFocus(row.current)}
        onSubmitEditing={() => {
          input.current?.blur();
          Keyboard.dismiss();
        }}
        style={singleFieldStyles.input}
      />
    </View>
  );
}

export const singleFieldStyles = StyleSheet.create({
  row: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    gap: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  label: { flex: 1, fontSize: 15, color: normalColors.grayText },
  input: {
    flex: 1,
    alignSelf: 'stretch',
    padding: 0,
    fontSize: 15,
    textAlign: 'right',
    color: normalColors.emphasis,
  },
});
