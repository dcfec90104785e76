/*
 * Shows a price as plain text and swaps in a text input once it is pressed. The input focuses
 * itself when it appears, and losing the focus brings the text back. While typing, the input keeps
 * its own copy of the text, and each readable price goes up through onChange at a lower priority.
 */
import { startTransition, useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { FormRow } from '#/ui/form/FormRow';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useAssociationFieldScroll } from './associationFieldScroll';
import { typedPurchasePrice } from './importSuppliers';
import { usePressed } from './usePressed';

interface Props {
  id: string;
  /** For those who can't see whose line it is. */
  productNo: string;
  /**
   * The text at rest, and what the input shows until something is typed.
   */
  value: string;
  decimals: number;
  onChange: (price: string) => void;
}

/** What a piece costs. Like the supplier's field it is a text alone until it is pressed. */
export function PurchasePriceField(props: Props) {
  const { id, productNo, value } = props;
  const t = useTranslate();
  // The pressed state belongs to the id, and the input below is keyed by it too. A cell that is
  // reused for another line thus starts a new input and doesn't carry over what was typed for the
  // former one.
  const [isPressed, setPressed] = usePressed(id);
  return (
    <FormRow label="warehousing_price">
      {isPressed ? (
        <PriceInput key={id} {...props} onRest={() => setPressed(false)} />
      ) : (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t('warehousing_price')} ${productNo}`}
          accessibilityValue={{ text: value }}
          onPress={() => setPressed(true)}
          style={styles.box}
        >
          <Text numberOfLines={1} style={styles.text}>
            {value}
          </Text>
        </Pressable>
      )}
    </FormRow>
  );
}

function PriceInput({ id, productNo, value, decimals, onChange, onRest }: Props & { onRest: () => void }) {
  const t = useTranslate();
  const input = useRef<TextInputHandle>(null);
  // Undefined until the first edit, so a new value from outside still shows. From then on the
  // typed text wins until the input goes away.
  const [typed, setTyped] = useState<string>();
  const scroll = useAssociationFieldScroll();
  // The press landed on the text that this input replaces, so the input has to take the focus
  // itself.
  useEffect(() => input.current?.focus(), []);
  return (
    <TextInput
      ref={input}
      accessibilityLabel={`${t('warehousing_price')} ${productNo}`}
      keyboardType="decimal-pad"
      selectTextOnFocus={true}
      value={typed ?? value}
      onChangeText={text => {
        // With '12.5' as value and a first text that yields undefined, typed becomes '12.5' and
        // onChange isn't called. The field then holds on to '12.5' even if value changes later.
        const price = typedPurchasePrice(text, decimals);
        // What is no price leaves the field as it was.
        setTyped(price ?? typed ?? value);
        // A long list takes its time to follow; the typed text doesn't wait for it.
        if (price !== undefined) startTransition(() => onChange(price));
      }}
      onBlur={onRest}
      scrollRequest={scroll.textField(id)}
      style={[styles.box, styles.text, styles.input]}
    />
  );
}

const styles = StyleSheet.create({
  box: {
    flex: 1,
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
