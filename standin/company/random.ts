/** The same numbers at every start. */
export function createRandom(seed: number) {
  let state = seed;
  function next(): number {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  }
  const integer = (from: number, to: number) => from + Math.floor(next() * (to - from + 1));
  function pick<Item>(items: readonly Item[]): Item {
    const item = items[Math.floor(next() * items.length)];
    if (item === undefined) throw new Error('Nothing to pick from');
    return item;
  }
  return {
    next,
    integer,
    pick,
    chance: (probability: number) => next() < probability,
    /** Distinct items, in the order of the list. */
    sample<Item>(items: readonly Item[], count: number): Item[] {
      const chosen = new Set<Item>();
      while (chosen.size < Math.min(count, items.length)) chosen.add(pick(items));
      return items.filter(item => chosen.has(item));
    },
    digits: (length: number) => Array.from({ length }, () => integer(0, 9)).join(''),
  };
}

/**
 * A row's own numbers, so that a further column changes no other row. New columns are drawn last: then not even
 * the row's own earlier ones change.
 */
export function createRowRandom(table: string, id: number) {
  let seed = 20261561;
  for (const letter of table) seed = Math.imul(seed, 31) + letter.charCodeAt(0);
  return createRandom(seed + Math.imul(id, 0x9e3779b1));
}

export type Random = ReturnType<typeof createRandom>;
