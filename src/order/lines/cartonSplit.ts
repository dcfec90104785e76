/*
 * Opens one carton of a row into two smaller pack sizes and works out the rows and quantities that
 * follow. The checks run first and hand back the input as it was. Then the children are built or
 * topped up and placed right behind their parent. Only after that can `restockParentRows` compare
 * the openings before and after, for which it needs both row lists. The parent's ordered quantity
 * is capped at one below the limit found at the start.
 */
import Decimal from 'decimal.js';
import { cartonSplitStockDeduction, cartonSplitStockDeductions } from './cartonSplitDeductions';
import { sumOrderQuantities } from './orderArithmetic';
import { buildCartonSplitGroupKey, buildCartonSplitSkuKey, type SkuKey } from './skuKeys';
import type { SkuQuantities } from './skuQuantities';
import { type CartonSplit, type SkuRow, skuBaseKey } from './skuRow';
import { createSkuStockLimits, type StockGroupConfig } from './skuStockLimits';

export interface CartonSplitResult {
  rows: SkuRow[];
  quantities: SkuQuantities;
  /**
   * Null on success; on a failure `rows` and `quantities` are the very objects passed in.
   */
  failureReason: 'sku-not-found' | 'generated' | 'out-of-stock' | 'invalid-capability' | null;
}

/** Opens one carton of a row into two smaller ones of `capability` pieces and the rest. */
export function splitCartonSkuRow(
  rows: SkuRow[],
  quantities: SkuQuantities,
  skuKey: SkuKey,
  capability: number,
  includeOriginalQuantityInStockLimit = false,
  config?: StockGroupConfig,
): CartonSplitResult {
  const failed = (failureReason: CartonSplitResult['failureReason']) => ({ rows, quantities, failureReason });
  const parentIndex = rows.findIndex(row => row.key === skuKey);
  const row = rows[parentIndex];
  if (!row) return failed('sku-not-found');
  if (row.cartonSplit) return failed('generated');

  // A row not yet bound to an order line takes its own key, so that the group key names one
  // definite parent.
  const parentOrderItemKey = row.orderItemKey || row.key;
  const parent: SkuRow = {
    ...row,
    orderItemKey: parentOrderItemKey,
    orderItemBaseSkuKey: skuBaseKey(row),
  };
  const limit = createSkuStockLimits(rows, includeOriginalQuantityInStockLimit, config)(parent, quantities);
  if (!Number.isFinite(limit) || limit < 1) return failed('out-of-stock');
  if (!Number.isFinite(capability) || capability <= 0 || capability >= parent.capability) {
    return failed('invalid-capability');
  }
  const rest = new Decimal(parent.capability)
    .minus(capability)
    .toDecimalPlaces(8, Decimal.ROUND_HALF_UP)
    .toNumber();
  // Rounding can leave nothing although `capability` is smaller: 1 less 0.999999999 becomes 0 at
  // eight places.
  if (rest <= 0) return failed('invalid-capability');

  const parentSkuKey = skuBaseKey(parent);
  const groupKey = buildCartonSplitGroupKey(parentSkuKey, capability, rest, parentOrderItemKey);
  const split: Omit<CartonSplit, 'siblingCapability'> = {
    groupKey,
    parentSkuKey,
    parentOrderItemKey,
    ...(includeOriginalQuantityInStockLimit &&
      parent.originalQuantity !== undefined && { parentOriginalQuantity: parent.originalQuantity }),
    parentCapability: parent.capability,
  };
  const child = (ownCapability: number, siblingCapability: number, pieces: number): SkuRow => {
    const key = buildCartonSplitSkuKey(groupKey, ownCapability);
    // Opening the same split again adds to the child that is there: its stock of 1 becomes 2.
    const existing = rows.find(candidate => skuBaseKey(candidate) === key);
    if (existing) return { ...existing, stock: sumOrderQuantities([existing.stock, pieces]) };
    const { orderItemKey: _line, orderItemBaseSkuKey: _base, originalQuantity: _saved, ...unbound } = parent;
    return {
      ...unbound,
      key,
      stock: pieces,
      capability: ownCapability,
      cartonSplit: { ...split, siblingCapability },
    };
  };
  // Taking 5 from a carton of 12 leaves 7 and gives two children with stock 1; taking 6 leaves 6,
  // where both halves share one key, so a single child gets 2.
  const equalHalves = buildCartonSplitSkuKey(groupKey, capability) === buildCartonSplitSkuKey(groupKey, rest);
  const children = equalHalves
    ? [child(capability, rest, 2)]
    : [child(capability, rest, 1), child(rest, capability, 1)];

  // Children that were there already move up behind the parent; left in place as well, they would
  // appear twice.
  const childKeys = new Set(children.map(({ key }) => key));
  const withChildren = rows.flatMap((candidate, index) => {
    if (index === parentIndex) return [parent, ...children];
    return childKeys.has(candidate.key) ? [] : [candidate];
  });
  return {
    rows: restockParentRows(withChildren, rows, parentSkuKey, includeOriginalQuantityInStockLimit),
    quantities: capQuantity(quantities, parent.key, Math.max(0, sumOrderQuantities([limit, -1]))),
    failureReason: null,
  };
}

/** Every row of the parent's specification loses what the new children took, whichever line it is bound to. */
function restockParentRows(
  rows: SkuRow[],
  rowsBefore: readonly SkuRow[],
  parentSkuKey: SkuKey,
  originalCounts: boolean,
): SkuRow[] {
  const before = cartonSplitStockDeductions(rowsBefore);
  const now = cartonSplitStockDeductions(rows);
  return rows.map(row => {
    if (row.cartonSplit || skuBaseKey(row) !== parentSkuKey) return row;
    // `row.stock` already lacks the earlier openings, so only the difference comes off: with 9
    // left after one opening, a second gives 9 - 2 + 1 = 8.
    const stock = sumOrderQuantities([
      row.stock,
      -cartonSplitStockDeduction(row, now),
      cartonSplitStockDeduction(row, before),
    ]);
    // Here the saved quantity counts too: with stock 0 and `originalQuantity` 2, one opening gives
    // -1, which must not be raised to 0.
    const mayBeNegative = originalCounts && row.originalQuantity !== undefined;
    return { ...row, stock: mayBeNegative ? stock : Math.max(0, stock) };
  });
}

function capQuantity(quantities: SkuQuantities, key: SkuKey, cap: number): SkuQuantities {
  return (quantities[key] ?? 0) > cap ? { ...quantities, [key]: cap } : quantities;
}
