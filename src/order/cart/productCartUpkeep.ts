/*
 * Follows the cart's store and sets off whatever a change calls for. Changes are gathered into one
 * run of `follow`, which compares the state with that of its last run and then clears, binds,
 * loads or refreshes. What those steps write to the store leads to a further run, until nothing
 * differs any more. The first run has nothing to compare with, so it counts everything as changed
 * and starts the regular refresh. The function given back has to be called at the end, or the
 * timer and the subscription live on.
 */
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { CartProduct } from '#/order/lines/cartProduct';
import type { SqlRunner } from '#/order/lines/currencies';
import { buildWarehouseListSql } from '#/order/lines/productSql';
import type { SkuRow } from '#/order/lines/skuRow';
import { rowToWarehouse } from '#/order/lines/warehouseOption';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import {
  type CartChange,
  type CartState,
  type CartStore,
  emptiedCart,
  getProductSkuRows,
  getWarehouseSkuRows,
  priceContextKey,
  storageContextKey,
  withoutOutdatedMarks,
} from './cartState';
import type { ProductCartDataLoader } from './ProductCartDataLoader';
import {
  migrateSkuDiscountsByKey,
  migrateSkuQuantitiesByKey,
  migrateSkuServerLineIdsByKey,
  PRODUCT_REQUEST_RETRY_INTERVAL,
} from './productCartKeys';
import type { ProductCartRefresh } from './productCartRefresh';
import type { ProductCartWarehouseSelection } from './productCartWarehouseSelection';
import { bindSkuRowsToWarehouses, standardWarehouse } from './productCartWarehouses';

/**
 * The latest question for a product's rows; `rowLoads` keeps one for each product.
 */
interface RowLoad {
  warehouseId: string;
  /** What the product had when the load was through; absent while it runs. */
  rows?: readonly SkuRow[];
}

/**
 * What follows from changes of the cart and its order: warehouses, missing rows, prices and stock are fetched, and what
 * was settled for another customer or currency no longer counts. Answers with how to end it.
 */
export function startProductCartUpkeep(
  store: CartStore,
  loader: Pick<ProductCartDataLoader, 'loadProductSkuRows'>,
  refresh: ProductCartRefresh,
  selection: Pick<ProductCartWarehouseSelection, 'cancel' | 'isBringingRows'>,
  run: SqlRunner,
): () => void {
  const warehouseList = latestOnly();
  // Set when the last question for the list had no usable answer, so that the timer asks for it
  // again.
  let lacksWarehouseList = false;
  const rowLoads = new Map<string, RowLoad>();
  let followed: CartState | undefined;
  let isQueued = false;
  let hasEnded = false;
  let timer: ReturnType<typeof setInterval> | undefined;

  /** One operation may change the cart in several steps: what follows waits until it is through. */
  function queue(): void {
    if (isQueued) return;
    isQueued = true;
    void Promise.resolve().then(() => {
      // Reset before `follow` runs, because the changes that `follow` itself makes need a run of
      // their own.
      isQueued = false;
      // A run queued just before the end would otherwise set the timer again after it was cleared.
      if (!hasEnded) follow();
    });
  }

  function follow(): void {
    const former = followed;
    const state = store.read();
    // This is the state before the steps below write to the store, so their changes show up as
    // differences in the next run.
    followed = state;
    const hasChanged = (...values: ((state: CartState) => unknown)[]) =>
      !former || values.some(value => !Object.is(value(former), value(state)));

    const isOtherScope = hasChanged(inventoryScopeKey);
    if (isOtherScope) {
      store.networkData.clear();
      selection.cancel();
      // Nobody else would show the stock again.
      store.change({ inventoryHiddenByProductId: {} });
      // The first run has no former user, so a cart that is already filled stays. Only a change of
      // user empties it; another scope with the same user keeps the products and loads their rows
      // anew.
      if (former && former.settings.inventoryUserId !== state.settings.inventoryUserId) {
        store.change({ ...emptiedCart(), warehouses: [], selectedWarehouseId: '' });
      }
    }
    if (former) store.change(withoutOutdatedMarks(former, state));
    if (isOtherScope || hasChanged(isSalesOrder, isMultiWarehouse, configuredWarehouseId)) {
      void loadWarehouses();
    }
    // The list asked for above comes later. Its arrival changes `warehouses`, and the run after
    // that binds the rows.
    if (hasChanged(rowsOf, warehousesOf, configuredWarehouseId)) store.change(boundToWarehouses);
    if (isOtherScope || hasChanged(productsOf, activeProductOf, rowsOf, selectedWarehouseOf)) {
      loadMissingRows(isOtherScope);
    }

    const isOtherRefresh = hasChanged(
      priceContextKey,
      storageContextKey,
      isMultiWarehouse,
      allowOversell,
      productConfigOf,
      warehousesOf,
    );
    // The old interval is cleared before a new one is set, so that one runs at a time. A change of
    // products alone refreshes below without starting the interval over.
    if (isOtherRefresh) {
      refresh.stop();
      clearInterval(timer);
      timer = setInterval(refreshRegularly, PRODUCT_REQUEST_RETRY_INTERVAL);
    }
    if (isOtherRefresh || hasChanged(productsOf, deferredOf, selectedWarehouseOf)) {
      refresh.refreshAllWarehouses();
    }
  }

  function refreshRegularly(): void {
    if (lacksWarehouseList) void loadWarehouses();
    refresh.refreshAllWarehouses();
  }

  async function loadWarehouses(): Promise<void> {
    // Taken before the early return as well: when several warehouses are switched off during a
    // query, its late answer must not bring the list back.
    const isCurrent = warehouseList.next();
    lacksWarehouseList = false;
    const { inventoryUserId, multiWarehouseEnabled } = store.read().settings;
    if (!multiWarehouseEnabled) {
      // A fresh empty array would count as another list in `follow` and restart the refresh, so an
      // empty list is left as it is.
      store.change(({ warehouses }) => (warehouses.length > 0 ? { warehouses: [] } : {}));
      return;
    }
    const params = inventoryUserId === undefined ? {} : { inventoryUserId };
    // Without an answer the cart goes on with the warehouses that it has, and asks again later.
    const answer = await run(buildWarehouseListSql(inventoryUserId), params, {
      scene: 'order-product-cart-warehouses',
    }).catch(() => null);
    if (!isCurrent()) return;
    // No answer and an answer with `success: false` both count as failed, and the former list
    // stays. An empty list is a proper answer and replaces it.
    lacksWarehouseList = answer == null || (isRecord(answer) && answer.success === false);
    if (lacksWarehouseList) return;
    const warehouses = normalizeSqlRows(answer)
      .map(rowToWarehouse)
      .filter(({ id }) => id !== '');
    // The selection is worked out from the state at this moment, so a warehouse chosen while the
    // query ran is respected.
    store.change(state => ({
      warehouses,
      selectedWarehouseId: selectedAmong({ ...state, warehouses }),
    }));
  }

  function loadMissingRows(isOtherScope: boolean): void {
    const state = store.read();
    if (!state.settings.configLoaded) return;
    for (const product of Object.values(state.selectedProductById)) {
      // Of those that came with the order only the shown one may get more.
      if (state.deferredProductIds[product.id] && product.id !== state.activeProductId) continue;
      // In another scope rows are loaded even for products that have some, as those belong to the
      // former scope.
      if (isOtherScope || lacksRows(state, product.id)) void loadRows(product, state.selectedWarehouseId);
    }
  }

  function lacksRows(state: CartState, productId: string): boolean {
    const warehouseId = state.selectedWarehouseId;
    const rows = getProductSkuRows(state, productId);
    if (getWarehouseSkuRows(state, productId).length > 0) return false;
    // A product may have no rows at all: the same question would follow each answer.
    const load = rowLoads.get(productId);
    // Asked means that the load for this warehouse still runs, or that the product's rows are the
    // same array as when it ended. If warehouse 2 gave nothing, it isn't asked again until the
    // rows change; selecting warehouse 3 asks at once.
    const isAsked = load?.warehouseId === warehouseId && (load.rows === undefined || load.rows === rows);
    return !isAsked && !selection.isBringingRows(productId, warehouseId);
  }

  async function loadRows(product: CartProduct, warehouseId: string): Promise<void> {
    const load: RowLoad = { warehouseId };
    // A later load takes the place of this one, so a failure below removes the entry only while it
    // is still its own.
    rowLoads.set(product.id, load);
    try {
      // Handed to the loader because the product may be taken out of the cart while its rows are
      // on the way.
      const isInCart = () => store.read().selectedProductById[product.id] !== undefined;
      await loader.loadProductSkuRows(product, 0, false, warehouseId, {}, isInCart);
      load.rows = getProductSkuRows(store.read(), product.id);
    } catch {
      // The next change that finds the product without rows asks again.
      if (rowLoads.get(product.id) === load) rowLoads.delete(product.id);
    }
  }

  // Subscribed before the first run, so that the changes of that run are followed too.
  const unsubscribe = store.subscribe(queue);
  follow();
  return () => {
    hasEnded = true;
    unsubscribe();
    clearInterval(timer);
    warehouseList.cancel();
    selection.cancel();
    refresh.stop();
  };
}

/**
 * `hasChanged` compares what these give with `Object.is`. They must hand out values or objects
 * straight from the state: one that built a new array would differ in every run.
 */
const inventoryScopeKey = ({ settings }: CartState) => settings.inventoryScopeKey;
const isSalesOrder = ({ settings }: CartState) => settings.orderType === 'sales-order';
const isMultiWarehouse = ({ settings }: CartState) => settings.multiWarehouseEnabled;
const allowOversell = ({ settings }: CartState) => settings.allowOversell;
const productConfigOf = ({ settings }: CartState) => settings.productConfig;
const configuredWarehouseId = ({ settings }: CartState) => settings.defaultWarehouseId;
const warehousesOf = ({ warehouses }: CartState) => warehouses;
const rowsOf = ({ rows }: CartState) => rows;
const productsOf = ({ selectedProductById }: CartState) => selectedProductById;
const activeProductOf = ({ activeProductId }: CartState) => activeProductId;
const deferredOf = ({ deferredProductIds }: CartState) => deferredProductIds;
const selectedWarehouseOf = ({ selectedWarehouseId }: CartState) => selectedWarehouseId;

/** The selection after the list has come: the user's own stays where it is possible. */
function selectedAmong(state: CartState): string {
  const { warehouses, selectedWarehouseId: selected, settings } = state;
  const { inventoryUserId, editingSalesOrder, context } = settings;
  const candidate = standardWarehouse(warehouses)?.id;
  const isListed = warehouses.some(({ id }) => id === selected);
  if (inventoryUserId === undefined) {
    // The configured default doesn't count as the user's choice. With warehouses 1, 2 and 3
    // listed, 1 configured and 2 the standard one, a selected 1 becomes 2, while a selected 3
    // stays.
    const isOwnChoice = isListed && selected !== '' && selected !== settings.defaultWarehouseId;
    return isOwnChoice ? selected : (candidate ?? selected);
  }
  if (selected === '') return candidate ?? '';
  // A warehouse that is no longer listed stays selected while the edited order has saved lines in
  // it.
  const hasSavedLines =
    editingSalesOrder && context.editableSalesOrderItems?.some(line => line.warehouseId === selected);
  // The user has to choose again, rather than sell from another warehouse unawares.
  return isListed || hasSavedLines ? selected : '';
}

/** Rows that came without a warehouse get one, and what is entered under them moves along. */
function boundToWarehouses(state: CartState): CartChange {
  const { settings, warehouses, selectedWarehouseId: selected } = state;
  if (!settings.multiWarehouseEnabled || warehouses.length === 0) return {};
  const bound = bindSkuRowsToWarehouses(state.rows, warehouses);
  // Nothing left to bind means no change, which ends the chain: the new rows set off one more run,
  // and that one finds them bound.
  if (!bound) return {};
  const { rows, renames, firstWarehouse } = bound;
  // An empty selection, the configured default and the standard warehouse may be replaced; any
  // other was chosen on purpose and stays.
  const isNoChoice =
    selected === '' ||
    selected === settings.defaultWarehouseId ||
    selected === standardWarehouse(warehouses)?.id;
  // Everything stored under SKU keys has to move in the same change as the rows. An entry left
  // under an old key would find no row, and its quantity would be missing from the order's lines.
  return {
    rows,
    quantities: migrateSkuQuantitiesByKey(state.quantities, renames),
    selectedSkuPricesByProductId: migrateSkuDiscountsByKey(state.selectedSkuPricesByProductId, renames),
    selectedSkuDiscountsByProductId: migrateSkuDiscountsByKey(state.selectedSkuDiscountsByProductId, renames),
    serverLineIdBySkuKeyByProductId: migrateSkuServerLineIdsByKey(
      state.serverLineIdBySkuKeyByProductId,
      renames,
    ),
    ...(isNoChoice && { selectedWarehouseId: firstWarehouse.id }),
  };
}
