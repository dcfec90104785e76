import { type OrderItem, orderItemKey } from './OrderItem';

/**
 * What changed between two versions of an order's lines. Lines and lists are compared by identity: who clones
 * a draft makes every line look changed.
 */
export interface OrderItemChangeSet {
  before: readonly OrderItem[];
  after: readonly OrderItem[];
  /** New and replaced lines under their key, and nothing under that of a removed one. */
  changed: Map<string, OrderItem | undefined>;
  /** Order or number of the lines changed, or keys repeat: their places tell nothing. */
  structureChanged: boolean;
}

export function collectOrderItemChanges(
  before: readonly OrderItem[],
  after: readonly OrderItem[],
): OrderItemChangeSet {
  const old = new Map(before.map(line => [orderItemKey(line), line]));
  const changed: OrderItemChangeSet['changed'] = new Map();
  const seen = new Set<string>();
  let structureChanged = before.length !== after.length || old.size < before.length;
  for (const [at, line] of after.entries()) {
    const key = orderItemKey(line);
    const former = before[at];
    if (!former || orderItemKey(former) !== key || seen.has(key)) structureChanged = true;
    seen.add(key);
    if (old.get(key) !== line) changed.set(key, line);
  }
  for (const key of old.keys()) {
    if (!seen.has(key)) changed.set(key, undefined);
  }
  return { before, after, changed, structureChanged };
}

export function mergeOrderItemChanges(
  earlier: OrderItemChangeSet | null | undefined,
  later: OrderItemChangeSet,
): OrderItemChangeSet {
  if (!earlier || earlier.after !== later.before) return later;
  return {
    before: earlier.before,
    after: later.after,
    changed: new Map([...earlier.changed, ...later.changed]),
    structureChanged: earlier.structureChanged || later.structureChanged,
  };
}
