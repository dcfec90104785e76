import { callHost } from '#/bridge/nativeHelpers';
import type { BatchProduct } from '#/order/lines/orderItemConversions';

/** What the host keeps under this key for a batch screen; null from a host that keeps nothing. */
export function getProductBatchOperationProducts(payloadKey: string): Promise<unknown> {
  const method = 'getProductBatchOperationProducts';
  return callHost(method, 'AppRouter', method, payloadKey);
}

export function productBatchOperationFinish(products: readonly BatchProduct[]): Promise<unknown> {
  const method = 'productBatchOperationFinish';
  return callHost(method, 'AppRouter', method, { products });
}
