import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import type { RevealTarget } from '#/ui/keyboard/revealFocusedInput';
import { typedDecimal } from '#/utils/numberText';
import { quantityOf } from './quantities';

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
  const [typed, setTyped] = useState('');
  // Who keeps a number drops the point of "12." and the 0 of "12.0": the next digit would make 125 of them.
  const isBeingTyped = typed.includes('.') && quantityOf(typed) === quantityOf(quantity);
  return (
    <TextInput
      ref={input}
      accessibilityLabel={label}
      value={isBeingTyped ? typed : quantity}
      onChangeText={text => {
        const next = typedDecimal(text);
        setTyped(next);
        onChange(next);
      }}
      onFocus={() => onFocus(input)}
      onBlur={() => setTyped('')}
      keyboardType="number-pad"
      selectTextOnFocus={true}
      style={styles.input}
    />
  );
}

const styles = StyleSheet.create({
  input: { alignSelf: 'stretch', flex: 1, minHeight: 36, padding: 0, fontSize: 14, textAlign: 'center' },
});
