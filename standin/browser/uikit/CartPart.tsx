/*
 * Runs the order's product cart on its own, with buttons that pick the order type, add sample
 * products and move the focus to a size. The outer part holds the order type; the inner one
 * creates the cart for it and passes it to the view. The focused size, pressed items and errors
 * from adding all end up in the one told text.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { CartFocusTarget } from '#/order/cart/OrderProductEntryFlow';
import { useOrderProductCart } from '#/order/cart/useOrderProductCart';
import { OrderProductCartView } from '#/order/cart-views/OrderProductCartView';
import { resolveOrderProductConfigFromFixedConfig } from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import { CustomInputPanelProvider } from '#/ui/inputpanel/CustomInputPanelProvider';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { SampleButton } from './Sample';

const orderTypes: readonly OrderType[] = ['sales-order', 'pre-order', 'return-order', 'stock-in-order'];
/** An ordinary one, one that is sold in packs, and the one with sixty colours. */
const productIds = ['1', '10', '421'];

/** The cart without the sheet around it. */
export function CartPart() {
  const [orderType, setOrderType] = useState<OrderType>('pre-order');
  return (
    <View style={styles.page}>
      <ScrollView horizontal={true} style={styles.choices}>
        {orderTypes.map(type => (
          <SampleButton key={type} label={type} onPress={() => setOrderType(type)} />
        ))}
      </ScrollView>
      <CustomInputPanelProvider>
        <SampleCart key={orderType} orderType={orderType} />
      </CustomInputPanelProvider>
    </View>
  );
}

/**
 * Keyed by the order type in the parent, so another type mounts a new instance: its text and focus
 * target start afresh instead of carrying over, and the cart's hook runs anew.
 */
function SampleCart({ orderType }: { orderType: OrderType }) {
  const config = useAppFixedConfig();
  const context = { orderType, clientId: '1', currencyId: '2', returnAvailabilityEnabled: true };
  const cart = useOrderProductCart(context, () => {});
  const [told, setTold] = useState('');
  const [focusTarget, setFocusTarget] = useState<CartFocusTarget>();
  /** As after a scan: a size far down the list. */
  const focusSize = () => {
    // Asks the cart at the moment of the press. Without an active product, the empty object leaves
    // both names undefined and the check below ends it.
    const { product, skuRows } = cart.latest().activeProduct ?? {};
    // Six tenths down the list: of 60 rows the one at index 36, of 3 the one at index 1. With no
    // rows, index 0 yields undefined.
    const row = skuRows?.[Math.floor(skuRows.length * 0.6)];
    if (!product || !row) return;
    // The time makes a later press a distinct request, even for the same product and size.
    setFocusTarget({ productId: product.id, skuKey: row.key, requestKey: Date.now() });
    setTold(`${row.colorName} ${row.sizeName}`);
  };
  return (
    <>
      <ScrollView horizontal={true} style={styles.choices}>
        {productIds.map(id => (
          <SampleButton
            key={id}
            label={`Product ${id}`}
            onPress={() => {
              cart.addProductById(id).catch(error => setTold(String(error)));
            }}
          />
        ))}
        <SampleButton label="Focus" onPress={focusSize} />
        <Text testID="told" style={styles.told}>
          {told}
        </Text>
      </ScrollView>
      <OrderProductCartView
        cart={cart}
        displayConfig={resolveOrderProductConfigFromFixedConfig(orderType, config)}
        priceDisplay={priceDisplay}
        historyContext={context}
        focusTarget={focusTarget}
        onProductNamePress={() => setTold('product list')}
        onSaleHistoryItemPress={({ id }) => setTold(`order ${String(id)}`)}
      />
    </>
  );
}

/**
 * Stands outside the component, so the view gets the same object on each render.
 */
const priceDisplay = { visible: true, currencySymbol: '€', priceLength: 2 };

const styles = StyleSheet.create({
  page: { flex: 1 },
  choices: { flexGrow: 0, flexShrink: 0 },
  told: { padding: 10, fontSize: 12, color: normalColors.grayText },
});
