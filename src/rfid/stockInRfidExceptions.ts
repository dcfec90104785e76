import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import { trimmedText } from '#/utils/textOf';
import { epcSet } from './orderEpcs';

/** Whether the codes are of one tag: readers and servers don't all give the whole code. */
export function isSameTag(a: string, b: string): boolean {
  return a !== '' && b !== '' && (a.startsWith(b) || b.startsWith(a));
}

/** What was reported before with what is reported now; the tags of the same goods from the same order are one record. */
export function mergeStockInRfidExceptions(
  existing: readonly StockInRfidException[] | null | undefined,
  added: readonly StockInRfidException[],
): StockInRfidException[] {
  const merged = new Map<string, StockInRfidException>();
  for (const record of [...(existing ?? []), ...added]) {
    const key = exceptionKey(record);
    if (key === '') continue;
    const former = merged.get(key);
    merged.set(
      key,
      former
        ? withEpcs({ ...former, ...record }, [...epcsOfException(former), ...epcsOfException(record)])
        : record,
    );
  }
  return [...merged.values()];
}

/** Tags that the order held already weren't news. */
export function withoutTags(
  records: readonly StockInRfidException[],
  epcs: readonly string[],
): readonly StockInRfidException[] {
  if (epcs.length === 0) return records;
  return records.flatMap(record => {
    const left = epcsOfException(record).filter(epc => !epcs.some(own => isSameTag(own, epc)));
    return left.length > 0 ? withEpcs(record, left) : [];
  });
}

/** For tags that left the order, or found their line. What held none of them stays the same object, the list too. */
export function removeEpcsFromRfidExceptions(
  records: readonly StockInRfidException[] = [],
  epcs: Iterable<string>,
): readonly StockInRfidException[] {
  const gone = epcSet(epcs);
  const left = records.flatMap(record => {
    const own = epcsOfException(record);
    const remaining = own.filter(epc => !gone.has(epc));
    if (remaining.length === own.length) return record;
    return remaining.length > 0 ? withEpcs(record, remaining) : [];
  });
  return left.length === records.length && left.every((record, at) => record === records[at])
    ? records
    : left;
}

function withEpcs(record: StockInRfidException, epcs: readonly string[]): StockInRfidException {
  const epcList = [...epcSet(epcs)];
  return { ...record, epc: epcList[0], epcList, quantity: epcList.length };
}

export function epcsOfException({ epcList, epc }: StockInRfidException): string[] {
  return [...epcSet([...(epcList ?? []), epc ?? ''])];
}

/** Goods of two suppliers, or at two prices, stay apart. */
function exceptionKey(record: StockInRfidException): string {
  const { orderProductId, orderColorId, orderSizeId, productId, colorId, sizeId } = record;
  const ids = [orderProductId, orderColorId, orderSizeId, productId, colorId, sizeId].map(trimmedText);
  const goods = ids.some(id => id !== '')
    ? [...ids, record.supplierId, record.price].map(trimmedText).join('#')
    : (epcsOfException(record)[0] ?? '');
  const order = trimmedText(record.instockId) || trimmedText(record.instockNo);
  return goods === '' || order === '' ? goods : `${order}#${goods}`;
}
