/*
 * Totals one field over order lines, turning each value into a number with serverNumber before
 * sumOrderQuantities adds them.
 */
import { serverNumber } from '#/data/serverValues';
import type { OrderItem } from '#/order/lines/OrderItem';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';

/** Exact. */
export function lineTotal(lines: readonly OrderItem[], field: 'quantity' | 'amount'): number {
  return sumOrderQuantities(lines.map(line => serverNumber(line[field])));
}
