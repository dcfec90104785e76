/*
 * Draws one product as a pressable card, in one of two forms chosen by the display mode. The large
 * form puts a square picture above the stock, the number and the prices; the small one puts a 60
 * by 60 picture beside the number and shows neither stock nor price. The card's props go down
 * whole to the text parts, where the price part asks cardPrices for the strings and lays them out
 * as a promotion pair, a block or a single price. No state is held here, so the form and the texts
 * follow from the props.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { promotionPicture } from '#/assets/appPictures';
import { formatQuantityDisplay } from '#/order/lines/orderTexts';
import type { OrderType } from '#/order/lines/saleInfo';
import { ProductImage, type ProductImageBadge } from '#/ui/image/ProductImage';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { ProductPriceDisplayConfig } from './ProductPriceDisplayConfig';
import type { ProductListDisplayMode } from './productListPreferences';
import { cardPrices } from './productPriceDisplay';
import type { ProductStockInPrice } from './productTypes';

interface Props {
  id: string;
  productNo: string;
  inventory: number;
  /**
   * Absent counts as visible. False empties the stock text of a large card, but the element and
   * its top padding stay.
   */
  inventoryVisible?: boolean;
  /** Less than this is drawn as a warning. */
  inventoryWarningThreshold?: number;
  price: number;
  promotionPrice?: number;
  imageId?: string;
  imageSize?: 'small' | 'medium';
  isPromotion: boolean;
  orderType?: OrderType;
  stockInPrices?: ProductStockInPrice[];
  /**
   * Takes the id, so that a list can hand one and the same function to all its cards. A closure
   * made for each card on each draw would defeat the memo, which compares props by identity.
   */
  onPressProduct: (id: string) => void;
  displayMode: ProductListDisplayMode;
  /** Width and height of a large card's picture: a list that knows them needn't measure each card. */
  pictureSize: number;
  priceDisplay: ProductPriceDisplayConfig;
}

/**
 * Counts twice per card when the list works out pictureSize, once for each side.
 */
export const CARD_MARGIN = 4;

/** One product of the two-column list. Redrawn only for what it shows: many of them pass by in a scroll. */
export const ProductGridCard = memo(function ProductGridCard(props: Props) {
  const { id, productNo, displayMode, pictureSize, onPressProduct } = props;
  const isLarge = displayMode === 'large';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`product-list-item-${productNo}`}
      onPress={() => onPressProduct(id)}
      style={({ pressed }) => [styles.card, !isLarge && styles.smallCard, pressed && styles.pressed]}
    >
      <ProductImage
        imageId={props.imageId}
        imageSize={props.imageSize ?? (isLarge ? 'medium' : 'small')}
        badges={props.isPromotion ? promotionBadge : undefined}
        previewEnabled={false}
        style={isLarge ? { width: pictureSize, height: pictureSize } : styles.smallPicture}
      />
      {isLarge ? (
        <LargeCardTexts {...props} />
      ) : (
        <Text numberOfLines={2} adjustsFontSizeToFit={true} minimumFontScale={0.8} style={styles.smallNumber}>
          {productNo}
        </Text>
      )}
    </Pressable>
  );
});

function LargeCardTexts(props: Props) {
  // With the default threshold of 0, a stock of -1 is drawn as a warning and 0 isn't. With 5, a
  // stock of 4 is and 5 isn't.
  const { inventory, inventoryVisible = true, inventoryWarningThreshold = 0 } = props;
  return (
    <>
      <Text
        numberOfLines={1}
        style={[styles.inventory, inventory < inventoryWarningThreshold && styles.warning]}
      >
        {inventoryVisible ? formatQuantityDisplay(inventory) : ''}
      </Text>
      <View style={styles.bottom}>
        <Text numberOfLines={1} style={styles.number}>
          {props.productNo}
        </Text>
        <CardPrice {...props} />
      </View>
    </>
  );
}

function CardPrice(props: Props) {
  const { prices, original } = cardPrices(props, props.priceDisplay, props.orderType);
  // Without a price the number has the bottom row to itself.
  if (prices.length === 0) return null;
  // In a promotion the first price stands above the original one, which is struck through. Further
  // entries of prices aren't drawn in this case.
  if (original !== undefined) {
    return (
      <View style={styles.prices}>
        <Text testID="product-list-promotion-price" {...shrinking} style={styles.price}>
          {prices[0]}
        </Text>
        <Text testID="product-list-original-price" {...shrinking} style={[styles.price, styles.original]}>
          {original}
        </Text>
      </View>
    );
  }
  const isBlock = prices.length > 1;
  // Three prices make three lines, at full size. A single price may shrink to 0.7 of its size and
  // take two lines, or one in a stock-in order: numberOfLines has to come after the spread below
  // to replace the 1 in shrinking.
  const lines = isBlock ? prices.length : props.orderType === 'stock-in-order' ? 1 : 2;
  return (
    <Text
      testID="product-list-price"
      {...(!isBlock && shrinking)}
      numberOfLines={lines}
      style={[styles.prices, styles.price]}
    >
      {prices.join('\n')}
    </Text>
  );
}

const shrinking = { numberOfLines: 1, adjustsFontSizeToFit: true, minimumFontScale: 0.7 };
/**
 * Made once outside the component, so that ProductImage gets the same array on every draw.
 */
const promotionBadge: ProductImageBadge[] = [
  { key: 'promotion', source: promotionPicture, position: 'topLeft' },
];

/**
 * Two price lines of 17 and the bottom padding of 5 make 39, within the minHeight of 41, so at
 * normal text size one or two price lines give the same height. Three lines make 56 and the card
 * grows.
 */
const styles = StyleSheet.create({
  card: {
    flex: 1,
    margin: CARD_MARGIN,
    borderRadius: 6,
    overflow: 'hidden',
    backgroundColor: normalColors.white,
  },
  smallCard: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingRight: 6 },
  pressed: { opacity: 0.75 },
  smallPicture: { width: 60, height: 60 },
  smallNumber: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  inventory: {
    paddingTop: 5,
    paddingHorizontal: 8,
    fontSize: 13,
    lineHeight: 16,
    textAlign: 'right',
    color: normalColors.grayText,
  },
  warning: { color: normalColors.danger },
  bottom: {
    minHeight: 41,
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: 6,
    paddingHorizontal: 8,
    paddingBottom: 5,
  },
  number: { flexShrink: 1, marginRight: 'auto', fontSize: 15, color: normalColors.emphasis },
  prices: { flexShrink: 0, maxWidth: '62%', alignItems: 'flex-end' },
  price: { fontSize: 14, lineHeight: 17, textAlign: 'right', color: normalColors.danger },
  original: { fontSize: 12, color: normalColors.grayText, textDecorationLine: 'line-through' },
});
