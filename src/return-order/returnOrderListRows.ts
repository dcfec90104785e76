/*
 * Flattens the orders into rows for a list, with a heading row wherever the return date changes. A
 * heading is pushed first and its count raised afterwards, as its orders follow.
 */
import type { ReturnOrderListItem } from './returnOrderListItem';
import type { ReturnOrderListDateTotal, ReturnOrderListDateTotals } from './returnOrderListTotals';

export interface ReturnOrderListDateRow {
  type: 'date';
  key: string;
  date: string;
  orderCount: number;
  total: ReturnOrderListDateTotal;
}

export type ReturnOrderListRow =
  ReturnOrderListDateRow | { type: 'order'; key: string; item: ReturnOrderListItem };

/**
 * For dates the server sent no sums for.
 */
const noTotal: ReturnOrderListDateTotal = { quantity: '', amount: '', currencyTotals: [] };

/** Orders in the server's order, which brings those of one date together, each block under its date. */
export function buildReturnOrderListRows(
  items: readonly ReturnOrderListItem[],
  dateTotals: ReturnOrderListDateTotals = new Map(),
): ReturnOrderListRow[] {
  const rows: ReturnOrderListRow[] = [];
  let heading: ReturnOrderListDateRow | undefined;
  // Starts empty, so undated orders at the very top get no heading.
  let date = '';
  for (const [position, item] of items.entries()) {
    if (item.returnDate !== date) {
      date = item.returnDate;
      const total = dateTotals.get(date) ?? noTotal;
      // Undated blocks take their position as key. Dated keys stay unique only while each date
      // forms a single block.
      heading = { type: 'date', key: `date-${date || position}`, date, orderCount: 0, total };
      rows.push(heading);
    }
    if (heading) heading.orderCount += 1;
    rows.push({ type: 'order', key: orderRowKey(item.id || item.orderNo || String(position)), item });
  }
  return rows;
}

export function orderRowKey(id: string): string {
  return `order-${id}`;
}
