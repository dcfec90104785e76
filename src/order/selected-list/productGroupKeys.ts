import { firstCurrencyText } from '#/order/lines/currencies';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import type { OrderType } from '#/order/lines/saleInfo';
import { trimmedText } from '#/utils/textOf';
import type { OrderSelectedProductsPermission } from './selectedProductsPermission';

/** Which lines of an order form one product block. */

/** A key of several parts; an empty one keeps its place. */
export function groupKey(...parts: unknown[]): string {
  return parts.map(keyPart).join('|');
}

export function productGroupKey(
  line: OrderItem,
  permission: Pick<OrderSelectedProductsPermission, 'multiStorage'>,
  orderType: OrderType,
  currencySymbol?: string,
): string {
  if (orderType === 'return-order') return returnOrderProductGroupKey(line, true);
  return groupKey(
    line.isReturn ? 'return' : 'sale',
    orderType === 'sales-order' ? '' : line.supplierId || line.supplierName,
    orderType === 'stock-in-order' ? lineCurrency(line, currencySymbol) : '',
    productOf(line),
    permission.multiStorage ? warehouseOf(line) : '',
  );
}

/** The currency by which a supplier's goods are told apart. */
export function lineCurrency(line: OrderItem, currencySymbol?: string): string {
  return firstCurrencyText(line.currencyId, line.currencyName, line.currencySymbol, currencySymbol);
}

/** Returned goods that may be sold again stand apart from the others, in every warehouse. */
export function returnOrderProductGroupKey(line: OrderItem, withRemark: boolean): string {
  const key: unknown[] = [productOf(line), warehouseOf(line), line.is_use || line.isUse];
  return JSON.stringify(withRemark ? [...key, trimmedText(line.productRemark)] : key);
}

/**
 * For each line key the line whose block it joins: tags are read without a remark, so their lines join that of
 * the first other line of the same product.
 */
export function resolveReturnOrderProductGroupReferences(
  lines: readonly OrderItem[],
): Map<string, OrderItem> {
  const anchors = new Map<string, OrderItem>();
  for (const line of lines) {
    if (isUnremarkedTagLine(line)) continue;
    const key = returnOrderProductGroupKey(line, false);
    if (!anchors.has(key)) anchors.set(key, line);
  }
  return new Map(
    lines.map(line => {
      const anchor = isUnremarkedTagLine(line) && anchors.get(returnOrderProductGroupKey(line, false));
      return [orderItemKey(line), anchor || line];
    }),
  );
}

export function buildReturnOrderProductGroupKeys(lines: readonly OrderItem[]): Map<string, string> {
  const keys = new Map<string, string>();
  for (const [lineKey, reference] of resolveReturnOrderProductGroupReferences(lines)) {
    keys.set(lineKey, returnOrderProductGroupKey(reference, true));
  }
  return keys;
}

/**
 * The new lines, with product blocks where they stood before. Within a block the lines that `lineOrder` names
 * follow it; the others keep their places.
 */
export function preserveSalesOrderBlockOrder(
  orderType: OrderType,
  previousItems: readonly OrderItem[],
  nextItems: readonly OrderItem[],
  multiStorage: boolean,
  lineOrder: readonly string[] = [],
): OrderItem[] {
  const productIds = new Map<string, string>();
  for (const { productId, productNo } of [...previousItems, ...nextItems]) {
    if (productId && productNo) productIds.set(productNo, productId);
  }
  /** New lines may carry no more than their product's number. */
  const withProductId = (line: OrderItem): OrderItem => {
    const productId = line.productId || (line.productNo && productIds.get(line.productNo));
    return productId && !line.productId ? { ...line, productId } : line;
  };
  const known = nextItems.map(withProductId);
  const returnKeys = orderType === 'return-order' ? buildReturnOrderProductGroupKeys(known) : undefined;
  const blockKeyOf = (line: OrderItem) =>
    returnKeys ? returnKeys.get(orderItemKey(line)) : productGroupKey(line, { multiStorage }, orderType);

  const blocks = new Map<string | undefined, OrderItem[]>();
  if (!returnKeys) for (const line of previousItems) blocks.set(blockKeyOf(withProductId(line)), []);
  for (const [at, line] of nextItems.entries()) {
    const key = blockKeyOf(known[at] ?? line);
    const block = blocks.get(key);
    if (block) block.push(line);
    else blocks.set(key, [line]);
  }
  const places = new Map(lineOrder.map((key, at) => [key, at]));
  return [...blocks.values()].flatMap(block => inOrderOf(places, block));
}

function inOrderOf(places: ReadonlyMap<string, number>, lines: OrderItem[]): OrderItem[] {
  const placeOf = (line: OrderItem) => places.get(orderItemKey(line));
  const ordered = lines
    .filter(line => placeOf(line) !== undefined)
    .sort((a, b) => (placeOf(a) ?? 0) - (placeOf(b) ?? 0));
  let next = 0;
  return lines.map(line => (placeOf(line) === undefined ? line : (ordered[next++] ?? line)));
}

function isUnremarkedTagLine(line: OrderItem): boolean {
  return !('productRemark' in line) && Boolean(line.epcTags?.length);
}

function productOf(line: OrderItem): unknown {
  return line.productId || line.productNo || line.productName || line.id;
}

function warehouseOf(line: OrderItem): unknown {
  return line.warehouseId || line.warehouseNo || line.warehouseName;
}

/** Long orders make thousands of these. */
function keyPart(part: unknown): string {
  const text = trimmedText(part);
  return text.includes('|') || text.includes(':') ? text.replace(/[:|]/g, '_') : text;
}
