/*
 * Works out how much a row may hold when several rows draw on one stock. Rows are gathered into
 * groups by `skuStockGroupKey`; each group knows its stock, what the saved order already holds and
 * what opened cartons took. The limit function combines these with the quantities given at each
 * call. Groups are remembered by the identity of the row list, so a list must not be changed in
 * place once limits were made for it; new stock needs a new array.
 */
import {
  cartonSplitStockDeduction,
  cartonSplitStockDeductions,
  savedQuantity,
} from './cartonSplitDeductions';
import { sumOrderQuantities } from './orderArithmetic';
import type { SkuKey } from './skuKeys';
import type { SkuQuantities } from './skuQuantities';
import { type SkuRow, skuBaseKey, skuRowIdentity } from './skuRow';

/** Which parts of a specification tell stock figures apart; what is not given does. */
export interface StockGroupConfig {
  colorEnabled?: boolean;
  sizeEnabled?: boolean;
  capabilityEnabled?: boolean;
  mantissaEnabled?: boolean;
}

export interface SkuStockLimits {
  /** The largest quantity the row may hold while the others keep theirs; may be negative. */
  (row: SkuRow, quantities: SkuQuantities, stockOverride?: number): number;
  /** All rows that draw on the row's stock. */
  skuKeysForRow(row: SkuRow): SkuKey[];
}

interface StockGroup {
  stock: number;
  savedQuantity: number;
  /** Taken by the halves of cartons that were opened out of this group. */
  splitOff: number;
  keys: SkuKey[];
}

/** Rows with equal keys share one stock figure. Types count: 12 and "12" are different groups. */
export function skuStockGroupKey(row: SkuRow, config?: StockGroupConfig): string {
  const split = row.cartonSplit !== undefined;
  // With `capabilityEnabled` off, cartons of 6 and of 12 share one figure. Halves of opened
  // cartons keep their size, mantissa and group whatever the switches say, so they don't mix with
  // ordinary stock.
  const byCarton = config?.capabilityEnabled !== false || split;
  return JSON.stringify([
    row.warehouseId || '0',
    config?.colorEnabled === false ? '0' : row.colorId || '0',
    config?.sizeEnabled === false ? '0' : row.sizeId || '0',
    byCarton ? row.capability : 1,
    byCarton ? row.dozen : 1,
    config?.mantissaEnabled === false && !split ? '1' : row.mantissa,
    row.cartonSplit?.groupKey ?? null,
  ]);
}

interface KnownLimits {
  includesOriginal: boolean;
  config: StockGroupConfig | undefined;
  limits: SkuStockLimits;
}

const knownLimits = new WeakMap<readonly SkuRow[], KnownLimits>();

/** Worked out once for each list: every press on plus asks, and a product may have more than a thousand rows. */
export function createSkuStockLimits(
  rows: readonly SkuRow[],
  includeOriginalQuantityInStockLimit: boolean,
  config?: StockGroupConfig,
): SkuStockLimits {
  const known = knownLimits.get(rows);
  // `config` is compared by identity, so a new object with the same content leads to new work. One
  // result is held for each list, and a call with other settings replaces it.
  if (known?.includesOriginal === includeOriginalQuantityInStockLimit && known.config === config) {
    return known.limits;
  }
  const limits = workOutStockLimits(rows, includeOriginalQuantityInStockLimit, config);
  knownLimits.set(rows, { includesOriginal: includeOriginalQuantityInStockLimit, config, limits });
  return limits;
}

function workOutStockLimits(
  rows: readonly SkuRow[],
  includeOriginalQuantityInStockLimit: boolean,
  config?: StockGroupConfig,
): SkuStockLimits {
  const deductions = cartonSplitStockDeductions(rows);
  const groups = new Map<string, StockGroup>();
  const groupOfRow = new Map<SkuRow, StockGroup>();
  // Rows of the list are found by identity, which spares building the key; copies and made-up rows
  // are found by the key.
  const groupOf = (row: SkuRow) => groupOfRow.get(row) ?? groups.get(skuStockGroupKey(row, config));

  const countedRows = new Set<SkuKey>();
  const countedLines = new Set<string>();
  for (const row of rows) {
    if (countedRows.has(row.key)) continue;
    countedRows.add(row.key);
    const groupKey = skuStockGroupKey(row, config);
    // The stock on the row already lacks what opened cartons took. It is added back here, and
    // `limit` takes it off once for the whole group.
    const stock = sumOrderQuantities([row.stock, cartonSplitStockDeduction(row, deductions)]);
    const group = groups.get(groupKey) ?? { stock, savedQuantity: 0, splitOff: 0, keys: [] };
    groups.set(groupKey, group);
    groupOfRow.set(row, group);
    // The rows of a group repeat the same stock, so the largest counts, not the sum: two lines
    // that both show 10 share 10, not 20.
    group.stock = Math.max(group.stock, stock);
    group.keys.push(row.key);

    // A line counts once in its group, or its saved quantity would be credited twice.
    const line = JSON.stringify([groupKey, row.orderItemKey || row.key]);
    if (countedLines.has(line)) continue;
    countedLines.add(line);
    const identity = skuRowIdentity(skuBaseKey(row), row.orderItemKey);
    group.savedQuantity = sumOrderQuantities([
      group.savedQuantity,
      savedQuantity(row.originalQuantity),
      -(deductions.originalByParent.get(identity) ?? 0),
    ]);
  }

  // Both halves name the same parent, so each parent is charged once.
  const chargedParents = new Set<SkuKey>();
  for (const row of rows) {
    const split = row.cartonSplit;
    if (!split || chargedParents.has(split.parentSkuKey)) continue;
    chargedParents.add(split.parentSkuKey);
    // A made-up row with the parent's carton size and no split has the key of the group that the
    // carton came from.
    const parent = groupOf({ ...row, capability: split.parentCapability, cartonSplit: undefined });
    if (parent) {
      parent.splitOff = sumOrderQuantities([
        parent.splitOff,
        deductions.sharedBySku.get(split.parentSkuKey) ?? 0,
      ]);
    }
  }

  const limit = (row: SkuRow, quantities: SkuQuantities, stockOverride?: number) => {
    if (!includeOriginalQuantityInStockLimit) return row.stock;
    const group = groupOf(row);
    if (!group) return skuStockLimit(row, true);
    const stock =
      stockOverride === undefined
        ? group.stock
        : sumOrderQuantities([stockOverride, cartonSplitStockDeduction(row, deductions)]);
    // Negative quantities of other rows count as 0 and so don't raise the limit. With a stock of
    // 10, 3 split off, 2 saved and 4 in another row, 10 - 3 + 2 - 4 leaves 5.
    const others = group.keys.filter(key => key !== row.key).map(key => -Math.max(0, quantities[key] ?? 0));
    return sumOrderQuantities([stock, -group.splitOff, group.savedQuantity, ...others]);
  };
  // A row that belongs to no group draws on its own stock alone.
  return Object.assign(limit, { skuKeysForRow: (row: SkuRow) => groupOf(row)?.keys ?? [row.key] });
}

export function skuStockLimit(
  row: Pick<SkuRow, 'stock' | 'originalQuantity'>,
  includeOriginalQuantityInStockLimit = false,
): number {
  return includeOriginalQuantityInStockLimit
    ? sumOrderQuantities([row.stock, savedQuantity(row.originalQuantity)])
    : row.stock;
}
