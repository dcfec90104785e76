/*
 * Turns the cart's state, which is kept by product, warehouse and SKU key, into products for the
 * screen and lines for the order. `buildSelectedProduct` gathers what one product has in the
 * state. `activeSkuRows` chooses the rows to show, and `buildActiveProduct` puts such rows into a
 * gathered product and settles its sale info from them. `buildSelectedLines` takes gathered
 * products, lets `lineRows` filter and sort the rows of each, and makes a line of every row that
 * is left. The functions here read the state and give new values back; the sorts work on arrays
 * made on the spot.
 */
import { type ProductSupplier, productSupplierData } from '#/order/lines/cartProduct';
import { orderLineAmount } from '#/order/lines/orderArithmetic';
import type { CartLine } from '#/order/lines/orderItemConversions';
import { quantityTotal } from '#/order/lines/orderValueHelpers';
import { saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import { cartPriceCompareResult, saleInfoChoosers } from '#/order/lines/saleInfo';
import type { SkuKey } from '#/order/lines/skuKeys';
import { type SkuRow, skuBaseKey, skuRowIdentity } from '#/order/lines/skuRow';
import { buildLineKey, fallbackSkuRows } from '#/order/lines/skuRows';
import { collators } from '#/utils/collators';
import { saleInfoForActiveSkuRows } from './activeSaleInfo';
import type { OrderProductCartContext } from './cartSettings';
import {
  type CartState,
  getProductRemark,
  getProductSkuQuantities,
  getProductSkuRows,
  getReturnAvailability,
  getShownSkuRows,
  productPriceScopeKey,
  skuRowsByKey,
  skuRowWarehouse,
} from './cartState';
import type { CartSelectedProduct } from './OrderProductCart';
import { productSaleInfo } from './productCartEntryPrices';

/**
 * Shared by all products without SKU prices or discounts, so nobody may write to it: an entry made
 * for one product would show up under the others.
 */
const noValues: Record<SkuKey, number> = {};

/** A product with its rows in every warehouse; undefined when it isn't in the cart. */
export function buildSelectedProduct(state: CartState, productId: string): CartSelectedProduct | undefined {
  const product = state.selectedProductById[productId];
  const saleInfo = productSaleInfo(state, productId);
  // A product in the cart whose sale info is still missing counts as absent too, so callers must
  // be ready for undefined after adding one.
  if (!product || !saleInfo) return undefined;
  const productRemark = getProductRemark(state, productId);
  const rows = getProductSkuRows(state, productId);
  const skuQuantities = getProductSkuQuantities(state, productId);
  return {
    product,
    ...(productRemark !== undefined && { productRemark }),
    saleInfo,
    quantity: quantityTotal(skuQuantities),
    skuRows:
      rows.length > 0 ? rows : fallbackSkuRows(product, skuRowWarehouse(state, state.selectedWarehouseId)),
    skuQuantities,
    skuPrices: state.selectedSkuPricesByProductId[productId] ?? noValues,
    skuDiscounts: state.selectedSkuDiscountsByProductId[productId] ?? noValues,
    returnAvailability: getReturnAvailability(state, productId),
  };
}

/** The product as the cart shows it: `skuRows` are those on screen, and they decide its price and discount. */
export function buildActiveProduct(
  selected: CartSelectedProduct,
  skuRows: SkuRow[],
  { settings }: CartState,
): CartSelectedProduct {
  const { saleInfo, skuQuantities, skuPrices, skuDiscounts } = selected;
  // Rows and sale info are replaced, while the quantity, the quantities by SKU and the prices
  // still cover all warehouses. With 3 pieces in one warehouse and 2 in another, the shown product
  // has the rows of one but the quantity of both.
  return {
    ...selected,
    skuRows,
    saleInfo: saleInfoForActiveSkuRows(
      saleInfo,
      skuRows,
      skuQuantities,
      skuPrices,
      skuDiscounts,
      ...saleInfoChoosers(settings.orderType),
    ),
  };
}

/** The rows that the cart shows of a product: those of the selected warehouse, halves behind their carton. */
export function activeSkuRows(state: CartState, productId: string): SkuRow[] {
  const product = state.selectedProductById[productId];
  if (!product) return [];
  const rows = getShownSkuRows(state, productId);
  // An entry in `orderItemSkuKeysByProductId` keeps an empty result empty; the fallback rows stand
  // in only when there are neither rows nor such an entry.
  return rows.length > 0 || state.orderItemSkuKeysByProductId[productId]
    ? withHalvesBehindCartons(rows)
    : fallbackSkuRows(product, skuRowWarehouse(state, state.selectedWarehouseId));
}

/** What the order gets: one line for each SKU with a quantity. */
export function buildSelectedLines(state: CartState, products: readonly CartSelectedProduct[]): CartLine[] {
  const lines = products.flatMap(product =>
    lineRows(product, state).map(row => buildLine(state, product, row)),
  );
  // Without prices by SKU the lines stay grouped by product, in the order of `products`.
  if (!state.settings.pricesBySku) return lines;
  // The entries of `blockOrder` have to be the same JSON text as built below, product first:
  // '["5","2"]' is product 5 in warehouse 2. With the ids swapped or spaced otherwise no position
  // is found.
  const positions = new Map(state.blockOrder.map((block, position) => [block, position]));
  const positionOf = ({ productId, warehouseId }: CartLine) =>
    positions.get(JSON.stringify([productId, warehouseId]));
  // Lines of one block compare as 0, and as the sort is stable they keep the order that `lineRows`
  // gave them.
  return lines.sort((a, b) => compared(positionOf(a), positionOf(b)));
}

/**
 * Moves each half right behind its carton. The cartons are collected first, since a half may come
 * before its own: [half of A, A, B] becomes [A, half of A, B]. Without any split row the array
 * itself is returned.
 */
function withHalvesBehindCartons(rows: SkuRow[]): SkuRow[] {
  if (!rows.some(({ cartonSplit }) => cartonSplit)) return rows;
  const identityOf = (row: SkuRow) => skuRowIdentity(skuBaseKey(row), row.orderItemKey);
  const cartons = new Set(rows.filter(({ cartonSplit }) => !cartonSplit).map(identityOf));
  const halves = new Map<string, SkuRow[]>();
  const others = rows.filter(row => {
    const split = row.cartonSplit;
    if (!split) return true;
    // The carton of the same order item is preferred; one without an order item serves only when
    // that isn't among the rows.
    const carton = [
      skuRowIdentity(split.parentSkuKey, split.parentOrderItemKey),
      skuRowIdentity(split.parentSkuKey, undefined),
    ].find(identity => cartons.has(identity));
    // A half whose carton isn't shown must not vanish, so it stays among the others at its own
    // place.
    if (carton === undefined) return true;
    halves.set(carton, [...(halves.get(carton) ?? []), row]);
    return false;
  });
  return others.flatMap(row => (row.cartonSplit ? row : [row, ...(halves.get(identityOf(row)) ?? [])]));
}

/** Those with a quantity, in the order of the order's lines. */
function lineRows({ skuRows, skuQuantities, skuPrices }: CartSelectedProduct, state: CartState): SkuRow[] {
  const rowOf = skuRowsByKey(skuRows);
  // Keys come in the order in which quantities were entered, and a quantity whose row isn't among
  // `skuRows` drops out here.
  const entered = Object.keys(skuQuantities).flatMap(key => rowOf.get(key) ?? []);
  // Quantities of 0 are still in `entered`, so a warehouse or colour keeps its place when its
  // first SKU goes down to 0. The positions are taken before the sort below reorders that array in
  // place.
  const warehouses = positionsOf(entered.map(({ warehouseId }) => warehouseId));
  const byWarehouse = (a: SkuRow, b: SkuRow) =>
    compared(warehouses.get(a.warehouseId), warehouses.get(b.warehouseId));
  const { pricesBySku, orderType } = state.settings;
  const compare = pricesBySku ? byColorAndSize(skuRows) : byFirstColor(entered);
  return entered
    .sort((a, b) => byWarehouse(a, b) || compare(a, b))
    .filter(
      ({ key }) =>
        // A sale waits for its price.
        skuQuantities[key] !== 0 && (orderType !== 'sales-order' || skuPrices[key] !== undefined),
    );
}

type Compare = (a: SkuRow, b: SkuRow) => number;

/** In the order that the company gave its colours and sizes. */
function byColorAndSize(rows: readonly SkuRow[]): Compare {
  const colors = new Map<string, number>();
  const sizes = new Map<string, number>();
  // The same colour may have another index in another warehouse, hence both ids. The line break
  // keeps them apart: warehouse 1 with colour 23 would otherwise share a key with warehouse 12 and
  // colour 3.
  const of = (warehouseId: string, id: string) => `${warehouseId}\n${id}`;
  // A row without an index takes part through any other row of the same colour or size in its
  // warehouse; where several give one, the last counts.
  for (const { warehouseId, colorId, sizeId, colorSortIndex, sizeSortIndex } of rows) {
    if (colorSortIndex !== undefined) colors.set(of(warehouseId, colorId), colorSortIndex);
    if (sizeSortIndex !== undefined) sizes.set(of(warehouseId, sizeId), sizeSortIndex);
  }
  // Sizes decide only within one colour. Two colours without an index compare as equal, and their
  // rows stay as entered.
  return (a, b) =>
    a.colorId === b.colorId
      ? compared(sizes.get(of(a.warehouseId, a.sizeId)), sizes.get(of(b.warehouseId, b.sizeId)))
      : compared(colors.get(of(a.warehouseId, a.colorId)), colors.get(of(b.warehouseId, b.colorId)));
}

/** In the order in which colours were entered, each by size. */
function byFirstColor(entered: readonly SkuRow[]): Compare {
  const colors = positionsOf(entered.map(({ colorId }) => colorId));
  // Each criterion is asked only when those before it give 0. Red, blue, red as entered gives both
  // red rows first; of two with the same size name, capability 4 comes before 12.
  return (a, b) =>
    compared(colors.get(a.colorId), colors.get(b.colorId)) ||
    collators.plain.compare(a.sizeName, b.sizeName) ||
    a.capability - b.capability ||
    collators.plain.compare(a.mantissa, b.mantissa);
}

function positionsOf(ids: readonly string[]): ReadonlyMap<string, number> {
  // The set drops repeated ids first, so that each keeps its earliest place: b, a, b gives b 0 and
  // a 1. Without it the last b would win and get 2.
  return new Map([...new Set(ids)].map((id, position) => [id, position]));
}

/** What has no place stays where it is. */
function compared(a: number | undefined, b: number | undefined): number {
  return a === undefined || b === undefined ? 0 : a - b;
}

function buildLine(state: CartState, selected: CartSelectedProduct, row: SkuRow): CartLine {
  const { product, skuQuantities, skuPrices, skuDiscounts } = selected;
  const { orderType, context } = state.settings;
  const { key, warehouseId } = row;
  // The sale info of the row's own warehouse goes first, as one product may be sold at different
  // prices in two of them.
  const info =
    state.saleInfoByScope[productPriceScopeKey(state, product.id, warehouseId)] ?? selected.saleInfo;
  const quantity = skuQuantities[key] ?? 0;
  // A price or discount of 0 entered for the SKU stands; only a missing one falls back. With an
  // info price of 12, an entry of 0 gives 0 and no entry gives 12.
  const price = skuPrices[key] ?? info.price;
  const discount = skuDiscounts[key] ?? info.discountPercent;
  const serverLineId = state.serverLineIdBySkuKeyByProductId[product.id]?.[key];
  const productRemark = remarkOf(state, selected, row);
  // Used below only when comparing the price with `clientTypePrice` gives no result. A saved line
  // of a sales order then keeps the result it came with.
  const ownCompareResult =
    orderType === 'sales-order' && row.orderItemKey ? row.compareResult : info.compareResult;
  // A saved line keeps its order item key as line key, while a new one gets a key built from its
  // price and discount too. `is_use` goes along only with goods that come back: in a return order,
  // or with a quantity such as -2 in another one.
  return {
    lineKey: row.orderItemKey || buildLineKey(product, row, price, discount),
    ...(serverLineId && { serverLineId }),
    warehouseId,
    warehouseNo: row.warehouseNo,
    warehouseName: row.warehouseName,
    productId: product.id,
    productNo: product.productNo,
    productName: product.productName,
    ...(productRemark !== undefined && { productRemark }),
    ...supplierOf(row, productSupplierData(product), context),
    imageFileUrl: row.imageFileUrl || product.imageFileUrl,
    imageUrl: product.imageUrl,
    productImageFileUrl: product.imageFileUrl,
    isPromotion: info.isPromotion,
    ...((quantity < 0 || orderType === 'return-order') && { is_use: availabilityOf(state, product.id, row) }),
    colorId: row.colorId || '0',
    colorName: row.colorName,
    sizeId: row.sizeId || '0',
    sizeName: row.sizeName,
    quantity,
    originalQuantity: row.originalQuantity,
    stock: row.stock,
    price,
    clientTypePrice: info.clientTypePrice,
    compareResult: cartPriceCompareResult(price, info.clientTypePrice) ?? ownCompareResult,
    discount,
    discountManuallyChanged: row.discountManuallyChanged === true,
    amount: orderLineAmount(quantity, saleProductQuantityMultiplier(row.capability), price, discount),
    capability: row.capability,
    dozen: row.dozen,
    mantissa: row.mantissa,
    deliveryFeeDetail: row.deliveryFeeDetail,
    perSize: row.perSize,
    perCapability: row.perCapability,
    cartonSplit: row.cartonSplit,
  };
}

/** Each line of a return has its own, where the saved order gave it one. */
function remarkOf(state: CartState, selected: CartSelectedProduct, row: SkuRow): string | undefined {
  if (state.settings.orderType !== 'return-order') return selected.productRemark;
  // An empty remark on the row counts as its own; only a missing one is replaced by that of the
  // product in the row's warehouse.
  return row.productRemark ?? getProductRemark(state, selected.product.id, row.warehouseId);
}

function availabilityOf(state: CartState, productId: string, row: SkuRow): string {
  const { orderType, returnAvailabilityEnabled } = state.settings;
  if (!returnAvailabilityEnabled) return '2';
  // Only a return order reads the value of the row, and an empty one gives way to what is set for
  // the product in that warehouse.
  const own = orderType === 'return-order' ? row.returnAvailability : undefined;
  return own || getReturnAvailability(state, productId, row.warehouseId);
}

function supplierOf(
  row: SkuRow,
  product: ProductSupplier,
  { orderType, ...context }: OrderProductCartContext,
): Pick<CartLine, 'supplierId' | 'supplierName' | 'currencyId' | 'currencyName' | 'currencySymbol'> {
  const ofProduct = {
    supplierId: product.supplierId,
    supplierName: product.supplierName,
    currencyId: product.supplierCurrencyId,
    currencyName: product.supplierCurrencyName,
    currencySymbol: product.supplierCurrencySymbol,
  };
  // A stock-in order that names a supplier puts that supplier before those of row and product, but
  // only for lines that are not saved yet.
  const isForSupplier = orderType === 'stock-in-order' && Boolean(context.supplierId || context.supplierName);
  // A line that the order has keeps its own: one supplier may take several currencies.
  const suppliers =
    isForSupplier && !row.orderItemKey ? [context, row, ofProduct] : [row, ofProduct, context];
  // Of one source alone: the name of one currency must not stand by the symbol of another.
  const currency = suppliers.find(
    source => source.currencyId && (source !== context || isForSupplier || context.supplierId),
  );
  // Id and name are looked up separately, so they may come from two sources. The currency of the
  // order counts only if the order has a supplier id or is a stock-in for a supplier. That check
  // compares `context` by identity, so the list must hold the object itself and no copy.
  return {
    supplierId: suppliers.find(({ supplierId }) => supplierId)?.supplierId,
    supplierName: suppliers.find(({ supplierName }) => supplierName)?.supplierName,
    currencyId: currency?.currencyId,
    currencyName: currency?.currencyName,
    currencySymbol: currency?.currencySymbol,
  };
}
