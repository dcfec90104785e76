import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { useStore } from 'zustand';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { useLiveCart } from '#/order/cart/useLiveCart';
import { CartMenu } from './CartMenu';
import { CartMenuButton } from './CartMenuButton';
import { type CartSkuSection, rowsQuantity } from './cartLayout';
import type { CartSkuDynamicStore } from './cartSkuDynamicStore';

interface Props {
  live: LiveCart;
  marks: CartSkuDynamicStore;
  /** Only colours that have a name. */
  sections: readonly CartSkuSection[];
  onChoose: (colorName: string) => void;
}

/** Goes to a colour of a long list. */
export function CartColorMenu({ live, marks, sections, onChoose }: Props) {
  const button = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  const lastName = useStore(marks, state => state.colorName);
  const colorName =
    (sections.find(section => section.colorName === lastName) ?? sections[0])?.colorName ?? '';
  const quantities = useLiveCart(live, cart => (isOpen ? cart.activeProduct?.skuQuantities : undefined));
  return (
    <>
      <CartMenuButton
        ref={button}
        label={colorName}
        accessibilityLabel="product-selection-cart-color-dropdown"
        onPress={() => setOpen(true)}
      />
      {isOpen && (
        <CartMenu
          anchorRef={button}
          options={sections.map(section => ({
            id: section.colorName,
            name: section.colorName,
            quantity: rowsQuantity(section.rows, quantities ?? {}),
            accessibilityLabel: `product-selection-cart-color-option-${section.colorName}`,
          }))}
          selectedId={colorName}
          onChoose={onChoose}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  );
}
