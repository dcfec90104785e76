import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderItem } from '#/order/lines/OrderItem';
import { isRecord } from '#/utils/isRecord';

/** A name that was erased may leave only this memory of whose it was, which is nothing to keep. */
const memories: readonly (keyof OrderDraft)[] = ['formerCustomer', 'formerLogisticsId'];

/** Whether two drafts hold the same, though one may come from storage: empty and missing values are alike. */
export function isSameOrderDraft(a: OrderDraft, b: OrderDraft): boolean {
  if (a === b) return true;
  const keys = new Set([...Object.keys(a), ...Object.keys(b)]) as Set<keyof OrderDraft>;
  for (const key of keys) {
    if (!memories.includes(key) && !isSameValue(a[key], b[key])) return false;
  }
  return true;
}

/** Whether a save would send the same for both. */
export function isSameOrderToSend(a: OrderDraft, b: OrderDraft): boolean {
  if (a === b) return true;
  return isSameOrderDraft(
    { ...a, items: sentLinesBeside(b.items, a.items) },
    { ...b, items: sentLinesBeside(a.items, b.items) },
  );
}

/** Those that differ. How a price compares with that of the customer's type is only shown, and worked out after a while. */
function sentLinesBeside(others: readonly OrderItem[], lines: readonly OrderItem[]): OrderItem[] {
  return lines
    .filter((line, at) => line !== others[at])
    .map(({ clientTypePrice, compareResult, ...line }) => line);
}

function isSameValue(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (isEmpty(a) || isEmpty(b)) return isEmpty(a) && isEmpty(b);
  if (Array.isArray(a) && Array.isArray(b)) return isSameList(a, b);
  // What was stored and read again mostly needs no closer look.
  return JSON.stringify(a) === JSON.stringify(b) || comparableText(a) === comparableText(b);
}

/** Runs at every change: of thousands of lines it looks only into those that were replaced. */
function isSameList(a: readonly unknown[], b: readonly unknown[]): boolean {
  let [ours, theirs] = [0, 0];
  for (;;) {
    while (ours < a.length && theirs < b.length && a[ours] === b[theirs]) {
      ours += 1;
      theirs += 1;
    }
    while (ours < a.length && isEmpty(a[ours])) ours += 1;
    while (theirs < b.length && isEmpty(b[theirs])) theirs += 1;
    if (ours === a.length || theirs === b.length) return ours === a.length && theirs === b.length;
    if (!isSameValue(a[ours], b[theirs])) return false;
    ours += 1;
    theirs += 1;
  }
}

function comparableText(value: unknown): string {
  return JSON.stringify(normalizeOrderDraftForCompare(value));
}

/** Records with sorted keys, and nothing empty in records and lists. */
export function normalizeOrderDraftForCompare(value: unknown): unknown {
  if (value == null) return '';
  if (Array.isArray(value)) return value.filter(isFilled).map(normalizeOrderDraftForCompare);
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.keys(value)
      .filter(key => isFilled(value[key]))
      .sort()
      .map(key => [key, normalizeOrderDraftForCompare(value[key])]),
  );
}

function isFilled(value: unknown): boolean {
  return !isEmpty(value);
}

function isEmpty(value: unknown): boolean {
  if (value == null || value === '') return true;
  if (Array.isArray(value)) return value.every(isEmpty);
  return isRecord(value) && Object.values(value).every(isEmpty);
}
