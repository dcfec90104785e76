/*
 * Reads a cart's products, SKU rows, prices, stock and sale history from the local database and
 * the network, and writes them into the cart store. Local statements go through one query helper,
 * and reads that depend on the inventory scope are thrown away if that scope changed while they
 * ran. Loaded rows pass through the add rules into the store, whereas a network refresh yields a
 * result that is applied at once or left to the caller. Since the cart can change during an await,
 * callers pass a check or an abort signal that is asked again before loaded rows are stored.
 */
import { reuseUnchanged } from '#/config/configPaths';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { type CartProduct, rowToProduct } from '#/order/lines/cartProduct';
import {
  buildColorSizeSortQuery,
  colorSizeSortRanks,
  sortRowsByColorSizeRanks,
} from '#/order/lines/colorSizeOrder';
import type { SqlRunner } from '#/order/lines/currencies';
import { productListPriceSqlField, textValue } from '#/order/lines/orderValueHelpers';
import {
  buildProductByIdSql,
  buildProductByNoSql,
  buildProductIdsByNosSql,
  buildProductLockVersionSql,
  buildProductSkuRowsSql,
  type SqlStatement,
} from '#/order/lines/productSql';
import { networkProductToSaleInfo, stockInPriceInfo } from '#/order/lines/saleInfo';
import type { SkuRow } from '#/order/lines/skuRow';
import { networkStorageRowToSqlRow, normalizeSkuRows } from '#/order/lines/skuRows';
import { fetchStockInProductPrice } from '#/order/lines/stockInProductPrice';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import {
  type CartState,
  type CartStore,
  isEditableSalesOrderWarehouse,
  skuRowWarehouse,
  withEntry,
} from './cartState';
import { sortIndexesOf } from './loadedSkuRows';
import { applyNetworkRefresh } from './networkRefresh';
import type { CartAddProductOptions } from './OrderProductCart';
import { OrderProductCartQueryInvalidatedError, throwIfCancelled } from './orderProductCartErrors';
import { fetchOrderProductStorage, type OrderProductStorageResult } from './orderProductStorage';
import { fetchProductSaleHistoryInitial, orderSaleHistoryCacheKey } from './orderSaleHistoryApi';
import type { NetworkRefreshResult, ProductCartDataLoader } from './ProductCartDataLoader';
import { addProductRows } from './productAddRules';
import { buildProductFitSql, type ProductFit, parseProductFit } from './productFit';
import type { OrderSaleHistoryResult } from './saleHistory';
import { createSaleStoragePriceLog } from './saleStoragePriceLog';
import { stockInSupplier } from './stockInSupplier';

/**
 * Long lists of product numbers are split by this: 2000 distinct numbers become statements of 900,
 * 900 and 200.
 */
const NUMBERS_PER_STATEMENT = 900;

/**
 * Shared by the failed refreshes, so it must be copied and not changed; fetchSalePriceAndStock
 * spreads it to add its flag.
 */
const refused: NetworkRefreshResult = { success: false, rows: [] };

/** Reads for one cart, and brings into it what was read. */
export function createProductCartDataLoader(store: CartStore, run: SqlRunner): ProductCartDataLoader {
  /** By key, whether the answer is still wanted. */
  const historyRequests = new Map<string, () => boolean>();
  // Each load is an object of its own, so two loads of the same product and warehouse count apart,
  // and the end of one doesn't hide the other.
  const rowLoads = new Set<{ productId: string; warehouseId: string }>();

  async function query({ sql, params }: SqlStatement, scene: string) {
    const answer = await run(sql, params, { scene });
    // A runner can report failure in its answer instead of throwing; without this test the failure
    // would be read as rows.
    if (isRecord(answer) && answer.success === false) throw new Error(t('Data error'));
    return normalizeSqlRows(answer);
  }

  /** Rows that were read for another user or another configuration are void. */
  async function queryInScope(statement: SqlStatement, scene: string) {
    // The key is taken before the read and compared after it, as the user or the configuration may
    // change in between.
    const { inventoryScopeKey } = store.read().settings;
    const rows = await query(statement, scene);
    if (store.read().settings.inventoryScopeKey !== inventoryScopeKey) {
      throw new OrderProductCartQueryInvalidatedError();
    }
    return rows;
  }

  async function loadLocalProductSkuRows(product: CartProduct, warehouseId: string): Promise<SkuRow[]> {
    const state = store.read();
    const { multiWarehouseEnabled, productConfig } = state.settings;
    if (!canLoadProductWarehouse(state, product.id, warehouseId)) {
      throw new Error(t('no_warehouse_permission'));
    }
    const rows = await queryInScope(
      buildProductSkuRowsSql(
        product.id,
        multiWarehouseEnabled,
        warehouseId,
        productConfig,
        inventoryUserOf(state, product.id, warehouseId),
      ),
      'order-product-cart-sku',
    );
    return normalizeSkuRows(product, rows, skuRowWarehouse(state, warehouseId));
  }

  /** A product without a readable pack is sold by the piece. */
  async function loadProductFit(productId: string): Promise<ProductFit | undefined> {
    // The failure is caught here because Promise.all in loadProductSkuRows would otherwise reject,
    // and the SKU rows would be lost with it.
    const rows = await query(buildProductFitSql(productId), 'order-product-cart-product-fit').catch(() => []);
    return parseProductFit(rows[0]?.fit);
  }

  // Reads the rows, lets addProductRows work out the cart change together with the quantity,
  // stores it and then tells the barcode callbacks about it. It rejects without touching the cart
  // when it is cancelled or no longer current.
  async function loadProductSkuRows(
    product: CartProduct,
    quantity = 0,
    replace = false,
    warehouseId = store.read().selectedWarehouseId,
    options: CartAddProductOptions = {},
    isCurrent: () => boolean = () => true,
  ): Promise<SkuRow[]> {
    throwIfCancelled(options.signal);
    // The pack is read only where a barcode stands for a whole product or color; otherwise fit
    // stays undefined.
    const isPack = options.barcodeTarget === 'product' || options.barcodeTarget === 'color';
    const load = { productId: product.id, warehouseId };
    rowLoads.add(load);
    const [storedRows, fit] = await Promise.all([
      loadLocalProductSkuRows(product, warehouseId),
      isPack ? loadProductFit(product.id) : undefined,
    ]).finally(() => rowLoads.delete(load));
    throwIfCancelled(options.signal);
    if (!isCurrent()) throw new OrderProductCartQueryInvalidatedError();

    const add = { product, warehouseId, quantity, replace, options, storedRows, fit };
    // No await stands between reading the state and storing the change, so no other edit can be
    // lost between the two.
    const { change, rows, message, needsManualQuantity } = addProductRows(store.read(), add);
    store.change(change);
    if (message !== undefined) options.onBarcodeQuantityUnavailable?.(message);
    if (needsManualQuantity) options.onBarcodeManualQuantityRequired?.();
    return rows;
  }

  async function sortNetworkSkuRows(rows: SkuRow[]): Promise<SkuRow[]> {
    const idsOf = (field: 'colorId' | 'sizeId') => rows.map(row => row[field]).filter(id => id !== '');
    const statement = buildColorSizeSortQuery(idsOf('colorId'), idsOf('sizeId'));
    if (statement.sql === '') return rows;
    const ranks = colorSizeSortRanks(await query(statement, 'order-product-cart-specification-sort'));
    const ranked = rows.map(row => ({
      ...row,
      ...sortIndexesOf({
        ...row,
        colorSortIndex: ranks.colors.get(row.colorId),
        sizeSortIndex: ranks.sizes.get(row.sizeId),
      }),
    }));
    return sortRowsByColorSizeRanks(ranked, ranks);
  }

  // A purchase refresh brings a price only, for the supplier and currency of this product; the
  // empty rows say nothing of stock.
  async function fetchPurchasePrice(product: CartProduct): Promise<NetworkRefreshResult> {
    const supplier = stockInSupplier(store.read().settings.context, product);
    const { ok, price } = await fetchStockInProductPrice({
      productId: product.id,
      supplierId: supplier.supplierId,
      currencyId: supplier.supplierCurrencyId,
    });
    // Without a price on file it is 0, as for a scanned code: the sale price would be a guess.
    return ok ? { success: true, rows: [], saleInfo: stockInPriceInfo(price ?? 0) } : refused;
  }

  // Asks the server for price, stock and sale history in one call. It stores only the history
  // itself; price and rows go back in the result, and a failed fetch becomes a refused result
  // instead of an exception.
  async function fetchSalePriceAndStock(
    product: CartProduct,
    warehouseId: string,
    isCurrent: () => boolean,
    purpose: string,
  ): Promise<NetworkRefreshResult> {
    const state = store.read();
    const { context, orderType, multiWarehouseEnabled } = state.settings;
    const warehouse = skuRowWarehouse(state, warehouseId);
    const log =
      orderType === 'sales-order' ? createSaleStoragePriceLog(product.id, warehouseId, purpose) : undefined;
    // Declared outside the try because the lost flag and the log need the answer even when turning
    // it into rows has failed.
    let answer: OrderProductStorageResult | undefined;
    let result = refused;
    try {
      answer = await fetchOrderProductStorage(
        product.id,
        { ...context, multiWarehouseEnabled, warehouseId },
        { onRequest: log?.start },
      );
      if (answer.ok && answer.product) {
        const sqlRows = answer.rows.map(row => networkStorageRowToSqlRow(row, warehouse));
        const rows = await sortNetworkSkuRows(normalizeSkuRows(product, sqlRows, warehouse));
        const saleInfo = networkProductToSaleInfo(product, answer.product, context, answer.priceInfo);
        result = { success: true, rows, saleInfo, saleHistory: answer.saleHistory };
      }
    } catch {
      // An answer that can't be used counts as none: it is asked for again.
    }
    // isRefused is false only where the answer is marked as lost.
    if (!result.success) result = { ...refused, isRefused: answer?.isLost !== true };
    const price = result.saleInfo?.price;
    // A price of 0 still makes a selection, since only undefined counts as no price; such a
    // refresh is logged as completed if it is still current.
    const selection = price === undefined ? undefined : { price, source: 'api' as const };
    if (!isCurrent()) log?.finish(answer, undefined, 'discarded');
    else log?.finish(answer, selection, selection || answer?.ok ? 'completed' : 'failed');
    if (result.saleHistory) {
      // Filed under the context that was read before the call and not the present one, so a late
      // answer can't land under the key of a newer context.
      keepSaleHistory(orderSaleHistoryCacheKey(product.id, context), result.saleHistory);
    }
    return result;
  }

  /** Views begin anew with another object, and forget the pages that they had loaded. */
  function keepSaleHistory(key: string, history: OrderSaleHistoryResult): void {
    store.change(({ saleHistories }) => ({
      saleHistories: withEntry(
        saleHistories,
        key,
        reuseUnchanged(saleHistories[key], history) as OrderSaleHistoryResult,
      ),
    }));
  }

  function applyProductNetworkRefresh(
    product: CartProduct,
    warehouseId: string,
    result: NetworkRefreshResult,
  ): void {
    store.change(state => applyNetworkRefresh(state, product, warehouseId, result));
  }

  const getProductSaleHistory = (productId: string) => {
    const { saleHistories, settings } = store.read();
    return saleHistories[orderSaleHistoryCacheKey(productId, settings.context)];
  };

  return {
    loadLocalProductSkuRows,
    loadProductSkuRows,
    isLoadingRows: (productId, warehouseId) =>
      [...rowLoads].some(load => load.productId === productId && load.warehouseId === warehouseId),
    applyProductNetworkRefresh,
    getProductSaleHistory,
    canLoadProductWarehouse: (productId, warehouseId) =>
      canLoadProductWarehouse(store.read(), productId, warehouseId),

    async getProductById(productId, warehouseId = store.read().selectedWarehouseId) {
      const id = trimmedText(productId);
      if (id === '') return null;
      const state = store.read();
      const rows = await queryInScope(
        buildProductByIdSql(
          id,
          productListPriceSqlField(),
          warehouseId,
          inventoryUserOf(state, id, warehouseId),
          state.settings.multiWarehouseEnabled,
        ),
        'order-product-cart-product-by-id',
      );
      // The id must match exactly; a row with another id counts as not found.
      return rows.map(rowToProduct).find(product => product.id === id) ?? null;
    },

    async getProductByNo(productNo, warehouseId = store.read().selectedWarehouseId) {
      const no = trimmedText(productNo);
      if (no === '') return null;
      // The product id isn't known yet, so the exception that inventoryUserOf makes for lines of a
      // saved order can't be asked for here.
      const { inventoryUserId, multiWarehouseEnabled } = store.read().settings;
      const rows = await queryInScope(
        buildProductByNoSql(
          no,
          productListPriceSqlField(),
          warehouseId,
          inventoryUserId,
          multiWarehouseEnabled,
        ),
        'order-product-cart-product-by-no',
      );
      return rows.map(rowToProduct).find(product => product.productNo === no) ?? null;
    },

    async getProductIdsByNos(productNos) {
      // Trimmed first and then made distinct, so " A1" and "A1" are asked for once.
      const numbers = [...new Set(productNos.map(trimmedText))].filter(no => no !== '');
      const ids: Record<string, string> = {};
      for (let start = 0; start < numbers.length; start += NUMBERS_PER_STATEMENT) {
        const rows = await queryInScope(
          buildProductIdsByNosSql(numbers.slice(start, start + NUMBERS_PER_STATEMENT)),
          'order-product-cart-draft-product-ids',
        );
        // The first row for a number wins: if A1 comes with ids 7 and 9, the result holds 7.
        // Numbers that weren't found have no entry.
        for (const { id, product_no } of rows) ids[textValue(product_no)] ??= textValue(id);
      }
      return ids;
    },

    async getProductLockVersion(productId) {
      const rows = await query(
        buildProductLockVersionSql(productId),
        'order-product-cart-product-lock-version',
      );
      return textValue(rows[0]?.lock_version);
    },

    // With apply set to false neither price nor stock is stored: addProduct takes the result and
    // brings it in together with the product. Otherwise isCurrent is asked after the network call,
    // and an outdated result is returned but not applied.
    async refreshProductSkuRowsFromNetwork(product, warehouseId, isCurrent, apply = true) {
      const result =
        store.read().settings.orderType === 'stock-in-order'
          ? await fetchPurchasePrice(product)
          : await fetchSalePriceAndStock(product, warehouseId, isCurrent, apply ? 'refresh' : 'add');
      if (apply && isCurrent()) applyProductNetworkRefresh(product, warehouseId, result);
      return result;
    },

    // Loads a product's first history for a key. It does nothing without a client, with a history
    // at hand, or while a request that is still wanted runs.
    async loadProductSaleHistory(productId, signal, shouldApply = () => true) {
      const { context, inventoryScopeKey } = store.read().settings;
      const key = orderSaleHistoryCacheKey(productId, context);
      const isWanted = () =>
        !signal?.aborted && shouldApply() && store.read().settings.inventoryScopeKey === inventoryScopeKey;
      const isKnown = () => store.read().saleHistories[key] !== undefined;
      // A pending request whose caller has gone doesn't count as asked, so a new one may replace
      // it.
      const isAsked = isKnown() || historyRequests.get(key)?.() === true;
      if (trimmedText(context.clientId) === '' || isAsked || !isWanted()) return;
      historyRequests.set(key, isWanted);
      const history = await fetchProductSaleHistoryInitial(productId, context);
      // The function serves as the request's token: if a newer request has taken the key, this
      // answer is dropped and the newer entry stays.
      if (historyRequests.get(key) !== isWanted) return;
      historyRequests.delete(key);
      // A price refresh may have brought the history in the meantime; that one is kept.
      if (isWanted() && !isKnown()) keepSaleHistory(key, history);
    },
  };
}

/**
 * Refuses only if a user id is set, multiple warehouses are enabled, the warehouse isn't among the
 * cart's own and it isn't an editable one of a sales order.
 */
function canLoadProductWarehouse(state: CartState, productId: string, warehouseId: string): boolean {
  const { inventoryUserId, multiWarehouseEnabled } = state.settings;
  return (
    inventoryUserId === undefined ||
    !multiWarehouseEnabled ||
    state.warehouses.some(({ id }) => id === warehouseId) ||
    isEditableSalesOrderWarehouse(state, productId, warehouseId)
  );
}

/** Whose warehouses count; where the saved order has lines, all of the warehouse does. */
function inventoryUserOf(state: CartState, productId: string, warehouseId: string) {
  return isEditableSalesOrderWarehouse(state, productId, warehouseId)
    ? undefined
    : state.settings.inventoryUserId;
}
