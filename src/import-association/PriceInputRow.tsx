import { startTransition, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { formatDecimalInput } from '#/utils/numberText';
import { useAssociationFieldScroll } from './associationFieldScroll';
import { usePressed } from './usePressed';

interface Props {
  id: string;
  label: string;
  value: string;
  /** Any number when absent. */
  maxDecimalPlaces?: number;
  onPriceChange: (text: string) => void;
  onPriceBlur: (text: string) => void;
}

/** A price with its name. Like the fields above it, it is a text alone until it is pressed. */
export function PriceInputRow(props: Props) {
  const { id, label } = props;
  const [isPressed, setPressed] = usePressed(id);
  const value = joinedPrices(props.value);
  return (
    <View style={styles.line}>
      <Text numberOfLines={2} style={styles.label}>
        {label}
      </Text>
      {isPressed ? (
        <PriceInput key={id} {...props} value={value} onRest={() => setPressed(false)} />
      ) : (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={label}
          accessibilityValue={{ text: value }}
          onPress={() => setPressed(true)}
          style={styles.box}
        >
          <Text numberOfLines={1} style={styles.value}>
            {value}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

function PriceInput({ id, label, value, maxDecimalPlaces, ...props }: Props & { onRest: () => void }) {
  const input = useRef<TextInputHandle>(null);
  // What others make of the price meanwhile doesn't replace what is being typed.
  const [text, setText] = useState(value);
  const scroll = useAssociationFieldScroll();
  // Also a price that is scrolled away while it is typed has been left.
  const leave = useEffectEvent(() => props.onPriceBlur(joinedPrices(text)));
  useEffect(() => {
    input.current?.focus();
    return () => leave();
  }, []);
  return (
    <TextInput
      ref={input}
      accessibilityLabel={label}
      keyboardType="decimal-pad"
      selectTextOnFocus={true}
      value={text}
      onChangeText={typed => {
        const price = formatDecimalInput(typed, maxDecimalPlaces);
        setText(price);
        // A long list takes its time to follow; the typed text doesn't wait for it.
        startTransition(() => props.onPriceChange(price));
      }}
      onBlur={props.onRest}
      scrollRequest={scroll.textField(id)}
      style={[styles.box, styles.value, styles.input]}
    />
  );
}

/** Several prices in one text, without blanks and gaps. */
export function joinedPrices(text: string): string {
  return text
    .split('、')
    .map(price => price.trim())
    .filter(price => price !== '')
    .join('、');
}

const styles = StyleSheet.create({
  line: { width: '50%', flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  label: { flex: 1, fontSize: 14, color: normalColors.grayText },
  box: {
    width: '52%',
    height: 40,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
  },
  value: { fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  input: { paddingVertical: 0 },
});
