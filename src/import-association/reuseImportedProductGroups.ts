import { isRecord } from '#/utils/isRecord';
import { associationProductKey, importedGroupKeys } from './associationKeys';
import type { ImportedGroup } from './associationRecords';

export type ImportedGroupOrder = 'stable' | 'source';

/**
 * The next groups, with the former objects wherever these hold the same, so that only what changed is drawn again.
 * "stable" leaves the groups where they were and puts new ones at the end.
 */
export function reuseImportedProductGroups(
  previous: readonly ImportedGroup[],
  next: readonly ImportedGroup[],
  order: ImportedGroupOrder = 'stable',
): readonly ImportedGroup[] {
  if (previous.length === 0) return next;
  const former = byKey(previous);
  const reused = new Map(
    [...byKey(next)].map(([key, group]) => [key, reuseGroup(former.get(key), group)] as const),
  );
  if (order === 'source') return [...reused.values()];
  const keptKeys = [...former.keys()].filter(key => reused.has(key));
  return [...new Set([...keptKeys, ...reused.keys()])].flatMap(key => reused.get(key) ?? []);
}

function byKey(groups: readonly ImportedGroup[]): Map<string, ImportedGroup> {
  const keys = importedGroupKeys(groups);
  return new Map(groups.map((group, at) => [keys[at] ?? '', group]));
}

function reuseGroup(former: ImportedGroup | undefined, next: ImportedGroup): ImportedGroup {
  if (!former || former === next) return next;
  const products = new Map(former.products.map(product => [associationProductKey(product), product]));
  const group = {
    ...next,
    products: next.products.map(product => {
      const same = products.get(associationProductKey(product));
      return same && isSameData(same, product) ? same : product;
    }),
  };
  return isSameData(former, group) ? former : group;
}

/** Whether two values of plain data hold the same; a number isn't its text. */
function isSameData(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((entry, at) => isSameData(entry, b[at]));
  }
  if (!isRecord(a) || !isRecord(b)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every(key => Object.hasOwn(b, key) && isSameData(a[key], b[key]))
  );
}
