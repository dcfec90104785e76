/*
 * Draws the heading over a group of goods: promotion badge, product number, warehouse, quantity
 * and, where money may be seen, the sum. Its texts come finished from the row builder. A press
 * reports the heading's key to the shared view; the screen keeps what is folded and hands the
 * result back as `collapsed`.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { amountDisplayText } from '#/order/selected-list/LineFigures';
import { ProductPromotionBadge } from '#/order/selected-list/ProductPromotionBadge';
import { orderSelectedProductsStyles as shared } from '#/order/selected-list/selectedProductsStyles';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { SaleDetailProduct } from './buildSaleDetailRows';
import { useSaleDetailView } from './SaleDetailViewContext';

interface Props {
  item: SaleDetailProduct;
  /**
   * Kept by the screen, not here, because folding also takes the rows under this heading out of
   * the list.
   */
  collapsed: boolean;
}

/** A product, or a warehouse, with its totals over the columns below it. */
export const SaleDetailProductHeader = memo(function SaleDetailProductHeader({ item, collapsed }: Props) {
  const t = useTranslate();
  // The totals take their widths from the columns below: at 300 the quantity gets at least 60 and
  // the sum exactly 90. Where folding is off, the heading is disabled and announces neither a
  // button nor an expanded state.
  const { flags, colorInfoWidth, enableFold, onToggle } = useSaleDetailView();
  // Long texts shrink a little before they are cut at two lines: a product number from 16
  // characters on, a warehouse name from 11.
  const { product_no, w_name } = item;
  // A heading over a whole warehouse has an empty product number, so there the warehouse name is
  // the only title.
  const showsWarehouse = flags.multi_storage && w_name !== '';
  return (
    <Pressable
      // Folded, it may lie under the finger in the list instead of being pinned over it.
      kind={`sale product ${item.key}`}
      accessibilityRole={enableFold ? 'button' : undefined}
      aria-expanded={enableFold ? !collapsed : undefined}
      disabled={!enableFold}
      onPress={() => onToggle(item.key)}
      style={[shared.header, styles.header]}
    >
      <ProductPromotionBadge isPromotion={item.is_promotion} promotionKey={item.key} />
      <View style={styles.title}>
        {product_no !== '' && (
          <Text
            numberOfLines={2}
            style={[
              styles.productNo,
              product_no.length > 15 && styles.longProductNo,
              flags.multi_storage && styles.besideWarehouse,
            ]}
          >
            {product_no}
          </Text>
        )}
        {showsWarehouse && (
          <Text numberOfLines={2} style={[styles.warehouse, w_name.length > 10 && styles.longWarehouse]}>
            {w_name}
          </Text>
        )}
      </View>
      <View style={{ minWidth: colorInfoWidth * 0.2 }}>
        <Total label={t(flags.storageFormat ? 'Quantity' : 'number of package')} text={item.totalQuantity} />
      </View>
      {flags.money && (
        <View style={{ width: colorInfoWidth * 0.3, paddingLeft: 8 }}>
          <Total label={t('Sum')} text={amountDisplayText(item.totalMoney)} />
        </View>
      )}
    </Pressable>
  );
});

/**
 * Label over figure, without a box of its own: the parent sets the width, and the figure shrinks
 * to fit it on one line.
 */
function Total({ label, text }: { label: string; text: string }) {
  return (
    <>
      <Text numberOfLines={1} style={[shared.headerText, shared.headerLabel, styles.label]}>
        {label}
      </Text>
      <Text numberOfLines={1} adjustsFontSizeToFit={true} style={shared.headerText}>
        {text}
      </Text>
    </>
  );
}

/**
 * The "long" styles must follow the plain ones in the style arrays, since the later font size
 * wins.
 */
const styles = StyleSheet.create({
  header: {
    paddingLeft: 12,
    paddingRight: 11,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  title: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, paddingRight: 8 },
  productNo: { flexShrink: 1, fontSize: 16, color: normalColors.ink },
  longProductNo: { fontSize: 15 },
  besideWarehouse: { maxWidth: '60%' },
  warehouse: {
    flexShrink: 1,
    maxWidth: '40%',
    paddingHorizontal: 4,
    borderWidth: 1,
    borderRadius: 3,
    borderColor: normalColors.themePrimary,
    fontSize: 15,
    color: normalColors.themePrimary,
  },
  longWarehouse: { fontSize: 14 },
  label: { fontSize: 13 },
});
