/*
 * Switches the cart to another warehouse and, when a product is open, hides its stock until there
 * is something to show for the new one. `selectWarehouse` writes the selection and all marks in
 * one change, then loads the rows and starts a delay. Whichever of the two ends last reveals the
 * stock. Each switch leaves an entry in the shared `switches` map, whose `result` is read here but
 * not set. A newer switch or `cancel` keeps the former one from revealing anything.
 */
import type { SaleInfo } from '#/order/lines/saleInfo';
import { latestOnly } from '#/utils/latestOnly';
import {
  type CartChange,
  type CartState,
  type CartStore,
  defaultWarehouseId,
  getProductSkuQuantities,
  getWarehouseSkuRows,
  invalidateProductRequests,
  isEditableSalesOrderWarehouse,
  marked,
  productPriceScopeKey,
  revealProductInventory,
  withEntry,
  withoutKeys,
  withSkuEntries,
} from './cartState';
import type { ProductCartDataLoader } from './ProductCartDataLoader';
import { WAREHOUSE_INVENTORY_DISPLAY_DELAY } from './productCartKeys';
import type { ProductCartRefresh, WarehouseRefreshEntry } from './productCartRefresh';

/** Changing the warehouse while a product is open: its stock hides until that of the new one is known. */
export interface ProductCartWarehouseSelection {
  /** Empty for the default one. */
  selectWarehouse(warehouseId: string): void;
  /** Whether a change to this warehouse brings the product's rows. */
  isBringingRows(productId: string, warehouseId: string): boolean;
  /** A change that is under way reveals nothing any more. */
  cancel(): void;
}

export function createProductCartWarehouseSelection(
  store: CartStore,
  loader: Pick<ProductCartDataLoader, 'loadProductSkuRows'>,
  refresh: Pick<ProductCartRefresh, 'stop'>,
  switches: Map<string, WarehouseRefreshEntry>,
  /** What the open product is sold at in the selected warehouse, once that is settled. */
  activeSaleInfo: () => SaleInfo | undefined,
): ProductCartWarehouseSelection {
  const latest = latestOnly();
  // From product id to the warehouse whose rows are on the way; through `isBringingRows` the
  // upkeep sees that it needn't ask for them as well.
  const loadingRows = new Map<string, string>();
  let displayTimer: ReturnType<typeof setTimeout> | undefined;

  function selectWarehouse(warehouseId: string): void {
    const state = store.read();
    if (!maySelectWarehouse(state, warehouseId)) return;
    const target = warehouseId || defaultWarehouseId(state);
    // Choosing the selected warehouse again must not hide its stock once more.
    if (target === '' || target === state.selectedWarehouseId) return;
    const product = state.selectedProductById[state.activeProductId];
    if (!product) {
      store.change({ selectedWarehouseId: target, orderItemSkuKeysByProductId: {} });
      return;
    }

    // Read before the change below, as `activeSaleInfo` answers for the selected warehouse and
    // that is about to be another.
    const saleInfo = carriesPriceOver(state, product.id, target) ? activeSaleInfo() : undefined;
    const isCurrent = latest.next();
    clearTimeout(displayTimer);
    if (state.settings.orderType === 'sales-order') refresh.stop(target);
    // One change for all of it, so that nobody sees the new warehouse with stock that isn't hidden
    // yet.
    store.change(before => ({
      ...(saleInfo && withCarriedPrice(before, product.id, target, saleInfo)),
      ...withPendingRefresh(before, product.id, target),
      selectedWarehouseId: target,
      orderItemSkuKeysByProductId: {},
      inventoryHiddenByProductId: marked(before.inventoryHiddenByProductId, [product.id]),
    }));

    const localRows = getWarehouseSkuRows(state, product.id, target);
    loadingRows.set(product.id, target);
    // When loading fails the rows already known are used instead. The promise therefore doesn't
    // reject, and waiting for it needs no handler of errors.
    const prepareSkuRows = loader
      .loadProductSkuRows(product, 0, false, target)
      .catch(() => localRows)
      .finally(() => {
        // After quick switches to 2 and then 3, the end of loading 2 must leave the entry for 3
        // alone.
        if (loadingRows.get(product.id) === target) loadingRows.delete(product.id);
      });
    const entry: WarehouseRefreshEntry = { prepareSkuRows, localRows, displayDelayElapsed: false };
    // The map holds the object itself: rows and delay are updated on it in place below, so a copy
    // would go stale.
    switches.set(productPriceScopeKey(state, product.id, target), entry);

    const revealKnownStock = () => {
      if (!isCurrent() || !entry.displayDelayElapsed) return;
      // Stock of 0 in all known rows may just mean that it hasn't been fetched, so it stays hidden
      // until a refresh has succeeded. Rows with 0 and 5 are enough to reveal.
      if (entry.result?.success || entry.localRows.some(({ stock }) => stock > 0)) {
        store.change(before => revealProductInventory(before, product.id));
      }
    };
    void prepareSkuRows.then(rows => {
      entry.localRows = rows;
      revealKnownStock();
    });
    displayTimer = setTimeout(() => {
      entry.displayDelayElapsed = true;
      revealKnownStock();
    }, WAREHOUSE_INVENTORY_DISPLAY_DELAY);
  }

  return {
    selectWarehouse,
    isBringingRows: (productId, warehouseId) => loadingRows.get(productId) === warehouseId,
    // The product's mark as hidden stays in the store; whoever cancels has to lift it, as the
    // upkeep does when the scope changes.
    cancel() {
      latest.cancel();
      clearTimeout(displayTimer);
      switches.clear();
      loadingRows.clear();
    },
  };
}

/** Users who are tied to warehouses choose among theirs, and where the saved order has lines. */
function maySelectWarehouse(state: CartState, warehouseId: string): boolean {
  return (
    state.settings.inventoryUserId === undefined ||
    state.warehouses.some(({ id }) => id === warehouseId) ||
    isEditableSalesOrderWarehouse(state, state.activeProductId, warehouseId)
  );
}

/** Only into a warehouse where the product has no quantity yet. */
function carriesPriceOver(state: CartState, productId: string, target: string): boolean {
  const { pricesBySku, multiWarehouseEnabled } = state.settings;
  const quantities = getProductSkuQuantities(state, productId);
  // A quantity of 0 counts as none, but a negative one such as -1 stops the carrying over.
  return (
    pricesBySku &&
    multiWarehouseEnabled &&
    !getWarehouseSkuRows(state, productId, target).some(({ key }) => (quantities[key] ?? 0) !== 0)
  );
}

/** No answer of the server replaces the price that was agreed on for the product. */
function withCarriedPrice(
  state: CartState,
  productId: string,
  target: string,
  saleInfo: SaleInfo,
): CartChange {
  const { price, discountPercent } = saleInfo;
  const scope = productPriceScopeKey(state, productId, target);
  const keys = getWarehouseSkuRows(state, productId, target).map(({ key }) => key);
  const forAll = (value: number) => Object.fromEntries(keys.map(key => [key, value]));
  // Sale info that the scope already has is kept except for price and discount. If it says 15 and
  // 12 is carried over, the price becomes 12 while its `clientTypePrice` stays. Without any, the
  // carried info is taken whole. Each row known in the target gets the same price and discount.
  return {
    manuallyEditedPriceProductIds: marked(state.manuallyEditedPriceProductIds, [scope]),
    saleInfoByScope: withEntry(state.saleInfoByScope, scope, {
      ...(state.saleInfoByScope[scope] ?? saleInfo),
      price,
      discountPercent,
    }),
    selectedSkuPricesByProductId: withSkuEntries(
      state.selectedSkuPricesByProductId,
      productId,
      forAll(price),
    ),
    selectedSkuDiscountsByProductId: withSkuEntries(
      state.selectedSkuDiscountsByProductId,
      productId,
      forAll(discountPercent),
    ),
  };
}

/** Stock is asked for anew; in sales orders the price too. */
function withPendingRefresh(state: CartState, productId: string, target: string): CartChange {
  if (state.settings.orderType === 'sales-order') {
    return invalidateProductRequests(state, productId, target, true);
  }
  const scope = productPriceScopeKey(state, productId, target);
  // Without its mark as completed, the stock of this scope counts as not yet asked for.
  return { storageRequestCompletedByScope: withoutKeys(state.storageRequestCompletedByScope, [scope]) };
}
