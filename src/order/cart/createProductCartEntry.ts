/*
 * Brings a picked or scanned product into the cart. Adding by id reads the stored product, merges
 * in the fallback, the confirmed price and the supplier, and hands it to addProduct, which settles
 * the warehouse, fetches a price first where one is needed, loads the rows through the loader and
 * then stores the product as one combined change. After its awaits it checks whether the add is
 * still wanted. The functions at the end build that change step by step from the state, without
 * touching the store.
 */
import { shallow } from 'zustand/shallow';
import { type CartProduct, productSupplierData, productWithFallbackPrice } from '#/order/lines/cartProduct';
import { normalizeQuantity } from '#/order/lines/orderValueHelpers';
import { defaultSaleInfo, stockInPriceInfo } from '#/order/lines/saleInfo';
import type { SkuRow } from '#/order/lines/skuRow';
import {
  isSkuRowOfSupplier,
  scopeStockInSkuRowsByCurrency,
  skuRowsForWarehouse,
} from '#/order/lines/skuRows';
import type { ProductListItem } from '#/products/productTypes';
import { saleInfoForActiveSkuRows } from './activeSaleInfo';
import type { CartSettings } from './cartSettings';
import {
  type CartChange,
  type CartState,
  type CartStore,
  getProductSkuQuantities,
  getProductSkuRows,
  getShownSkuRows,
  invalidateProductRequests,
  isPurchaseOpened,
  markCartChanged,
  markPriceRequestsCompleted,
  markStorageRequestsCompleted,
  productPriceScopeKey,
  skuRowsByKey,
  withEntry,
  withoutKeys,
  withSkuEntries,
} from './cartState';
import { applyNetworkRefresh } from './networkRefresh';
import type { CartAddProductOptions, OrderProductCart } from './OrderProductCart';
import { OrderProductCartQueryInvalidatedError, throwIfCancelled } from './orderProductCartErrors';
import type { NetworkRefreshResult, ProductCartDataLoader } from './ProductCartDataLoader';
import { getProductEntryPrice } from './productCartEntryPrices';
import { createProductCartHydration } from './productCartHydration';
import { sameForKeys } from './productCartKeys';
import { stockInSupplier } from './stockInSupplier';

/** How products come into the cart: picked, scanned, or out of the order's lines. */
export function createProductCartEntry(
  store: CartStore,
  loader: ProductCartDataLoader,
): Pick<OrderProductCart, 'addProduct' | 'addProductById' | 'addOrderItems'> {
  async function addProduct(product: CartProduct, options: CartAddProductOptions = {}): Promise<void> {
    const { signal } = options;
    throwIfCancelled(signal);
    const before = store.read();
    const { context, orderType, multiWarehouseEnabled, pricesBySku } = before.settings;
    // The context is compared by identity: a new object, even with equal values, ends this add.
    const isCurrent = () => store.read().settings.context === context;
    const ensureWanted = () => {
      throwIfCancelled(signal);
      if (!isCurrent()) throw new OrderProductCartQueryInvalidatedError();
    };
    // An empty warehouse id falls back to the selected one, as does any id while
    // multiWarehouseEnabled is off.
    const warehouseId = (multiWarehouseEnabled && options.warehouseId) || before.selectedWarehouseId;
    if (!loader.canLoadProductWarehouse(product.id, warehouseId)) {
      throw new Error(t('no_warehouse_permission'));
    }
    store.change({ selectedWarehouseId: warehouseId });

    const quantity = quantityToAdd(before.settings, options);
    // A price is fetched ahead only if a positive quantity is added and neither the caller nor the
    // cart has one; opening a product with quantity 0 doesn't wait for it.
    const needsPrice =
      pricesBySku &&
      quantity > 0 &&
      options.confirmedPrice === undefined &&
      !options.skipNetworkRefresh &&
      getProductEntryPrice(store.read(), product.id, warehouseId) === undefined;
    let answer: NetworkRefreshResult | undefined;
    let priced = options;
    if (needsPrice) {
      const isWanted = () => !signal?.aborted && isCurrent();
      // Not applied here: the answer is kept for withProduct, which brings it in once the rows are
      // there.
      answer = await loader.refreshProductSkuRowsFromNetwork(product, warehouseId, isWanted, false);
      ensureWanted();
      if (!answer.success || !answer.saleInfo) {
        throw new Error(t('data_acquisition_failed_please_check_the_network'));
      }
      // The rows get the fetched price as if it were confirmed, while the caller's options stay as
      // they were for withProduct.
      priced = { ...options, confirmedPrice: answer.saleInfo.price };
    }
    const rows = await loader.loadProductSkuRows(product, quantity, false, warehouseId, priced, isCurrent);
    ensureWanted();

    // withProduct gets the state of this moment and not the one read at the start, so edits made
    // during the loading are kept.
    store.change(state => withProduct(state, { product, warehouseId, quantity, options, rows, answer }));
    // A sale's storage answer can carry the history; where that refresh is skipped, the history is
    // asked for apart, without waiting.
    if (options.skipNetworkRefresh && orderType !== 'stock-in-order') {
      void loader.loadProductSaleHistory(product.id, signal, isCurrent);
    }
  }

  async function loadAndAddProductById(
    productId: string,
    fallback: ProductListItem | CartProduct | undefined,
    options: CartAddProductOptions,
  ): Promise<CartProduct | null> {
    throwIfCancelled(options.signal);
    // An empty id becomes undefined, so that getProductById takes its default, the selected
    // warehouse.
    const stored = await loader.getProductById(productId, options.warehouseId || undefined);
    throwIfCancelled(options.signal);
    // The stored product goes first; the fallback stands in whole if nothing is stored, and with
    // neither the answer is null.
    const known = stored ? productWithFallbackPrice(stored, fallback?.price ?? 0) : fallback;
    if (!known) return null;
    const state = store.read();
    const opened = isPurchaseOpened(state, productId) ? state.selectedProductById[productId] : undefined;
    const { confirmedPrice } = options;
    // 0 is a valid confirmed price; NaN, infinity and negative values leave the product's own
    // price in place.
    const isPriceConfirmed =
      confirmedPrice !== undefined && Number.isFinite(confirmedPrice) && confirmedPrice >= 0;
    // Later spreads win, so the order matters: the supplier of the known product goes over that of
    // the fallback, and that of an opened purchase over both.
    const product: CartProduct = {
      ...known,
      ...(fallback && promotionOf(fallback)),
      ...(isPriceConfirmed && { price: confirmedPrice }),
      ...productSupplierData(fallback ?? {}),
      ...productSupplierData(known),
      // What was entered in one currency must not turn into another when the product is chosen again.
      ...productSupplierData(opened ?? {}),
    };
    await addProduct(product, options);
    return product;
  }

  return {
    ...createProductCartHydration(store, loader),
    addProduct,

    async addProductById(productId, fallback, options = {}) {
      const { settings } = store.read();
      try {
        // The await is needed: without it a rejection would pass by the catch below.
        return await loadAndAddProductById(productId, fallback, options);
      } catch (error) {
        throwIfCancelled(options.signal);
        // The configuration was only loaded anew. A scan isn't repeated: it might count twice.
        const mayRepeat =
          error instanceof OrderProductCartQueryInvalidatedError &&
          options.quantity === 0 &&
          !options.barcodeTarget &&
          haveSameRules(settings, store.read().settings);
        if (!mayRepeat) throw error;
        // The second try has no catch of its own, so the load is repeated once at most.
        return loadAndAddProductById(productId, fallback, options);
      }
    },
  };
}

function quantityToAdd(settings: CartSettings, { quantity = 0 }: CartAddProductOptions): number {
  return normalizeQuantity(quantity, {
    decimalPlaces: settings.productConfig.quantityDecimalPlaces,
    allowNegative: settings.allowNegativeQuantity,
  });
}

/**
 * Without a known flag it gives no fields at all, so that the spread can't replace stored
 * promotion data with undefined.
 */
function promotionOf(product: CartProduct): Partial<CartProduct> {
  const { isPromotion, promotionDiscount, promotionStraightDown, promotionPrice } = product;
  return isPromotion === undefined
    ? {}
    : { isPromotion, promotionDiscount, promotionStraightDown, promotionPrice };
}

function haveSameRules(former: CartSettings, latest: CartSettings): boolean {
  // The scope key is blanked on both sides, so it alone may differ. The other fields are compared
  // one level deep: a nested object that was rebuilt counts as different.
  return shallow({ ...former, inventoryScopeKey: '' }, { ...latest, inventoryScopeKey: '' });
}

interface AddedProduct {
  product: CartProduct;
  warehouseId: string;
  quantity: number;
  options: CartAddProductOptions;
  /** As they were read for it. */
  rows: readonly SkuRow[];
  /** What the server said of its price, if it was asked. */
  answer: NetworkRefreshResult | undefined;
}

/** The cart with the product on screen, after its rows have come. */
function withProduct(before: CartState, added: AddedProduct): CartChange {
  const { product, warehouseId, quantity, options, answer } = added;
  const scope = productPriceScopeKey(before, product.id, warehouseId);
  let change: CartChange = {
    deferredProductIds: withoutKeys(before.deferredProductIds, [product.id]),
    selectedProductById: { ...before.selectedProductById, [product.id]: product },
    activeProductId: product.id,
  };
  // Each step sees the result of those before it, so their order matters: the rows of a supplier
  // must be in place before the purchase price is taken from the lines shown.
  const then = (next: (state: CartState) => CartChange) => {
    change = { ...change, ...next({ ...before, ...change }) };
  };

  if (before.settings.orderType === 'stock-in-order') {
    then(state => withRowsOfSupplier(state, added));
    if (!isPurchaseOpened(before, product.id)) then(state => withPurchasePrice(state, added));
  }
  if (answer) then(state => applyNetworkRefresh(state, product, warehouseId, answer));
  // A confirmed price settles the price but not the stock: with it alone, the price requests are
  // marked as completed and the storage requests are not.
  if (answer || options.skipNetworkRefresh || options.confirmedPrice !== undefined) {
    then(state => markPriceRequestsCompleted(state, [scope]));
  }
  if (answer || options.skipNetworkRefresh) then(state => markStorageRequestsCompleted(state, [scope]));
  if (options.refreshNetwork && !options.skipNetworkRefresh) {
    then(state =>
      invalidateProductRequests(state, product.id, warehouseId, keepsManualPrice(before, product, scope)),
    );
  }

  const saleInfo = defaultSaleInfo(product, before.settings.context);
  // Sale info and discounts are filled in only where there are none. Opening a product with
  // quantity 0 doesn't mark the cart as changed here.
  then(state => {
    const discounts = state.selectedSkuDiscountsByProductId[product.id] ?? {};
    // Discounts that the cart already has are left alone: with 5 entered for A and none for B,
    // only B gets the default.
    const undiscounted = added.rows.map(({ key }) => key).filter(key => discounts[key] === undefined);
    return {
      saleInfoByScope: withEntry(state.saleInfoByScope, scope, state.saleInfoByScope[scope] ?? saleInfo),
      selectedSkuDiscountsByProductId: withSkuEntries(
        state.selectedSkuDiscountsByProductId,
        product.id,
        sameForKeys(undiscounted, saleInfo.discountPercent),
      ),
      ...(quantity !== 0 && markCartChanged(state)),
    };
  });
  // Comes last, so that it reads the price which the steps above may have set.
  if (before.settings.pricesBySku) then(state => withMissingPrices(state, added));
  return change;
}

/** A purchase price that was agreed on holds for the supplier and currency of its lines only. */
function keepsManualPrice(state: CartState, product: CartProduct, scope: string): boolean {
  const { orderType, context } = state.settings;
  if (!state.manuallyEditedPriceProductIds[scope]) return false;
  if (orderType !== 'stock-in-order' || isPurchaseOpened(state, product.id)) return true;
  const supplier = stockInSupplier(context, product);
  return getProductSkuRows(state, product.id).some(
    row => row.orderItemKey && isSkuRowOfSupplier(row, supplier),
  );
}

/** With the price settled nobody else would give one to what was entered before it came. */
function withMissingPrices(state: CartState, { product, warehouseId }: AddedProduct): CartChange {
  const price = getProductEntryPrice(state, product.id, warehouseId);
  if (price === undefined) return {};
  const quantities = getProductSkuQuantities(state, product.id);
  const prices = state.selectedSkuPricesByProductId[product.id] ?? {};
  const rows = getProductSkuRows(state, product.id);
  // Takes rows with a quantity and no price: with 2 of A, 0 of B and 3 of C already priced at 5, a
  // price of 8 goes to A only. Negative quantities count too, and an existing price of 0 is kept.
  const unpriced = skuRowsForWarehouse(rows, warehouseId, state.settings.multiWarehouseEnabled)
    .map(({ key }) => key)
    .filter(key => (quantities[key] ?? 0) !== 0 && prices[key] === undefined);
  return {
    selectedSkuPricesByProductId: withSkuEntries(
      state.selectedSkuPricesByProductId,
      product.id,
      sameForKeys(unpriced, price),
    ),
  };
}

/** Shows what is bought of one supplier in one currency; what else the cart holds of the product stays. */
function withRowsOfSupplier(state: CartState, { product, options, rows }: AddedProduct): CartChange {
  const supplier = stockInSupplier(state.settings.context, product);
  const quantities = getProductSkuQuantities(state, product.id);
  const held = getProductSkuRows(state, product.id);
  // For a key that is both held and read, the cart's row is used below, as it can carry the key of
  // its order line.
  const known = skuRowsByKey(held);
  const read = new Set(rows.map(({ key }) => key));
  const isHeld = ({ key }: SkuRow) => (quantities[key] ?? 0) !== 0;
  // Such as a carton that the user has described: the database doesn't know it.
  const isOwn = (row: SkuRow) =>
    !row.orderItemKey &&
    !read.has(row.key) &&
    isHeld(row) &&
    (!row.supplierId || isSkuRowOfSupplier(row, supplier));
  const scoped = scopeStockInSkuRowsByCurrency(
    held,
    [...rows.map(row => known.get(row.key) ?? row), ...held.filter(isOwn)],
    supplier,
    state.settings.productConfig,
  );
  // After a scan only the visible rows and those with a quantity stay; otherwise the full scoped
  // set does.
  const visible = new Set(scoped.visibleSkuKeys);
  return {
    rows: {
      ...state.rows,
      [product.id]: options.barcodeTarget
        ? scoped.rows.filter(row => visible.has(row.key) || isHeld(row))
        : scoped.rows,
    },
    orderItemSkuKeysByProductId: {
      ...state.orderItemSkuKeysByProductId,
      [product.id]: scoped.visibleSkuKeys,
    },
  };
}

/** Further sizes cost what the lines that show with them do, whatever others the order has of the product. */
function withPurchasePrice(state: CartState, { product, rows }: AddedProduct): CartChange {
  const saleInfo = saleInfoForActiveSkuRows(
    stockInPriceInfo(product.price),
    getShownSkuRows(state, product.id).filter(({ orderItemKey }) => orderItemKey),
    getProductSkuQuantities(state, product.id),
    state.selectedSkuPricesByProductId[product.id] ?? {},
    state.selectedSkuDiscountsByProductId[product.id] ?? {},
  );
  // These are the keys as read for the product; a line of the cart that isn't among them gets no
  // new price here.
  const keys = rows.map(({ key }) => key);
  return {
    saleInfoByScope: withEntry(state.saleInfoByScope, productPriceScopeKey(state, product.id), saleInfo),
    selectedSkuPricesByProductId: withSkuEntries(
      state.selectedSkuPricesByProductId,
      product.id,
      sameForKeys(keys, saleInfo.price),
    ),
    selectedSkuDiscountsByProductId: withSkuEntries(
      state.selectedSkuDiscountsByProductId,
      product.id,
      sameForKeys(keys, saleInfo.discountPercent),
    ),
  };
}
