/*
 * Lays the figures of a row into columns: price with discount, quantity and, if the model shows
 * money, amount. LineFigures joins the model's permissions with one set of price texts and passes
 * the result to the shared columns, which accept other content in first place too. The quantity
 * comes in ready-made, so a colour's total and a line's own quantity fit the same layout. Amounts
 * pass through one helper that makes them breakable, here and in the headings.
 */
import type { ReactNode } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { mantissaPicture, priceAbovePicture, priceBelowPicture } from '#/assets/appPictures';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import type { OrderSelectedProductLine } from './selectedProductsModel';

/** Such as the colour's own or one line's. */
export interface PriceTexts {
  /**
   * An empty string means there is no price to show, and the same holds for the discount.
   */
  priceText: string;
  discountText: string;
  compareResult?: string;
  showComparePrice: boolean;
}

interface LineFiguresProps {
  price: PriceTexts;
  quantity: ReactNode;
  amountText: string;
}

export function LineFigures({ price, ...figures }: LineFiguresProps) {
  // The comparison needs two consents: the model's permission must be exactly true, so undefined
  // counts as no, and the price itself must ask for it.
  const { permission } = useSelectedProductsRow().model;
  return (
    <FigureColumns
      {...figures}
      first={
        <PriceDiscount
          priceText={price.priceText}
          discountText={price.discountText}
          compareResult={price.compareResult}
          showPrice={permission.price}
          showDiscount={permission.discount}
          showComparePrice={permission.showComparePrice === true && price.showComparePrice}
        />
      }
    />
  );
}

interface ColumnsProps extends Omit<LineFiguresProps, 'price'> {
  first: ReactNode;
}

/** Columns that stand under the totals of the headings. */
export function FigureColumns({ first, quantity, amountText }: ColumnsProps) {
  // Without money the amount column is left out altogether, and the first column grows into the
  // room it frees.
  const { showMoney } = useSelectedProductsRow().model;
  return (
    <View style={styles.figures}>
      <View style={styles.first}>{first}</View>
      <View style={styles.quantity}>{quantity}</View>
      {showMoney && (
        <View style={styles.amount}>
          <Text numberOfLines={2} style={styles.figure}>
            {amountDisplayText(amountText)}
          </Text>
        </View>
      )}
    </View>
  );
}

interface PriceDiscountProps extends PriceTexts {
  showPrice: boolean;
  showDiscount: boolean;
}

export function PriceDiscount(props: PriceDiscountProps) {
  // A forbidden text is turned into an empty one, so the lines below treat hidden and missing
  // alike. The arrow goes with the price, as it would say nothing by itself.
  const priceText = props.showPrice ? props.priceText : '';
  const discountText = props.showDiscount ? props.discountText : '';
  const arrow = priceText !== '' && props.showComparePrice ? arrows[props.compareResult ?? ''] : undefined;
  return (
    <View style={styles.price}>
      {arrow && (
        <Image
          source={arrow.picture}
          accessibilityLabel={`order-selected-product-price-compare-${arrow.name}`}
          style={styles.arrow}
        />
      )}
      {priceText !== '' && <Text style={styles.priceText}>{priceText}</Text>}
      {discountText !== '' && <Text style={styles.discount}>{discountText}</Text>}
    </View>
  );
}

/**
 * Looked up by the comparison result: '1' gives the up arrow and '2' the down arrow. Another
 * value, or none, finds no entry and draws no arrow.
 */
const arrows: Record<string, { name: string; picture: number } | undefined> = {
  '1': { name: 'up', picture: priceAbovePicture },
  '2': { name: 'down', picture: priceBelowPicture },
};

interface QuantityProps {
  line: OrderSelectedProductLine;
  /**
   * Permits the mark but doesn't force it: the line must carry its own flag as well.
   */
  showMantissa?: boolean;
}

/** The carton's pieces of an opened carton stand out: they are not the product's usual ones. */
export function SelectedQuantityText({ line, showMantissa = false }: QuantityProps) {
  // A split carton is written as a product: a quantity of '2' and a capability of '12' read 2 ×
  // 12, with the 12 emphasised. Other lines show their prepared display text as it is.
  return (
    <>
      {showMantissa && line.showMantissa && <Image source={mantissaPicture} style={styles.mantissa} />}
      <Text style={styles.figure}>
        {line.isCartonSplit ? `${line.quantityText} × ` : line.displayQuantityText}
        {line.isCartonSplit && <Text style={styles.capability}>{line.capabilityText}</Text>}
      </Text>
    </>
  );
}

/** Long amounts may break after each group of three. */
export function amountDisplayText(text: string): string {
  // A zero-width space after each comma lets the text wrap there: '1,234,567' gains two break
  // points and grows from 9 to 11 characters. The result is meant for display, since comparing or
  // parsing it would meet the extra characters.
  return text.replaceAll(',', ',\u200B');
}

/**
 * The amount keeps 30% and the quantity takes 30% to 60%, so the price column absorbs the
 * difference: at a width of 200 the amount has 60, the quantity 60 to 120 and the price 80 down to
 * 20. The arrow's margin of -6 cancels the column gap of 6 and sets it right against the price.
 */
const styles = StyleSheet.create({
  figures: { flexDirection: 'row', alignItems: 'center' },
  first: { flex: 1, paddingHorizontal: 3 },
  price: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
  priceText: { fontSize: 15, lineHeight: 18, color: normalColors.grayText },
  arrow: { width: 18, height: 18, marginRight: -6 },
  discount: {
    paddingHorizontal: 3,
    borderRadius: 3,
    overflow: 'hidden',
    fontSize: 13,
    lineHeight: 17,
    color: normalColors.themePrimary,
    backgroundColor: '#e8f2ff',
  },
  /** A long one takes its room from the price: the amounts stay in their column. */
  quantity: {
    minWidth: '30%',
    maxWidth: '60%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    paddingHorizontal: 3,
  },
  mantissa: { width: 20, height: 20, marginRight: 6 },
  figure: {
    flexShrink: 1,
    fontSize: 15,
    lineHeight: 18,
    textAlign: 'right',
    color: normalColors.emphasis,
  },
  capability: { fontWeight: '500', color: normalColors.warning },
  amount: { width: '30%', alignItems: 'flex-end', paddingLeft: 8, paddingRight: 3 },
});
