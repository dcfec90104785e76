/*
 * Lists prices to choose from, the recent ones first and then those by client type, each in a row
 * that hands its number on as input text when tapped. Hiding changes only the text shown, so a
 * hidden price can still be chosen. Whether prices are hidden comes in as a prop, to the list and
 * to the divider alike, and the divider's eye switch asks the caller to turn it.
 */
import { ActivityIndicator, Image, StyleSheet, View } from 'react-native';
import { promotionPicture } from '#/assets/appPictures';
import type { PriceOption, RecentPriceOption } from '#/order/lines/saleInfo';
import type { ProductPriceDisplayConfig } from '#/products/ProductPriceDisplayConfig';
import { formatProductPrice } from '#/products/productPriceDisplay';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { compactPriceDisplayText } from './cartPriceTexts';
import { cartStyles } from './cartStyles';
import { EyeIcon } from './EyeIcon';
import { priceInputText } from './priceEditing';

interface Props {
  recentPrices: readonly RecentPriceOption[];
  /**
   * Their labels are shown as they come, while those of the recent prices are translated.
   */
  clientTypePrices: readonly PriceOption[];
  isLoading: boolean;
  isHidden: boolean;
  /**
   * Lets a recent price flagged as a promotion carry the picture. The row with the key
   * `promotion_price` goes without it in either case.
   */
  marksPromotions: boolean;
  /**
   * Its currency symbol serves for the client type prices that bring none.
   */
  priceDisplay: ProductPriceDisplayConfig;
  onChoose: (price: string) => void;
}

/** What others paid, and this customer before: one tap takes the price over, seen or not. */
export function ReferencePrices({
  recentPrices,
  clientTypePrices,
  isLoading,
  isHidden,
  marksPromotions,
  priceDisplay,
  onChoose,
}: Props) {
  const t = useTranslate();
  // Masks the number with its sign and separators and keeps what follows: "12.50 €" becomes "***
  // €". The pattern is tied to the start, so the number has to come first.
  const shown = (text: string) => (isHidden ? text.replace(/^[-+]?[\d.,]+/, '***') : text);
  // A recent price that isn't finite or has no display text reads as none, and that word isn't
  // masked. An empty currency symbol is filtered out before joining, so no space is left at the
  // end.
  return (
    <>
      {isLoading && <ActivityIndicator color={normalColors.themePrimary} style={styles.loading} />}
      {recentPrices.map(({ key, label, price, displayPriceText, currencySymbol, isPromotion }) => (
        <PriceRow
          key={key}
          accessibilityLabel={`product-selection-cart-recent-price-option-${key}`}
          label={t(label)}
          price={price}
          text={
            Number.isFinite(price) && displayPriceText
              ? shown([compactPriceDisplayText(displayPriceText), currencySymbol].filter(Boolean).join(' '))
              : t('none')
          }
          promotionTestID={
            marksPromotions && isPromotion && key !== 'promotion_price'
              ? `product-selection-cart-recent-price-promotion-${key}`
              : undefined
          }
          onChoose={onChoose}
        />
      ))}
      {clientTypePrices.map(({ key, label, price, currencySymbol, original }) => {
        // `||` rather than `??`, so that an empty symbol falls back as well as an absent one.
        const display = { ...priceDisplay, currencySymbol: currencySymbol || priceDisplay.currencySymbol };
        // Only the figure is masked: the note on an original price is put after it and stays
        // readable.
        const text = shown(compactPriceDisplayText(formatProductPrice(price, display)));
        return (
          <PriceRow
            key={key}
            accessibilityLabel={`product-selection-cart-price-option-${key}`}
            label={label}
            price={price}
            text={original ? `${text} (${t('original_price')})` : text}
            onChoose={onChoose}
          />
        );
      })}
    </>
  );
}

interface DividerProps {
  isHidden: boolean;
  /** Without it there is only a line. */
  onToggle?: () => void;
}

/** Always in reach: customers look over the shoulder. */
export function ReferencePricesDivider({ isHidden, onToggle }: DividerProps) {
  // The two lines share the room evenly and so keep the eye in the middle. Without onToggle the
  // first line takes the whole width.
  return (
    <View style={styles.end}>
      <View style={styles.line} />
      {onToggle && (
        <>
          <Pressable
            accessibilityRole="switch"
            accessibilityLabel="product-selection-cart-reference-price-visibility"
            accessibilityState={{ selected: !isHidden, checked: !isHidden }}
            hitSlop={8}
            onPress={onToggle}
            style={({ pressed }) => [styles.switch, pressed && cartStyles.pressed]}
          >
            <EyeIcon isClosed={isHidden} />
          </Pressable>
          <View style={styles.line} />
        </>
      )}
    </View>
  );
}

interface PriceRowProps {
  accessibilityLabel: string;
  label: string;
  price: number;
  text: string;
  /**
   * Decides on the picture too: when undefined, the row has none.
   */
  promotionTestID?: string;
  onChoose: (price: string) => void;
}

/**
 * Serves both kinds of price. The text is for show only: a tap hands on the number through
 * priceInputText, so currency, mask and notes don't get into the input.
 */
function PriceRow({ accessibilityLabel, label, price, text, promotionTestID, onChoose }: PriceRowProps) {
  // NaN, infinite, zero and negative prices can't be chosen; `price > 0` alone would let Infinity
  // through. Such a row stays in the list with its price in grey.
  const isDisabled = !(Number.isFinite(price) && price > 0);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      disabled={isDisabled}
      onPress={() => onChoose(priceInputText(price))}
      style={({ pressed }) => [styles.row, pressed && cartStyles.pressed]}
    >
      <Text numberOfLines={2} style={styles.label}>
        {label}
      </Text>
      {promotionTestID && (
        <Image testID={promotionTestID} source={promotionPicture} style={styles.promotion} />
      )}
      <Text style={[styles.price, isDisabled && styles.noPrice]}>{text}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  loading: { marginVertical: 10 },
  row: { minHeight: 42, flexDirection: 'row', alignItems: 'center', gap: 8 },
  label: { flex: 1, fontSize: 15, color: normalColors.grayText },
  promotion: { width: 18, height: 18, resizeMode: 'contain' },
  price: { fontSize: 16, color: normalColors.themePrimary },
  noPrice: { color: normalColors.grayText },
  end: { minHeight: 12, flexDirection: 'row', alignItems: 'center' },
  line: { flex: 1, height: StyleSheet.hairlineWidth, backgroundColor: normalColors.hairlineSeparator },
  switch: { minHeight: 34, justifyContent: 'center', paddingHorizontal: 14 },
});
