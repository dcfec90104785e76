import { isAccepted } from '#/network/answers';
import { type ApiEnvelope, type HttpRequestOptions, httpClient } from '#/network/HttpClient';
import { isAbsent } from '#/network/isAbsent';

/**
 * The server's actions for yarn production orders and production orders. Each hands back the answer as it came; a lost
 * connection comes as the failure itself, without a `status`.
 */

type Id = string | number;

interface ListRequest {
  nextPage: number;
  listRows: number;
  signal?: AbortSignal;
  [filter: string]: unknown;
}

/** The caller tells of failures itself. */
const quietly: HttpRequestOptions = { showToast: false };
const showingLoading: HttpRequestOptions = { showLoading: true };

const SHARED_VIEW = '/YarnProduction/view/cloud_print/1/only_print/1/is_share/1/';

export function getYarnProductionList({ signal, ...filters }: ListRequest): Promise<ApiEnvelope> {
  return httpClient.post('/YarnProduction/index', filters, { signal });
}

export function getYarnProductionDetail(order: { id: Id }): Promise<ApiEnvelope> {
  return httpClient.get('/YarnProduction/view', order, quietly);
}

export function getYarnEdit(order: { id: Id }): Promise<ApiEnvelope> {
  return httpClient.get('/YarnProduction/edit', order, quietly);
}

/** What a new order like this one begins with. */
export function copyYarnProduction(order: { id: Id }): Promise<ApiEnvelope> {
  return httpClient.get('/YarnProduction/add', order, quietly);
}

export function insertYarnProduction(
  order: object,
  options?: { signal?: AbortSignal },
): Promise<ApiEnvelope> {
  return httpClient.post('/YarnProduction/insert', order, { ...showingLoading, ...options });
}

export function updateYarnProduction(
  order: object,
  options?: { signal?: AbortSignal },
): Promise<ApiEnvelope> {
  return httpClient.post('/YarnProduction/update', order, { ...showingLoading, ...options });
}

/** An order that is gone counts as deleted, whoever did it: an answer may have been lost, and each further try is refused. */
export async function deleteYarnProduction(order: { id: Id }): Promise<ApiEnvelope> {
  const answer = await httpClient.get('/YarnProduction/delete', order, showingLoading);
  if (isAccepted(answer)) return answer;
  const found = await getYarnProductionDetail(order).catch(() => undefined);
  return (await isAbsent(found)) ? { status: 1 } : answer;
}

/** Completes whole orders; a single send-out is finished through `ProcessOrder`. */
export function setFinishDetailState(orders: { ids: readonly Id[] }): Promise<ApiEnvelope> {
  return httpClient.post('/YarnProduction/setFinishDetailState', orders, { ...showingLoading, ...quietly });
}

export function shareYarnProduction(order: { id: Id }): Promise<ApiEnvelope> {
  return httpClient.get(SHARED_VIEW, order, quietly);
}

export function shareProcessOrder(processOrder: {
  id: Id;
  order_print_type: 'processOrder';
  process_order_type: Id;
  process_order_id: Id;
}): Promise<ApiEnvelope> {
  return httpClient.get(SHARED_VIEW, processOrder, quietly);
}

/** Asked through the functions of `basicInfo.ts`. */
export function getBasicInfoByYarnProduction(query: {
  by_type: 'client' | 'product' | 'factory';
  [field: string]: unknown;
}): Promise<ApiEnvelope> {
  return httpClient.post('/Ajax/getBasicInfoByYarnProduction', query);
}

/** Everything that is done with send-outs and what comes back of them, named by `process_order_action`. */
export function ProcessOrder(request: {
  id: Id;
  process_order_action: string;
  process_order_type: Id;
  [field: string]: unknown;
}): Promise<ApiEnvelope> {
  return httpClient.post('/YarnProduction/processOrder', request, quietly);
}

/** The server keeps the selection under `tocken`, with which the host's page then asks for it. */
export function selectStayProcessProduct(selection: {
  product_id: Id;
  flow: string;
  from: 'stay_list';
  tocken: string;
  check_all: 'false';
  check_ids: readonly Id[];
}): Promise<ApiEnvelope> {
  return httpClient.post('/Ajax/getRelationFlowProductInfoForStayList', selection, quietly);
}

export function getProductionOrderList({ signal, ...filters }: ListRequest): Promise<ApiEnvelope> {
  return httpClient.post('/ProductionOrder/index', filters, { signal });
}

export function deleteProductionOrder(order: { id: Id }): Promise<ApiEnvelope> {
  return httpClient.get('/ProductionOrder/delete', order, showingLoading);
}

/** Type 1 marks an order's product as finished, 2 takes that back. */
export function setProductionOrderFinishDetailState(change: {
  type: 1 | 2;
  show_type: 'by_product';
  product_id: Id;
  production_order_id: Id;
}): Promise<ApiEnvelope> {
  return httpClient.get('/ProductionOrder/setFinishDetailState', change, { ...showingLoading, ...quietly });
}

export function addClientBrand(brand: {
  client_id: Id;
  brand_name: string;
  comments: string;
  /** Uploaded before. */
  pics?: readonly { id: Id }[];
}): Promise<ApiEnvelope> {
  return httpClient.post('/App/addClientBrand', brand, quietly);
}
