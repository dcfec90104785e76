import {
  chosenId,
  completionText,
  emptyRange,
  type FilterValues,
  isFilterRange,
  noEntry,
} from '#/ui/filter/filterValues';
import { DateFormatter } from '#/utils/DateFormatter';
import { isRecord } from '#/utils/isRecord';
import { startOfDay } from '#/utils/startOfDay';
import { trimmedText } from '#/utils/textOf';

/** `orderNo`, `customer`, `taxNo`, `salesOrder`, `salesman`, `product`, `status` and `date`, as the drawer gives them. */
export type ReturnOrderListFilters = FilterValues;

/** Among the returned goods: all, those that can be sold again, and those that can't. */
export const returnedGoods = { all: '-2', available: '1', unavailable: '2' } as const;

/** With today, the list begins with the returns of 180 days. */
export const DEFAULT_DAYS = 180;

export function createReturnOrderListFilters(): ReturnOrderListFilters {
  return {
    orderNo: noEntry,
    customer: noEntry,
    taxNo: '',
    salesOrder: noEntry,
    salesman: noEntry,
    product: noEntry,
    status: returnedGoods.all,
    date: { start: firstDayOf(DEFAULT_DAYS), end: '' },
  };
}

/** The first of so many days that end today. */
export function firstDayOf(days: number): string {
  return DateFormatter.toISO(startOfDay(new Date(), 1 - days));
}

/** The server takes a fragment of an order's number, but of all else only what was chosen. */
export function buildReturnOrderListParams(
  filters: ReturnOrderListFilters,
  page: number,
  pageSize: number,
): Record<string, unknown> {
  const status = trimmedText(filters.status);
  const { start, end } = isFilterRange(filters.date) ? filters.date : emptyRange;
  return filledMembers({
    nextPage: page,
    listRows: pageSize,
    like: { return_sale_order_no: completionText(filters.orderNo) },
    show_tax_no: filters.taxNo,
    sale_order_id: chosenId(filters.salesOrder),
    query: {
      is_use: status === returnedGoods.all ? '' : status,
      'a.client_id': chosenId(filters.customer),
      'a.employee_id': chosenId(filters.salesman),
      product_id: chosenId(filters.product),
    },
    date: { from_return_order_date: start, to_return_order_date: end },
  });
}

function filledMembers(form: Record<string, unknown>): Record<string, unknown> {
  const members = Object.entries(form).map(([name, value]) => [
    name,
    isRecord(value) ? filledMembers(value) : trimmedText(value),
  ]);
  return Object.fromEntries(
    members.filter(([, value]) => (isRecord(value) ? Object.keys(value).length > 0 : value !== '')),
  );
}
