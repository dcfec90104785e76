import { skuRowsByKey } from '#/order/cart/cartState';
import type { CartSelectedProduct, OrderProductCart } from '#/order/cart/OrderProductCart';
import {
  buildProductFitOperationEntries,
  type ProductFitEntry,
  productFitPackCount,
} from '#/order/cart/productFit';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import type { ProductConfig } from '#/order/lines/productConfig';
import type { SkuKey } from '#/order/lines/skuKeys';
import { createSkuStockLimits } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import { type CartSkuSection, rowsQuantity } from './cartLayout';

/** What rows, headings and totals show of the product in the cart. Each view follows its own figure. */

export function skuQuantity({ activeProduct }: OrderProductCart, skuKey: SkuKey): number {
  return activeProduct?.skuQuantities[skuKey] ?? 0;
}

export function colorQuantity({ activeProduct }: OrderProductCart, { rows }: CartSkuSection): number {
  return rowsQuantity(rows, activeProduct?.skuQuantities ?? {});
}

/** Of all rows on screen. Goes by the quantities: they are few beside a thousand rows. */
export function shownQuantity({ activeProduct }: OrderProductCart): number {
  return activeProduct ? sumOrderQuantities(enteredQuantities(activeProduct)) : 0;
}

export function hasNegativeQuantity({ activeProduct }: OrderProductCart): boolean {
  return activeProduct !== null && enteredQuantities(activeProduct).some(quantity => quantity < 0);
}

function enteredQuantities({ skuRows, skuQuantities }: CartSelectedProduct): number[] {
  const rows = skuRowsByKey(skuRows);
  return Object.entries(skuQuantities).flatMap(([key, quantity]) => (rows.has(key) ? quantity : []));
}

export function skuStockLimitOf(cart: OrderProductCart, displayConfig: ProductConfig, row: SkuRow): number {
  const { activeProduct } = cart;
  const limits = createSkuStockLimits(activeProduct?.skuRows ?? [], countsSavedQuantity(cart), displayConfig);
  return limits(row, activeProduct?.skuQuantities ?? {});
}

/** The stock that would be there once the order has gone through; returned goods are counted later. */
export function shownStock(cart: OrderProductCart, displayConfig: ProductConfig, row: SkuRow): number {
  const quantity = skuQuantity(cart, row.key);
  if (cart.orderType === 'return-order') return row.stock;
  if (cart.orderType === 'stock-in-order') {
    return sumOrderQuantities([row.stock, quantity, -(row.originalQuantity ?? 0)]);
  }
  return sumOrderQuantities([skuStockLimitOf(cart, displayConfig, row), -Math.max(0, quantity)]);
}

/** What the number pad of a colour starts from: packs, or what each of its sizes has. */
export function colorEditQuantity(
  { activeProduct }: OrderProductCart,
  packed: readonly ProductFitEntry[],
  { rows }: CartSkuSection,
): number {
  const quantities = activeProduct?.skuQuantities ?? {};
  return packed.length > 0 ? productFitPackCount(packed, quantities) : (quantities[rows[0]?.key ?? ''] ?? 0);
}

/** What one pack changes in this colour; empty for a colour that isn't packed. */
export function colorFitEntries(
  fitEntries: readonly ProductFitEntry[],
  { colorId, rows }: CartSkuSection,
): ProductFitEntry[] {
  const ofColor = fitEntries.filter(entry => entry.colorId === colorId);
  return buildProductFitOperationEntries(ofColor, rows);
}

/** Saved lines give their stock back while they are edited. */
export function countsSavedQuantity({ orderType }: OrderProductCart): boolean {
  return orderType === 'sales-order';
}
