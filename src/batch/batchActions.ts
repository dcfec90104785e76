/*
 * Applies one price change or deletion to the chosen lines and returns a new list, leaving the
 * given products unaltered. The choice is first resolved to a set of cart keys, then each
 * product's key is looked up in it. Keys, prices and amounts come from the arithmetic passed in,
 * so screens with different rules share this one pass.
 */
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import type { BatchProductLine } from './BatchCartLine';
import { leadingNumber } from './batchProducts';

export type BatchActionName = 'discount' | 'price' | 'add_price' | 'sub_price' | 'delete';

/** One change of many lines. */
export interface BatchAction {
  action: BatchActionName;
  /** Null changes no price. */
  value: number | null;
  mode: 'product' | 'sku';
  /** Of the chosen rows, by product. */
  productLineIds?: readonly string[];
  /** Of the chosen lines, by SKU. */
  cartKeys?: readonly string[];
  fractionDigits?: number;
}

/**
 * The discount is a percentage taken off: 15 leaves 85% of the price.
 */
export interface LinePrice {
  price: number;
  discount: number;
}

/** How a screen works out prices and amounts. */
export interface BatchArithmetic {
  /**
   * Has to build the same keys as those in the selection and in the product lines' cartKeys, or no
   * line is found.
   */
  buildCartLineKey(product: BatchProduct): string;
  /** Undefined leaves the line as it is. */
  priceAfter(
    former: LinePrice,
    action: BatchActionName,
    value: number,
    digits: number,
  ): LinePrice | undefined;
  money(price: LinePrice, quantity: number, product: BatchProduct): string;
}

export function resolveTargetKeys(
  action: BatchAction,
  productLines: readonly BatchProductLine[],
): Set<string> {
  // A missing list gives an empty set, so nothing is changed. In product mode an id without a
  // product line adds no keys.
  if (action.mode !== 'product') return new Set(action.cartKeys);
  const ids = new Set(action.productLineIds);
  return new Set(productLines.flatMap(line => (ids.has(line.id) ? line.cartKeys : [])));
}

export function changeProducts(
  products: readonly BatchProduct[],
  action: BatchAction,
  productLines: readonly BatchProductLine[],
  arithmetic: BatchArithmetic,
): BatchProduct[] {
  const keys = resolveTargetKeys(action, productLines);
  // Lines with equal keys can't be told apart here and are changed or deleted together.
  const isMeant = (product: BatchProduct) => keys.has(arithmetic.buildCartLineKey(product));
  // Must come before the check for null, because deleting carries no value and would otherwise
  // return every line.
  if (action.action === 'delete') return products.filter(product => !isMeant(product));
  const { value, fractionDigits = 2 } = action;
  if (value === null) return [...products];
  return products.map(product => {
    if (!isMeant(product)) return product;
    // Products hold numbers or text, so both are read as numbers first; a missing discount is
    // later written as '0'.
    const former = { price: leadingNumber(product.price), discount: leadingNumber(product.discount) };
    const next = arithmetic.priceAfter(former, action.action, value, fractionDigits);
    if (!next) return product;
    const money = arithmetic.money(next, leadingNumber(product.quantity), product);
    return { ...product, price: String(next.price), discount: String(next.discount), money };
  });
}
