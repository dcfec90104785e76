import { cartonSplitStockDeduction, cartonSplitStockDeductions } from '#/order/lines/cartonSplitDeductions';
import type { CartProduct } from '#/order/lines/cartProduct';
import { frequentValue } from '#/order/lines/frequentValue';
import { saleQuantityError, sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuQuantities } from '#/order/lines/skuQuantities';
import { type SkuRow, uniqueSkuRowsByKey } from '#/order/lines/skuRow';
import {
  findExactSkuRow,
  hasSpecifiedSkuOptions,
  isSkuRowOfSupplier,
  preferredSkuRow,
  skuRowsForWarehouse,
  skuSpecificationKey,
} from '#/order/lines/skuRows';
import { groupedBy } from '#/utils/groupedBy';
import {
  type CartChange,
  type CartState,
  getProductSkuQuantities,
  getProductSkuRows,
  notifyStockAdjustment,
  productPriceScopeKey,
  skuRowsByKey,
  withSkuEntries,
} from './cartState';
import { mergeLoadedSkuRows } from './loadedSkuRows';
import type { CartAddProductOptions } from './OrderProductCart';
import { ORDER_BARCODE_OUT_OF_STOCK_ERROR, ORDER_BARCODE_SKU_MISMATCH_ERROR } from './orderProductCartErrors';
import { getExistingWarehouseDiscount, resolveProductEntryPrice } from './productCartEntryPrices';
import { sameForKeys } from './productCartKeys';
import type { ProductFit } from './productFit';
import { type QuantityChoice, quantitiesOfScan, type Stock, stockOf } from './scannedQuantities';
import { stockInSupplier } from './stockInSupplier';

export interface ProductAdd {
  product: CartProduct;
  warehouseId: string;
  /** 0 only brings the rows. */
  quantity: number;
  /** The quantity takes the place of all that the product had. */
  replace: boolean;
  options: CartAddProductOptions;
  /** What the database has of the product in the warehouse. */
  storedRows: SkuRow[];
  fit: ProductFit | undefined;
}

export interface ProductAddResult {
  change: CartChange;
  rows: SkuRow[];
  /** Why a scan added nothing. */
  message?: string;
  needsManualQuantity: boolean;
}

/** What adding a product does to the cart. All or nothing: it fails before anything has changed. */
export function addProductRows(state: CartState, add: ProductAdd): ProductAddResult {
  const { product, warehouseId, options } = add;
  const { settings } = state;
  const target = options.barcodeTarget;
  const isPricedScan = target !== undefined && settings.pricesBySku;
  const held = getProductSkuQuantities(state, product.id);
  const heldRows = getProductSkuRows(state, product.id);

  // What was sold out and withdrawn meanwhile can still be counted on by the order that holds it.
  const rows =
    add.storedRows.length > 0 || !isPricedScan
      ? add.storedRows
      : skuRowsForWarehouse(heldRows, warehouseId, settings.multiWarehouseEnabled)
          .filter(({ key }) => (held[key] ?? 0) !== 0)
          .map(row => ({ ...row, stock: 0 }));
  if (rows.length === 0) {
    throw new Error(
      target ? ORDER_BARCODE_OUT_OF_STOCK_ERROR : t('data_acquisition_failed_please_check_the_network'),
    );
  }

  const linesOnHand = boundRows(state, product);
  const working = rowsOfLines(state, rows, heldRows, linesOnHand, options);
  const isUnknown = hasSpecifiedSkuOptions(options) && !findExactSkuRow(working, options);
  if (isUnknown && options.requireExactSkuMatch && !isPricedScan && target !== 'single') {
    throw new Error(ORDER_BARCODE_SKU_MISMATCH_ERROR);
  }

  const stock = stockOf(settings, uniqueSkuRowsByKey([...working, ...heldRows]), options);
  const choice: QuantityChoice = target
    ? quantitiesOfScan(settings, held, add, target, working, stock)
    : { quantities: quantitiesOfRow(held, add, working, stock) };
  const error = cartonError(state, held, choice.quantities, skuRowsByKey(stock.rows));
  if (error && !(target && options.onBarcodeQuantityUnavailable)) throw new Error(t(error));
  const quantities = error ? held : choice.quantities;
  const message = error ? t(error) : choice.message;
  const entered = Object.keys(quantities).filter(key => quantities[key] !== 0 && (held[key] ?? 0) === 0);
  const ofSupplier = new Set(linesOnHand);
  const isOfOthers = (row: SkuRow) => row.orderItemKey !== undefined && !ofSupplier.has(row);
  const staying = heldRows.filter(row => !isOfOthers(row));
  return {
    rows,
    ...(message !== undefined && { message }),
    needsManualQuantity: choice.needsManualQuantity === true,
    change: {
      selectedSkuPricesByProductId: withSkuEntries(
        state.selectedSkuPricesByProductId,
        product.id,
        pricesOf(state, add, rows, entered, linesOnHand),
      ),
      selectedSkuDiscountsByProductId: withSkuEntries(
        state.selectedSkuDiscountsByProductId,
        product.id,
        settings.pricesBySku
          ? discountsOf(state, add, working, entered)
          : discountsOfLines(state, add, rows, linesOnHand),
      ),
      rows: {
        ...state.rows,
        [product.id]: [
          ...mergeLoadedSkuRows(state, product.id, warehouseId, rows, staying),
          ...heldRows.filter(isOfOthers),
        ],
      },
      ...(quantities !== held && { quantities: { ...state.quantities, [product.id]: quantities } }),
      ...(message === undefined &&
        choice.stockLimited &&
        notifyStockAdjustment(state, product.productNo, target === 'color' || target === 'product')),
    },
  };
}

/** The rows of order lines that a quantity may go to: of a purchase those of the same supplier and currency. */
function boundRows(state: CartState, product: CartProduct): SkuRow[] {
  const { orderType, context } = state.settings;
  const rows = getProductSkuRows(state, product.id).filter(row => row.orderItemKey);
  if (orderType !== 'stock-in-order' || rows.length === 0) return rows;
  const supplier = stockInSupplier(context, product);
  return rows.filter(row => isSkuRowOfSupplier(row, supplier));
}

/**
 * The read rows, in the place of each the one of the order's line that has its specification: a second row would be a
 * second line, and lost beside the first.
 */
function rowsOfLines(
  state: CartState,
  rows: SkuRow[],
  heldRows: readonly SkuRow[],
  linesOnHand: readonly SkuRow[],
  options: CartAddProductOptions,
): SkuRow[] {
  if (linesOnHand.length === 0) return rows;
  const { multiWarehouseEnabled, productConfig, orderType } = state.settings;
  const specificationOf = (row: SkuRow) => skuSpecificationKey(row, multiWarehouseEnabled, productConfig);
  const lines = groupedBy(linesOnHand, specificationOf);
  if (orderType === 'stock-in-order') {
    if (!options.incrementExistingSku) return rows;
    return rows.map(row => {
      const [first, second] = lines.get(specificationOf(row)) ?? [];
      return first && !second ? first : row;
    });
  }
  const deductions = cartonSplitStockDeductions(heldRows);
  return rows.map(row => {
    const line = lines.get(specificationOf(row))?.[0];
    if (!line) return row;
    const taken = cartonSplitStockDeduction(line, deductions);
    return { ...line, stock: sumOrderQuantities([row.stock, -taken]) };
  });
}

/** Without a scan: the row that is asked for, else the first. */
function quantitiesOfRow(
  held: SkuQuantities,
  { quantity, replace, options }: ProductAdd,
  working: readonly SkuRow[],
  stock: Stock,
): SkuQuantities {
  const row = quantity > 0 ? preferredSkuRow(working, options) : undefined;
  const current = row ? (held[row.key] ?? 0) : 0;
  if (!row || (current !== 0 && !options.incrementExistingSku)) return held;
  const sum = sumOrderQuantities([current, quantity]);
  return {
    ...(replace ? {} : held),
    [row.key]: stock.isLimit ? Math.max(current, Math.min(sum, stock.limitOf(row.key, held))) : sum,
  };
}

/** The translation key of what is wrong with a carton's pieces; only sales orders are that strict. */
function cartonError(
  { settings }: CartState,
  held: SkuQuantities,
  quantities: SkuQuantities,
  rows: ReadonlyMap<SkuKey, SkuRow>,
): string | undefined {
  const { orderType, productConfig } = settings;
  const isStrict = orderType === 'sales-order' && productConfig.capabilityEnabled;
  if (!isStrict || quantities === held) return undefined;
  for (const [key, quantity] of Object.entries(quantities)) {
    const row = quantity === held[key] ? undefined : rows.get(key);
    const pieces = row && saleProductQuantityMultiplier(row.capability);
    const error = pieces && saleQuantityError(quantity, pieces, productConfig, 'calculated');
    if (error) return error;
  }
  return undefined;
}

/** In priced orders what gets its first quantity takes the product's price; in others each row has one at once. */
function pricesOf(
  state: CartState,
  add: ProductAdd,
  rows: readonly SkuRow[],
  entered: readonly SkuKey[],
  linesOnHand: readonly SkuRow[],
): Record<SkuKey, number> {
  const { product, warehouseId, options } = add;
  if (!state.settings.pricesBySku) {
    const known = state.selectedSkuPricesByProductId[product.id] ?? {};
    const unpriced = rows.map(({ key }) => key).filter(key => known[key] === undefined);
    const isScanned = options.confirmedPrice !== undefined;
    const ofLines = isScanned ? undefined : valueOfLines(state, add, linesOnHand, known, 'price', Math.max);
    return sameForKeys(unpriced, ofLines ?? product.price);
  }
  if (entered.length === 0) return {};
  const price = priceOfAdd(state, product, warehouseId, options);
  if (price === undefined || !Number.isFinite(price)) {
    throw new Error(t('data_acquisition_failed_please_check_the_network'));
  }
  return sameForKeys(entered, price);
}

/** As with prices, for orders whose rows don't wait for their first quantity. */
function discountsOfLines(
  state: CartState,
  add: ProductAdd,
  rows: readonly SkuRow[],
  linesOnHand: readonly SkuRow[],
): Record<SkuKey, number> {
  const known = state.selectedSkuDiscountsByProductId[add.product.id] ?? {};
  const discount = valueOfLines(state, add, linesOnHand, known, 'discountPercent', Math.min);
  if (discount === undefined) return {};
  const undiscounted = rows.map(({ key }) => key).filter(key => known[key] === undefined);
  return sameForKeys(undiscounted, discount);
}

/**
 * What most of the product's lines have, or had before they were cleared, for the sizes that join them. Undefined where
 * the server still decides: what the order has agreed on it doesn't replace.
 */
function valueOfLines(
  state: CartState,
  { product, warehouseId }: ProductAdd,
  lines: readonly SkuRow[],
  values: Record<SkuKey, number>,
  field: 'price' | 'discountPercent',
  choose: (a: number, b: number) => number,
): number | undefined {
  const scope = productPriceScopeKey(state, product.id, warehouseId);
  if (!state.manuallyEditedPriceProductIds[scope]) return undefined;
  const quantities = getProductSkuQuantities(state, product.id);
  const here = skuRowsForWarehouse(lines, warehouseId, state.settings.multiWarehouseEnabled);
  const filled = here.filter(({ key }) => (quantities[key] ?? 0) !== 0);
  const ofLines = frequentValue(
    filled.flatMap(({ key }) => values[key] ?? []),
    choose,
  );
  return ofLines ?? state.saleInfoByScope[scope]?.[field];
}

/** A price that was set by hand, or under which the customer returns goods, stands above that of the scanned code. */
function priceOfAdd(
  state: CartState,
  product: CartProduct,
  warehouseId: string,
  { barcodeTarget, confirmedPrice, skipNetworkRefresh }: CartAddProductOptions,
): number | undefined {
  const { orderType } = state.settings;
  const scope = productPriceScopeKey(state, product.id, warehouseId);
  const isManual =
    orderType === 'sales-order' &&
    barcodeTarget !== undefined &&
    state.manuallyEditedPriceProductIds[scope] === true;
  const asksCart = orderType === 'return-order' || isManual || confirmedPrice === undefined;
  return (
    (asksCart ? resolveProductEntryPrice(state, product.id, warehouseId)?.price : undefined) ??
    confirmedPrice ??
    (skipNetworkRefresh ? product.price : undefined)
  );
}

/** New rows join the discount of the lines that the order has of the product. */
function discountsOf(
  state: CartState,
  { product, warehouseId, options }: ProductAdd,
  working: readonly SkuRow[],
  entered: readonly SkuKey[],
): Record<SkuKey, number> {
  const isScan = options.barcodeTarget !== undefined;
  const isReturn = state.settings.orderType === 'return-order';
  if (entered.length === 0 || !(isReturn || (isScan && state.settings.pricesBySku))) return {};
  const discount = getExistingWarehouseDiscount(state, product.id, warehouseId, isScan);
  if (discount === undefined) return {};
  const held = skuRowsByKey(getProductSkuRows(state, product.id));
  const added = skuRowsByKey(working);
  const free = entered.filter(key => {
    const row = held.get(key) ?? added.get(key);
    return !row?.orderItemKey && !row?.cartonSplit && !row?.discountManuallyChanged;
  });
  return sameForKeys(free, discount);
}
