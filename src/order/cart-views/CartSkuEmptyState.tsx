/*
 * Explains an empty size list by looking at the active product's rows in the whole cart, not at
 * those listed. If colours or sizes are missing altogether it names what is missing, with a hint
 * when options can be added. Otherwise it says the product is out of stock, or draws nothing.
 */
import { StyleSheet, View } from 'react-native';
import type { LiveCart, OrderProductCart } from '#/order/cart/OrderProductCart';
import { useLiveCart } from '#/order/cart/useLiveCart';
import type { ProductConfig } from '#/order/lines/productConfig';
import type { SkuRow } from '#/order/lines/skuRow';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { cartOptionLabel, isOptionId } from './cartLayout';

interface Props {
  live: LiveCart;
  displayConfig: ProductConfig;
  /** The product has sizes, but none of them has stock. */
  isSoldOut: boolean;
  canAddOptions: boolean;
}

/** Why sizes are missing under the list, and what to do about it. */
export function CartSkuEmptyState({ live, displayConfig, isSoldOut, canAddOptions }: Props) {
  const t = useTranslate();
  const { colorEnabled, sizeEnabled } = displayConfig;
  /** Another warehouse may have them. */
  const rows = useLiveCart(live, allRowsOfActiveProduct);
  // With no rows at all, some() is false, so an enabled colour counts as missing.
  const lacksColors = colorEnabled && !rows.some(({ colorId }) => isOptionId(colorId));
  // Sizes are reported as missing only for products that have colours enabled as well.
  const lacksSizes = colorEnabled && sizeEnabled && !rows.some(({ sizeId }) => isOptionId(sizeId));
  if (!lacksColors && !lacksSizes) {
    return isSoldOut ? <Text style={[styles.block, styles.title]}>{t('no_stock')}</Text> : null;
  }
  // Reached when at least one is missing, so the last case can only mean sizes.
  const missing = lacksColors && lacksSizes ? 'no_colors_sizes' : lacksColors ? 'no_colors' : 'no_sizes';
  return (
    <View accessibilityLabel="cart-color-size-empty-state" style={styles.block}>
      <Text style={styles.title}>{t(missing)}</Text>
      {canAddOptions && (
        <Text style={styles.hint}>
          {t('color_size_empty_hint').replace('{action}', `+${cartOptionLabel(displayConfig, t)}`)}
        </Text>
      )}
    </View>
  );
}

/**
 * Looks the active product up by id among the selected ones and takes the rows from there. Without
 * an active product, or when it isn't selected, the shared empty list is returned.
 */
function allRowsOfActiveProduct({ activeProduct, selectedProducts }: OrderProductCart): readonly SkuRow[] {
  const selected = selectedProducts.find(({ product }) => product.id === activeProduct?.product.id);
  return selected?.skuRows ?? noRows;
}

/**
 * One constant, so that the selector returns the same reference each time. A new array on each
 * call would look like a change.
 */
const noRows: readonly SkuRow[] = [];

const styles = StyleSheet.create({
  block: { paddingTop: 60, paddingHorizontal: 30, gap: 10 },
  title: { fontSize: 16, textAlign: 'center', color: normalColors.grayText },
  hint: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: normalColors.grayText },
});
