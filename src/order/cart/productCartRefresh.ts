/*
 * Asks the server for prices and stock, product by product, in a separate loop for each warehouse,
 * and records in the cart what each answer settles. A loop picks its next product from the latest
 * state, waits for the local rows if the user has just switched warehouse, sends the request and
 * merges the result. Whether a loop still counts is decided by the identity of its runner in a
 * shared map, so stopping means removing the runner. The predicates at the end tell other code
 * whether an order still waits for such an answer.
 */
import type { CartProduct } from '#/order/lines/cartProduct';
import { clampSkuQuantitiesToRowsStockChange } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import {
  type CartChange,
  type CartState,
  type CartStore,
  getProductSkuQuantities,
  getWarehouseSkuRows,
  markPriceRequestsCompleted,
  markStorageRequestsCompleted,
  networkDataCacheKey,
  notifyStockAdjustment,
  productPriceScopeKey,
  revealProductInventory,
  unpricedProductIdsByWarehouseId,
  withEntry,
  withoutKeys,
} from './cartState';
import type { NetworkRefreshResult, ProductCartDataLoader } from './ProductCartDataLoader';

/** Keeps prices and stock of the cart's products current: one request for each warehouse at a time. */
export interface ProductCartRefresh {
  /** The selected warehouse, and those where quantities still lack a price. */
  refreshAllWarehouses(): void;
  /** What is under way no longer counts. */
  stop(warehouseId?: string): void;
}

/** A product in a warehouse that the user has just switched to; its stock is hidden until it is known. */
export interface WarehouseRefreshEntry {
  /** Never fails. */
  prepareSkuRows: Promise<unknown>;
  localRows: readonly SkuRow[];
  /**
   * While this is false, an answer doesn't reveal the stock from here.
   */
  displayDelayElapsed: boolean;
  /**
   * Left here for the owner of the entry, because an answer that comes before the delay is over
   * reveals nothing by itself.
   */
  result?: NetworkRefreshResult;
}

/**
 * The object is also the token of its loop: a loop is current only while the map holds this very
 * object.
 */
interface Runner {
  /** Asked for once more while it was busy. */
  rerun: boolean;
}

export function createProductCartRefresh(
  store: CartStore,
  loader: Pick<ProductCartDataLoader, 'refreshProductSkuRowsFromNetwork'>,
  switches: ReadonlyMap<string, WarehouseRefreshEntry>,
): ProductCartRefresh {
  const runners = new Map<string, Runner>();

  function refreshAllWarehouses(): void {
    const state = store.read();
    const { selectedWarehouseId, settings } = state;
    runWarehouseRefresh(selectedWarehouseId);
    if (!settings.multiWarehouseEnabled) return;
    for (const warehouseId of Object.keys(unpricedProductIdsByWarehouseId(state))) {
      if (warehouseId !== selectedWarehouseId) runWarehouseRefresh(warehouseId);
    }
  }

  // Calls during a running loop collapse into one further pass, however many there are. That pass
  // starts with an empty set of handled products, so it can retry those that failed.
  function runWarehouseRefresh(warehouseId: string): void {
    const running = runners.get(warehouseId);
    if (running) {
      running.rerun = true;
      return;
    }
    const runner: Runner = { rerun: false };
    const isCurrent = () => runners.get(warehouseId) === runner;
    // This must precede the call below, which checks isCurrent before its first await and would
    // otherwise end at once.
    runners.set(warehouseId, runner);
    void refreshProducts(warehouseId, isCurrent).finally(() => {
      // A stopped loop may already have a successor under the same warehouse, which it must
      // neither remove nor restart.
      if (!isCurrent()) return;
      runners.delete(warehouseId);
      if (runner.rerun) runWarehouseRefresh(warehouseId);
    });
  }

  async function refreshProducts(warehouseId: string, isCurrent: () => boolean): Promise<void> {
    const handled = new Set<string>();
    while (isCurrent()) {
      const productId = nextProductId(store.read(), warehouseId, handled);
      if (productId === undefined) return;
      // Noted before the request, whatever its outcome. A product whose request failed still needs
      // a refresh, and without this the loop would pick it again and again.
      handled.add(productId);
      await refreshProduct(productId, warehouseId, isCurrent);
    }
  }

  async function refreshProduct(
    productId: string,
    warehouseId: string,
    isRunning: () => boolean,
  ): Promise<void> {
    const scope = productPriceScopeKey(store.read(), productId, warehouseId);
    const entry = switches.get(scope);
    // Three things make an answer void: the loop was stopped, the product left the cart, or the
    // user switched to this warehouse anew, which puts another entry in the map.
    const isCurrent = () =>
      isRunning() &&
      store.read().selectedProductById[productId] !== undefined &&
      switches.get(scope) === entry;

    await entry?.prepareSkuRows;
    // Read again, since the product may have been changed or removed during the wait.
    const product = store.read().selectedProductById[productId];
    if (!product || !isCurrent()) return;
    // With the lost mark gone, isAnswerComing is true again while the request is under way. A
    // refusal keeps its mark.
    if (isRequestLost(store.read(), scope)) {
      store.change(state => ({ failedRequestsByScope: withoutKeys(state.failedRequestsByScope, [scope]) }));
    }
    const result = await loader.refreshProductSkuRowsFromNetwork(product, warehouseId, isCurrent);
    // The loader returns its result even if it no longer counts, so the check is repeated before
    // anything is stored.
    if (!isCurrent()) return;
    if (entry) entry.result = result;

    if (result.success && result.saleInfo) {
      store.networkData.set(networkDataCacheKey(store.read(), productId, warehouseId), {
        saleInfo: result.saleInfo,
        skuRows: result.rows,
      });
    }
    // The change is computed from the state at this moment, not from the one before the request,
    // so that input made meanwhile survives. The stock is revealed only on success, after the
    // display delay and if the warehouse is still the selected one.
    store.change(state => ({
      ...settledBy(state, product, warehouseId, scope, result),
      ...(result.success &&
        entry?.displayDelayElapsed &&
        warehouseId === state.selectedWarehouseId &&
        revealProductInventory(state, productId)),
    }));
  }

  return {
    refreshAllWarehouses,
    // Requests already sent are not aborted; their answers fail the isCurrent check. A pending
    // rerun is lost along with the runner.
    stop(warehouseId) {
      if (warehouseId === undefined) runners.clear();
      else runners.delete(warehouseId);
    },
  };
}

/** The one on screen goes first. */
function nextProductId(
  state: CartState,
  warehouseId: string,
  handled: ReadonlySet<string>,
): string | undefined {
  const isSelected = warehouseId === state.selectedWarehouseId;
  // In the other warehouses only products with unpriced quantities count; in the selected one all
  // that are not deferred.
  const unpriced = isSelected ? undefined : unpricedProductIdsByWarehouseId(state)[warehouseId];
  const candidates = Object.keys(state.selectedProductById).filter(
    productId =>
      !handled.has(productId) &&
      !state.deferredProductIds[productId] &&
      (isSelected || unpriced?.has(productId)) &&
      needsRefresh(state, productPriceScopeKey(state, productId, warehouseId)),
  );
  return candidates.includes(state.activeProductId) ? state.activeProductId : candidates[0];
}

/**
 * A price set by hand settles the price only, so the product is still asked for until its stock is
 * known.
 */
function needsRefresh(state: CartState, scope: string): boolean {
  return isPriceUnsettled(state, scope) || !state.storageRequestCompletedByScope[scope];
}

export function isPriceUnsettled(state: CartState, scope: string): boolean {
  return !state.manuallyEditedPriceProductIds[scope] && !state.priceRequestCompletedByScope[scope];
}

/**
 * Whether the order can't be saved before the server has told of this product, if only that it doesn't: something was
 * taken of it at a price and from a stock that the phone remembers.
 */
export function isAnswerAwaited(state: CartState, productId: string): boolean {
  const scope = productPriceScopeKey(state, productId);
  // Stock-in orders wait for the price alone, as stock doesn't limit them.
  const limitsStock = state.settings.orderType !== 'stock-in-order';
  const isUnsettled =
    isPriceUnsettled(state, scope) || (limitsStock && !state.storageRequestCompletedByScope[scope]);
  // A refusal ends the waiting although nothing was settled, else the order could never be saved.
  const isRefused = state.failedRequestsByScope[scope] === 'refused';
  if (!isUnsettled || isRefused || state.deferredProductIds[productId]) return false;
  const quantities = getProductSkuQuantities(state, productId);
  // Negative quantities count as well; zero and missing ones don't.
  return getWarehouseSkuRows(state, productId).some(({ key }) => (quantities[key] ?? 0) !== 0);
}

/** Whether such an answer is on its way, as far as the phone knows. */
export function isAnswerComing(state: CartState, productId: string): boolean {
  return isAnswerAwaited(state, productId) && !isRequestLost(state, productPriceScopeKey(state, productId));
}

function isRequestLost(state: CartState, scope: string): boolean {
  return state.failedRequestsByScope[scope] === 'lost';
}

function settledBy(
  state: CartState,
  product: CartProduct,
  warehouseId: string,
  scope: string,
  result: NetworkRefreshResult,
): CartChange {
  if (!result.success) {
    // Stock-in orders go on without the server's price; all others ask again.
    if (state.settings.orderType !== 'stock-in-order') {
      // A refusal sticks: if a later request merely gets lost, the scope stays refused and
      // isAnswerAwaited doesn't block the order again.
      const isRefused = result.isRefused || state.failedRequestsByScope[scope] === 'refused';
      const outcome = isRefused ? 'refused' : 'lost';
      return { failedRequestsByScope: withEntry(state.failedRequestsByScope, scope, outcome) };
    }
    return { ...markPriceRequestsCompleted(state, [scope]), ...markStorageRequestsCompleted(state, [scope]) };
  }
  // Only the first stock cuts quantities; what is entered after that is left alone by later
  // answers. A success without sale info settles the stock but leaves the price open.
  const isFirstStock = !state.storageRequestCompletedByScope[scope];
  return {
    ...(result.saleInfo && markPriceRequestsCompleted(state, [scope])),
    ...(isFirstStock && {
      ...(result.rows.length > 0 && withinStock(state, product, warehouseId)),
      ...markStorageRequestsCompleted(state, [scope]),
    }),
  };
}

/** Sales orders keep what was typed: the server decides when they are saved. */
function withinStock(state: CartState, product: CartProduct, warehouseId: string): CartChange {
  const { orderType, allowOversell, productConfig, includeOriginalQuantityInStockLimit } = state.settings;
  if (orderType === 'sales-order' || allowOversell) return {};
  // Works on the rows in the state, so the loader must have stored the new ones by now. With 5
  // entered and a stock of 3, the quantity becomes 3 and the notice follows.
  const { quantities, totalDelta } = clampSkuQuantitiesToRowsStockChange(
    getProductSkuQuantities(state, product.id),
    getWarehouseSkuRows(state, product.id, warehouseId),
    { includeOriginalQuantityInStockLimit, stockGroupConfig: productConfig },
  );
  if (totalDelta === 0) return {};
  return {
    quantities: { ...state.quantities, [product.id]: quantities },
    ...notifyStockAdjustment(state, product.productNo, false),
  };
}
