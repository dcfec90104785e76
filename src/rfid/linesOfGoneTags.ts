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
  // A reader changes a few lines many times a second, and only adds tags: the others aren't looked at.
  const replaced = known.filter((line, at) => line !== items[at]);
  const renewed = items.filter((line, at) => line !== known[at]);
  const missing = linesWithoutTagsOf(renewed, replaced);
  return missing.length > 0 ? linesWithoutTagsOf(items, missing) : [];
}

function linesWithoutTagsOf(holders: readonly OrderItem[], lines: readonly OrderItem[]): OrderItem[] {
  const held = epcSet(lineEpcs(holders));
  return lines.flatMap(line => {
    const epcTags = line.epcTags?.filter(epc => !held.has(normalizedEpc(epc)));
    return epcTags?.length ? { ...line, epcTags } : [];
  });
}
