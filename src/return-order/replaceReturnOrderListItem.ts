import { groupedBy } from '#/utils/groupedBy';
import type { ReturnOrderListItem } from './returnOrderListItem';

type Items = readonly ReturnOrderListItem[];

/**
 * The list with a changed order in its place: where it stood, or under its new date beside the orders that are its
 * neighbours on the page just read. Nothing when the list doesn't have it.
 */
export function replaceReturnOrderListItem(
  items: Items,
  id: string,
  freshItem: ReturnOrderListItem,
  freshPageItems: Items,
): ReturnOrderListItem[] | undefined {
  const listed = items.find(item => item.id === id);
  if (!listed) return undefined;
  if (listed.returnDate === freshItem.returnDate) {
    return items.map(item => (item.id === id ? freshItem : item));
  }
  const others = items.filter(item => item.id !== id);
  const blocks = [...groupedBy(others, ({ returnDate }) => returnDate)].map(([date, orders]) => ({
    date,
    orders,
  }));
  const neighbours = neighboursOf(id, freshPageItems);
  let block = blocks.find(({ date }) => date === freshItem.returnDate);
  if (!block) {
    block = { date: freshItem.returnDate, orders: [] };
    blocks.splice(
      placeBeside(neighbours, item => blocks.findIndex(({ date }) => date === item.returnDate)) ??
        blocks.length,
      0,
      block,
    );
  }
  const { orders } = block;
  const place = placeBeside(neighbours, item => orders.findIndex(order => order.id === item.id));
  orders.splice(place ?? orders.length, 0, freshItem);
  return blocks.flatMap(({ orders: ofDate }) => ofDate);
}

interface Neighbours {
  /** The nearest first. */
  before: Items;
  after: Items;
}

function neighboursOf(id: string, page: Items): Neighbours {
  const at = page.findIndex(item => item.id === id);
  return { before: page.slice(0, at).reverse(), after: page.slice(at + 1) };
}

/** Before the nearest that follows, else behind the nearest that goes before. -1: the list doesn't have it. */
function placeBeside(
  { before, after }: Neighbours,
  placeOf: (item: ReturnOrderListItem) => number,
): number | undefined {
  const following = after.map(placeOf).find(place => place >= 0);
  if (following !== undefined) return following;
  const preceding = before.map(placeOf).find(place => place >= 0);
  return preceding === undefined ? undefined : preceding + 1;
}
