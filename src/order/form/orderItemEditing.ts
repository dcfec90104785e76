/*
 * Calculates an order line anew when its price, discount or quantity changes.
 * updateOrderItemPriceAndDiscount is the centre: it gathers the new values, compares them with the
 * line and returns a copy, or the line itself. applyCustomerDiscountToOrderItems runs it over a
 * whole order with one shared text cache. Lines are never changed in place, so callers have to use
 * what is returned.
 */
import { normalizeDiscountPercent, parseDiscountPercent } from '#/order/lines/discountPercent';
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderLineAmount } from '#/order/lines/orderArithmetic';
import { orderPriceText } from '#/order/lines/orderTexts';
import { saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import { cartPriceCompareResult } from '#/order/lines/saleInfo';
import { clamp } from '#/utils/clamp';
import { trimmedText } from '#/utils/textOf';

export interface OrderItemUpdateOptions {
  /**
   * Keeps the line's price and compareResult; amount and price text still follow the price passed
   * in.
   */
  preservePrice?: boolean;
  /**
   * Keeps the line's discount and its manual flag; amount and price text still follow the
   * percentage passed in.
   */
  preserveDiscount?: boolean;
  /** True when absent. */
  discountManuallyChanged?: boolean;
  /** The texts made so far in one pass over many lines. */
  priceTextCache?: Map<string, string>;
}

/** The very same line where nothing changes, so that the order's change set holds real changes only. */
export function updateOrderItemPriceAndDiscount(
  line: OrderItem,
  price: number,
  discountPercent: number,
  quantity = line.quantity,
  options: OrderItemUpdateOptions = {},
): OrderItem {
  const { preservePrice = false, preserveDiscount = false, discountManuallyChanged = true } = options;
  const changes: Partial<OrderItem> = {
    quantity,
    priceText: cachedPriceText(price, quantity, discountPercent, options.priceTextCache),
    amount: orderItemAmount(line, price, discountPercent, quantity),
  };
  if (!preservePrice) {
    changes.price = price;
    // Without a client type price to compare with, the earlier result stays.
    changes.compareResult = cartPriceCompareResult(price, line.clientTypePrice) ?? line.compareResult;
  }
  if (!preserveDiscount) {
    changes.discount = positive(discountPercent);
    changes.discountManuallyChanged = discountManuallyChanged;
  }
  // Compares just the fields set above, and strictly. Passing the default flag of true for a line
  // that has false is therefore a change.
  const isChanged = Object.entries(changes).some(
    ([field, value]) => line[field as keyof OrderItem] !== value,
  );
  if (!isChanged) return line;

  // Records the saved quantity at the first change only: going from 4 to 6 stores 4, and going on
  // to 7 leaves it at 4. Lines without a serverLineId have no saved quantity to keep.
  const leavesSavedQuantity =
    trimmedText(line.serverLineId) !== '' && line.originalQuantity == null && quantity !== line.quantity;
  return { ...line, ...changes, ...(leavesSavedQuantity && { originalQuantity: line.quantity }) };
}

export function orderItemPriceText(price: number, quantity: number, discountPercent: number): string {
  return orderPriceText(String(price), quantity, normalizeDiscountPercent(discountPercent));
}

export function orderItemAmount(
  line: Pick<OrderItem, 'capability' | 'quantity'>,
  price: number,
  discountPercent: number,
  quantity = line.quantity,
): number {
  // A line without a capability counts singly: 10 × 4 is 40, while a capability of 6 makes 12.5 ×
  // 3 into 225.
  const capability = saleProductQuantityMultiplier(line.capability);
  return orderLineAmount(quantity, capability, price, positive(discountPercent));
}

/** A new customer's discount goes over every line, also those whose own was typed. */
export function applyCustomerDiscountToOrderItems(
  lines: readonly OrderItem[],
  customerDiscount: unknown,
): OrderItem[] {
  // '12,5' is read as 12.5 and 120 is held at 100; an absent or unreadable discount becomes 0,
  // which clears that of the lines.
  const discount = clamp(parseDiscountPercent(customerDiscount) ?? 0, 0, 100);
  // The cache lasts for this one pass, in which lines of equal price and quantity share their
  // text.
  const options = { discountManuallyChanged: false, priceTextCache: new Map<string, string>() };
  return lines.map(line =>
    updateOrderItemPriceAndDiscount(line, Number(line.price ?? 0), discount, line.quantity, options),
  );
}

export function orderItemDiscountPercent(line: Pick<OrderItem, 'discount'>): number {
  const discount = Number(line.discount);
  // An absent or non-numeric discount gives 0, and so does a negative one.
  return Number.isFinite(discount) ? positive(discount) : 0;
}

export const orderItemEditorDiscountPercent = orderItemDiscountPercent;

function cachedPriceText(
  price: number,
  quantity: number,
  discountPercent: number,
  cache: Map<string, string> | undefined,
): string {
  // The text depends on these three values alone, so they make up the whole key.
  const key = `${price}|${quantity}|${discountPercent}`;
  const text = cache?.get(key) ?? orderItemPriceText(price, quantity, discountPercent);
  cache?.set(key, text);
  return text;
}

function positive(value: number): number {
  // The || 0 catches NaN, which Math.max would otherwise pass on.
  return Math.max(0, value || 0);
}
