import { isLockedByFunds } from '#/order/lines/OrderItem';
import type { BatchCartLine, BatchProductLine } from './BatchCartLine';
import { type BatchSkuRow, collectCartKeysFromSkuRow, getLeafCartKey } from './skuRows';

/** Whether whole products or single lines are chosen. */
export type BatchTab = 'product' | 'sku';

/** What is chosen on a batch screen: product lines by their id, or lines by their key. */
export type Selection = ReadonlySet<string>;

/** A row of either tab. */
export type BatchRow = BatchProductLine | BatchSkuRow;

export const nothingSelected: Selection = new Set();

export function isProductLine(row: BatchRow): row is BatchProductLine {
  return !('type' in row);
}

export function rowKey(row: BatchRow): string {
  return isProductLine(row) ? row.id : row.key;
}

/** By what a selection names the row. */
export function selectionKeysOf(row: BatchRow): readonly string[] {
  return isProductLine(row) ? [row.id] : collectCartKeysFromSkuRow(row);
}

export function isEverySelected(keys: readonly string[], selection: Selection): boolean {
  return keys.length > 0 && keys.every(key => selection.has(key));
}

/** Takes all of them out when all are in. */
export function toggled(selection: Selection, keys: readonly string[]): Selection {
  const isRemoval = isEverySelected(keys, selection);
  const next = new Set(selection);
  for (const key of keys) {
    if (isRemoval) next.delete(key);
    else next.add(key);
  }
  return next;
}

/** Lines that are paid for: nobody may change them. */
export function lockedKeysOf(lines: readonly (BatchCartLine & { fundState?: string })[]): Selection {
  return new Set(lines.filter(isLockedByFunds).map(line => line.cartKey));
}

export function isLocked(row: BatchRow, locked: Selection): boolean {
  if (locked.size === 0) return false;
  const keys = isProductLine(row) ? row.cartKeys : collectCartKeysFromSkuRow(row);
  return keys.some(key => locked.has(key));
}

/** What "select all" chooses. */
export function selectableKeys(rows: readonly BatchRow[], locked: Selection): string[] {
  // Sizes without colours have no rows of their own.
  const hasHeadingsOnly = rows.every(row => !isProductLine(row) && row.type === 'product_header');
  return rows.flatMap(row => {
    if (isProductLine(row)) return isLocked(row, locked) ? [] : row.id;
    const counts = getLeafCartKey(row) !== null || row.type === 'box_group' || hasHeadingsOnly;
    return counts ? collectCartKeysFromSkuRow(row).filter(key => !locked.has(key)) : [];
  });
}

/** Rows whose keys repeat, since their lines share one, get keys of their own. */
export function distinctKeys(keys: readonly string[]): string[] {
  const counts = new Map<string, number>();
  return keys.map(key => {
    const count = counts.get(key) ?? 0;
    counts.set(key, count + 1);
    return count === 0 ? key : `${key}#${count}`;
  });
}
