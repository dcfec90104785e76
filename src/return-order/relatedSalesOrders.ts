import { recordOf, recordsOf } from '#/data/serverValues';
import { httpClient } from '#/network/HttpClient';
import type { RelatedSalesOrder } from '#/order/draft/OrderDraft';
import { acceptedAnswer } from '#/sales-order/salesOrderApi';
import { trimmedText } from '#/utils/textOf';

/** What was sold to the customer of a return, in the same currency and by the same company. */
export interface RelatedSalesOrderQuery {
  clientId: string;
  currencyId: string;
  basicId: string;
  /** All or part of a sales order's number. */
  saleOrderNo: string;
  /** From 1. */
  nextPage?: number;
}

export interface RelatedSalesOrderPage {
  items: RelatedSalesOrder[];
  nowPage: number;
  totalPages: number;
  hasMore: boolean;
}

export const RETURN_ORDER_RELATED_SALES_PAGE_SIZE = 50;

/** Fails with what the server, or the way to it, has to say. */
export async function getReturnOrderRelatedSalesOrders({
  clientId,
  currencyId,
  basicId,
  saleOrderNo,
  nextPage,
}: RelatedSalesOrderQuery): Promise<RelatedSalesOrderPage> {
  const page = pageNumber(nextPage, 1);
  const query = {
    client_id: trimmedText(clientId),
    currency_id: trimmedText(currencyId),
    basic_id: trimmedText(basicId),
    sale_order_no: trimmedText(saleOrderNo),
    nextPage: page,
    listRows: RETURN_ORDER_RELATED_SALES_PAGE_SIZE,
  };
  const answer = await httpClient.post('/Ajax/getReturnRelationSaleOrderList', query, { showToast: false });
  return mapReturnOrderRelatedSalesOrderPage(acceptedAnswer(answer), page);
}

/** Servers wrap the list in different ways. `page` is what was asked for. */
export function mapReturnOrderRelatedSalesOrderPage(answer: unknown, page: number): RelatedSalesOrderPage {
  const whole = recordOf(answer);
  const data = recordOf(whole.data);
  const places = [whole, data, recordOf(whole.list), recordOf(data.list)];
  const pageInfo = recordOf(places.map(place => place.pageInfo).find(info => info != null));
  const nowPage = pageNumber(pageInfo.nowPage, page);
  const totalPages = pageNumber(pageInfo.totalPages, nowPage);
  const rows = [whole.list, recordOf(whole.list).list, data.list, recordOf(data.list).list].find(
    Array.isArray,
  );
  const items = recordsOf(rows)
    .map(row => ({ id: trimmedText(row.id), orderNo: trimmedText(row.sale_order_no) }))
    .filter(({ id, orderNo }) => id !== '' && orderNo !== '');
  return { items, nowPage, totalPages, hasMore: totalPages > nowPage };
}

function pageNumber(value: unknown, fallback: number): number {
  const number = Math.floor(Number(value));
  return Number.isFinite(number) && number > 0 ? number : fallback;
}
