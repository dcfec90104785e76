/*
 * Joins the cart of an order page with the flow that runs its entry sessions. The two depend on
 * each other: the flow is created with the cart, while the cart's settings need the supplier from
 * the flow's state. That state is therefore copied into React state, and the cart gets it on the
 * following render pass. Later inputs reach the flow through `update`, and it is settled whenever
 * the app stops being active.
 */
import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { customerDiscount } from '#/order/customer/formerCustomer';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import { type ConfigReader, resolveOrderConfigValue } from '#/order/lines/configReading';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { trimmedText } from '#/utils/textOf';
import type { OrderProductCartContext } from './cartSettings';
import { createOrderProductEntryFlow } from './createOrderProductEntryFlow';
import { removedOptionsPatch } from './draftLineUpkeep';
import { preloadOrderBarcodeScanner } from './LazyOrderBarcodeScanner';
import type { OrderProductEntryFlow } from './OrderProductEntryFlow';
import type { ProductEntryPage } from './ProductEntryCore';
import type { ProductSaleHistoryContext } from './saleHistory';
import { useOrderProductCart } from './useOrderProductCart';

export interface OrderProductEntryFlowInput
  extends Omit<
    ProductEntryPage,
    'cart' | 'executeSql' | 'fixedConfig' | 'resolveSalesOrderPage' | 'preloadScanner' | 'whenAtRest'
  > {
  /** As drawn. */
  draft: OrderDraft;
  /**
   * Besides the sale history, this feeds the cart's settings: customer, country, order date,
   * excluded orders and the currency to fall back on.
   */
  productSaleHistoryContext: ProductSaleHistoryContext;
}

/** The product entry of one order page: its cart, and the sessions that fill it. */
export function useOrderProductEntryFlow(input: OrderProductEntryFlowInput): OrderProductEntryFlow {
  const fixedConfig = useAppFixedConfig();
  const { executeSql } = useAppNativeChannel();
  const { resolveSalesOrderPage } = useAppBridge();
  // A copy of the flow's own field, since the cart hook runs before the flow can be read. Setting
  // it during render makes React render this component again at once, and the comparison further
  // down ends the loop when both are the same.
  const [openContext, setOpenContext] = useState<ProductEntryOpenContext>();
  // For other order types this stays undefined, so the cart gets no supplier fields and no barcode
  // supplier is returned.
  const supplier = input.config.orderType === 'stock-in-order' ? openContext : undefined;

  const productCart = useOrderProductCart(
    cartContext(input, supplier, fixedConfig.objectForNestedKeyPath),
    (product, changes) => {
      // `getDraft` is asked when the options change, as the drawn `draft` may be behind by then.
      // Without a patch the draft is left alone.
      const patch = removedOptionsPatch(input.config, input.getDraft(), product, changes);
      if (patch) input.onDraftChange?.(patch);
    },
  );
  // Rebuilt on every render. The hook's own fields come after the spread, so they win over
  // anything of the same name in `input`.
  const page: ProductEntryPage = {
    ...input,
    cart: productCart.live,
    executeSql,
    fixedConfig,
    resolveSalesOrderPage,
    preloadScanner: preloadOrderBarcodeScanner,
    whenAtRest: runAfterStableLayout,
  };
  // Just the first `page` is used here; the flow lives as long as the component.
  const [flow] = useState(() => createOrderProductEntryFlow(page));
  const state = useSyncExternalStore(flow.subscribe, flow.read);
  // The cart needs it first.
  if (state.productEntryOpenContext !== openContext) setOpenContext(state.productEntryOpenContext);

  // Without a dependency list this runs after every commit. It stands before the effect that
  // starts the flow, so on mount the flow has the committed page when it starts.
  useLayoutEffect(() => flow.update(page));
  // Before the page stores its draft and goes.
  useLayoutEffect(() => flow.start(), [flow]);
  useEffect(() => {
    // The phone may end an app that nobody sees, and draws nothing for it before.
    const subscription = AppState.addEventListener('change', state => {
      // Covers `inactive` as well as `background`. This `state` is the app's and hides the flow's
      // state of the same name.
      if (state !== 'active') flow.settle();
    });
    return () => subscription.remove();
  }, [flow]);

  return {
    ...flow.operations,
    ...state,
    productCart,
    barcodeSupplierId: supplier && trimmedText(supplier.supplierId),
  };
}

function cartContext(
  {
    config,
    mode,
    getDraft: _getDraft,
    draft,
    originalItems,
    productSaleHistoryContext,
  }: OrderProductEntryFlowInput,
  supplier: ProductEntryOpenContext | undefined,
  read: ConfigReader,
): OrderProductCartContext {
  const { orderType, productEntry } = config;
  // This `currencyId` is used when the supplier's is missing or blank: a supplier with '2' gives
  // '2', one with ' ' gives the value from here.
  const { clientId, basicId, countryId, orderDate, excludeSaleOrderIds, currencyId } =
    productSaleHistoryContext;
  // A missing `productEntry` leaves both undefined. The default return availability is narrowed to
  // two values: a resolved '2' stays '2', anything else, such as '3', becomes '1'.
  const { allowNegativeQuantity, returnAvailability } = productEntry ?? {};
  return {
    orderType,
    clientId,
    basicId,
    countryId,
    orderDate,
    excludeSaleOrderIds,
    clientTypeId: draft.customerTypeId,
    clientDiscount: customerDiscount(draft),
    currencyId: trimmedText(supplier?.currencyId) || currencyId,
    ...(supplier && {
      supplierId: trimmedText(supplier.supplierId),
      supplierName: trimmedText(supplier.supplierName),
      currencyName: trimmedText(supplier.currencyName),
      currencySymbol: trimmedText(supplier.currencySymbol),
    }),
    ...(orderType === 'sales-order' &&
      mode === 'edit' && { editableSalesOrderItems: originalItems ?? noLines }),
    allowNegativeQuantity: resolveOrderConfigValue(allowNegativeQuantity, draft, false, read),
    returnAvailabilityEnabled: resolveOrderConfigValue(returnAvailability?.enabled, draft, false, read),
    defaultReturnAvailability:
      resolveOrderConfigValue(returnAvailability?.defaultValue, draft, '1', read) === '2' ? '2' : '1',
  };
}

/**
 * One shared array, so an edited sales order without original items gets the same reference on
 * every render.
 */
const noLines: never[] = [];
