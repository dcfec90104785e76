/*
 * Talks to the server for the list of return orders and turns its answer into one typed page. The
 * request hands back the raw answer, and the mapping is a separate step without network access, so
 * it can be tested with literals. The suggestions for order numbers take the same silent way.
 */
import type { CompleteQuery } from '#/data/autoCompleteSources';
import { recordOf } from '#/data/serverValues';
import { httpClient } from '#/network/HttpClient';
import { answeredOrders, answerPart } from './returnOrderListAnswer';
import { mapReturnOrderListItem, type ReturnOrderListItem } from './returnOrderListItem';
import {
  mapReturnOrderListDateTotals,
  mapReturnOrderListTotals,
  type ReturnOrderListDateTotals,
  type ReturnOrderListTotals,
} from './returnOrderListTotals';

export interface ReturnOrderListPage {
  items: ReturnOrderListItem[];
  /** 0: the server doesn't say. */
  totalPages: number;
  /**
   * Looked up by the same text as an item's `returnDate`.
   */
  dateTotals: ReturnOrderListDateTotals;
  /**
   * Missing when the answer has no sums or an empty record of them.
   */
  totals?: ReturnOrderListTotals;
}

/** The list shows loads and failures by itself. */
const SILENT = { showToast: false, showLoading: false };

/**
 * Aborting the signal cancels the request, for instance when newer filters replace it.
 */
export function getReturnOrderList(params: Record<string, unknown>, signal: AbortSignal): Promise<unknown> {
  return httpClient.post('/ReturnSaleOrder/index', params, { ...SILENT, signal });
}

export function mapReturnOrderListPage(envelope: unknown): ReturnOrderListPage {
  // Either spelling may come, as number or text; anything unreadable ends as 0.
  const { totalPages, total_pages } = recordOf(answerPart(envelope, 'pageInfo'));
  return {
    items: answeredOrders(envelope).map(mapReturnOrderListItem),
    totalPages: Number(totalPages ?? total_pages) || 0,
    dateTotals: mapReturnOrderListDateTotals(envelope),
    totals: mapReturnOrderListTotals(envelope),
  };
}

export function getReturnOrderNoComplete({ term }: CompleteQuery): Promise<unknown> {
  return httpClient.post('/AutoComplete/returnSaleOrderNo', { term }, SILENT);
}

export function getSaleOrderNoComplete({ term }: CompleteQuery): Promise<unknown> {
  return httpClient.post('/AutoComplete/saleOrderNo', { term }, SILENT);
}
