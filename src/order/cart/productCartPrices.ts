/*
 * Turns what the user settles for a whole product into changes of the cart store. Each setter but
 * the one that preserves prices goes through `change`, which reads the state once, ignores
 * products that are not selected and writes everything in a single store change. The helpers below
 * the factory never write: they take a state and return a partial change, and the setters spread
 * these over each other, so a later one wins where two fill the same field.
 */
import { editableDiscountPercentValue } from '#/order/lines/orderValueHelpers';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuRow } from '#/order/lines/skuRow';
import {
  type CartChange,
  type CartState,
  type CartStore,
  getProductSkuQuantities,
  getProductSkuRows,
  getShownSkuRows,
  getWarehouseSkuRows,
  markCartChanged,
  marked,
  markPriceRequestsCompleted,
  productPriceScopeKey,
  productRemarkKey,
  withEntry,
  withSkuEntries,
} from './cartState';
import type { OrderProductCart } from './OrderProductCart';
import { getProductEntryPrice, productSaleInfo } from './productCartEntryPrices';

/** What the user settles about a product as a whole. */
export type ProductCartPrices = Pick<
  OrderProductCart,
  | 'setProductPrice'
  | 'setProductPriceAndDiscount'
  | 'setSkuDiscount'
  | 'preserveSelectedProductPrices'
  | 'setProductReturnAvailability'
  | 'setProductRemark'
>;

export function createProductCartPrices(store: CartStore): ProductCartPrices {
  // The partial change of `update` is spread last, so it can override the marks set before it. A
  // product that is not selected leaves the store untouched.
  function change(productId: string, update: (state: CartState) => CartChange): void {
    const state = store.read();
    if (!state.selectedProductById[productId]) return;
    store.change({ ...markCartChanged(state), activeProductId: productId, ...update(state) });
  }

  return {
    setProductPrice(productId, price) {
      // A negative, infinite or NaN price is dropped silently; the product does not even become
      // the active one.
      if (isPrice(price)) change(productId, state => withPrice(state, productId, price));
    },

    setProductPriceAndDiscount(productId, price, discount) {
      // Undefined means that the price stays as it is. An impossible price stops the discount too,
      // so the two are taken together or not at all.
      if (price !== undefined && !isPrice(price)) return;
      change(productId, state => {
        // Without a price the one that may still be on its way has to come.
        const priced = price === undefined ? {} : withPrice(state, productId, price);
        if (discount === undefined) return priced;
        const discountPercent = editableDiscountPercentValue(discount);
        // Both helpers write `saleInfoByScope` as a whole, and the later spread wins. The discount
        // therefore starts from a state that already has the new price; built on the old state,
        // its copy of the map would drop the price again.
        return { ...priced, ...withDiscount({ ...state, ...priced }, productId, discountPercent) };
      });
    },

    // Only this row is discounted; the percentage in the product's sale info stays, unlike in
    // `setProductPriceAndDiscount`.
    setSkuDiscount(productId, skuKey, discount) {
      const discountPercent = editableDiscountPercentValue(discount);
      change(productId, state => withManualDiscounts(state, productId, [skuKey], discountPercent));
    },

    preserveSelectedProductPrices() {
      store.change(state => {
        // Scopes go by warehouse, so a product with rows in two warehouses can yield two. No price
        // is written here, the scopes are only marked.
        const scopes = Object.keys(state.selectedProductById).flatMap(productId =>
          warehouseIdsOf(state, productId)
            .filter(warehouseId => hasPriceToKeep(state, productId, warehouseId))
            .map(warehouseId => productPriceScopeKey(state, productId, warehouseId)),
        );
        return {
          manuallyEditedPriceProductIds: marked(state.manuallyEditedPriceProductIds, scopes),
          ...markPriceRequestsCompleted(state, scopes),
        };
      });
    },

    setProductReturnAvailability(productId, value) {
      // Anything but '2' counts as '1'.
      const returnAvailability = value === '2' ? '2' : '1';
      change(productId, state => ({
        selectedReturnAvailabilityByProductWarehouse: withEntry(
          state.selectedReturnAvailabilityByProductWarehouse,
          productPriceScopeKey(state, productId),
          returnAvailability,
        ),
        ...withReturnedRows(state, productId, { returnAvailability }),
      }));
    },

    setProductRemark(productId, productRemark) {
      change(productId, state => ({
        selectedProductRemarksByProductId: withEntry(
          state.selectedProductRemarksByProductId,
          productRemarkKey(state, productId),
          productRemark,
        ),
        ...withReturnedRows(state, productId, { productRemark }),
      }));
    },
  };
}

/**
 * Zero is a valid price.
 */
function isPrice(price: number): boolean {
  return Number.isFinite(price) && price >= 0;
}

/** From now on no answer of the server replaces the price. */
function withPrice(state: CartState, productId: string, price: number): CartChange {
  const scopes = [productPriceScopeKey(state, productId)];
  const held = state.selectedSkuPricesByProductId[productId] ?? {};
  const ofRows = getShownSkuRows(state, productId).map(({ key }) => key);
  // While no rows are shown, the rows that already have a price take the new one.
  const keys = ofRows.length > 0 ? ofRows : Object.keys(held);
  const quantities = getProductSkuQuantities(state, productId);
  // Where prices go by row, only rows with a quantity are priced: price 15 with quantities 2 and 0
  // reaches the first row alone. The other gets its price with its first quantity, in
  // `withQuantities`.
  const priced = state.settings.pricesBySku ? keys.filter(key => (quantities[key] ?? 0) !== 0) : keys;
  return {
    manuallyEditedPriceProductIds: marked(state.manuallyEditedPriceProductIds, scopes),
    ...markPriceRequestsCompleted(state, scopes),
    ...withSaleInfo(state, productId, { price }),
    selectedSkuPricesByProductId: withSkuEntries(
      state.selectedSkuPricesByProductId,
      productId,
      Object.fromEntries(priced.map(key => [key, price])),
    ),
  };
}

/**
 * Unlike the price, the discount also goes to shown rows without a quantity.
 */
function withDiscount(state: CartState, productId: string, discountPercent: number): CartChange {
  const keys = getShownSkuRows(state, productId).map(({ key }) => key);
  return {
    ...withSaleInfo(state, productId, { discountPercent }),
    ...withManualDiscounts(state, productId, keys, discountPercent),
  };
}

function withSaleInfo(
  state: CartState,
  productId: string,
  values: { price?: number; discountPercent?: number },
): CartChange {
  const saleInfo = productSaleInfo(state, productId);
  // Without sale info only this part is left out; the caller still writes the values of the rows.
  if (!saleInfo) return {};
  const scope = productPriceScopeKey(state, productId);
  // The other fields of the sale info stay. A key present with undefined would overwrite its
  // field, so callers pass only the value they set.
  return { saleInfoByScope: { ...state.saleInfoByScope, [scope]: { ...saleInfo, ...values } } };
}

/**
 * The flag on the rows matters later: `entryValues` gives a flagged row no shared discount when it
 * gets its first quantity.
 */
function withManualDiscounts(
  state: CartState,
  productId: string,
  keys: readonly SkuKey[],
  discountPercent: number,
): CartChange {
  const changed = new Set(keys);
  return {
    selectedSkuDiscountsByProductId: withSkuEntries(
      state.selectedSkuDiscountsByProductId,
      productId,
      Object.fromEntries(keys.map(key => [key, discountPercent])),
    ),
    ...withChangedRows(state, productId, ({ key }) => changed.has(key), { discountManuallyChanged: true }),
  };
}

/** Return orders keep these with each row: a saved order may hold one product under several. */
function withReturnedRows(state: CartState, productId: string, values: Partial<SkuRow>): CartChange {
  if (state.settings.orderType !== 'return-order') return {};
  const keys = new Set(getWarehouseSkuRows(state, productId).map(({ key }) => key));
  return withChangedRows(state, productId, ({ key }) => keys.has(key), values);
}

/**
 * Rows that are not meant, or already hold the values, keep their object, and if that goes for all
 * of them the change is empty and `rows` stays the same. Values are compared by identity, which
 * suits the strings and booleans passed here.
 */
function withChangedRows(
  state: CartState,
  productId: string,
  isChanged: (row: SkuRow) => boolean,
  values: Partial<SkuRow>,
): CartChange {
  const fields = Object.keys(values) as (keyof SkuRow)[];
  const holds = (row: SkuRow) => fields.every(field => row[field] === values[field]);
  const rows = getProductSkuRows(state, productId);
  if (rows.every(row => !isChanged(row) || holds(row))) return {};
  return {
    rows: {
      ...state.rows,
      [productId]: rows.map(row => (isChanged(row) && !holds(row) ? { ...row, ...values } : row)),
    },
  };
}

/**
 * A row without a warehouse counts for the selected one, and so does a product without rows. Rows
 * in '2', none and '2' with '1' selected give '2' and '1'.
 */
function warehouseIdsOf(state: CartState, productId: string): string[] {
  const ids = getProductSkuRows(state, productId).map(
    ({ warehouseId }) => warehouseId || state.selectedWarehouseId,
  );
  return ids.length > 0 ? [...new Set(ids)] : [state.selectedWarehouseId];
}

/** Sales and returns can't do without a price: one that is missing has to come from the server. */
function hasPriceToKeep(state: CartState, productId: string, warehouseId: string): boolean {
  // A known price of 0 is kept as well, since only undefined counts as missing.
  return !state.settings.pricesBySku || getProductEntryPrice(state, productId, warehouseId) !== undefined;
}
