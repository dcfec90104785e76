import { createStore } from 'zustand/vanilla';
import type { CartProduct } from '#/order/lines/cartProduct';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { SaleInfo } from '#/order/lines/saleInfo';
import type { ReturnAvailability } from '#/order/lines/salesOrderReturnConfig';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuQuantities } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import { skuRowsForWarehouse } from '#/order/lines/skuRows';
import type { WarehouseOption } from '#/order/lines/warehouseOption';
import { oncePerObject } from '#/utils/oncePerObject';
import { type CartSettings, reuseCartSettings } from './cartSettings';
import type { StockAdjustmentNotice } from './OrderProductCart';
import { productIdOfScopeKey, productNetworkDataCacheKey, productWarehouseScopeKey } from './productCartKeys';
import { selectedWarehouseFallback, standardWarehouse } from './productCartWarehouses';
import type { OrderSaleHistoryResult } from './saleHistory';

/**
 * What the cart knows. Never changed in place: what is the same object is the same data, and only its readers redraw.
 * "Scope" is a product in a warehouse, by `productPriceScopeKey`. Maps are plain objects on purpose: products then
 * stand in the order of their numbers, and so do the order's lines.
 */
export interface CartState {
  settings: CartSettings;
  warehouses: WarehouseOption[];
  selectedWarehouseId: string;
  activeProductId: string;
  selectedProductById: Record<string, CartProduct>;
  /** Of every warehouse. */
  rows: Record<string, SkuRow[]>;
  quantities: Record<string, SkuQuantities>;
  /** Keys of products in warehouses, in the order in which they got their first quantity. */
  blockOrder: readonly string[];
  /** Of a stock-in's products only once they are opened: the lines of one may name several currencies. */
  saleInfoByScope: Record<string, SaleInfo>;
  selectedSkuPricesByProductId: Record<string, Record<SkuKey, number>>;
  selectedSkuDiscountsByProductId: Record<string, Record<SkuKey, number>>;
  serverLineIdBySkuKeyByProductId: Record<string, Record<SkuKey, string>>;
  /** See `OrderProductCart`. */
  orderLines: Readonly<Record<string, OrderItem>>;
  /** Where a product has such a list, the cart shows these rows only. */
  orderItemSkuKeysByProductId: Record<string, readonly SkuKey[]>;
  /** By scope. */
  selectedReturnAvailabilityByProductWarehouse: Record<string, ReturnAvailability>;
  /** By product; by scope in return orders. */
  selectedProductRemarksByProductId: Record<string, string>;
  priceRequestCompletedByScope: Marks;
  storageRequestCompletedByScope: Marks;
  /**
   * Those that brought neither price nor stock; they are sent again. Nobody waits for what the server has refused; what
   * got no answer is here until the next try.
   */
  failedRequestsByScope: Record<string, 'refused' | 'lost'>;
  /** Scopes whose price no answer of the server may replace. */
  manuallyEditedPriceProductIds: Marks;
  /** Restored from the order and not opened since: the server isn't asked about them. */
  deferredProductIds: Marks;
  inventoryHiddenByProductId: Marks;
  stockAdjustmentNotice: StockAdjustmentNotice | null;
  /** So that no two notices are alike. */
  stockAdjustmentCount: number;
  changeVersion: number;
  /** First pages, each under a key of the customer's context and the product. */
  saleHistories: Record<string, OrderSaleHistoryResult>;
}

export type Marks = Record<string, true>;

export interface CachedNetworkData {
  saleInfo: SaleInfo;
  skuRows: SkuRow[];
}

export type CartChange = Partial<CartState>;

export interface CartStore {
  /** The newest state: after a wait, ask again. */
  read(): CartState;
  /** One step for all who look on. */
  change(update: CartChange | ((state: CartState) => CartChange)): void;
  configure(settings: CartSettings): void;
  subscribe(listener: (state: CartState, former: CartState) => void): () => void;
  /** What the server last answered, by `networkDataCacheKey`. */
  networkData: Map<string, CachedNetworkData>;
}

const emptyContents = {
  activeProductId: '',
  selectedProductById: {},
  rows: {},
  quantities: {},
  blockOrder: [],
  saleInfoByScope: {},
  selectedSkuPricesByProductId: {},
  selectedSkuDiscountsByProductId: {},
  serverLineIdBySkuKeyByProductId: {},
  orderLines: {},
  orderItemSkuKeysByProductId: {},
  selectedReturnAvailabilityByProductWarehouse: {},
  selectedProductRemarksByProductId: {},
  priceRequestCompletedByScope: {},
  storageRequestCompletedByScope: {},
  failedRequestsByScope: {},
  manuallyEditedPriceProductIds: {},
  deferredProductIds: {},
  inventoryHiddenByProductId: {},
  stockAdjustmentNotice: null,
} satisfies CartChange;

export function createCartStore(settings: CartSettings): CartStore {
  const store = createStore<CartState>(() => ({
    ...emptyContents,
    settings,
    warehouses: [],
    selectedWarehouseId: settings.inventoryUserId === undefined ? settings.defaultWarehouseId : '',
    stockAdjustmentCount: 0,
    changeVersion: 0,
    saleHistories: {},
  }));

  function change(update: CartChange | ((state: CartState) => CartChange)): void {
    const former = store.getState();
    const patch = typeof update === 'function' ? update(former) : update;
    const fields = Object.keys(patch) as (keyof CartState)[];
    if (fields.every(field => Object.is(patch[field], former[field]))) return;
    const next = { ...former, ...patch };
    if (next.quantities !== former.quantities) next.blockOrder = blockOrderAfter(next);
    if (next.selectedProductById !== former.selectedProductById) Object.assign(next, withoutLostScopes(next));
    store.setState(next, true);
  }

  return {
    read: store.getState,
    change,
    configure: next =>
      change(state => {
        const settings = reuseCartSettings(state.settings, next);
        if (settings === state.settings) return {};
        return { settings, ...withoutOutdatedMarks(state, { ...state, settings }) };
      }),
    subscribe: store.subscribe,
    networkData: new Map(),
  };
}

/** Warehouses, the number of changes, sale histories and the server's answers stay. */
export function emptiedCart(): CartChange {
  return emptyContents;
}

// What is asked of a state. A warehouse that isn't given is the selected one.

export function productPriceScopeKey(
  state: CartState,
  productId: string,
  warehouseId = state.selectedWarehouseId,
): string {
  return productWarehouseScopeKey(productId, warehouseId, state.settings.multiWarehouseEnabled);
}

export function getProductSkuRows(state: CartState, productId: string): SkuRow[] {
  return state.rows[productId] ?? noRows;
}

export function getWarehouseSkuRows(
  state: CartState,
  productId: string,
  warehouseId = state.selectedWarehouseId,
): SkuRow[] {
  const rows = getProductSkuRows(state, productId);
  return skuRowsForWarehouse(rows, warehouseId, state.settings.multiWarehouseEnabled);
}

/**
 * The rows that the cart shows. A stock-in may hold a product in several currencies or of several suppliers, and what the
 * user changes about the product is meant for those on screen.
 */
export function getShownSkuRows(state: CartState, productId: string): SkuRow[] {
  const rows = getWarehouseSkuRows(state, productId);
  const keys = state.orderItemSkuKeysByProductId[productId];
  if (!keys) return rows;
  const shown = new Set(keys);
  return rows.filter(({ key }) => shown.has(key));
}

export function getProductSkuQuantities(state: CartState, productId: string): SkuQuantities {
  return state.quantities[productId] ?? noQuantities;
}

export function getReturnAvailability(
  state: CartState,
  productId: string,
  warehouseId?: string,
): ReturnAvailability {
  const scope = productPriceScopeKey(state, productId, warehouseId);
  return (
    state.selectedReturnAvailabilityByProductWarehouse[scope] ?? state.settings.defaultReturnAvailability
  );
}

/** Undefined where none was written; an empty one counts. */
export function getProductRemark(
  state: CartState,
  productId: string,
  warehouseId?: string,
): string | undefined {
  return state.selectedProductRemarksByProductId[productRemarkKey(state, productId, warehouseId)];
}

export function productRemarkKey(state: CartState, productId: string, warehouseId?: string): string {
  return state.settings.orderType === 'return-order'
    ? productPriceScopeKey(state, productId, warehouseId)
    : productId;
}

/** Null while none is selected. */
export function selectedWarehouse(state: CartState): WarehouseOption | null {
  const { selectedWarehouseId: id, warehouses, settings } = state;
  const warehouse = selectedWarehouseFallback(id, warehouses);
  if (!warehouse || !settings.editingSalesOrder || warehouses.some(listed => listed.id === id)) {
    return warehouse;
  }
  // Only the saved lines know the name of a warehouse that the user may not choose.
  const line = settings.context.editableSalesOrderItems?.find(({ warehouseId }) => warehouseId === id);
  return {
    ...warehouse,
    warehouseNo: line?.warehouseNo || warehouse.warehouseNo,
    warehouseName: line?.warehouseName || warehouse.warehouseName,
  };
}

/** A stock-in's product that the cart has shown: from then on it is bought of one supplier in one currency. */
export function isPurchaseOpened(state: CartState, productId: string): boolean {
  return (
    state.settings.orderType === 'stock-in-order' &&
    state.saleInfoByScope[productPriceScopeKey(state, productId)] !== undefined
  );
}

/** May be empty. */
export function defaultWarehouseId({ warehouses, settings }: CartState): string {
  const listed = standardWarehouse(warehouses);
  if (listed) return listed.id;
  return settings.inventoryUserId === undefined ? settings.defaultWarehouseId : '';
}

/** The warehouse that new rows carry: none where the company runs one, like the rows of the database. */
export function skuRowWarehouse(state: CartState, warehouseId: string): WarehouseOption | null {
  return state.settings.multiWarehouseEnabled
    ? selectedWarehouseFallback(warehouseId, state.warehouses)
    : null;
}

/** A warehouse that the user may not choose stays open for the lines that the saved order has there. */
export function isEditableSalesOrderWarehouse(
  state: CartState,
  productId: string,
  warehouseId: string,
): boolean {
  const { editingSalesOrder, context } = state.settings;
  return (
    editingSalesOrder &&
    context.editableSalesOrderItems?.some(
      line => line.productId === productId && line.warehouseId === warehouseId,
    ) === true
  );
}

/**
 * Products whose quantities still lack a price, by warehouse. An order line needs one, so the cart can't be left
 * before.
 */
export function unpricedProductIdsByWarehouseId(state: CartState): Record<string, ReadonlySet<string>> {
  const unpriced: Record<string, Set<string>> = {};
  if (!state.settings.pricesBySku) return unpriced;
  for (const [productId, quantities] of Object.entries(state.quantities)) {
    const prices = state.selectedSkuPricesByProductId[productId];
    for (const id of unpricedWarehouseIds(quantities, getProductSkuRows(state, productId), prices)) {
      unpriced[id] ??= new Set();
      unpriced[id]?.add(productId);
    }
  }
  return unpriced;
}

/** Prices that were settled under another key have to be asked for again. */
export function priceContextKey({ settings, selectedWarehouseId }: CartState): string {
  const { context, orderType } = settings;
  return contextKey([
    orderType,
    context.clientId,
    context.currencyId,
    context.basicId,
    context.countryId,
    context.orderDate,
    context.excludeSaleOrderIds,
    context.flow,
    context.clientDiscount,
    context.clientTypeId,
    ...(orderType === 'stock-in-order' ? [context.supplierId, context.supplierName] : []),
    warehouseOfContext(settings, selectedWarehouseId),
  ]);
}

export function storageContextKey({ settings, selectedWarehouseId }: CartState): string {
  const { context, orderType, inventoryScopeKey } = settings;
  return contextKey([
    inventoryScopeKey,
    orderType,
    context.basicId,
    context.countryId,
    context.orderDate,
    context.excludeSaleOrderIds,
    context.flow,
    warehouseOfContext(settings, selectedWarehouseId),
  ]);
}

/** What was settled for another customer, currency or warehouse no longer counts. */
export function withoutOutdatedMarks(former: CartState, next: CartState): CartChange {
  const isOtherPrice = priceContextKey(former) !== priceContextKey(next);
  const isOtherStock = storageContextKey(former) !== storageContextKey(next);
  return {
    ...(isOtherPrice && { priceRequestCompletedByScope: {} }),
    ...(isOtherStock && { storageRequestCompletedByScope: {} }),
    ...((isOtherPrice || isOtherStock) && { failedRequestsByScope: {} }),
  };
}

export function networkDataCacheKey(state: CartState, productId: string, warehouseId: string): string {
  return productNetworkDataCacheKey(productId, warehouseId, priceContextKey(state), storageContextKey(state));
}

// Changes that many steps are made of, to be spread into one.

export function markCartChanged({ changeVersion }: CartState): CartChange {
  return { changeVersion: changeVersion + 1 };
}

export function notifyStockAdjustment(
  state: CartState,
  productNo: string,
  isManySizeInfo: boolean,
): CartChange {
  const requestKey = state.stockAdjustmentCount + 1;
  return {
    stockAdjustmentCount: requestKey,
    stockAdjustmentNotice: { productNo, requestKey, isManySizeInfo },
  };
}

export function revealProductInventory(state: CartState, productId: string): CartChange {
  return { inventoryHiddenByProductId: withoutKeys(state.inventoryHiddenByProductId, [productId]) };
}

export function markPriceRequestsCompleted(state: CartState, scopes: readonly string[]): CartChange {
  return { priceRequestCompletedByScope: marked(state.priceRequestCompletedByScope, scopes) };
}

export function markStorageRequestsCompleted(state: CartState, scopes: readonly string[]): CartChange {
  return { storageRequestCompletedByScope: marked(state.storageRequestCompletedByScope, scopes) };
}

/** Price and stock are asked for anew; a price by hand stays where `keepManualPrice` says so. */
export function invalidateProductRequests(
  state: CartState,
  productId: string,
  warehouseId?: string,
  keepManualPrice = false,
): CartChange {
  const scopes = [productPriceScopeKey(state, productId, warehouseId)];
  return {
    priceRequestCompletedByScope: withoutKeys(state.priceRequestCompletedByScope, scopes),
    storageRequestCompletedByScope: withoutKeys(state.storageRequestCompletedByScope, scopes),
    failedRequestsByScope: withoutKeys(state.failedRequestsByScope, scopes),
    ...(!keepManualPrice && {
      manuallyEditedPriceProductIds: withoutKeys(state.manuallyEditedPriceProductIds, scopes),
    }),
  };
}

// Maps that stay the same object when nothing in them changes.

export function marked(marks: Marks, keys: readonly string[]): Marks {
  const added = keys.filter(key => !marks[key]);
  if (added.length === 0) return marks;
  return { ...marks, ...Object.fromEntries(added.map(key => [key, true as const])) };
}

export function withEntry<Value>(
  map: Record<string, Value>,
  key: string,
  value: Value,
): Record<string, Value> {
  return Object.hasOwn(map, key) && Object.is(map[key], value) ? map : { ...map, [key]: value };
}

export function withoutKeys<Value>(
  map: Record<string, Value>,
  keys: Iterable<string>,
): Record<string, Value> {
  const removed = [...keys].filter(key => Object.hasOwn(map, key));
  if (removed.length === 0) return map;
  const kept = { ...map };
  for (const key of removed) delete kept[key];
  return kept;
}

/** Lays entries over those that a product has: its prices, discounts or line ids by SKU key. */
export function withSkuEntries<Value>(
  map: Record<string, Record<SkuKey, Value>>,
  productId: string,
  entries: Record<SkuKey, Value>,
): Record<string, Record<SkuKey, Value>> {
  const held = map[productId];
  const changes = Object.entries(entries).some(
    ([key, value]) => !held || !Object.hasOwn(held, key) || !Object.is(held[key], value),
  );
  return changes ? { ...map, [productId]: { ...held, ...entries } } : map;
}

/** Worked out once for each list: a product may have more than a thousand rows. */
export const skuRowsByKey = oncePerObject(
  (rows: readonly SkuRow[]): ReadonlyMap<SkuKey, SkuRow> => new Map(rows.map(row => [row.key, row])),
);

const noRows: SkuRow[] = [];
const noQuantities: SkuQuantities = {};

function contextKey(values: readonly unknown[]): string {
  return values.map(value => value ?? '').join('|');
}

/** Sales orders ask for all warehouses at once. */
function warehouseOfContext(settings: CartSettings, selectedWarehouseId: string): string {
  return settings.multiWarehouseEnabled && settings.orderType !== 'sales-order' ? selectedWarehouseId : '';
}

const filledWarehouseIds = ofUnchangedProducts((quantities, rows) =>
  warehouseIdsOf(rows, quantities, key => quantities[key] !== 0),
);

const unpricedWarehouseIds = ofUnchangedProducts((quantities, rows, prices) =>
  warehouseIdsOf(rows, quantities, key => quantities[key] !== 0 && prices?.[key] === undefined),
);

type OfProduct<Value> = (
  quantities: SkuQuantities,
  rows: readonly SkuRow[],
  prices?: Record<SkuKey, number>,
) => Value;

/** Each change asks for all products, and touches one of them. */
function ofUnchangedProducts<Value>(compute: OfProduct<Value>): OfProduct<Value> {
  const known = new WeakMap<SkuQuantities, { given: unknown[]; value: Value }>();
  return (quantities, rows, prices) => {
    const last = known.get(quantities);
    if (last && last.given[0] === rows && last.given[1] === prices) return last.value;
    const value = compute(quantities, rows, prices);
    known.set(quantities, { given: [rows, prices], value });
    return value;
  };
}

function warehouseIdsOf(
  rows: readonly SkuRow[],
  quantities: SkuQuantities,
  counts: (key: SkuKey) => boolean,
): ReadonlySet<string> {
  const index = skuRowsByKey(rows);
  const ids = new Set<string>();
  for (const key of Object.keys(quantities)) {
    const row = counts(key) ? index.get(key) : undefined;
    if (row) ids.add(row.warehouseId);
  }
  return ids;
}

function blockOrderAfter({ rows, quantities, blockOrder }: CartState): readonly string[] {
  const filled = new Set<string>();
  for (const [productId, ofProduct] of Object.entries(quantities)) {
    for (const warehouseId of filledWarehouseIds(ofProduct, rows[productId] ?? noRows)) {
      filled.add(JSON.stringify([productId, warehouseId]));
    }
  }
  const kept = blockOrder.filter(block => filled.has(block));
  if (kept.length === blockOrder.length && kept.length === filled.size) return blockOrder;
  return [...new Set([...kept, ...filled])];
}

/** What was settled for a product that has left the cart doesn't count when it comes back. */
function withoutLostScopes(state: CartState): CartChange {
  const kept = <Mark>(marks: Record<string, Mark>) =>
    withoutKeys(
      marks,
      Object.keys(marks).filter(scope => !state.selectedProductById[productIdOfScopeKey(scope)]),
    );
  return {
    priceRequestCompletedByScope: kept(state.priceRequestCompletedByScope),
    storageRequestCompletedByScope: kept(state.storageRequestCompletedByScope),
    failedRequestsByScope: kept(state.failedRequestsByScope),
    manuallyEditedPriceProductIds: kept(state.manuallyEditedPriceProductIds),
  };
}
