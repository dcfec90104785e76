/*
 * Works out which warehouse an order line or a SKU row belongs to, and rebuilds row keys to suit.
 * A row's key is made with the id of its warehouse, so giving a row a warehouse also gives it a
 * new key. That is why bindSkuRowsToWarehouses answers with the renames from old to new keys
 * beside the rows: whatever is stored under an old key has to move along. Rows and records are
 * copied here, not changed in place.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import {
  buildCartonSplitGroupKey,
  buildCartonSplitSkuKey,
  buildSkuKey,
  ORDER_ITEM_MARK,
} from '#/order/lines/skuKeys';
import { type SkuRow, uniqueSkuRowsByKey } from '#/order/lines/skuRow';
import type { WarehouseOption } from '#/order/lines/warehouseOption';
import { trimmedText } from '#/utils/textOf';
import type { SkuKeyRenames } from './productCartKeys';

/** A warehouse that the list doesn't know still has its id; null for none. */
export function selectedWarehouseFallback(
  warehouseId: string,
  warehouses: readonly WarehouseOption[],
): WarehouseOption | null {
  // An empty id means no warehouse, so it must not turn into an option with an empty id.
  if (warehouseId === '') return null;
  const listed = warehouses.find(({ id }) => id === warehouseId);
  return listed ?? { id: warehouseId, warehouseNo: '', warehouseName: '', isDefault: false };
}

/** The user's own where the list marks one. */
export function standardWarehouse(warehouses: readonly WarehouseOption[]): WarehouseOption | undefined {
  // Without a marked one the first of the list counts; an empty list gives undefined.
  return warehouses.find(({ isDefault }) => isDefault) ?? warehouses[0];
}

/** By the line's id, else by its number or name. */
export function orderItemWarehouseId(
  line: Pick<OrderItem, 'warehouseId' | 'warehouseNo' | 'warehouseName'>,
  warehouses: readonly WarehouseOption[],
  fallbackId: string,
): string {
  const id = trimmedText(line.warehouseId);
  if (id !== '') return id;
  const no = trimmedText(line.warehouseNo);
  const name = trimmedText(line.warehouseName);
  // Blank texts are ruled out first, or a line without a number would match a warehouse without
  // one. The list's order decides: an earlier warehouse that matches by name wins over a later one
  // that matches by number.
  const known = warehouses.find(
    ({ warehouseNo, warehouseName }) =>
      (no !== '' && no === warehouseNo) || (name !== '' && name === warehouseName),
  );
  return known?.id ?? fallbackId;
}

/**
 * One of the two is enough. A row with neither matches nothing, not even a warehouse whose own
 * texts are empty.
 */
export function warehouseMatchesSkuRow(
  warehouse: WarehouseOption,
  row: Pick<SkuRow, 'warehouseNo' | 'warehouseName'>,
): boolean {
  return (
    (row.warehouseNo !== '' && row.warehouseNo === warehouse.warehouseNo) ||
    (row.warehouseName !== '' && row.warehouseName === warehouse.warehouseName)
  );
}

/** The row under the key that it has in this warehouse. */
export function skuRowWithResolvedWarehouse(
  productId: string,
  row: SkuRow,
  warehouse: WarehouseOption,
): SkuRow {
  const { colorId, sizeId, dozen, mantissa, cartonSplit } = row;
  const keyFor = (capability: number) =>
    buildSkuKey(productId, warehouse.id, colorId, sizeId, capability, dozen, mantissa);
  // An ordinary row keeps the number and name that it carries; the warehouse only fills in empty
  // ones.
  if (!cartonSplit) {
    return {
      ...row,
      ...keysOfRow(row, keyFor(row.capability)),
      warehouseId: warehouse.id,
      warehouseNo: row.warehouseNo || warehouse.warehouseNo,
      warehouseName: row.warehouseName || warehouse.warehouseName,
    };
  }
  // The order matters: the parent's key goes into the group's key, and that into the row's own.
  // Rebuilding just one of them would tear the split rows from their group.
  const parentSkuKey = keyFor(cartonSplit.parentCapability);
  const groupKey = buildCartonSplitGroupKey(
    parentSkuKey,
    row.capability,
    cartonSplit.siblingCapability,
    cartonSplit.parentOrderItemKey,
  );
  return {
    ...row,
    ...keysOfRow(row, buildCartonSplitSkuKey(groupKey, row.capability)),
    warehouseId: warehouse.id,
    warehouseNo: warehouse.warehouseNo,
    warehouseName: warehouse.warehouseName,
    cartonSplit: { ...cartonSplit, groupKey, parentSkuKey },
  };
}

/**
 * Gives rows that were loaded without a warehouse the one whose number or name they carry, else the default one.
 * Null when there is nothing to do.
 */
export function bindSkuRowsToWarehouses(
  rowsByProductId: Record<string, SkuRow[]>,
  warehouses: readonly WarehouseOption[],
): { rows: Record<string, SkuRow[]>; renames: SkuKeyRenames; firstWarehouse: WarehouseOption } | null {
  const standard = standardWarehouse(warehouses);
  const rows = { ...rowsByProductId };
  const renames: SkuKeyRenames = {};
  let firstWarehouse: WarehouseOption | undefined;
  for (const [productId, ownRows] of Object.entries(rowsByProductId)) {
    // Such a product keeps its array and gets no entry in the renames; the same goes for one
    // without rows.
    if (ownRows.every(row => row.warehouseId !== '')) continue;
    const keys: Record<string, string> = {};
    const bound = ownRows.map(row => {
      if (row.warehouseId !== '') return row;
      const isNameless = row.warehouseNo === '' && row.warehouseName === '';
      // A row that names a warehouse which the list lacks stays unbound instead of landing in the
      // default one.
      const warehouse =
        warehouses.find(option => warehouseMatchesSkuRow(option, row)) ?? (isNameless ? standard : undefined);
      if (!warehouse) return row;
      firstWarehouse ??= warehouse;
      const resolved = skuRowWithResolvedWarehouse(productId, row, warehouse);
      if (resolved.key !== row.key) keys[row.key] = resolved.key;
      return resolved;
    });
    renames[productId] = keys;
    // A row may now have the key of one that was bound before, so doubles are sorted out after the
    // binding.
    rows[productId] = uniqueSkuRowsByKey(bound);
  }
  return firstWarehouse ? { rows, renames, firstWarehouse } : null;
}

/**
 * Rows of an order item carry its key behind the base key, so two items of the same goods stay
 * apart; the base key is kept beside it.
 */
function keysOfRow(row: SkuRow, baseKey: string): Pick<SkuRow, 'key' | 'orderItemBaseSkuKey'> {
  if (!row.orderItemKey) return { key: baseKey };
  return { key: `${baseKey}${ORDER_ITEM_MARK}${row.orderItemKey}`, orderItemBaseSkuKey: baseKey };
}
