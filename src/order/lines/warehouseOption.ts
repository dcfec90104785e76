import { textValue } from './orderValueHelpers';

/** A warehouse that the user may choose. */
export interface WarehouseOption {
  id: string;
  warehouseNo: string;
  warehouseName: string;
  isDefault: boolean;
}

/** Reads a row of `buildWarehouseListSql`. */
export function rowToWarehouse(row: Record<string, unknown>): WarehouseOption {
  const id = textValue(row.id);
  return {
    id,
    warehouseNo: textValue(row.w_no),
    warehouseName: textValue(row.w_name) || id || '默认仓库',
    isDefault: Number(row.is_default) === 1,
  };
}
