/*
 * Lets the user choose a length and an order type and then mounts the whole order page for them.
 * Both choices flow into a configuration, whose draft function makes the customer, the lines and
 * the totals. The workflow provider receives this configuration with a small navigation object,
 * and the page beneath it takes its props from the workflow hook. Button presses, overlay changes
 * and finished navigation leave a short text at the bottom.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AppFixedConfigAccessor } from '#/config/AppFixedConfigAccessor';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { buildBasicOrderAmountPatch, createBasicOrderDraft } from '#/order/form/basicOrder';
import { createBasicOrderMoreForm } from '#/order/form/basicOrderMoreForm';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import type { OrderType } from '#/order/lines/saleInfo';
import type { OrderPageSettings } from '#/order/workflow/OrderPageSettings';
import { OrderWorkflowProvider } from '#/order/workflow/OrderWorkflowProvider';
import { OrderPage } from '#/order/workflow/page/OrderPage';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import type { AppNavigation } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { SampleButton } from './Sample';
import { sampleOrder } from './sampleOrder';

const orderTypes: readonly OrderType[] = ['sales-order', 'pre-order', 'return-order', 'stock-in-order'];
/** Lines. */
const sizes = { Short: 20, Long: 200 };

/** The page of every order type with all that its screens may add to it. */
export function OrderPagePart() {
  // Choosing a type replaces the buttons with the page at once, and nothing here sets it back, so
  // the length has to be chosen first. Without a choice it is 20 lines.
  const [orderType, setOrderType] = useState<OrderType>();
  const [count, setCount] = useState(sizes.Short);
  if (orderType) return <SampleOrderPage orderType={orderType} count={count} />;
  return (
    <ScrollView contentContainerStyle={styles.choices}>
      {Object.entries(sizes).map(([label, lines]) => (
        <SampleButton key={label} label={label} onPress={() => setCount(lines)} />
      ))}
      {orderTypes.map(type => (
        <SampleButton key={type} label={type} onPress={() => setOrderType(type)} />
      ))}
    </ScrollView>
  );
}

function SampleOrderPage({ orderType, count }: { orderType: OrderType; count: number }) {
  // Created once, because each told text renders this component again and the provider would
  // otherwise get a new configuration every time. Later changes of the props would not reach it,
  // but both stay fixed while this page is mounted.
  const [config] = useState(() => sampleConfig(orderType, count));
  const [told, setTold] = useState('');
  // The object can keep setTold for good, since React never changes a state setter.
  const [navigation] = useState(() => sampleNavigation(setTold));
  return (
    <View style={styles.page}>
      <OrderWorkflowProvider
        config={config}
        navigation={navigation}
        route={{}}
        renderHeaderInScreen={true}
        onBlockingOverlayChange={isCovered => setTold(isCovered ? 'covered' : 'free')}
      >
        <SampleOrder tell={setTold} />
      </OrderWorkflowProvider>
      <Text testID="told" numberOfLines={1} style={styles.told}>
        {told}
      </Text>
    </View>
  );
}

/**
 * A component of its own, so that useOrderWorkflow is called beneath the provider.
 */
function SampleOrder({ tell }: { tell: (text: string) => void }) {
  const settings: OrderPageSettings = {
    primaryField: { render: ({ draft }) => <Text style={styles.customer}>{draft.customerName}</Text> },
    footerPaymentAction: { render: ({ renderTrigger }) => renderTrigger(() => tell('pay')) },
    rfidExceptionCount: 2,
    onRfidExceptionPress: () => tell('exceptions'),
    renderProductEntryTabAccessory: ({ draft }) => <Text style={styles.currency}>{draft.currencyName}</Text>,
  };
  // The settings are spread second and so win over workflow props of the same name.
  return <OrderPage {...useOrderWorkflow()} {...settings} />;
}

/**
 * The order type switches the features: a sales order allows negative quantities, return
 * availability and attachments, a return order has just the second of these, a pre-order just the
 * third, and a stock-in order none of them but a footer with quantity and total.
 */
function sampleConfig(orderType: OrderType, count: number): OrderWorkflowConfig {
  const config: OrderWorkflowConfig = {
    orderType,
    titles: { create: orderType, edit: orderType, view: orderType },
    primaryActionLabel: 'Save',
    createDefaultDraft: createDraft,
    buildAmountPatch: ({ draft, patch }) => buildBasicOrderAmountPatch(draft, patch),
    productEntry: {
      allowProductHeaderDelete: true,
      allowNegativeQuantity: orderType === 'sales-order',
      returnAvailability: { enabled: orderType === 'sales-order' || orderType === 'return-order' },
    },
    footerSummary: orderType === 'stock-in-order' ? 'quantity-and-total-amount' : undefined,
    attachmentsEnabled: orderType === 'sales-order' || orderType === 'pre-order',
    moreForm: createBasicOrderMoreForm({
      orderNoLabel: 'Number',
      orderDateLabel: 'Date',
      deliveryDateLabel: 'Delivery',
      showShippingAddress: true,
    }),
  };

  // A function declaration is hoisted, so the object above can refer to it. It reads config in
  // turn, which works because it runs after that constant has been assigned; a call from within
  // the object literal would throw.
  function createDraft(): OrderDraft {
    const draft = createBasicOrderDraft({ documentKind: orderType });
    const customer = { customerId: '1', customerName: 'Kowalski Odzież', customerTypeId: '2' };
    const read = AppFixedConfigAccessor.objectForNestedKeyPath;
    // Anything but '0' counts as having sizes, a missing setting included.
    const hasSizes = read('config.sale.size') !== '0';
    const configType = hasSizes ? 'QUANTITY_COLOR_SIZE' : 'QUANTITY_COLOR';
    // The slice caps the result, so the draft never has more than count lines.
    const lines = sampleOrder(configType, count, false).slice(0, count);
    // Later spreads win: the customer replaces the draft's defaults, and the summary replaces both
    // where names meet. The summary itself is worked out from the draft without the customer.
    return { ...draft, ...customer, ...buildOrderSummaryPatch(config, lines, draft) };
  }
  return config;
}

/** Its batch screen halves all prices and drops the first line. */
function sampleNavigation(tell: (text: string) => void): AppNavigation {
  // What push expects as its second argument. It is taken apart at once, so a push without
  // parameters ends in a rejected promise.
  interface BatchParams {
    getProducts(): Promise<Record<string, unknown>[]>;
    onFinish(rows: unknown[], signal: AbortSignal): Promise<void>;
  }
  const navigation = {
    // The screen counts as focused at all times, and addListener returns an empty function so that
    // callers have something to unsubscribe with.
    isFocused: () => true,
    addListener: () => () => {},
    canGoBack: () => false,
    async push(route: string, { getProducts, onFinish }: BatchParams) {
      // With a single line, rows is empty and onFinish still runs, with an empty array.
      const [, ...rows] = await getProducts();
      // Prices go through Number and back to a string, so '19.9' becomes '9.95'; the other
      // properties are copied as they are. Nobody keeps the controller, so its signal is never
      // aborted.
      await onFinish(
        rows.map(row => ({ ...row, price: String(Number(row.price) / 2) })),
        new AbortController().signal,
      );
      // Told after both promises have ended; if either rejects, the line stays as it was.
      tell(route);
    },
  };
  // The cast goes through unknown because the object has just these four members. Use of another
  // navigation method would pass the compiler and fail at run time, so it has to be added here
  // first.
  return navigation as unknown as AppNavigation;
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  choices: { padding: 15, gap: 12 },
  customer: { height: 55, padding: 16, fontSize: 17, backgroundColor: normalColors.white },
  currency: { flex: 1, height: 44, lineHeight: 44, textAlign: 'center', color: normalColors.grayText },
  told: { padding: 4, fontSize: 12, color: normalColors.grayText },
});
