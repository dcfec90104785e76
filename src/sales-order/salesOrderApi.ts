import { failureText, isAccepted } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import type { OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import { firstTextValue } from '#/order/lines/orderTexts';
import { salesOrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import { isRecord } from '#/utils/isRecord';
import { textOf, trimmedText } from '#/utils/textOf';

/** What the sales order's page asks of the server, but for saving. Nothing here shows a message of its own. */

type ServerAnswer = Record<string, unknown>;

export interface SalesOrderTypeOption {
  id: string;
  name: string;
}

/** Which saved order is meant. */
export interface SalesOrderQuery {
  id: string;
  sys_id?: unknown;
}

const quiet = { showToast: false };

/** Fails with what the server, or the way to it, has to say. */
export function acceptedAnswer(answer: unknown): ServerAnswer {
  if (!isAccepted(answer)) throw new Error(failureText(answer, t('request_failed')));
  return answer as ServerAnswer;
}

export function shouldPrefillSalesOrderNo(): boolean {
  return salesOrderDocumentNumberPolicy().assignment === 'prefetch';
}

/** Empty when the server has none. */
export async function getNextSalesOrderNo(): Promise<string> {
  const answer = await httpClient.get('/Ajax/getNextOrderNoToApp', { type: 'sale_order' }, quiet);
  if (answer.status != null && Number(answer.status) !== 1) return '';
  const { rs, data } = answer;
  const places = [answer, rs, data, isRecord(data) ? data.rs : undefined];
  return firstTextValue(...places.map(place => (isRecord(place) ? place.order_no : '')));
}

/** Only where the company wants to see a new order's number beforehand. An order can do without. */
export async function loadNextSalesOrderNo(): Promise<string> {
  return shouldPrefillSalesOrderNo() ? getNextSalesOrderNo().catch(() => '') : '';
}

/** What kinds of sales the company knows; none when the server refuses. */
export async function getSalesOrderTypes(): Promise<SalesOrderTypeOption[]> {
  return (await askSalesOrderTypes()) ?? [];
}

/** Nothing when the server refuses. */
export async function askSalesOrderTypes(signal?: AbortSignal): Promise<SalesOrderTypeOption[] | undefined> {
  const answer = await httpClient.get('/Ajax/getProductQualityToApp', {}, { ...quiet, signal });
  if (answer.status !== 1) return undefined;
  const data = isRecord(answer.data) ? answer.data.list : answer.data;
  const rows = [answer.list, data].find(Array.isArray) ?? [];
  return rows
    .filter(isRecord)
    .map(row => ({
      id: trimmedText(row.id),
      name: trimmedText(row.product_quality_name) || trimmedText(row.name),
    }))
    .filter(({ id, name }) => id !== '' && name !== '');
}

/** Only the server's own first type is a default; any other is for the user to choose. */
export function salesOrderTypeDefaultPatch(types: readonly SalesOrderTypeOption[]): OrderDraftPatch {
  const [first] = types;
  return first?.id === '1' ? { salesOrderTypeId: first.id, salesOrderTypeName: first.name } : {};
}

export function getSalesOrderEdit({ id, sys_id }: SalesOrderQuery): Promise<ServerAnswer> {
  return httpClient.get('/SaleOrder/edit', { id, sys_id }, quiet);
}

export function getSalesOrderView({ id, sys_id }: SalesOrderQuery): Promise<ServerAnswer> {
  return httpClient.get('/SaleOrder/view', { id, sys_id }, quiet);
}

export function getSalesOrderCopyDraft({ id, sys_id }: SalesOrderQuery): Promise<ServerAnswer> {
  const params = { id, sys_id, order_type: '9', copy_sale_order: '1' };
  return httpClient.post('/SaleOrder/add', undefined, { ...quiet, params });
}

/** Whether a new order is made from another kind of document. */
export function isSalesOrderTransformSource(source: string): boolean {
  return source === 'convert-pre-order' || source === 'convert-production-order';
}

/** The document that a new order is made from. */
export async function getSalesOrderCreateSourceDraft(
  source: string,
  routeParams: OrderRouteParams,
): Promise<ServerAnswer> {
  const { mode, source: _, sourceId, productId, productID, ...params } = routeParams;
  const id = resolveRouteOrderId(routeParams);
  if (source === 'copy-sale-order') return getSalesOrderCopyDraft({ id, sys_id: params.sys_id });
  if (!isSalesOrderTransformSource(source)) throw new Error(`不支持的销售单创建来源: ${source}`);
  return httpClient.get('/SaleOrder/add', { ...params, id }, quiet);
}

export function resolveRouteOrderId(routeParams: OrderRouteParams): string {
  const { sourceId, id, sale_order_id, saleOrderId, orderId } = routeParams;
  return textOf(sourceId ?? id ?? sale_order_id ?? saleOrderId ?? orderId).trim();
}
