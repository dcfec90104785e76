import type { OrderItem } from '#/order/lines/OrderItem';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { textOf } from '#/utils/textOf';

/** 0 for whatever is no number. */
export function lineNumber(value: unknown): number {
  const number = typeof value === 'number' ? value : Number(textOf(value).replaceAll(',', ''));
  return Number.isFinite(number) ? number : 0;
}

/** Exact. */
export function lineTotal(lines: readonly OrderItem[], field: 'quantity' | 'amount'): number {
  return sumOrderQuantities(lines.map(line => lineNumber(line[field])));
}
