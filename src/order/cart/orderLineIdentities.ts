import { firstCurrencyText } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { firstTextValue } from '#/order/lines/orderTexts';
import type { OrderType } from '#/order/lines/saleInfo';
import { trimmedText } from '#/utils/textOf';

/** By what an order's lines are told to be about the same goods. Ids count first, else numbers and names. */

type Supplied = Pick<OrderItem, 'supplierId' | 'supplierName'>;

/** Two without a supplier don't have the same one. */
export function sameSupplier(a: Supplied, b: Supplied): boolean {
  const [id, otherId] = [trimmedText(a.supplierId), trimmedText(b.supplierId)];
  if (id !== '' && otherId !== '') return id === otherId;
  const name = trimmedText(a.supplierName);
  return name !== '' && name === trimmedText(b.supplierName);
}

export function orderItemProductKey(line: Pick<OrderItem, 'productId' | 'productNo'>): string {
  return firstTextValue(line.productId, line.productNo);
}

/** One supplier may take several currencies, and stock-in orders keep those apart. */
export function orderItemProductGroupKey(orderType: OrderType, line: OrderItem): string {
  return JSON.stringify([
    orderItemProductKey(line),
    orderType !== 'sales-order' && firstTextValue(line.supplierId, line.supplierName),
    orderType === 'stock-in-order' && currencyKey(line),
    line.isReturn === true,
  ]);
}

/** Where the company runs one warehouse, the cart's lines carry none. Only purchases tell suppliers apart. */
export function orderItemSpecification(
  line: OrderItem,
  multiWarehouseEnabled: boolean,
  isPurchase: boolean,
): string {
  return JSON.stringify([
    multiWarehouseEnabled && warehouseKey(line),
    orderItemProductKey(line),
    ...colorAndSize(line),
    Number(line.capability) || 1,
    Number(line.dozen) || 1,
    trimmedText(line.mantissa) || '1',
    line.cartonSplit?.groupKey,
    isPurchase && [firstTextValue(line.supplierId, line.supplierName), currencyKey(line)],
    firstTextValue(line.is_use, line.isUse),
  ]);
}

/** For lines that say neither where they come from nor how they are packed. */
export function orderItemColorAndSizeKey(line: OrderItem): string {
  return JSON.stringify([orderItemProductKey(line), ...colorAndSize(line)]);
}

function colorAndSize(line: OrderItem): string[] {
  return [
    firstTextValue(optionId(line.colorId), line.colorName),
    firstTextValue(optionId(line.sizeId), line.sizeName),
  ];
}

/** The cart writes "0" where a product has no colours or sizes. */
function optionId(id: string | undefined): string {
  return trimmedText(id) === '0' ? '' : trimmedText(id);
}

function warehouseKey(line: OrderItem): string {
  return firstTextValue(line.warehouseId, line.warehouseNo, line.warehouseName);
}

function currencyKey(line: OrderItem): string {
  return firstCurrencyText(line.currencyId, line.currencyName, line.currencySymbol);
}
