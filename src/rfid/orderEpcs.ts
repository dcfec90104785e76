import type { OrderDraft } from '#/order/draft/OrderDraft';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';

/** The tags that an order holds. */
export function activeEpcs(draft: OrderDraft): Set<string> {
  const { rfidCurrentEpcs, rfidOriginalEpcs = [], items } = draft;
  return epcSet(rfidCurrentEpcs ?? [...lineEpcs(items), ...rfidOriginalEpcs]);
}

/** The tags that leave an order with these lines: loaded lines of the same goods share theirs. */
export function epcsOfDeletedLines(deleted: readonly OrderItem[], draft: OrderDraft): Set<string> {
  const deletedKeys = new Set(deleted.map(orderItemKey));
  const kept = epcSet(lineEpcs(draft.items.filter(line => !deletedKeys.has(orderItemKey(line)))));
  return new Set([...epcSet(lineEpcs(deleted))].filter(epc => !kept.has(epc)));
}

export function lineEpcs(lines: readonly OrderItem[]): string[] {
  return lines.flatMap(line => line.epcTags ?? []);
}

export function epcSet(epcs: Iterable<string>): Set<string> {
  const normalized = new Set(Array.from(epcs, normalizedEpc));
  normalized.delete('');
  return normalized;
}
