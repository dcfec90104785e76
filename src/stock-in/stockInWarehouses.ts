import { type ConfigReader, firstConfigText, readFixedConfig } from '#/order/lines/configReading';

/** Whether the company has several warehouses, and so each stock-in names the one that takes the goods. */
export function stockInWarehouseEnabled(read: ConfigReader = readFixedConfig): boolean {
  return firstConfigText(read, ['config.multi_storage', 'multi_storage']) === '1';
}

/** Empty where the company has set none. */
export function defaultStockInWarehouseId(): string {
  return firstConfigText(readFixedConfig, [
    'config.default_instock_warehouse_id',
    'default_instock_warehouse_id',
  ]);
}
