/*
 * Shows a button with the current colour's name and, while open, a menu of the colours with their
 * quantities. The current colour is read from the store of marks, which isn't written here: a
 * choice goes to the caller through onChoose, and the name follows once the store has changed.
 */
import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { useStore } from 'zustand';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { useLiveCart } from '#/order/cart/useLiveCart';
import { CartMenu } from './CartMenu';
import { CartMenuButton } from './CartMenuButton';
import { type CartSkuSection, rowsQuantity, sectionKey } from './cartLayout';
import type { CartSkuDynamicStore } from './cartSkuDynamicStore';

interface Props {
  live: LiveCart;
  marks: CartSkuDynamicStore;
  /** Only colours that have a name. */
  sections: readonly CartSkuSection[];
  onChoose: (section: CartSkuSection) => void;
}

/** Goes to a colour of a long list. */
export function CartColorMenu({ live, marks, sections, onChoose }: Props) {
  const button = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  const lastKey = useStore(marks, state => state.colorKey);
  // A key that matches no section falls back to the first one. Without sections `last` is
  // undefined, and label and selectedId are empty.
  const last = sections.find(section => sectionKey(section) === lastKey) ?? sections[0];
  // While the menu is closed this yields undefined whatever the cart holds, so no quantities are
  // looked up for it.
  const quantities = useLiveCart(live, cart => (isOpen ? cart.activeProduct?.skuQuantities : undefined));
  return (
    <>
      <CartMenuButton
        ref={button}
        label={last?.colorName ?? ''}
        accessibilityLabel="product-selection-cart-color-dropdown"
        onPress={() => setOpen(true)}
      />
      {isOpen && (
        <CartMenu
          anchorRef={button}
          options={sections.map(section => ({
            id: sectionKey(section),
            name: section.colorName,
            quantity: rowsQuantity(section.rows, quantities ?? {}),
            accessibilityLabel: `product-selection-cart-color-option-${section.colorName}`,
          }))}
          selectedId={last ? sectionKey(last) : ''}
          onChoose={id => {
            // The menu answers with an id, which has to be turned back into its section.
            const chosen = sections.find(section => sectionKey(section) === id);
            if (chosen) onChoose(chosen);
          }}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  );
}
