/*
 * Turns a product group, or one of its colours, into the plain values handed on for its row. Both
 * exported builders go through one helper, so ids and warehouse are read the same way for either,
 * and the colour variant only adds its names.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderSelectedProductColor, OrderSelectedProductGroup } from './selectedProductsModel';

/** What whoever shows a list learns of a pressed or deleted row. */
interface PressPayload
  extends Pick<OrderItem, 'productId' | 'warehouseId' | 'warehouseNo' | 'warehouseName'> {
  items: readonly OrderItem[];
  productNo: string;
}

export type ProductHeaderPressPayload = PressPayload;

export interface ColorGroupPressPayload extends PressPayload {
  productName: string;
  colorName: string;
}

export function productHeaderPressPayload(
  group: Pick<OrderSelectedProductGroup, 'sourceItems' | 'productNo'>,
): ProductHeaderPressPayload {
  return payloadOf(group.sourceItems, group.productNo);
}

export function colorGroupPressPayload(
  productNo: string,
  productName: string,
  color: Pick<OrderSelectedProductColor, 'sourceItems' | 'colorName'>,
): ColorGroupPressPayload {
  return { ...payloadOf(color.sourceItems, productNo), productName, colorName: color.colorName };
}

function payloadOf(items: readonly OrderItem[], productNo: string): PressPayload {
  // The first line speaks for all of them. Without lines the empty object leaves the id and
  // warehouse fields undefined instead of throwing.
  const { productId, warehouseId, warehouseNo, warehouseName } = items[0] ?? {};
  return { items, productId, productNo, warehouseId, warehouseNo, warehouseName };
}
