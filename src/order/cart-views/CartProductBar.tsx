/*
 * Draws the bar for the product being entered: its number, its price with an optional comparison
 * arrow, and its discount. The number shares a pill with a button for the sale history, which
 * gives way to a plain search icon where there is no history. Price and discount go through the
 * same Figure button. Everything shown comes in through props and each press goes out through a
 * callback, so the bar itself changes no product data.
 */
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Path } from 'react-native-svg';
import { priceAbovePicture, priceBelowPicture } from '#/assets/appPictures';
import type { CartProduct } from '#/order/lines/cartProduct';
import { formatDiscountPercent } from '#/order/lines/discountPercent';
import { Icon } from '#/ui/icons/Icon';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { cartStyles } from './cartStyles';

interface Props {
  product: CartProduct;
  /** With its currency behind a blank. */
  priceText: string;
  priceVisible: boolean;
  /**
   * An empty text means that there is no arrow to show.
   */
  priceCompareDirection: 'up' | 'down' | '';
  discountPercent: number;
  /**
   * Used for formatting the percentage and also for the width of its pill: three places or more
   * widen the minimum from 62 to 82.
   */
  discountDecimalPlaces: number;
  discountVisible: boolean;
  /**
   * False turns the history button into an icon that doesn't react to presses.
   */
  saleHistoryAvailable: boolean;
  onToggleSaleHistory: () => void;
  onProductNamePress: () => void;
  onPricePress: () => void;
  onDiscountPress: () => void;
}

/** The product being entered; each of its figures opens what changes it. */
export function CartProductBar(props: Props) {
  const { product, priceText, priceCompareDirection, discountPercent, discountDecimalPlaces } = props;
  // Splits at the last blank, since the currency part may not contain one: "1 250.00 EUR" becomes
  // "1 250.00" and " EUR". The blank stays with the currency and keeps the two apart when they are
  // joined again. A text without a blank doesn't match and is taken whole as the price, with no
  // unit; an empty one becomes "--".
  const [, price, currency] = /^(.+)( [^ ]*)$/.exec(priceText) ?? [undefined, priceText || '--', ''];
  return (
    <View style={styles.bar}>
      <View style={[styles.pill, styles.numberPill]}>
        {props.saleHistoryAvailable ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="product-selection-cart-sale-history-toggle"
            hitSlop={4}
            onPress={props.onToggleSaleHistory}
            style={({ pressed }) => [styles.history, pressed && cartStyles.pressed]}
          >
            <Icon width={22} height={22} color={normalColors.themePrimary} viewBox="0 0 24 24">
              <Path d="M4 12a8 8 0 1 1 2.5 5.8M4 12H1.5M4 12l2.5-2.5M12 7v5l3.5 2" />
            </Icon>
          </Pressable>
        ) : (
          <View style={styles.history}>
            <SearchIcon color={normalColors.themePrimary} />
          </View>
        )}
        <View style={styles.divider} />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="product-selection-cart-product-name"
          onPress={props.onProductNamePress}
          style={({ pressed }) => [styles.number, pressed && cartStyles.pressed]}
        >
          <CartProductNoText key={product.productNo} productNo={product.productNo} />
        </Pressable>
      </View>
      {props.priceVisible && (
        <Figure
          accessibilityLabel="product-selection-cart-edit-price"
          onPress={props.onPricePress}
          text={price ?? ''}
          unit={currency ?? ''}
          style={styles.pricePill}
        >
          <PriceCompareArrowIcon direction={priceCompareDirection} />
        </Figure>
      )}
      {props.discountVisible && (
        <Figure
          accessibilityLabel="product-selection-cart-edit-discount"
          onPress={props.onDiscountPress}
          text={formatDiscountPercent(discountPercent, discountDecimalPlaces)}
          unit="%"
          style={discountDecimalPlaces >= 3 && styles.widePill}
        />
      )}
    </View>
  );
}

/** Shrinks to fit. Another number needs another one of these: shrunk text doesn't grow again. */
export function CartProductNoText({ productNo }: { productNo: string }) {
  // The scale 13 / 18 lets the usual size of 18 shrink to 13. A number of more than 12 characters
  // starts at 14 instead, so it may shrink to about 10. Twelve characters still get the large
  // size.
  return (
    <Text
      numberOfLines={2}
      ellipsizeMode="tail"
      adjustsFontSizeToFit={true}
      minimumFontScale={13 / 18}
      style={[styles.productNo, productNo.length > 12 && styles.longProductNo]}
    >
      {productNo}
    </Text>
  );
}

interface FigureProps {
  text: string;
  unit: string;
  accessibilityLabel: string;
  onPress: () => void;
  /**
   * Applied after the pill's own styles, so it can override them, but before the pressed look.
   */
  style?: StyleProp<ViewStyle>;
  children?: React.ReactNode;
}

/**
 * The unit is nested in the text of the figure, so both stay on one line and are fitted as one
 * text. Children, such as the price arrow, stand outside it and keep their size.
 */
function Figure({ text, unit, accessibilityLabel, onPress, style, children }: FigureProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
      style={({ pressed }) => [styles.pill, styles.figurePill, style, pressed && cartStyles.pressed]}
    >
      <Text numberOfLines={1} adjustsFontSizeToFit={true} minimumFontScale={0.7} style={styles.figure}>
        {text}
        <Text style={styles.unit}>{unit}</Text>
      </Text>
      {children}
    </Pressable>
  );
}

/** The price lies above or below that of the customer's type. */
function PriceCompareArrowIcon({ direction }: { direction: 'up' | 'down' | '' }) {
  // Returning nothing, and not an empty picture, keeps the pill from reserving room for an arrow
  // and its gap.
  if (direction === '') return null;
  return <Image source={direction === 'up' ? priceAbovePicture : priceBelowPicture} style={styles.arrow} />;
}

/**
 * The number pill takes the room that is left, while the price may have at most 36% of the bar. A
 * long price is therefore shrunk before it can squeeze out the product number.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    gap: 8,
    paddingHorizontal: 10,
    paddingVertical: 8,
    backgroundColor: normalColors.pageBg,
  },
  pill: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 8,
    backgroundColor: normalColors.white,
  },
  numberPill: { flex: 1 },
  history: { width: 40, height: 44, alignItems: 'center', justifyContent: 'center' },
  divider: { width: StyleSheet.hairlineWidth, height: 24, backgroundColor: normalColors.hairlineSeparator },
  number: { flex: 1, height: 44, justifyContent: 'center', paddingHorizontal: 8 },
  productNo: { fontSize: 18, lineHeight: 21, fontWeight: '600', color: normalColors.emphasis },
  longProductNo: { fontSize: 14, lineHeight: 17 },
  figurePill: { minWidth: 62, justifyContent: 'center', gap: 2, paddingHorizontal: 8 },
  pricePill: { maxWidth: '36%' },
  widePill: { minWidth: 82 },
  figure: { flexShrink: 1, fontSize: 18, color: normalColors.emphasis },
  unit: { fontSize: 13 },
  arrow: { width: 10, height: 18 },
});
