import { answeredList } from '#/data/answeredList';
import type { Page } from '#/data/createPages';
import { recordOf, recordsOf, type ServerFields, serverNumber } from '#/data/serverValues';
import { failureText } from '#/network/answers';
import type { ApiEnvelope } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { type ListedOrders, type ProductionListItem, readProductionListItem } from './productionListItem';
import { type RemindSummaryItem, readRemindSummary } from './remindSummary';

/** Stands above the orders of a day. */
export interface DateHeaderRow {
  type: 'dateHeader';
  id: string;
  date: string;
  /** Of all that day, for production orders alone. */
  quantity: string;
}

export type ProductionListRow = DateHeaderRow | ProductionListItem;

export function isDateHeader(row: ProductionListRow): row is DateHeaderRow {
  return row.type === 'dateHeader';
}

export function rowKey(row: ProductionListRow): string {
  return isDateHeader(row) ? row.id : row.listItemKey;
}

/** Throws what the server answers instead of a list. */
export function readProductionListPage(
  answer: ApiEnvelope,
  { page, listRows }: { page: number; listRows: number },
  listed: ListedOrders,
): Page<ProductionListRow, RemindSummaryItem[]> {
  if (answer instanceof Error) throw answer;
  // Without a status it is a list, but the page of a network's login isn't.
  if (!isRecord(answer) || textOf(answer.status ?? 1) !== '1')
    throw new Error(failureText(answer, 'refused'));
  const rows = flattenProductionList(recordOf(answeredList(answer)), listed);
  const pages =
    serverNumber(recordOf(answer.pageInfo).totalPages) ||
    Math.ceil(serverNumber(recordOf(answer.all_total).count) / listRows);
  const isFull = rows.filter(row => !isDateHeader(row)).length >= listRows;
  return {
    rows,
    hasMore: pages > 0 ? page < pages : isFull,
    summary: readRemindSummary(answer.remind_summary),
  };
}

/** Each day with its orders. A day is a list of them or, with its quantity, holds it as `detail`. */
export function flattenProductionList(days: ServerFields, listed: ListedOrders): ProductionListRow[] {
  return Object.entries(days).flatMap(([date, day]): ProductionListRow[] => {
    const { detail, fdml_sum_quantity } = recordOf(day);
    const orders = recordsOf(Array.isArray(day) ? day : detail);
    return [
      { type: 'dateHeader', id: `header-${date}`, date, quantity: textOf(fdml_sum_quantity) },
      ...orders.map(order => readProductionListItem(order, date, listed)),
    ];
  });
}
