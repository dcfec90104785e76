import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useCustomInputPanel } from '#/ui/inputpanel/CustomInputPanelProvider';
import { Pressable } from '#/ui/Pressable';
import { normalColors } from '#/ui/theme';
import { playQuantitySound } from './quantitySound';

interface Props {
  type: 'plus' | 'minus';
  /** False when nothing came of it: then nothing sounds. */
  onPress: () => unknown;
  disabled?: boolean;
  /** Those of colours and packs are always blue. */
  variant?: 'sku' | 'colorGroup';
  /** The row around it is being pressed, which acts as this button. */
  pressed?: boolean;
  /** That of the row: quick taps at the button's edge hit now one, now the other. */
  kind?: string;
  accessibilityLabel?: string;
}

/** Larger than it looks, for a thumb. */
export function QuantityButton({
  type,
  onPress,
  disabled = false,
  variant = 'sku',
  pressed: isRowPressed = false,
  kind,
  accessibilityLabel,
}: Props) {
  const panel = useCustomInputPanel();
  const press = () => {
    if (onPress() === false) return;
    panel.close();
    playQuantitySound(type === 'plus' ? 'addQuantity' : 'reduceQuantity');
  };
  return (
    <Pressable
      kind={kind}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel ?? `product-selection-cart-${type}`}
      disabled={disabled}
      android_disableSound={true}
      onPress={press}
      style={styles.touchArea}
    >
      {({ pressed }) => (
        <Face type={type} isBlue={variant === 'colorGroup' || pressed || isRowPressed} isFaint={disabled} />
      )}
    </Pressable>
  );
}

interface FaceProps {
  type: 'plus' | 'minus';
  isBlue: boolean;
  isFaint: boolean;
}

/** A scrolling list has two of them in each row, and they nearly always stay as they are. */
const Face = memo(function Face({ type, isBlue, isFaint }: FaceProps) {
  const bar = [styles.bar, isBlue && styles.whiteBar];
  return (
    <View style={[styles.square, isBlue && styles.blue, isFaint && styles.faint]}>
      <View style={bar} />
      {type === 'plus' && <View style={[bar, styles.upright]} />}
    </View>
  );
});

const styles = StyleSheet.create({
  touchArea: { width: 42, height: 42, alignItems: 'center', justifyContent: 'center' },
  square: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 6,
    backgroundColor: '#e6e6e7',
  },
  blue: { backgroundColor: normalColors.themePrimary },
  faint: { opacity: 0.4 },
  bar: { position: 'absolute', width: 16, height: 2.5, borderRadius: 1, backgroundColor: '#55555a' },
  whiteBar: { backgroundColor: normalColors.white },
  upright: { transform: [{ rotate: '90deg' }] },
});
