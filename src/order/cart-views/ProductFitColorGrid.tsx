/*
 * Shows one colour of a pack: a header with its name and the sum of its quantities, and below it a
 * wrapping grid with a cell for each size. The column count is worked out from all the size names
 * together, so the cells of a colour share one width.
 */
import { StyleSheet, View } from 'react-native';
import type { ProductFitEntry } from '#/order/cart/productFit';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { formatQuantityDisplay } from '#/order/lines/orderTexts';
import { skuOptionDisplayName } from '#/order/lines/skuRow';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { cartStyles } from './cartStyles';

/**
 * Reached only while all size names are short; fewer sizes than this share the full width.
 */
const MOST_COLUMNS = 5;
/** Long names need wider cells. */
const COLUMNS_OF_LONG_NAMES = 3;
/**
 * Counted in the units of nameWidth, not in characters: twelve Latin letters reach it, and so do
 * six Chinese characters.
 */
const LONG_NAME = 12;

export interface ProductFitGroup {
  colorId: string;
  colorName: string;
  /**
   * A sizeId must not come twice here, since it is the key of its cell.
   */
  entries: readonly ProductFitEntry[];
}

/** How many pieces of each size one pack holds. */
export function ProductFitColorGrid({ group: { colorId, colorName, entries } }: { group: ProductFitGroup }) {
  const t = useTranslate();
  const pack = t('Quantity per pack');
  // Each cell gets this share of 100%, rounded down to six decimals so that a full row can't
  // exceed 100% and wrap too early: 3 columns give 33333333 / 1e6 = 33.333333%.
  const columns = productFitGridColumnCount(entries);
  return (
    <View testID={`product-fit-color-${colorId}`}>
      <View style={[styles.header, cartStyles.bottomLine]}>
        <Text numberOfLines={2} style={styles.color}>
          {skuOptionDisplayName(colorName)}
        </Text>
        <Text style={styles.label}>
          {pack}：
          <Text style={styles.sum}>
            {formatQuantityDisplay(sumOrderQuantities(entries.map(({ quantity }) => quantity)))}
          </Text>
        </Text>
      </View>
      <View style={styles.grid}>
        {entries.map(({ sizeId, sizeName, quantity }) => (
          <View
            key={sizeId}
            testID={`product-fit-size-${colorId}-${sizeId}`}
            accessible={true}
            accessibilityLabel={`${sizeName}, ${pack} ${formatQuantityDisplay(quantity)}`}
            style={[styles.cell, { width: `${Math.floor(1e8 / columns) / 1e6}%` }]}
          >
            <View style={styles.sizeBand}>
              <Text numberOfLines={2} adjustsFontSizeToFit={true} minimumFontScale={0.72} style={styles.size}>
                {skuOptionDisplayName(sizeName)}
              </Text>
            </View>
            <Text style={styles.ratio}>{formatQuantityDisplay(quantity)}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * Gives no more columns than there are sizes, and at least 1, because the cell width is divided by
 * it and an empty list would give 0. Two short names give 2 columns, eight give 5, and eight with
 * one long name among them give 3.
 */
export function productFitGridColumnCount(entries: readonly Pick<ProductFitEntry, 'sizeName'>[]): number {
  // A single long name is enough to widen the cells of the whole grid. Spaces around a name don't
  // count.
  const isLong = entries.some(({ sizeName }) => nameWidth(sizeName.trim()) >= LONG_NAME);
  return Math.max(1, Math.min(entries.length, isLong ? COLUMNS_OF_LONG_NAMES : MOST_COLUMNS));
}

/** Chinese characters take the room of two. */
function nameWidth(name: string): number {
  // Spreading splits by code point, so a character made of two UTF-16 units is counted once, as 2.
  // Codes up to 255 count 1: "红色XL" is 2 + 2 + 1 + 1 = 6.
  return [...name].reduce((width, character) => width + (character.charCodeAt(0) > 255 ? 2 : 1), 0);
}

const styles = StyleSheet.create({
  header: {
    minHeight: 45,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    paddingHorizontal: 12,
  },
  color: { flexShrink: 1, fontSize: 16, color: normalColors.themePrimary },
  label: { fontSize: 14, color: normalColors.grayText },
  sum: { color: normalColors.danger },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: {
    minHeight: 58,
    borderRightWidth: StyleSheet.hairlineWidth,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: normalColors.hairlineSeparator,
  },
  sizeBand: {
    flexGrow: 1,
    minHeight: 29,
    justifyContent: 'center',
    paddingHorizontal: 2,
    backgroundColor: normalColors.pageBgColor,
  },
  size: { fontSize: 14, textAlign: 'center', color: normalColors.emphasis },
  ratio: { height: 29, lineHeight: 29, fontSize: 14, textAlign: 'center', color: normalColors.grayText },
});
