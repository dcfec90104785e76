import type { SkuKey } from './skuKeys';

/** One orderable specification of a product in the cart, with the stock that is there for it. */
export interface SkuRow {
  key: SkuKey;
  /** Empty when the company runs one warehouse. */
  warehouseId: string;
  warehouseNo: string;
  warehouseName: string;
  colorId: string;
  colorName: string;
  colorSortIndex?: number;
  sizeId: string;
  sizeName: string;
  sizeSortIndex?: number;
  imageFileUrl?: string;
  /** Net of what the halves of split cartons took. */
  stock: number;
  /** Pieces per carton; 1 for loose goods. */
  capability: number;
  dozen: number;
  /** "1" an ordinary carton, "2" an opened one. */
  mantissa: string;
  supplierId?: string;
  supplierName?: string;
  currencyId?: string;
  currencyName?: string;
  currencySymbol?: string;
  deliveryFeeDetail?: string;
  perSize?: string;
  perCapability?: string;
  /** "1": returned goods may be sold again, "2": not. */
  returnAvailability?: string;
  productRemark?: string;
  /** The order line that the row is bound to, and the row's key without it. */
  orderItemKey?: string;
  orderItemBaseSkuKey?: SkuKey;
  /** What the saved line holds. */
  originalQuantity?: number;
  compareResult?: string;
  discountManuallyChanged?: boolean;
  cartonSplit?: CartonSplit;
}

/** Carried by every row that came out of an opened carton. */
export interface CartonSplit {
  groupKey: SkuKey;
  parentSkuKey: SkuKey;
  parentOrderItemKey: string;
  /** Recorded only where saved quantities give their stock back while they are edited. */
  parentOriginalQuantity?: number;
  parentCapability: number;
  siblingCapability: number;
}

/** Empty for the colour and size that stand for none. */
export function skuOptionDisplayName(name: string): string {
  return name === '默认' ? '' : name;
}

/** The row's key without the order line that it is bound to. */
export function skuBaseKey(row: SkuRow): SkuKey {
  return row.orderItemBaseSkuKey || row.key;
}

/** Tells apart the rows of one specification that are bound to different order lines. */
export function skuRowIdentity(baseKey: SkuKey, orderItemKey: string | undefined): string {
  return JSON.stringify([baseKey, orderItemKey ?? null]);
}

export function uniqueSkuRowsByKey(rows: readonly SkuRow[]): SkuRow[] {
  const seen = new Set<SkuKey>();
  return rows.filter(row => !seen.has(row.key) && seen.add(row.key));
}
