/*
 * Draws up to three outlined buttons for a product: adding colours or sizes, adding a
 * specification, and its production notes. The product's config, the order type and canAddOptions
 * decide the first two, while the third depends on its callback alone. A press changes nothing
 * here; it passes the product id to the parent, which opens the matching screen or dialog.
 */
import { StyleSheet } from 'react-native';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { useLiveCart } from '#/order/cart/useLiveCart';
import type { ProductConfig } from '#/order/lines/productConfig';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { cartOptionLabel } from './cartLayout';
import { cartStyles } from './cartStyles';

export interface CartProductActionsProps {
  live: LiveCart;
  productId: string;
  displayConfig: ProductConfig;
  /**
   * Governs the colour, size and specification buttons, but not the one for the notes.
   */
  canAddOptions: boolean;
  onOpenColorSizePicker: (productId: string) => void;
  onOpenCartonSpecification: (productId: string) => void;
  /** Only return orders have remarks. */
  onOpenProductRemark?: (productId: string) => void;
}

/** What the product can get beside its quantities; nothing where it can't. */
export function CartProductActions(props: CartProductActionsProps) {
  const t = useTranslate();
  const { live, productId, displayConfig, canAddOptions, onOpenProductRemark } = props;
  const { colorEnabled, sizeEnabled, capabilityEnabled, configType } = displayConfig;
  // The cart is reduced to a yes or no, a value that stays equal while quantities change.
  const isStockIn = useLiveCart(live, ({ orderType }) => orderType === 'stock-in-order');
  // One button serves colour and size together, so either of them is enough.
  const hasOptions = canAddOptions && (colorEnabled || sizeEnabled);
  // Under CARTON_SIZE a specification can be added in stock-in orders only. With capabilityEnabled
  // and that type, a sales order gets no button and a stock-in order does; under another config
  // type both get it.
  const hasSpecification = canAddOptions && capabilityEnabled && (configType !== 'CARTON_SIZE' || isStockIn);
  // Fills the notes button when there is something to read. A remark of blanks alone is trimmed to
  // an empty text and counts as none, as does a missing active product.
  const hasRemark = useLiveCart(live, cart => Boolean(cart.activeProduct?.productRemark?.trim()));
  return (
    <>
      {hasOptions && (
        <Action
          text={`+ ${cartOptionLabel(displayConfig, t)}`}
          accessibilityLabel="product-selection-cart-color-size-action"
          onPress={() => props.onOpenColorSizePicker(productId)}
        />
      )}
      {hasSpecification && (
        <Action
          text={`+ ${t('Spec')}`}
          accessibilityLabel="product-selection-cart-spec-action"
          onPress={() => props.onOpenCartonSpecification(productId)}
        />
      )}
      {onOpenProductRemark && (
        <Action
          text={t('Production notes')}
          accessibilityLabel="product-selection-cart-product-remark"
          isFilled={hasRemark}
          onPress={() => onOpenProductRemark(productId)}
        />
      )}
    </>
  );
}

interface ActionProps {
  text: string;
  accessibilityLabel: string;
  isFilled?: boolean;
  onPress: () => void;
}

/**
 * The filled look needs both the background and the text colour changed, as the outlined text has
 * the colour of the filled background.
 */
function Action({ text, accessibilityLabel, isFilled = false, onPress }: ActionProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      hitSlop={6}
      onPress={onPress}
      style={({ pressed }) => [styles.action, isFilled && styles.filled, pressed && cartStyles.pressed]}
    >
      <Text numberOfLines={1} style={[styles.actionText, isFilled && styles.filledText]}>
        {text}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  action: {
    flexShrink: 1,
    height: 32,
    marginVertical: 6,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 4,
  },
  filled: { backgroundColor: normalColors.themePrimary },
  actionText: { fontSize: 14, color: normalColors.themePrimary },
  filledText: { color: normalColors.white },
});
