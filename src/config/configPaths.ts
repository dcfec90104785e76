import { isRecord } from '#/utils/isRecord';

export type ConfigTree = Record<string, unknown>;

/** The value at a dotted path; "." is the whole tree. Only records are stepped into. */
export function valueAtPath(tree: ConfigTree | undefined, path: unknown): unknown {
  if (!tree || typeof path !== 'string' || path === '') return undefined;
  let value: unknown = tree;
  for (const key of path.split('.')) {
    if (key === '') continue;
    if (!isRecord(value)) return undefined;
    value = value[key];
  }
  return value ?? undefined;
}

/** Reads a value as a switch; `expected` is what a text has to say, else "true" or "1". */
export function isSwitchedOn(value: unknown, expected?: string): boolean {
  if (typeof value === 'boolean') return value;
  if (typeof value === 'number') return value !== 0;
  if (typeof value !== 'string') return false;
  const text = value.toLowerCase();
  return expected ? text === expected.toLowerCase() : text === 'true' || text === '1';
}

/** Keeps the old objects wherever nothing has changed, so that their readers need not redraw. */
export function reuseUnchanged(old: unknown, next: unknown): unknown {
  if (Object.is(old, next)) return old;
  if (Array.isArray(old) && Array.isArray(next)) {
    const reused = next.map((entry, at) => reuseUnchanged(old[at], entry));
    return reused.length === old.length && reused.every((entry, at) => Object.is(entry, old[at]))
      ? old
      : reused;
  }
  if (isRecord(old) && isRecord(next)) {
    const keys = Object.keys(next);
    const reused = Object.fromEntries(keys.map(key => [key, reuseUnchanged(old[key], next[key])]));
    const unchanged =
      Object.keys(old).length === keys.length &&
      keys.every(key => Object.hasOwn(old, key) && Object.is(reused[key], old[key]));
    return unchanged ? old : reused;
  }
  return next;
}
