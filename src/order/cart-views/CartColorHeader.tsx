/*
 * Draws the header row of one colour section: the name, an icon where fit entries apply, and
 * controls that change the quantity of the whole colour. The header takes its callbacks and
 * settings from useCartSkuRuntime and hands the section down. The minus button and the number read
 * the live cart themselves, so the header needs no quantity of its own. Taps and typed numbers end
 * in the actions of skuQuantityActions, which get the same scope and section.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ProductFitEntry } from '#/order/cart/productFit';
import { useLiveCart } from '#/order/cart/useLiveCart';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { colorEditQuantity, colorFitEntries, colorQuantity } from './cartFigures';
import type { CartSkuSection } from './cartLayout';
import { useCartSkuRuntime } from './cartSkuRuntime';
import { cartColorHeaderHeight, cartStyles } from './cartStyles';
import { ProductFitIcon } from './ProductFitIcon';
import { QuantityButton } from './QuantityButton';
import { QuantityValueButton } from './QuantityValueButton';
import { playQuantitySound } from './quantitySound';
import { addColor, enterColor, subtractColor } from './skuQuantityActions';

interface Props {
  section: CartSkuSection;
  /**
   * Leaves the name and the fit icon, without the quantity controls.
   */
  isTitleOnly: boolean;
}

/** A colour over its sizes, which it changes all at once. */
export const CartColorHeader = memo(function CartColorHeader({ section, isTitleOnly }: Props) {
  const scope = useCartSkuRuntime();
  const { onShowProductFit } = scope;
  const { colorId, colorName } = section;
  // Serves twice: an empty list hides the fit icon, and the same list goes to QuantityValue, where
  // the number to edit is worked out with it.
  const packed = colorFitEntries(scope.fitEntries, section);
  const title = (
    <View style={styles.title}>
      <Text numberOfLines={2} adjustsFontSizeToFit={true} minimumFontScale={0.67} style={styles.name}>
        {colorName}
      </Text>
      {packed.length > 0 && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`product-selection-cart-color-fit-${colorName}`}
          hitSlop={10}
          onPress={() => onShowProductFit(colorId)}
          style={({ pressed }) => pressed && cartStyles.pressed}
        >
          <ProductFitIcon />
        </Pressable>
      )}
    </View>
  );
  // The hook above has run by now, so both forms of the row call the same hooks. This form has no
  // Pressable around it: a tap beside the icon adds nothing.
  if (isTitleOnly) {
    return <View style={[styles.header, cartStyles.bottomLine]}>{title}</View>;
  }

  const add = () => addColor(scope, section);
  // Not that of its sizes: a tap that slips from one of them to the colour above would add one to each.
  const kind = `plus of colour ${colorName}`;
  // The whole row acts as the plus. It shares `kind` and `add` with the button inside and passes
  // on its own pressed state.
  return (
    <Pressable
      kind={kind}
      // A screen reader uses the plus within.
      accessible={false}
      accessibilityLabel={`product-selection-cart-color-group-${colorName}`}
      android_disableSound={true}
      onPress={() => {
        // An add that reports nothing done stays silent, as Android's own click is switched off
        // above.
        if (add()) playQuantitySound('addQuantity');
      }}
      style={[styles.header, cartStyles.bottomLine]}
    >
      {({ pressed }) => (
        <>
          {title}
          <View style={cartStyles.quantityControls}>
            <MinusButton section={section} />
            <QuantityValue section={section} packed={packed} />
            <QuantityButton type="plus" variant="colorGroup" kind={kind} pressed={pressed} onPress={add} />
          </View>
        </>
      )}
    </Pressable>
  );
});

function MinusButton({ section }: { section: CartSkuSection }) {
  const scope = useCartSkuRuntime();
  // Asks for a yes or no instead of the number: from 5 down to 1 the answer stays false, at 0 it
  // turns true. The button is then disabled unless negative quantities are allowed.
  const isEmpty = useLiveCart(scope.live, cart => colorQuantity(cart, section) <= 0);
  return (
    <QuantityButton
      type="minus"
      variant="colorGroup"
      disabled={isEmpty && !scope.allowNegativeQuantity}
      onPress={() => subtractColor(scope, section)}
    />
  );
}

interface QuantityProps {
  section: CartSkuSection;
  packed: readonly ProductFitEntry[];
}

/**
 * Reads two figures from the cart: the one shown, and the one that editing starts from, which also
 * depends on `packed`.
 */
function QuantityValue({ section, packed }: QuantityProps) {
  const scope = useCartSkuRuntime();
  const { live, allowNegativeQuantity, displayConfig } = scope;
  return (
    <QuantityValueButton
      accessibilityLabel={`product-selection-cart-color-quantity-${section.colorName}`}
      quantity={useLiveCart(live, cart => colorQuantity(cart, section))}
      editQuantity={useLiveCart(live, cart => colorEditQuantity(cart, packed, section))}
      allowNegativeQuantity={allowNegativeQuantity}
      decimalPlaces={displayConfig.quantityDecimalPlaces}
      bold={true}
      onChangeQuantity={value => enterColor(scope, section, value)}
    />
  );
}

const styles = StyleSheet.create({
  header: {
    height: cartColorHeaderHeight,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    backgroundColor: '#EBF6FF',
  },
  title: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, fontSize: 17, lineHeight: 20, fontWeight: '600', color: normalColors.emphasis },
});
