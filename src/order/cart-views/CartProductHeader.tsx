/*
 * Draws the head of a product's section: its picture with a badge for the total, and beside it the
 * controls handed in by the parent. The badge and the switch for returned goods follow the live
 * cart through selectors of their own, so the header needs no quantities as props. A press on the
 * picture opens the product's details, and a press on the switch writes to the cart.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { useLiveCart } from '#/order/cart/useLiveCart';
import type { CartProduct } from '#/order/lines/cartProduct';
import { formatQuantityDisplay } from '#/order/lines/orderTexts';
import { ReturnAvailabilitySwitch } from '#/order/selected-list/ReturnAvailabilitySwitch';
import { ProductImage } from '#/ui/image/ProductImage';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { hasNegativeQuantity, shownQuantity } from './cartFigures';
import { cartStyles } from './cartStyles';
import { useOpenProductDetail } from './useOpenProductDetail';

interface Props {
  live: LiveCart;
  product: CartProduct;
  /** Stand beside the switch for returned goods. */
  firstChoices: ReactNode;
  /** Below it, in as many lines as they take. */
  children: ReactNode;
}

/** The product's picture with what is ordered of it, beside what can be chosen for it. */
export function CartProductHeader({ live, product, firstChoices, children }: Props) {
  // The badge sticks out 10 to the right of the picture, so the gap of 16 leaves 6 between it and
  // the choices. At the top it sticks out 8, within the padding of 10.
  return (
    <View style={[styles.header, cartStyles.bottomLine]}>
      <CartProductImage live={live} product={product} />
      <View style={styles.choices}>
        <View style={[styles.line, styles.firstLine]}>
          <ReturnAvailability live={live} productId={product.id} />
          {firstChoices}
        </View>
        <View style={[styles.line, styles.furtherLines]}>{children}</View>
      </View>
    </View>
  );
}

function CartProductImage({ live, product }: Pick<Props, 'live' | 'product'>) {
  const openDetail = useOpenProductDetail();
  // An empty imageFileUrl falls back to imageUrl as well, not just a missing one.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="cart-product-image"
      onPress={() => openDetail(product)}
      style={({ pressed }) => pressed && cartStyles.pressed}
    >
      <ProductImage
        imageId={product.imageFileUrl || product.imageUrl}
        imageSize="medium"
        style={styles.picture}
      />
      <View style={styles.badge}>
        <Total live={live} />
      </View>
    </Pressable>
  );
}

/** By itself: the picture isn't drawn again with each press on plus. */
function Total({ live }: Pick<Props, 'live'>) {
  // The selector runs inside this small component, which ties redrawing for a new total to the
  // text alone.
  return (
    <Text testID="product-selection-cart-total" style={styles.total}>
      {formatQuantityDisplay(useLiveCart(live, shownQuantity))}
    </Text>
  );
}

/** Sales orders ask it only of goods that come back. */
function ReturnAvailability({ live, productId }: { live: LiveCart; productId: string }) {
  // The setting must be on in either case. A return order then asks at once, any other order from
  // the moment it has a negative quantity, and the switch goes away again when the last of those
  // is gone.
  const isAsked = useLiveCart(
    live,
    cart =>
      cart.returnAvailabilityEnabled && (cart.orderType === 'return-order' || hasNegativeQuantity(cart)),
  );
  // The value is "1" for available and "2" for not. An unset value or a missing active product
  // also reads as not available, so the first press on an unset switch writes "1".
  const isAvailable = useLiveCart(live, cart => cart.activeProduct?.returnAvailability === '1');
  // Stands below both hooks, since React needs them to run in the same order on each render.
  if (!isAsked) return null;
  return (
    <ReturnAvailabilitySwitch
      isAvailable={isAvailable}
      onPress={() => live.latest().setProductReturnAvailability(productId, isAvailable ? '2' : '1')}
      accessibilityLabel="product-selection-cart-return-availability"
    />
  );
}

/**
 * The first line keeps its height of 45 even while the switch isn't drawn, and its contents stay
 * at the right.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingLeft: 12,
    paddingRight: 12,
    paddingVertical: 10,
  },
  picture: { width: 80, height: 80, borderRadius: 4 },
  badge: {
    position: 'absolute',
    top: -8,
    right: -10,
    minWidth: 22,
    height: 22,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: '#fb0000',
  },
  total: { fontSize: 14, fontWeight: '600', color: normalColors.white },
  choices: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', columnGap: 10 },
  firstLine: { minHeight: 45, justifyContent: 'flex-end' },
  furtherLines: { flexWrap: 'wrap' },
});
