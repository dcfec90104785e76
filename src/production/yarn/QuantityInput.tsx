import { useRef } from 'react';
import { StyleSheet } from 'react-native';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import type { RevealTarget } from '#/ui/keyboard/revealFocusedInput';
import { typedDecimal } from '#/utils/numberText';

interface Props {
  label: string;
  quantity: string;
  onChange: (quantity: string) => void;
  /** For `reveal` of the form around it. */
  onFocus: (field: RevealTarget) => void;
}

/** Fills the last cell of a table's row. */
export function QuantityInput({ label, quantity, onChange, onFocus }: Props) {
  const input = useRef<TextInputHandle>(null);
  return (
    <TextInput
      ref={input}
      accessibilityLabel={label}
      value={quantity}
      onChangeText={text => onChange(typedDecimal(text))}
      onFocus={() => onFocus(input)}
      keyboardType="number-pad"
      selectTextOnFocus={true}
      style={styles.input}
    />
  );
}

const styles = StyleSheet.create({
  input: { alignSelf: 'stretch', flex: 1, minHeight: 36, padding: 0, fontSize: 14, textAlign: 'center' },
});
