import { recordOf } from '#/data/serverValues';

/** Servers put the parts of the list's answer at the top or beside the orders. */
export function answerPart(envelope: unknown, name: string): unknown {
  return placesOf(envelope)
    .map(place => recordOf(place)[name])
    .find(part => part != null);
}

export function answeredOrders(envelope: unknown): unknown[] {
  const [, , list, nested] = placesOf(envelope);
  const lists = [list, recordOf(list).list, nested, recordOf(nested).list];
  return lists.find(place => Array.isArray(place)) ?? [];
}

function placesOf(envelope: unknown): unknown[] {
  const { data, list } = recordOf(envelope);
  return [envelope, data, list, recordOf(data).list];
}
