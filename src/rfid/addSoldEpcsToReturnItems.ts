import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { orderLineAmount } from '#/order/lines/orderArithmetic';
import { buildReturnOrderProductGroupKeys } from '#/order/selected-list/productGroupKeys';
import { trimmedText } from '#/utils/textOf';
import { lineOfSoldTag, soldPrice } from './lineOfSoldTag';

/** A piece for each tag that isn't in `activeEpcs` yet, and then is. */
export function addSoldEpcsToReturnItems(
  tags: readonly SoldEpcException[],
  items: readonly OrderItem[],
  activeEpcs: Set<string>,
): OrderItem[] {
  const lines = [...items];
  let targets = targetLines(lines);
  for (const tag of tags) {
    const epc = normalizedEpc(tag.epc);
    if (!isCompleteTag(tag) || activeEpcs.has(epc)) continue;
    activeEpcs.add(epc);
    const key = itemRfidSkuKey(tag);
    const at = targets.get(key);
    const line = at === undefined ? undefined : lines[at];
    if (at === undefined || !line) {
      targets.set(key, lines.push(returnLineOf(tag, epc)) - 1);
      continue;
    }
    lines[at] = withAnotherPiece(line, epc);
    // With its first tag a line may join another block.
    if (!line.epcTags?.length) targets = targetLines(lines);
  }
  return lines;
}

/** Whether it can stand on a line. */
export function isCompleteTag({ epc, productId, colorId, sizeId }: SoldEpcException): boolean {
  return [epc, productId, colorId, sizeId].every(text => trimmedText(text) !== '');
}

export function itemRfidSkuKey(goods: Pick<OrderItem, 'productId' | 'colorId' | 'sizeId'>): string {
  return [goods.productId, goods.colorId, goods.sizeId].map(trimmedText).join('|');
}

/** For each product, colour and size its line in the block that stands highest in the list. */
function targetLines(lines: readonly OrderItem[]): Map<string, number> {
  const groupKeys = buildReturnOrderProductGroupKeys(lines);
  const places = new Map<string | undefined, number>();
  const targets = new Map<string, { at: number; place: number }>();
  lines.forEach((line, at) => {
    const group = groupKeys.get(orderItemKey(line));
    const place = places.get(group) ?? places.size;
    places.set(group, place);
    const key = itemRfidSkuKey(line);
    const target = targets.get(key);
    if (!target || place < target.place) targets.set(key, { at, place });
  });
  return new Map([...targets].map(([key, { at }]) => [key, at]));
}

/** Price and discount stay as they are. */
function withAnotherPiece(line: OrderItem, epc: string): OrderItem {
  const quantity = (Number(line.quantity) || 0) + 1;
  const price = Number(line.price) || 0;
  const discount = Number(line.discount) > 0 ? Math.min(100, Number(line.discount)) : 0;
  return {
    ...line,
    quantity,
    priceText: `${price}×${quantity}`,
    amount: orderLineAmount(quantity, Number(line.capability) || 1, price, discount),
    epcTags: [...new Set([...(line.epcTags ?? []), epc])],
  };
}

function returnLineOf(tag: SoldEpcException, epc: string): OrderItem {
  return { ...lineOfSoldTag(tag, `${itemRfidSkuKey(tag)}|${soldPrice(tag)}`, epc), is_use: '2' };
}
