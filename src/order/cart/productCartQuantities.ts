/*
 * Works out new quantities for a product's rows, held back by stock where it is known, and writes
 * them together with the prices and discounts that rows gain or lose by them. Presses on one row
 * run through `changeSku`, those on a colour through `fillRows` or `changeRows`, and a batch of
 * updates computes its own result. All of them end in `commit`, which checks the changed
 * quantities and then writes everything in one store change, or refuses with a toast. The
 * arithmetic is left to the functions imported from `skuQuantities`, which get the quantities held
 * so far and the limits as options.
 */
import { type QuantityValidationMode, saleQuantityError } from '#/order/lines/orderArithmetic';
import { saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import type { SkuKey } from '#/order/lines/skuKeys';
import {
  applyRowsQuantityDeltaChange,
  applyRowsQuantityValueChange,
  applySkuQuantityDeltaChange,
  applySkuQuantityUpdatesChange,
  applySkuQuantityValueChange,
  createSkuStockLimits,
  type QuantityChangeOptions,
  type SkuQuantities,
  type SkuQuantityChange,
} from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import { colorRows, fallbackSkuRows } from '#/order/lines/skuRows';
import { showToast } from '#/store/showToast';
import { groupedBy } from '#/utils/groupedBy';
import {
  type CartChange,
  type CartState,
  type CartStore,
  getProductSkuQuantities,
  getProductSkuRows,
  getWarehouseSkuRows,
  markCartChanged,
  notifyStockAdjustment,
  productPriceScopeKey,
  skuRowsByKey,
  skuRowWarehouse,
  withoutKeys,
  withSkuEntries,
} from './cartState';
import type { OrderProductCart } from './OrderProductCart';
import type { ProductCartDataLoader } from './ProductCartDataLoader';
import { getExistingWarehouseDiscount, getProductEntryPrice } from './productCartEntryPrices';
import { quantityLimitOptions } from './productCartKeys';
import { withoutSkuKeys } from './productCartReset';

export type ProductCartQuantities = Pick<
  OrderProductCart,
  | 'addProductQuantity'
  | 'subtractProductQuantity'
  | 'addColorQuantity'
  | 'subtractColorQuantity'
  | 'setColorQuantity'
  | 'addSkuQuantity'
  | 'subtractSkuQuantity'
  | 'setSkuQuantity'
  | 'setSkuQuantities'
>;

/** Every quantity that the user changes in the cart passes here. */
export function createProductCartQuantities(
  store: CartStore,
  { isLoadingRows }: Pick<ProductCartDataLoader, 'isLoadingRows'>,
): ProductCartQuantities {
  /**
   * A product without rows shows one to sell by; with its first quantity that becomes a row like any other. It also
   * shows while the product's rows are being read, and for a moment longer: then it takes nothing.
   */
  function withStandInRow(state: CartState, productId: string, skuKey: SkuKey): CartState {
    // The result is only a working copy. The row reaches the store when the caller hands `rows` on
    // to `commit`, so a refused quantity leaves no row behind.
    const product = state.selectedProductById[productId];
    if (!product || getWarehouseSkuRows(state, productId).length > 0) return state;
    const standIn = fallbackSkuRows(product, skuRowWarehouse(state, state.selectedWarehouseId));
    if (standIn[0]?.key !== skuKey || isLoadingRows(productId, state.selectedWarehouseId)) return state;
    const rows = [...getProductSkuRows(state, productId), ...standIn];
    return { ...state, rows: { ...state.rows, [productId]: rows } };
  }

  /** All or nothing: one quantity that can't be refuses the others too. */
  function commit(productId: string, quantities: SkuQuantities, further: CartChange = {}): void {
    const state = { ...store.read(), ...further };
    // A press may come after its product has gone; it would be there again with the next add.
    if (!state.selectedProductById[productId]) return;
    const error = quantitiesError(state, productId, quantities);
    if (error) {
      refuse(productId, error);
      return;
    }
    // Rows, notice and quantities land in a single change, so no reader of the store sees a
    // quantity without its row.
    store.change({
      ...markCartChanged(state),
      activeProductId: productId,
      ...further,
      ...withQuantities(state, productId, quantities),
    });
  }

  // No quantity is written, but the product still becomes the active one. `error` is a translation
  // key and becomes text here.
  function refuse(productId: string, error: string): void {
    store.change(state => ({ ...markCartChanged(state), activeProductId: productId }));
    showToast(t(error));
  }

  // Returns what the row holds afterwards, read from the store again because `commit` may have
  // refused. An unknown key changes nothing and returns the quantity held under it, or 0.
  function changeSku(productId: string, skuKey: SkuKey, change: SkuChange, isLimited = true): number {
    const state = withStandInRow(store.read(), productId, skuKey);
    const quantities = getProductSkuQuantities(state, productId);
    const rows = getProductSkuRows(state, productId);
    const row = skuRowsByKey(rows).get(skuKey);
    if (!row) return quantities[skuKey] ?? 0;
    // The limit goes by the row's own warehouse, which may differ from the selected one when a
    // press comes late.
    const isUnlimited = !isLimited || !isLimitedByStock(state, productId, row.warehouseId);
    const { allowNegativeQuantity, includeOriginalQuantityInStockLimit, productConfig } = state.settings;
    // The 0 is no limit: `isUnlimited` is passed on next to it.
    const maximum = isUnlimited
      ? 0
      : createSkuStockLimits(rows, includeOriginalQuantityInStockLimit, productConfig)(row, quantities);
    const options = quantityLimitOptions(allowNegativeQuantity, isUnlimited, maximum);
    commit(productId, change(quantities, skuKey, options).quantities, { rows: state.rows });
    return getProductSkuQuantities(store.read(), productId)[skuKey] ?? 0;
  }

  function changeFirstSku(productId: string, change: SkuChange, isLimited?: boolean): void {
    const [first] = getWarehouseSkuRows(store.read(), productId);
    if (first) changeSku(productId, first.key, change, isLimited);
    else store.change({ activeProductId: productId });
  }

  function changeRows(productId: string, rows: readonly SkuRow[], change: RowsChange): void {
    const state = store.read();
    const quantities = getProductSkuQuantities(state, productId);
    // The stock limit is off because this path only takes away: a row that holds 5 with 2 in stock
    // should go to 4, not drop to 2.
    commit(productId, change(quantities, rows, limitOptions(state, productId, false)).quantities);
  }

  /** Tells the user when stock gives a row less than `wanted`. */
  function fillRows(
    productId: string,
    rows: readonly SkuRow[],
    change: RowsChange,
    wanted: (held: number) => number,
  ): void {
    const state = store.read();
    const held = getProductSkuQuantities(state, productId);
    const isLimited = isLimitedByStock(state, productId);
    const { quantities } = change(held, rows, limitOptions(state, productId, isLimited));
    // A row counts as cut when it ends below what was asked: setting 5 with 2 in stock gives 2,
    // and adding one to a held 2 gives 2 instead of 3.
    const isCut = isLimited && rows.some(({ key }) => (quantities[key] ?? 0) < wanted(held[key] ?? 0));
    const productNo = state.selectedProductById[productId]?.productNo;
    // The notice goes through `commit` with the quantities, so it does not appear when they are
    // refused. A product without a number gets none.
    commit(productId, quantities, isCut && productNo ? notifyStockAdjustment(state, productNo, true) : {});
  }

  /** Undefined when the warehouse has none: then nothing changes but the product on screen. */
  function rowsOfColor(productId: string, colorName: string, skuKeys?: readonly SkuKey[]) {
    // This happens before the search for rows, so the product becomes the active one even if the
    // colour has none.
    store.change({ activeProductId: productId });
    const rows = colorRows(getWarehouseSkuRows(store.read(), productId), colorName);
    // Keys outside the colour are ignored.
    const chosen = skuKeys ? rows.filter(({ key }) => skuKeys.includes(key)) : rows;
    return chosen.length > 0 ? chosen : undefined;
  }

  return {
    addProductQuantity: productId => changeFirstSku(productId, plusOne),
    // Taking away is not limited by stock, so that a quantity above it shrinks by one step at a
    // time.
    subtractProductQuantity: productId => changeFirstSku(productId, minusOne, false),
    addSkuQuantity: (productId, skuKey) => changeSku(productId, skuKey, plusOne),
    subtractSkuQuantity: (productId, skuKey) => changeSku(productId, skuKey, minusOne, false),

    setSkuQuantity(productId, skuKey, quantity, source = 'input') {
      const state = store.read();
      const row = skuRowsByKey(getProductSkuRows(state, productId)).get(skuKey);
      // Only typed quantities meet this stricter moment of checking, before any limit is applied;
      // calculated ones go straight on and are checked in `commit`.
      const error = source === 'input' && row && quantityError(state, row, quantity, 'quantity-input');
      if (!error) {
        return changeSku(productId, skuKey, (quantities, key, options) =>
          applySkuQuantityValueChange(quantities, key, quantity, options),
        );
      }
      refuse(productId, error);
      return getProductSkuQuantities(state, productId)[skuKey] ?? 0;
    },

    setSkuQuantities(productId, updates) {
      const state = updates.reduce(
        (before, { skuKey }) => withStandInRow(before, productId, skuKey),
        store.read(),
      );
      const known = skuRowsByKey(getProductSkuRows(state, productId));
      // Updates for unknown rows are dropped and the others still count. If none is left, nothing
      // changes, not even the active product.
      const possible = updates.filter(({ skuKey }) => known.has(skuKey));
      if (possible.length === 0) return;
      const options = limitOptions(state, productId, isLimitedByStock(state, productId));
      const held = getProductSkuQuantities(state, productId);
      const { quantities } = applySkuQuantityUpdatesChange(held, possible, options);
      commit(productId, quantities, { rows: state.rows });
    },

    addColorQuantity(productId, colorName, skuKeys) {
      const rows = rowsOfColor(productId, colorName, skuKeys);
      if (rows) fillRows(productId, rows, plusOneEach, held => held + 1);
    },

    subtractColorQuantity(productId, colorName, skuKeys) {
      const rows = rowsOfColor(productId, colorName, skuKeys);
      if (rows) changeRows(productId, rows, minusOneEach);
    },

    setColorQuantity(productId, colorName, quantity, skuKeys) {
      const rows = rowsOfColor(productId, colorName, skuKeys);
      if (!rows) return;
      const state = store.read();
      // All rows are checked before one is changed, and the first error ends the call. Rows can
      // differ in `capability`, so a quantity that suits one may not suit the next.
      for (const row of rows) {
        const error = quantityError(state, row, quantity, 'quantity-input');
        if (!error) continue;
        showToast(t(error));
        return;
      }
      const setEach: RowsChange = (quantities, each, options) =>
        applyRowsQuantityValueChange(quantities, each, quantity, options);
      // Every row is meant to reach the same quantity, whatever it held before.
      fillRows(productId, rows, setEach, () => quantity);
    },
  };
}

/**
 * Lets `changeSku` deal with rows, limits and writing while the caller decides whether to add,
 * subtract or set.
 */
type SkuChange = (
  quantities: SkuQuantities,
  skuKey: SkuKey,
  options: QuantityChangeOptions,
) => SkuQuantityChange;
/**
 * The same for several rows at once, used by `changeRows` and `fillRows`.
 */
type RowsChange = (
  quantities: SkuQuantities,
  rows: readonly SkuRow[],
  options: QuantityChangeOptions,
) => SkuQuantityChange;

const plusOne: SkuChange = (quantities, key, options) =>
  applySkuQuantityDeltaChange(quantities, key, 1, options);
const minusOne: SkuChange = (quantities, key, options) =>
  applySkuQuantityDeltaChange(quantities, key, -1, options);
const plusOneEach: RowsChange = (quantities, rows, options) =>
  applyRowsQuantityDeltaChange(quantities, rows, 1, options);
const minusOneEach: RowsChange = (quantities, rows, options) =>
  applyRowsQuantityDeltaChange(quantities, rows, -1, options);

/** Until the server has told the stock nothing is held back. */
function isLimitedByStock(state: CartState, productId: string, warehouseId?: string): boolean {
  const scope = productPriceScopeKey(state, productId, warehouseId);
  // A scope without an entry counts as not answered yet. Where overselling is allowed, stock never
  // limits.
  return !state.settings.allowOversell && state.storageRequestCompletedByScope[scope] === true;
}

function limitOptions(state: CartState, productId: string, limitByRowStock: boolean): QuantityChangeOptions {
  const { allowNegativeQuantity, includeOriginalQuantityInStockLimit, productConfig } = state.settings;
  return {
    allowNegative: allowNegativeQuantity,
    limitByRowStock,
    includeOriginalQuantityInStockLimit,
    stockRows: getProductSkuRows(state, productId),
    stockGroupConfig: productConfig,
  };
}

function quantityError(state: CartState, row: SkuRow, quantity: number, mode: QuantityValidationMode) {
  const multiplier = saleProductQuantityMultiplier(row.capability);
  return saleQuantityError(quantity, multiplier, state.settings.productConfig, mode);
}

/**
 * Looks only at quantities that differ from the held ones, so an old value that would no longer
 * pass does not block a change to another row. Keys without a row are skipped, and the first error
 * found is returned.
 */
function quantitiesError(state: CartState, productId: string, quantities: SkuQuantities) {
  const held = getProductSkuQuantities(state, productId);
  const rows = skuRowsByKey(getProductSkuRows(state, productId));
  for (const [key, quantity] of Object.entries(quantities)) {
    const row = quantity === held[key] ? undefined : rows.get(key);
    const error = row && quantityError(state, row, quantity, 'calculated');
    if (error) return error;
  }
  return undefined;
}

/** In priced orders a row takes the product's price with its first quantity and loses it with its last. */
function withQuantities(state: CartState, productId: string, quantities: SkuQuantities): CartChange {
  const next = { quantities: { ...state.quantities, [productId]: quantities } };
  // Other orders price the product and not its rows, so the quantities are all there is to write.
  if (!state.settings.pricesBySku) return next;
  const held = getProductSkuQuantities(state, productId);
  const entered: SkuKey[] = [];
  const cleared: SkuKey[] = [];
  const rows = skuRowsByKey(getProductSkuRows(state, productId));
  // An emptied row is recognised by its 0, so it has to be in `quantities`; a key that is left out
  // keeps its price.
  for (const key of Object.keys(quantities)) {
    const isFilled = quantities[key] !== 0;
    // Only the step between zero and non-zero matters: 0 to 3 enters, 2 to 0 clears, 1 to 5 does
    // neither. A negative quantity counts as filled.
    if (isFilled === ((held[key] ?? 0) !== 0)) continue;
    if (isFilled) entered.push(key);
    // A carton's half keeps the price of the carton.
    else if (!rows.get(key)?.cartonSplit) cleared.push(key);
  }
  if (entered.length === 0 && cleared.length === 0) return next;
  // Looked up in the state before emptied rows lose their prices. If one row goes to 0 while
  // another gets its first quantity, the new row can still take the price of the one that goes.
  const { prices, discounts } = entryValues(state, productId, entered);
  // With no entered rows this is true, so emptying a row does not touch `deferredProductIds`.
  const isPriced = entered.every(key => prices[key] !== undefined);
  return {
    ...next,
    // The server has to tell it, also of a product that only came with the order.
    ...(!isPriced && { deferredProductIds: withoutKeys(state.deferredProductIds, [productId]) }),
    selectedSkuPricesByProductId: withoutSkuKeys(
      withSkuEntries(state.selectedSkuPricesByProductId, productId, prices),
      productId,
      cleared,
    ),
    selectedSkuDiscountsByProductId: withSkuEntries(
      state.selectedSkuDiscountsByProductId,
      productId,
      discounts,
    ),
  };
}

/**
 * What rows cost that get their first quantity: as much as the product's other lines in their warehouse. Where no price
 * is known yet, the server's answer brings it.
 */
export function entryValues(
  state: CartState,
  productId: string,
  skuKeys: readonly SkuKey[],
): { prices: Record<SkuKey, number>; discounts: Record<SkuKey, number> } {
  const rows = skuRowsByKey(getProductSkuRows(state, productId));
  const prices: Record<SkuKey, number> = {};
  const discounts: Record<SkuKey, number> = {};
  // A row without a warehouse, or a key without a row, counts for the selected one. Grouping lets
  // the rows of a warehouse share one lookup of price and discount.
  const ofWarehouses = groupedBy(skuKeys, key => rows.get(key)?.warehouseId || state.selectedWarehouseId);
  for (const [warehouseId, keys] of ofWarehouses) {
    const ofProduct = getProductEntryPrice(state, productId, warehouseId);
    const discount = getExistingWarehouseDiscount(state, productId, warehouseId);
    for (const key of keys) {
      const row = rows.get(key);
      // A carton's half is looked up by its own key, since its price may differ from that of the
      // product's other lines.
      const price = row?.cartonSplit ? getProductEntryPrice(state, productId, warehouseId, key) : ofProduct;
      // Without a price the key is left out, and `withQuantities` takes that gap as the sign that
      // the price has yet to come. The discount below is given all the same.
      if (price !== undefined && Number.isFinite(price)) prices[key] = price;
      // Rows of a saved order line, halves of a carton and rows discounted by hand keep the
      // discount they have. With 5 percent on the existing lines, a plain new row gets 5 while a
      // row set to 20 by hand stays at 20.
      const hasOwnDiscount = row?.orderItemKey || row?.cartonSplit || row?.discountManuallyChanged;
      if (discount !== undefined && !hasOwnDiscount) discounts[key] = discount;
    }
  }
  return { prices, discounts };
}
