/*
 * Puts together the cart of one order from a store and the parts that work on it. The parts share
 * the store, and many of them the loader; `operations` gathers what they offer, and a record joins
 * it with one state. A caller reads through `latest` or `drawn`, makes changes through the
 * record's operations and hears of them through `subscribe`. The upkeep runs only once `start` has
 * been called.
 */
import { shallow } from 'zustand/shallow';
import type { SqlRunner } from '#/order/lines/currencies';
import type { SaleInfo } from '#/order/lines/saleInfo';
import type { Synchronise } from '#/products/colorSizeCommands';
import { type CartOperations, createCartRecords } from './cartRecords';
import type { CartSettings } from './cartSettings';
import { type CartState, createCartStore, emptiedCart, productPriceScopeKey, withoutKeys } from './cartState';
import { createProductCartDataLoader } from './createProductCartDataLoader';
import { createProductCartEntry } from './createProductCartEntry';
import type { LiveCart, OrderProductCart } from './OrderProductCart';
import { createProductCartCartons } from './productCartCartons';
import { getProductEntryPrice } from './productCartEntryPrices';
import { createProductCartOptions, type OnProductOptionsChanged } from './productCartOptions';
import { createProductCartPrices } from './productCartPrices';
import { createProductCartQuantities } from './productCartQuantities';
import { createProductCartRefresh, type WarehouseRefreshEntry } from './productCartRefresh';
import { clearOrderItems, clearProductQuantities } from './productCartReset';
import { startProductCartUpkeep } from './productCartUpkeep';
import { createProductCartWarehouseSelection } from './productCartWarehouseSelection';

/** What the cart needs of the screen that it belongs to. */
export interface ProductCartHost {
  executeSql: SqlRunner;
  syncDataWithServer: Synchronise;
  onProductOptionsChanged: OnProductOptionsChanged;
}

/** The cart of one order, without a screen. */
export interface OrderProductCartController extends LiveCart {
  /** The record to draw with. Quantities don't renew it: a press on plus would draw all that stands around it. */
  drawn(): OrderProductCart;
  /** The order's customer, the configuration or the screen has changed. */
  configure(settings: CartSettings, host: ProductCartHost): void;
  /** Fetches what the cart lacks until the call that this answers with. */
  start(): () => void;
}

export function createOrderProductCart(
  settings: CartSettings,
  firstHost: ProductCartHost,
): OrderProductCartController {
  let host = firstHost;
  // The host is looked up at each call, so the loader and the other parts, which are built only
  // once, use the new host after `configure` has replaced it.
  const executeSql: SqlRunner = (...statement) => host.executeSql(...statement);
  const store = createCartStore(settings);
  const loader = createProductCartDataLoader(store, executeSql);
  const switches = new Map<string, WarehouseRefreshEntry>();
  const refresh = createProductCartRefresh(store, loader, switches);
  const selection = createProductCartWarehouseSelection(store, loader, refresh, switches, () => {
    const { activeProductId, selectedWarehouseId } = store.read();
    // Without a price for this product in this warehouse nothing is handed on, even if the active
    // product has a sale info.
    const price = getProductEntryPrice(store.read(), activeProductId, selectedWarehouseId);
    return price === undefined ? undefined : latest().activeProduct?.saleInfo;
  });

  const operations: CartOperations = {
    ...createProductCartEntry(store, loader),
    ...createProductCartQuantities(store, loader),
    ...createProductCartCartons(store),
    ...createProductCartPrices(store),
    ...createProductCartOptions(store, loader, {
      executeSql,
      syncDataWithServer: tables => host.syncDataWithServer(tables),
      onProductOptionsChanged: (product, changes) => host.onProductOptionsChanged(product, changes),
    }),
    // `latest` reads `last`, which is set only after `operations` is complete. A part that called
    // this while it was being created would throw.
    latest: () => latest(),
    live: { latest: () => latest(), subscribe: store.subscribe },
    getProductById: loader.getProductById,
    getProductByNo: loader.getProductByNo,
    getProductSaleHistory: loader.getProductSaleHistory,
    selectWarehouse: selection.selectWarehouse,
    showAllSkuRows: () => store.change({ orderItemSkuKeysByProductId: {} }),
    setOrderLines: orderLines => store.change({ orderLines }),
    clearStockAdjustmentNotice: () => store.change({ stockAdjustmentNotice: null }),
    clearProductQuantities: (productId, skuKeys) =>
      store.change(state => clearProductQuantities(state, productId, skuKeys)),
    clearOrderItems: lines => store.change(state => clearOrderItems(state, lines)),
    discardUnselectedProductPrices() {
      const cart = latest();
      if (cart.orderType !== 'sales-order') return;
      store.change(state => {
        const sold = new Set(
          cart.selectedLines.map(line => productPriceScopeKey(state, line.productId ?? '', line.warehouseId)),
        );
        // With edited scopes A and B and lines for A only, B loses its edit mark, its sale info
        // and its completed request, and A keeps all three. Scopes that were never edited by hand
        // aren't touched, because the list starts from the edited ones.
        const unsold = Object.keys(state.manuallyEditedPriceProductIds).filter(scope => !sold.has(scope));
        return {
          manuallyEditedPriceProductIds: withoutKeys(state.manuallyEditedPriceProductIds, unsold),
          saleInfoByScope: withoutKeys(state.saleInfoByScope, unsold),
          // The server is asked again: without any price the product could never be sold.
          priceRequestCompletedByScope: withoutKeys(state.priceRequestCompletedByScope, unsold),
        };
      });
    },
    clear() {
      refresh.stop();
      selection.cancel();
      store.change(emptiedCart());
    },
  };

  const recordOf = createCartRecords(operations);
  let last = { state: store.read(), cart: recordOf(store.read()) };
  function latest(): OrderProductCart {
    const state = store.read();
    // A new record is made only for a new state object. Until then callers get the same record,
    // which they can compare by identity.
    if (state !== last.state) last = { state, cart: recordOf(state) };
    return last.cart;
  }

  let shown: { state: CartState; cart: OrderProductCart; saleInfo?: SaleInfo } = last;
  function drawn(): OrderProductCart {
    const state = store.read();
    if (state === shown.state) return shown.cart;
    const cart = latest();
    // The price on screen is the one that most quantities have.
    const saleInfo = cart.activeProduct?.saleInfo;
    // If only row values differ, `shown` stays on the older state, so the next state is compared
    // with the one that was really drawn. A quantity that goes from 2 to 3 returns the old record,
    // unless the active product's sale info changes with it.
    const isAlike =
      saleInfo === shown.saleInfo && shallow(withoutRowValues(state), withoutRowValues(shown.state));
    if (!isAlike) shown = { state, cart, saleInfo };
    return shown.cart;
  }

  return {
    latest,
    drawn,
    subscribe: store.subscribe,
    configure(nextSettings, nextHost) {
      // The host goes first, so that whatever the new settings set off already meets the new
      // screen.
      host = nextHost;
      store.configure(nextSettings);
    },
    start: () => startProductCartUpkeep(store, loader, refresh, selection, executeSql),
  };
}

/** What single rows have is asked of the newest record, and their prices show in the product's. */
function withoutRowValues(state: CartState): Partial<CartState> {
  // Undefined on both sides counts as equal, which keeps `shallow` from seeing these fields. A
  // field that is added here no longer renews the drawn record when it changes alone.
  return {
    ...state,
    quantities: undefined,
    selectedSkuPricesByProductId: undefined,
    selectedSkuDiscountsByProductId: undefined,
    blockOrder: undefined,
    changeVersion: undefined,
  };
}
