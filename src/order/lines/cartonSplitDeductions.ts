import { sumOrderQuantities } from './orderArithmetic';
import type { SkuKey } from './skuKeys';
import { type CartonSplit, type SkuRow, skuBaseKey, skuRowIdentity } from './skuRow';

/** The stock that the halves of opened cartons have taken. */
export interface CartonSplitDeductions {
  /** Cartons out of the shared stock, by the parent's key without its order line. */
  sharedBySku: Map<SkuKey, number>;
  /** Cartons out of what the parent's saved line held, by the parent's identity. */
  originalByParent: Map<string, number>;
}

export function cartonSplitStockDeductions(rows: readonly SkuRow[]): CartonSplitDeductions {
  const groups = new Map<SkuKey, { split: CartonSplit; stock: number }>();
  for (const { cartonSplit: split, stock } of rows) {
    if (!split) continue;
    groups.set(split.groupKey, { split, stock: Math.max(groups.get(split.groupKey)?.stock ?? 0, stock) });
  }

  const parents = new Map<string, { split: CartonSplit; taken: number }>();
  for (const { split, stock } of groups.values()) {
    const equalHalves = split.parentCapability === 2 * split.siblingCapability;
    const identity = skuRowIdentity(split.parentSkuKey, split.parentOrderItemKey);
    const taken = sumOrderQuantities([
      parents.get(identity)?.taken ?? 0,
      equalHalves ? Math.ceil(stock / 2) : stock,
    ]);
    parents.set(identity, { split, taken });
  }

  const deductions: CartonSplitDeductions = { sharedBySku: new Map(), originalByParent: new Map() };
  for (const [identity, { split, taken }] of parents) {
    const saved = split.parentOrderItemKey ? savedQuantity(split.parentOriginalQuantity) : 0;
    const original = Math.min(taken, saved);
    deductions.originalByParent.set(identity, original);
    deductions.sharedBySku.set(
      split.parentSkuKey,
      sumOrderQuantities([deductions.sharedBySku.get(split.parentSkuKey) ?? 0, taken, -original]),
    );
  }
  return deductions;
}

export function cartonSplitStockDeduction(row: SkuRow, deductions: CartonSplitDeductions): number {
  if (deductions.sharedBySku.size === 0) return 0;
  const baseKey = skuBaseKey(row);
  return sumOrderQuantities([
    deductions.sharedBySku.get(baseKey) ?? 0,
    deductions.originalByParent.get(skuRowIdentity(baseKey, row.orderItemKey)) ?? 0,
  ]);
}

/** What a saved line gives back to stock while it is edited. */
export function savedQuantity(quantity: unknown): number {
  return typeof quantity === 'number' && Number.isFinite(quantity) ? Math.max(0, quantity) : 0;
}
