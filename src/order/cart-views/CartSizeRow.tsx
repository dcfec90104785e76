/*
 * Draws a size as a pressable row: a label, its stock area, and the minus, the figure and the
 * plus. The row takes its scope from useCartSkuRuntime and hands it, with the SkuRow, to the
 * actions that add, subtract or enter a quantity. Changed figures come back through useLiveCart in
 * MinusButton and QuantityValue, so the row itself subscribes to no quantity. The row key ties it
 * together: it finds the quantity in the cart and decides whether a highlight is meant for this
 * row.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { useLiveCart } from '#/order/cart/useLiveCart';
import { saleProductUsesGroupedSkuRows } from '#/order/lines/productConfig';
import { type SkuRow, skuOptionDisplayName } from '#/order/lines/skuRow';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { skuQuantity } from './cartFigures';
import { skuRowLabel } from './cartLayout';
import { useCartSkuRuntime } from './cartSkuRuntime';
import { cartSizeRowHeight, cartStyles } from './cartStyles';
import { QuantityButton } from './QuantityButton';
import { QuantityValueButton } from './QuantityValueButton';
import { playQuantitySound } from './quantitySound';
import { SkuRowFlash } from './SkuRowFlash';
import { SkuStockArea } from './SkuStockArea';
import { addSku, enterSku, subtractSku, typedSkuError } from './skuQuantityActions';

/** One size. A press anywhere beside its other controls adds one: the thumb needn't aim. */
export const CartSizeRow = memo(function CartSizeRow({ row }: { row: SkuRow }) {
  const scope = useCartSkuRuntime();
  const { displayConfig, marks } = scope;
  // Rows that aren't highlighted select undefined, so moving the highlight leaves them unchanged.
  // The request key becomes the React key of SkuRowFlash: a second request for the same row mounts
  // a new flash instead of keeping the old one.
  const highlightKey = useStore(marks, ({ highlightedSku }) =>
    highlightedSku?.skuKey === row.key ? highlightedSku.requestKey : undefined,
  );
  // The label can be blank. A label of mere spaces counts as blank too: no text is drawn then, and
  // SkuStockArea is told so through hasLabel.
  const label = saleProductUsesGroupedSkuRows(displayConfig)
    ? skuOptionDisplayName(row.sizeName)
    : skuRowLabel(row, displayConfig);
  // Shared by the row's press and the plus. Its result says whether to play the sound, so it has
  // to be returned and not just called.
  const add = () => addSku(scope, row);
  const kind = `plus of ${row.key}`;
  return (
    <Pressable
      kind={kind}
      // A screen reader uses the plus within.
      accessible={false}
      accessibilityLabel={`product-selection-cart-sku-row-${row.key}`}
      android_disableSound={true}
      onPress={() => {
        if (add()) playQuantitySound('addQuantity');
      }}
      style={[styles.row, cartStyles.bottomLine, row.cartonSplit && styles.half]}
    >
      {({ pressed }) => (
        <>
          {highlightKey !== undefined && <SkuRowFlash key={highlightKey} />}
          {label.trim() !== '' && (
            <Text
              numberOfLines={2}
              adjustsFontSizeToFit={true}
              minimumFontScale={0.56}
              style={[styles.label, label.length > 12 && styles.longLabel]}
            >
              {label}
            </Text>
          )}
          <SkuStockArea row={row} hasLabel={label.trim() !== ''} />
          <View style={cartStyles.quantityControls}>
            <MinusButton row={row} />
            <QuantityValue row={row} />
            <QuantityButton type="plus" kind={kind} pressed={pressed} onPress={add} />
          </View>
        </>
      )}
    </Pressable>
  );
});

// Each follows its own figure: ten presses a second draw little else.

function MinusButton({ row }: { row: SkuRow }) {
  const scope = useCartSkuRuntime();
  // Reduces the cart to a yes or no: going from 5 to 6 gives false both times, and a change shows
  // when the quantity crosses zero. Where negative quantities are allowed, the button stays
  // enabled at zero and below.
  const isEmpty = useLiveCart(scope.live, cart => skuQuantity(cart, row.key) <= 0);
  return (
    <QuantityButton
      type="minus"
      disabled={isEmpty && !scope.allowNegativeQuantity}
      onPress={() => subtractSku(scope, row)}
    />
  );
}

function QuantityValue({ row }: { row: SkuRow }) {
  const scope = useCartSkuRuntime();
  const { live, allowNegativeQuantity, displayConfig } = scope;
  return (
    <QuantityValueButton
      accessibilityLabel={`product-selection-cart-sku-quantity-${row.key}`}
      quantity={useLiveCart(live, cart => skuQuantity(cart, row.key))}
      allowNegativeQuantity={allowNegativeQuantity}
      decimalPlaces={displayConfig.quantityDecimalPlaces}
      validateQuantity={value => typedSkuError(scope, row, value)}
      onChangeQuantity={value => {
        // Compares with the cart as it is now, not with the figure last drawn. Confirming 3 over 3
        // enters nothing.
        if (value !== skuQuantity(live.latest(), row.key)) enterSku(scope, row, value);
      }}
    />
  );
}

/**
 * Later entries of a style array win, so half replaces the white background. A label of 13
 * characters or more takes longLabel, 14 in place of 18.
 */
const styles = StyleSheet.create({
  row: {
    height: cartSizeRowHeight,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    backgroundColor: normalColors.white,
  },
  half: { backgroundColor: '#f8f8f8' },
  label: { flex: 1, fontSize: 18, lineHeight: 20, color: normalColors.emphasis },
  longLabel: { fontSize: 14, lineHeight: 17 },
});
