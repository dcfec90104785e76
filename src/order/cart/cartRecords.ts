/*
 * Turns a cart state into the record that readers of the cart get: the given operations next to
 * figures derived from that state. The outer call sets up memories that outlive a single state;
 * the function it returns runs per state and delays the costly figures until they are first read.
 * Lines, quantities and the active product all start from one list of selected products. Keep the
 * returned function and call it for successive states, since a new one begins with empty memories
 * and can reuse nothing.
 */
import { shallow } from 'zustand/shallow';
import type { SaleInfo } from '#/order/lines/saleInfo';
import type { SkuRow } from '#/order/lines/skuRow';
import { reusingList } from '#/utils/reusingList';
import {
  type CartState,
  defaultWarehouseId,
  getProductSkuQuantities,
  getProductSkuRows,
  productPriceScopeKey,
  selectedWarehouse,
  unpricedProductIdsByWarehouseId,
} from './cartState';
import type { CartSelectedProduct, OrderProductCart } from './OrderProductCart';
import { isAnswerAwaited, isAnswerComing, isPriceUnsettled } from './productCartRefresh';
import {
  activeSkuRows,
  buildActiveProduct,
  buildSelectedLines,
  buildSelectedProduct,
} from './productCartSelection';
import { stockInSupplier } from './stockInSupplier';

/** What the cart does; all else in its record is worked out from a state. */
export type CartOperations = Omit<OrderProductCart, keyof CartFigures>;

/**
 * A name listed here drops out of `CartOperations`, so the record below has to supply it.
 * `getProductSaleHistory` isn't listed: it remains an operation that the record merely wraps.
 */
type CartFigures = Pick<
  OrderProductCart,
  | 'orderType'
  | 'editingSalesOrder'
  | 'multiWarehouseEnabled'
  | 'stockLimitEnabled'
  | 'allowNegativeQuantity'
  | 'returnAvailabilityEnabled'
  | 'changeVersion'
  | 'selectedQuantities'
  | 'selectedProducts'
  | 'selectedLines'
  | 'orderLines'
  | 'activeProduct'
  | 'purchaseSupplierOf'
  | 'hasUnpricedQuantities'
  | 'awaitsAnswers'
  | 'areAnswersComing'
  | 'hasPendingPriceRequest'
  | 'hasPendingStorageRequest'
  | 'isProductPriceRequestPending'
  | 'isProductStorageRequestPending'
  | 'isProductInventoryVisible'
  | 'stockAdjustmentNotice'
  | 'warehouses'
  | 'defaultWarehouseId'
  | 'selectedWarehouseId'
  | 'selectedWarehouse'
  | 'getProductWarehousesWithQuantity'
>;

/**
 * Makes the cart's record of a state. Lists and products that haven't changed since the last one stay the same objects,
 * and what nobody reads isn't worked out: a press on plus must not wait for a thousand order lines.
 */
export function createCartRecords(operations: CartOperations): (state: CartState) => OrderProductCart {
  const reuseProducts = reusingList<CartSelectedProduct>();
  const reuseRows = reusingList<SkuRow>();
  // Remembers one product only; opening another replaces it.
  let activeRows: { given: unknown[]; rows: SkuRow[] } | undefined;
  const reuseSaleInfo = reusing<SaleInfo>();
  const reuseActive = reusing<CartSelectedProduct>();
  // Entries stay when a product leaves the cart. If it comes back with the same fields, it gets
  // its former object again.
  const knownProducts = new Map<string, CartSelectedProduct>();

  function selectedProductsOf(state: CartState): CartSelectedProduct[] {
    // An empty array makes `flatMap` skip a product for which nothing could be built.
    const products = Object.keys(state.selectedProductById).flatMap(productId => {
      const next = buildSelectedProduct(state, productId);
      if (!next) return [];
      const known = knownProducts.get(productId);
      // Compares one level deep: a field holding a newly made object counts as a change, even with
      // equal contents.
      if (known && shallow(known, next)) return known;
      knownProducts.set(productId, next);
      return next;
    });
    return reuseProducts(products);
  }

  /** Asked with every press on plus, which doesn't change them. */
  function activeRowsOf(state: CartState, productId: string): SkuRow[] {
    const { rows, selectedProductById, orderItemSkuKeysByProductId, selectedWarehouseId, warehouses } = state;
    // Stands for all that the rows are taken to depend on. Quantities are left out on purpose, as
    // they change with each press. If `activeSkuRows` comes to read another part of the state, add
    // it here, or outdated rows are handed out.
    const given = [
      productId,
      rows,
      selectedProductById,
      orderItemSkuKeysByProductId,
      selectedWarehouseId,
      warehouses,
      state.settings,
    ];
    if (!activeRows || !shallow(activeRows.given, given)) {
      activeRows = { given, rows: reuseRows(activeSkuRows(state, productId)) };
    }
    return activeRows.rows;
  }

  function activeProductOf(state: CartState, products: CartSelectedProduct[]): CartSelectedProduct | null {
    const active = products.find(({ product }) => product.id === state.activeProductId);
    // With products 7 and 12 and an active id of '', this gives product 12 as it stands in the
    // list, without the steps below; an empty cart gives null.
    if (!active) return products.at(-1) ?? null;
    const rows = activeRowsOf(state, active.product.id);
    const next = buildActiveProduct(active, rows, state);
    // The sale info has to be swapped for its former object first: the outer comparison looks one
    // level deep, and an equal but new sale info would make the whole product count as new.
    return reuseActive({ ...next, saleInfo: reuseSaleInfo(next.saleInfo) });
  }

  return state => {
    const { settings, selectedProductById } = state;
    const selectedProducts = once(() => selectedProductsOf(state));
    const selectedLines = once(() => buildSelectedLines(state, selectedProducts()));
    const activeProduct = once(() => activeProductOf(state, selectedProducts()));
    // Made anew for each record that is asked, even when the numbers are the same.
    const selectedQuantities = once(() =>
      Object.fromEntries(selectedProducts().map(({ product, quantity }) => [product.id, quantity])),
    );
    // Stays false where prices aren't kept by SKU. Quantities of 0 and those without a row don't
    // count.
    const hasUnpriced = once(() => Object.keys(unpricedProductIdsByWarehouseId(state)).length > 0);

    // Deferred products lack marks too, but nobody has asked the server about them, so they must
    // not appear as pending.
    const isAwaited = (productId: string) =>
      selectedProductById[productId] !== undefined && !state.deferredProductIds[productId];
    const isProductPriceRequestPending = (productId: string) =>
      isAwaited(productId) && isPriceUnsettled(state, productPriceScopeKey(state, productId));
    const isProductStorageRequestPending = (productId: string) =>
      isAwaited(productId) && !state.storageRequestCompletedByScope[productPriceScopeKey(state, productId)];

    // Spreading or copying this record reads every getter and so does all the work at once.
    return {
      ...operations,
      orderType: settings.orderType,
      editingSalesOrder: settings.editingSalesOrder,
      multiWarehouseEnabled: settings.multiWarehouseEnabled,
      stockLimitEnabled: settings.orderType !== 'stock-in-order' && settings.orderType !== 'return-order',
      allowNegativeQuantity: settings.allowNegativeQuantity,
      returnAvailabilityEnabled: settings.returnAvailabilityEnabled,
      changeVersion: state.changeVersion,
      get selectedQuantities() {
        return selectedQuantities();
      },
      get selectedProducts() {
        return selectedProducts();
      },
      orderLines: state.orderLines,
      get selectedLines() {
        return selectedLines();
      },
      get activeProduct() {
        return activeProduct();
      },
      purchaseSupplierOf: product => stockInSupplier(settings.context, product),
      get hasUnpricedQuantities() {
        return hasUnpriced();
      },
      // True for an unpriced quantity alone, whatever the requests are doing.
      get awaitsAnswers() {
        return (
          hasUnpriced() ||
          Object.keys(selectedProductById).some(productId => isAnswerAwaited(state, productId))
        );
      },
      get areAnswersComing() {
        return Object.keys(selectedProductById).some(productId => isAnswerComing(state, productId));
      },
      get hasPendingPriceRequest() {
        return Object.keys(selectedProductById).some(isProductPriceRequestPending);
      },
      get hasPendingStorageRequest() {
        return Object.keys(selectedProductById).some(isProductStorageRequestPending);
      },
      isProductPriceRequestPending,
      isProductStorageRequestPending,
      // Who redraws for a new record must find a new function too.
      getProductSaleHistory: productId => operations.getProductSaleHistory(productId),
      isProductInventoryVisible: productId =>
        settings.orderType === 'stock-in-order' || !state.inventoryHiddenByProductId[productId],
      stockAdjustmentNotice: state.stockAdjustmentNotice,
      warehouses: state.warehouses,
      defaultWarehouseId: defaultWarehouseId(state),
      selectedWarehouseId: state.selectedWarehouseId,
      selectedWarehouse: selectedWarehouse(state),
      // Looks at all warehouses and gives one id per filled row: two SKUs in warehouse 3 with 2
      // and -1 yield 3 twice.
      getProductWarehousesWithQuantity(productId) {
        const quantities = getProductSkuQuantities(state, productId);
        return getProductSkuRows(state, productId)
          .filter(({ key }) => (quantities[key] ?? 0) !== 0)
          .map(({ warehouseId }) => warehouseId);
      },
    };
  };
}

/**
 * The result sits in a wrapper so that null, as for an empty cart's active product, counts as
 * computed. If `compute` throws, nothing is kept and the next call tries again.
 */
function once<Value>(compute: () => Value): () => Value {
  let result: { value: Value } | undefined;
  return () => {
    result ??= { value: compute() };
    return result.value;
  };
}

/** Hands out the former value again while the next one holds the same. */
function reusing<Value>(): (next: Value) => Value {
  // Only the latest value is held: after A, B and an equal copy of A, the copy is handed out, not
  // the first A.
  let former: { value: Value } | undefined;
  return next => {
    if (former && shallow(former.value, next)) return former.value;
    former = { value: next };
    return next;
  };
}
