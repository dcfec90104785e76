import type { OrderMode, OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import { trimmedText } from '#/utils/textOf';

/** What an order's page reads of the parameters that it was opened with. */

export function resolveOrderMode(mode: unknown): OrderMode {
  return mode === 'edit' || mode === 'view' ? mode : 'create';
}

export function resolveOrderId(routeParams: OrderRouteParams | undefined): string {
  const { id, sale_order_id, saleOrderId, orderId } = routeParams ?? {};
  return String(id ?? sale_order_id ?? saleOrderId ?? orderId ?? '');
}

/** What a new order is made from; empty for one that begins blank. */
export function resolveCreateSource(routeParams: OrderRouteParams): string {
  const source = trimmedText(routeParams.source);
  if (source !== '') return source;
  const isCopy = ['1', 'true'].includes(
    trimmedText(routeParams.copy_sale_order ?? routeParams.copySaleOrder),
  );
  return isCopy ? 'copy-sale-order' : '';
}

/** Only an order that begins blank is kept on the device: any other can be made again from its source. */
export function shouldUseOrderDraftByDefault({
  mode,
  routeParams,
}: {
  mode: OrderMode;
  routeParams?: OrderRouteParams;
}): boolean {
  return mode === 'create' && trimmedText(routeParams?.source) === '';
}
