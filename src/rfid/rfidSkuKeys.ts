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

/** Unknown ones are "0". */
export function joinedIds(...ids: unknown[]): string {
  return ids.map(id => trimmedText(id) || '0').join('#');
}
