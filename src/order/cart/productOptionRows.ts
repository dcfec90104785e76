/*
 * Carries changed colours and sizes over to the cart's rows. The products' own code works out
 * which rows remain and which are new; here the new ones get a warehouse and a key, and replaced
 * rows that the order still needs are added back.
 */
import { buildSkuKey, type SkuKey } from '#/order/lines/skuKeys';
import { type SkuRow, uniqueSkuRowsByKey } from '#/order/lines/skuRow';
import type { SkuWarehouse } from '#/order/lines/skuRows';
import { applyProductOptionChangesToSkuRows } from '#/products/productOptionSkuRows';
import type { NewSkuRow, ProductOptionChanges } from '#/products/productTypes';

/**
 * A product's rows after it has gained or lost colours and sizes. Of the rows that give way to new ones, those of
 * `keptKeys` stay: the order holds something under them.
 */
export function applyCartProductOptionChanges(
  productId: string,
  rows: readonly SkuRow[],
  changes: ProductOptionChanges,
  warehouse: SkuWarehouse | null,
  keptKeys: ReadonlySet<SkuKey> = new Set(),
): SkuRow[] {
  const changed: (SkuRow | NewSkuRow)[] = applyProductOptionChangesToSkuRows(productId, rows, changes);
  const staying = new Set(changed.map(({ key }) => key));
  // A removed colour or size takes its rows along even if their keys are to be kept.
  const kept = rows.filter(
    row => keptKeys.has(row.key) && !staying.has(row.key) && !isOfRemovedOption(row, changes),
  );
  // A key from before marks a row that is complete already, which is what the cast below rests on.
  const known = new Set(rows.map(({ key }) => key));
  return uniqueSkuRowsByKey(
    [...changed, ...kept].map(row =>
      known.has(row.key) ? (row as SkuRow) : newSkuRow(productId, row, warehouse),
    ),
  );
}

export function isOfRemovedOption(
  { colorId, sizeId }: Pick<SkuRow, 'colorId' | 'sizeId'>,
  { removeColorIds, removeSizeIds }: ProductOptionChanges,
): boolean {
  return removeColorIds.includes(colorId) || removeSizeIds.includes(sizeId);
}

/**
 * The key and the fields must agree on capability, dozen and mantissa. Without a warehouse its id
 * stays empty, the state that bindSkuRowsToWarehouses looks for.
 */
function newSkuRow(productId: string, row: NewSkuRow, warehouse: SkuWarehouse | null): SkuRow {
  const warehouseId = warehouse?.id ?? '';
  return {
    ...row,
    key: buildSkuKey(productId, warehouseId, row.colorId, row.sizeId, 1, 1, '1'),
    warehouseId,
    warehouseNo: warehouse?.warehouseNo ?? '',
    warehouseName: warehouse?.warehouseName ?? '',
    capability: 1,
    dozen: 1,
    mantissa: '1',
  };
}
