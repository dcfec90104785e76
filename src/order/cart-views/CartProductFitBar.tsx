/*
 * Draws the row in which whole packs of a product are added, taken away or typed, with an icon
 * that opens the details of the pack. It works with two figures: pieces are displayed, packs are
 * edited. Plus goes through a digit check here, while minus and typed values go to the parent's
 * callbacks by way of their buttons.
 */
import { StyleSheet, View } from 'react-native';
import { showToast } from '#/store/showToast';
import { skuQuantityExceedsMaxDigits, skuQuantityMaxDigitsMessage } from '#/ui/numberpad/skuQuantityRules';
import { Pressable } from '#/ui/Pressable';
import { normalColors } from '#/ui/theme';
import { cartColorHeaderHeight, cartStyles } from './cartStyles';
import { ProductFitIcon } from './ProductFitIcon';
import { QuantityButton } from './QuantityButton';
import { QuantityValueButton } from './QuantityValueButton';

interface Props {
  /** Pieces of the whole product. */
  displayQuantity: number;
  /** What is typed are packs. */
  packCount: number;
  /**
   * When false, minus is disabled as soon as the displayed pieces are at zero or below.
   */
  allowNegativeQuantity: boolean;
  /** False when nothing came of it. */
  onAdd: () => unknown;
  onSubtract: () => unknown;
  /**
   * Takes the new number of packs, not of pieces.
   */
  onSet: (packs: number) => void;
  onShowDetail: () => void;
  /** Says so itself when absent. */
  onQuantityMaxDigitsExceeded?: () => void;
}

/** Whole packs of the product. */
export function CartProductFitBar({
  displayQuantity,
  packCount,
  allowNegativeQuantity,
  onAdd,
  onSubtract,
  onSet,
  onShowDetail,
  onQuantityMaxDigitsExceeded = () => showToast(skuQuantityMaxDigitsMessage()),
}: Props) {
  // Checks the packs as they would be after the press, before anything is changed. With 9 packs of
  // 10 pieces the row may display 90, but the number checked is 10.
  const add = () => {
    if (!skuQuantityExceedsMaxDigits(packCount + 1)) return onAdd();
    // A handler from the parent replaces the toast, so the message isn't given twice.
    onQuantityMaxDigitsExceeded();
    // Tells the plus button that nothing was added, in the same way as onAdd does.
    return false;
  };
  return (
    <View style={[styles.bar, cartStyles.bottomLine]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="product-selection-cart-product-fit-detail"
        hitSlop={8}
        onPress={onShowDetail}
        style={({ pressed }) => [styles.detail, pressed && cartStyles.pressed]}
      >
        <ProductFitIcon />
      </Pressable>
      <View style={cartStyles.quantityControls}>
        <QuantityButton
          type="minus"
          variant="colorGroup"
          disabled={!allowNegativeQuantity && displayQuantity <= 0}
          onPress={onSubtract}
        />
        <QuantityValueButton
          quantity={displayQuantity}
          editQuantity={packCount}
          allowNegativeQuantity={allowNegativeQuantity}
          onChangeQuantity={onSet}
          accessibilityLabel="product-selection-cart-product-fit-quantity"
        />
        <QuantityButton type="plus" variant="colorGroup" onPress={add} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: cartColorHeaderHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingLeft: 12,
    backgroundColor: normalColors.white,
  },
  detail: { height: '100%', minWidth: 44, justifyContent: 'center' },
});
