import type { OrderItem } from '#/order/lines/OrderItem';
import { firstTextValue } from '#/order/lines/orderTexts';
import { trimmedText } from '#/utils/textOf';

/** Such a line names no product that the server could find, and can't be saved. */
export function itemUsesProductNoAsProductId(
  line: Pick<OrderItem, 'productId' | 'productNo' | 'orderProductId'>,
): boolean {
  const productId = trimmedText(line.productId);
  return (
    productId !== '' && productId === trimmedText(line.productNo) && trimmedText(line.orderProductId) === ''
  );
}

/** The same for all lines of one product of one supplier, which share freight and carton measures. */
export function stockInProductExtraGroupKey(line: OrderItem): string {
  const supplier = firstTextValue(line.supplierId, line.supplierName);
  const product = firstTextValue(line.productId, line.orderProductId, line.productNo, line.productName);
  return `${supplier}|${product}`;
}
