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
      former ? withEpcs({ ...former, ...record }, [...epcsOf(former), ...epcsOf(record)]) : record,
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
    const left = epcsOf(record).filter(epc => !epcs.some(own => isSameTag(own, epc)));
    return left.length > 0 ? withEpcs(record, left) : [];
  });
}

function withEpcs(record: StockInRfidException, epcs: readonly string[]): StockInRfidException {
  const epcList = [...epcSet(epcs)];
  return { ...record, epc: epcList[0], epcList, quantity: epcList.length };
}

function epcsOf({ epcList, epc }: StockInRfidException): string[] {
  return [...epcSet([...(epcList ?? []), epc ?? ''])];
}

/** Goods of two suppliers, or at two prices, stay apart. */
function exceptionKey(record: StockInRfidException): string {
  const { orderProductId, orderColorId, orderSizeId, productId, colorId, sizeId } = record;
  const ids = [orderProductId, orderColorId, orderSizeId, productId, colorId, sizeId].map(trimmedText);
  const goods = ids.some(id => id !== '')
    ? [...ids, record.supplierId, record.price].map(trimmedText).join('#')
    : (epcsOf(record)[0] ?? '');
  const order = trimmedText(record.instockId) || trimmedText(record.instockNo);
  return goods === '' || order === '' ? goods : `${order}#${goods}`;
}
