import { startTransition, useEffect, useEffectEvent, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useAssociationFieldScroll } from './associationFieldScroll';
import { usePressed } from './usePressed';

interface Props {
  /** Tells the field apart from all others. */
  id: string;
  label: string;
  value: string;
  /** What is left of a typed text; nothing for one that is no price, and the field stays as it was. */
  readPrice: (typed: string) => string | undefined;
  onChange: (price: string) => void;
  /** Once the field of an edited price is left. */
  onLeave?: (price: string) => void;
  style: StyleProp<TextStyle>;
}

/** A price in a long list. Like the search fields beside it, it is a text alone until it is pressed. */
export function PriceField(props: Props) {
  const { id, label, value, style } = props;
  const [isPressed, setPressed] = usePressed(id);
  if (isPressed) return <PressedField key={id} {...props} onRest={() => setPressed(false)} />;
  return (
    <Pressable
      isField={true}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityValue={{ text: value }}
      onPress={() => setPressed(true)}
      style={[styles.box, style]}
    >
      <Text numberOfLines={1} style={styles.text}>
        {value}
      </Text>
    </Pressable>
  );
}

function PressedField({ id, label, value, style, ...props }: Props & { onRest: () => void }) {
  const input = useRef<TextInputHandle>(null);
  // What others make of the price meanwhile doesn't replace what is being typed.
  const [typed, setTyped] = useState<string>();
  const scroll = useAssociationFieldScroll();
  // Also a price that is scrolled away while it is typed has been left.
  const leave = useEffectEvent(() => {
    if (typed !== undefined) props.onLeave?.(typed);
  });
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
      value={typed ?? value}
      onChangeText={text => {
        const price = props.readPrice(text);
        if (price === undefined) return;
        setTyped(price);
        // A long list takes its time to follow; the typed text doesn't wait for it.
        startTransition(() => props.onChange(price));
      }}
      onBlur={props.onRest}
      scrollRequest={scroll.textField(id)}
      style={[styles.box, styles.text, styles.input, style]}
    />
  );
}

const styles = StyleSheet.create({
  box: {
    height: 40,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
  },
  text: { fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  input: { minWidth: 0, paddingVertical: 0 },
});
