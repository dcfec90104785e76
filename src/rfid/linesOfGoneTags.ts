import type { OrderDraft } from '#/order/draft/OrderDraft';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import type { OrderItem } from '#/order/lines/OrderItem';
import { trimmedText } from '#/utils/textOf';
import { epcSet, lineEpcs } from './orderEpcs';

export type KnownOrder = { mode: string; draft: OrderDraft };

/** A new order that gets its id is still the same. */
export function isAnotherOrder(known: KnownOrder, next: KnownOrder): boolean {
  const [knownId, id] = [known, next].map(({ draft }) => trimmedText(draft.document.meta.id));
  return known.mode !== next.mode || (knownId !== '' && knownId !== id);
}

/** Lines with the tags that no line of the order has any longer. */
export function linesOfGoneTags(known: readonly OrderItem[], items: readonly OrderItem[]): OrderItem[] {
  if (known === items) return [];
  const held = epcSet(lineEpcs(items));
  return known.flatMap(line => {
    const epcTags = line.epcTags?.filter(epc => !held.has(normalizedEpc(epc)));
    return epcTags?.length ? { ...line, epcTags } : [];
  });
}
