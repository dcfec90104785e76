import type { ServerState } from './businessServer';
import type { StoredOrder } from './orderStore';
import { keptBeside } from './records';
import type { Fields } from './requestBody';

/** An order that holds a tag's piece. */
export interface TagPlace {
  /** Of the order's kind, such as "/SaleOrder". */
  controller: string;
  order: StoredOrder;
}

/** Of each tag its orders, the one that took it in last at the end. */
const placesOf = keptBeside(() => new Map<string, TagPlace[]>());

/** After a save: what the order newly holds has moved there, what it no longer holds is back where it was. */
export function moveTags(server: ServerState, place: TagPlace, former: Fields | undefined): void {
  const places = placesOf(server);
  const before = tagsOf(former);
  const after = tagsOf(place.order.document);
  const isOther = ({ controller, order }: TagPlace) =>
    controller !== place.controller || order.id !== place.order.id;
  for (const epc of before) {
    if (!after.has(epc)) places.set(epc, (places.get(epc) ?? []).filter(isOther));
  }
  for (const epc of after) {
    if (!before.has(epc)) places.set(epc, [...(places.get(epc) ?? []), place]);
  }
}

/** Where the tag went last, as if it had never gone to the order that `except` names. */
export function tagPlaceOf(
  server: ServerState,
  epc: string,
  except?: { controller: string; id: unknown },
): TagPlace | undefined {
  return placesOf(server)
    .get(epc.toUpperCase())
    ?.findLast(({ controller, order }) => controller !== except?.controller || order.id !== except.id);
}

function tagsOf(document: Fields | undefined): Set<string> {
  const tags = Object.values((document?.epc ?? {}) as Record<string, unknown>);
  return new Set(tags.map(tag => String(tag).trim().toUpperCase()).filter(Boolean));
}
