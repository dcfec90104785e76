import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { orderLineAmount } from '#/order/lines/orderArithmetic';
import { buildReturnOrderProductGroupKeys } from '#/order/selected-list/productGroupKeys';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';
import { lineOfSoldTag, soldPrice } from './lineOfSoldTag';

/** A place in the list; the tags change what stands there. */
interface Line {
  item: OrderItem;
}

/** A piece for each tag that isn't in `activeEpcs` yet, and then is. */
export function addSoldEpcsToReturnItems(
  tags: readonly SoldEpcException[],
  items: readonly OrderItem[],
  activeEpcs: Set<string>,
): OrderItem[] {
  const lines = items.map(item => ({ item }));
  const ofProducts = groupedBy(lines, ({ item }) => trimmedText(item.productId));
  const targets = new Map<string, Line>();
  for (const ofProduct of ofProducts.values()) findTargets(ofProduct, targets);
  for (const tag of tags) {
    const epc = normalizedEpc(tag.epc);
    if (!isCompleteTag(tag) || activeEpcs.has(epc)) continue;
    activeEpcs.add(epc);
    const key = itemRfidSkuKey(tag);
    const line = targets.get(key);
    if (!line) {
      const added = { item: returnLineOf(tag, epc) };
      lines.push(added);
      targets.set(key, added);
      continue;
    }
    const isFirstTag = !line.item.epcTags?.length;
    line.item = withAnotherPiece(line.item, epc);
    // The line may join another block now, which changes the targets of its product alone.
    if (isFirstTag) findTargets(ofProducts.get(trimmedText(tag.productId)) ?? [], targets);
  }
  return lines.map(({ item }) => item);
}

/** Whether it can stand on a line. */
export function isCompleteTag({ epc, productId, colorId, sizeId }: SoldEpcException): boolean {
  return [epc, productId, colorId, sizeId].every(text => trimmedText(text) !== '');
}

export function itemRfidSkuKey(goods: Pick<OrderItem, 'productId' | 'colorId' | 'sizeId'>): string {
  return [goods.productId, goods.colorId, goods.sizeId].map(trimmedText).join('|');
}

/** For each colour and size of a product its line in the block that stands highest in the list. */
function findTargets(ofProduct: readonly Line[], targets: Map<string, Line>): void {
  const groupKeys = buildReturnOrderProductGroupKeys(ofProduct.map(({ item }) => item));
  const blocks = groupedBy(ofProduct, ({ item }) => groupKeys.get(orderItemKey(item)));
  // The last to be set is the highest.
  for (const line of [...blocks.values()].flat().reverse()) targets.set(itemRfidSkuKey(line.item), line);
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
