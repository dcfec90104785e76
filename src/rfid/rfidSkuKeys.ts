import type { OrderItem } from '#/order/lines/OrderItem';
import { trimmedText } from '#/utils/textOf';

/** By what tags and lines are told to be of the same goods. */

export function rfidSkuKey(
  productId: unknown,
  colorId: unknown,
  sizeId: unknown,
  supplierId?: unknown,
): string {
  return joinedIds(supplierId, productId, colorId, sizeId);
}

export function rfidLocalSkuPriceKey(
  supplierId: unknown,
  productId: unknown,
  colorId: unknown,
  sizeId: unknown,
  price: number | undefined,
  discount?: number,
): string {
  const ids = [supplierId, productId, colorId, sizeId].map(trimmedText);
  // Discounts that were worked out differ in their last digits.
  const rounded = discount === undefined ? [] : [Number(discount.toPrecision(15))];
  return JSON.stringify([...ids, price ?? null, ...rounded]);
}

/** Lines keep their names whatever the user makes of them, and two of one name would later become one. */
export function freeLineName(name: string, lines: readonly OrderItem[]): string {
  let free = name;
  for (let copy = 2; lines.some(({ id, lineKey }) => id === free || lineKey === free); copy += 1) {
    free = `${name}-${copy}`;
  }
  return free;
}

/** Unknown ones are "0". */
export function joinedIds(...ids: unknown[]): string {
  return ids.map(id => trimmedText(id) || '0').join('#');
}
