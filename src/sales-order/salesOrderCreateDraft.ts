import type { OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderCreateDraftLoadArgs } from '#/order/draft/OrderWorkflowConfig';
import { readFixedConfig } from '#/order/lines/configReading';
import {
  resolveSalesOrderCreateBasicPatch,
  resolveSalesOrderCreateSalesmanPatch,
} from '#/order/lines/salesOrderPolicies';
import { resolveCreateSource } from '#/order/workflow/orderRoute';
import { askSalesOrderTypes, loadNextSalesOrderNo, salesOrderTypeDefaultPatch } from './salesOrderApi';
import { loadSalesOrderFromSource } from './salesOrderFromSource';

const ATTEMPTS = 3;

/** What a new sales order begins with: the company's defaults, or another document. */
export async function loadSalesOrderCreateDefaultDraft(
  request: OrderCreateDraftLoadArgs,
): Promise<OrderDraftPatch> {
  const source = resolveCreateSource(request.routeParams);
  if (source !== '') return loadSalesOrderFromSource(source, request);
  // The order can be written while the server is slow to tell its types.
  void loadSalesOrderTypeDefaultPatch(request.signal).then(request.onDefaultsLoaded);
  const read = request.defaultDraftContext?.objectForNestedKeyPath ?? readFixedConfig;
  const [number, salesman] = await Promise.all([
    numberPatch(request),
    resolveSalesOrderCreateSalesmanPatch(read),
  ]);
  return { ...resolveSalesOrderCreateBasicPatch(read), ...salesman, ...number };
}

/** An order that has a number already can be written on; a colleague may have used it, so the next one still follows. */
async function numberPatch({ draft, onDefaultsLoaded }: OrderCreateDraftLoadArgs): Promise<OrderDraftPatch> {
  const next = loadNextSalesOrderNo().then(orderNo => (orderNo === '' ? {} : { orderNo }));
  if (draft.orderNo === '') return next;
  void next.then(onDefaultsLoaded);
  return {};
}

async function loadSalesOrderTypeDefaultPatch(signal: AbortSignal): Promise<OrderDraftPatch> {
  for (let attempt = 0; attempt < ATTEMPTS && !signal.aborted; attempt += 1) {
    const types = await askSalesOrderTypes(signal).catch(() => undefined);
    if (types && !signal.aborted) return salesOrderTypeDefaultPatch(types);
  }
  return {};
}
