import { memo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { normalizeQuantity } from '#/order/lines/orderValueHelpers';
import { afterKeyboard } from '#/ui/keyboard/afterKeyboard';
import { fitQuantityFontSize, skuQuantityNumberInputConfig } from '#/ui/numberpad/skuQuantityRules';
import { useNumberInputPanel } from '#/ui/numberpad/useNumberInputPanel';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useNumberInputConfirmSound } from './cartSkuRuntime';
import { playQuantitySound } from './quantitySound';

const WIDTH = 59;
const FONT_SIZE = 26;

interface Props {
  quantity: number;
  /** What the number pad starts from, where that isn't what is shown. */
  editQuantity?: number;
  allowNegativeQuantity: boolean;
  decimalPlaces?: number;
  bold?: boolean;
  /** Why a number can't be taken, if so. */
  validateQuantity?: (value: number) => string | undefined;
  /** Gets whatever was typed, the former number too: what it stands for may have changed. */
  onChangeQuantity: (value: number) => void;
  /** As the cart has it when absent. */
  confirmSound?: boolean;
  accessibilityLabel: string;
}

/** A quantity that opens the number pad beside it, and shows what is being typed there. */
export function QuantityValueButton({
  quantity,
  editQuantity = quantity,
  allowNegativeQuantity,
  decimalPlaces = 0,
  bold = false,
  validateQuantity,
  onChangeQuantity,
  confirmSound: ownConfirmSound,
  accessibilityLabel,
}: Props) {
  const anchor = useRef<View>(null);
  const cartConfirmSound = useNumberInputConfirmSound();
  const confirmSound = ownConfirmSound ?? cartConfirmSound;
  const [typed, setTyped] = useState<{ value: number; over: number }>();
  const { rules, messages } = skuQuantityNumberInputConfig(allowNegativeQuantity, decimalPlaces);
  const typedNow = useRef(false);
  const pad = useNumberInputPanel({
    rules: { ...rules, validate: validateQuantity },
    messages,
    disableAndroidTouchSound: confirmSound,
    onPreview(value) {
      typedNow.current = true;
      setTyped({ value, over: quantity });
    },
    onCommit(value) {
      setTyped(undefined);
      if (confirmSound) playQuantitySound('confirmNumberInput');
      if (typedNow.current) {
        onChangeQuantity(normalizeQuantity(value, { decimalPlaces, allowNegative: allowNegativeQuantity }));
      }
    },
  });
  const open = () => {
    typedNow.current = false;
    afterKeyboard(() =>
      pad.open({ anchorRef: anchor, value: editQuantity === 0 ? '' : String(editQuantity) }),
    );
  };

  // A pad that something else closed tells nobody: the next quantity takes the place of what was typed.
  const text = String(typed?.over === quantity ? typed.value : quantity);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityValue={{ text }}
      android_disableSound={confirmSound}
      onPress={open}
      style={styles.touchArea}
    >
      <View ref={anchor} collapsable={false} style={styles.anchor}>
        <Figure text={text} bold={bold} />
      </View>
    </Pressable>
  );
}

const Figure = memo(function Figure({ text, bold }: { text: string; bold: boolean }) {
  return (
    <Text
      numberOfLines={1}
      style={[
        styles.text,
        { fontSize: fitQuantityFontSize(text, FONT_SIZE, WIDTH) },
        bold && styles.bold,
        text === '0' && styles.none,
      ]}
    >
      {text}
    </Text>
  );
});

const styles = StyleSheet.create({
  touchArea: { width: WIDTH, alignSelf: 'stretch', justifyContent: 'center' },
  anchor: { paddingVertical: 2 },
  text: { textAlign: 'center', color: normalColors.ink },
  bold: { fontWeight: '600' },
  /** What is ordered stands out. */
  none: { color: normalColors.placeholderGray },
});
