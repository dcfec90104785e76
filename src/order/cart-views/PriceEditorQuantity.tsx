/*
 * Draws the label and quantity row of a price editor, with a minus and a plus button around the
 * number. It keeps no quantity of its own: the current one comes in, a step or a typed number goes
 * through the rules of the editor in priceEditing, and the result leaves through onChange. A step
 * that changes nothing is stopped here.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { cartStyles } from './cartStyles';
import { type EditedQuantity, limitedQuantity, steppedQuantity, typedQuantityError } from './priceEditing';
import { QuantityButton } from './QuantityButton';
import { QuantityValueButton } from './QuantityValueButton';

interface Props {
  editor: EditedQuantity;
  quantity: number;
  confirmSound: boolean;
  onChange: (quantity: number) => void;
}

export function PriceEditorQuantity({ editor, quantity, confirmSound, onChange }: Props) {
  // Without a minimum the bound is minus infinity, which no finite quantity reaches, so only the
  // rule about zero can then disable the minus button.
  const { allowNegative = false, minQuantity = Number.NEGATIVE_INFINITY } = editor;
  const step = (by: 1 | -1) => {
    const next = steppedQuantity(quantity, by, editor);
    // QuantityButton takes false to mean that nothing happened: it then plays no sound and leaves
    // the number pad open. Without this check onChange would get the quantity it already has.
    if (next === quantity) return false;
    onChange(next);
    return true;
  };
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{editor.label}</Text>
      <View style={[cartStyles.quantityControls, styles.controls]}>
        <QuantityButton
          type="minus"
          accessibilityLabel="product-selection-cart-quantity-decrease"
          disabled={(!allowNegative && quantity <= 0) || quantity <= minQuantity}
          onPress={() => step(-1)}
        />
        <QuantityValueButton
          accessibilityLabel="product-selection-cart-quantity-input"
          quantity={quantity}
          allowNegativeQuantity={allowNegative}
          decimalPlaces={editor.decimalPlaces ?? 3}
          confirmSound={confirmSound}
          validateQuantity={typed => typedQuantityError(typed, editor)}
          onChangeQuantity={typed => onChange(limitedQuantity(typed, editor))}
        />
        <QuantityButton
          type="plus"
          accessibilityLabel="product-selection-cart-quantity-increase"
          onPress={() => step(1)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center' },
  label: { marginRight: 'auto', fontSize: 15, color: normalColors.grayText },
  /** Stands over the units of the fields below. */
  controls: { marginRight: 0 },
});
