/*
 * Fetches what a customer bought of a product before, either with the product's stock or page by
 * page, and brings both answers into one form of items and page numbers. The first load tries the
 * stock answer and goes to the page endpoint only if that brought no items. Without a client or a
 * product nothing is sent and the empty result comes back. The helpers that drop blank fields and
 * read a sale record also serve the larger storage request, so a change to them affects both.
 */
import { Network } from '#/network/Network';
import { numberValue } from '#/order/lines/orderValueHelpers';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import type { OrderSaleHistoryResult, ProductSaleHistoryContext } from './saleHistory';

/**
 * This one object is handed out wherever there is no history, so callers must not change it.
 */
export const emptyOrderSaleHistoryResult: OrderSaleHistoryResult = {
  items: [],
  pageInfo: { nowPage: 0, totalPages: 0 },
};

/**
 * The POST below spreads all of this; the GET names its settings one by one, because it has no
 * body that would need a format.
 */
const quietly = {
  acceptStatus: [1],
  bodyFormat: 'formUrlEncoded',
  logError: false,
  showToast: false,
} as const;

/** The product stands last, so that all products of one context share the beginning. */
export function orderSaleHistoryCacheKey(productId: string, context: ProductSaleHistoryContext): string {
  // Blank fields keep their place, so a value can't be taken for its neighbour's: client 1,
  // currency 2 and product 10 with the rest blank give 1|2|||||10.
  return [
    context.clientId,
    context.currencyId,
    context.basicId,
    context.countryId,
    context.orderDate,
    context.excludeSaleOrderIds,
    productId,
  ]
    .map(trimmedText)
    .join('|');
}

/** Reads a list of earlier sales with its pages. */
export function normalizeSaleRecord(
  value: unknown,
  pageInfo = isRecord(value) ? value.pageInfo : undefined,
): OrderSaleHistoryResult {
  // By now pageInfo is either what the caller passed or, if that was undefined, the one inside
  // value.
  if (!isRecord(value)) return emptyOrderSaleHistoryResult;
  const pages = isRecord(pageInfo) ? pageInfo : {};
  return {
    items: Array.isArray(value.list) ? value.list.filter(isRecord) : [],
    pageInfo: { nowPage: numberValue(pages.nowPage), totalPages: numberValue(pages.totalPages) },
  };
}

// These never fail: where the server refuses there is no history.

/** The first page that comes with a product's prices and stock. */
export async function fetchProductSaleStorageHistory(
  product: string,
  context: ProductSaleHistoryContext,
): Promise<OrderSaleHistoryResult> {
  const clientId = trimmedText(context.clientId);
  const productId = trimmedText(product);
  if (clientId === '' || productId === '') return emptyOrderSaleHistoryResult;
  const { ok, body } = await Network.session.post('/App/saleStorage', {
    ...quietly,
    query: filled({ client_id: clientId, currency_id: context.currencyId }),
    body: {
      ...filled({
        basic_id: context.basicId,
        country_id: context.countryId,
        order_date: context.orderDate,
        exclude_sale_order_ids: context.excludeSaleOrderIds,
      }),
      query: { 'a.product_id': productId },
    },
  });
  // A refused answer becomes an empty record, whose missing sale_record then reads as the empty
  // history.
  const list = ok && isRecord(body?.list) ? body.list : {};
  return normalizeSaleRecord(list.sale_record);
}

/** Pages count from 1. */
export async function fetchProductSaleHistoryPage(
  product: string,
  context: ProductSaleHistoryContext,
  page: number,
): Promise<OrderSaleHistoryResult> {
  const clientId = trimmedText(context.clientId);
  const productId = trimmedText(product);
  if (clientId === '' || productId === '') return emptyOrderSaleHistoryResult;
  // Keeps the page whole and at least 1: 0 and -3 become 1, 2.7 becomes 2.
  const number = Math.max(1, Math.floor(page));
  const { ok, body } = await Network.session.get('/Ajax/getSaleRecordList', {
    acceptStatus: quietly.acceptStatus,
    logError: false,
    showToast: false,
    query: filled({
      nextPage: number,
      p: number,
      client_id: clientId,
      currency_id: context.currencyId,
      basic_id: trimmedText(context.basicId) || '1',
      product_id: productId,
      module: 'SaleOrder',
      exclude_sale_order_ids: context.excludeSaleOrderIds,
    }),
  });
  if (!ok || !body) return emptyOrderSaleHistoryResult;
  const list = isRecord(body.list) ? body.list : {};
  // Page numbers beside the list win over those inside it; if neither is there,
  // normalizeSaleRecord looks in the list once more and ends with no pages.
  return normalizeSaleRecord(list, body.pageInfo ?? list.pageInfo);
}

export async function fetchProductSaleHistoryInitial(
  productId: string,
  context: ProductSaleHistoryContext,
): Promise<OrderSaleHistoryResult> {
  // The second request waits for the first because it is needed only when that one has no items. A
  // refusal and a customer without sales look the same here, so both lead to page 1.
  const withStock = await fetchProductSaleStorageHistory(productId, context);
  return withStock.items.length > 0 ? withStock : fetchProductSaleHistoryPage(productId, context, 1);
}

/** The fields as trimmed texts, empty ones left out. */
export function filled(fields: Record<string, unknown>): Record<string, string> {
  // Trimming comes before the test, so a field of mere spaces is dropped too: a client_id of ' 1 '
  // and a currency_id of '' leave just client_id '1'.
  const texts = Object.entries(fields).map(([name, value]) => [name, trimmedText(value)] as const);
  return Object.fromEntries(texts.filter(([, text]) => text !== ''));
}
