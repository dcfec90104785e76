import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { isSwitchedOn, valueAtPath } from '#/config/configPaths';
import type { OrderType } from '#/order/lines/saleInfo';
import { selectionSheetSettings } from './selectionSheetSettings';
import { warehouseToOpen } from './selectProduct';

const history = { clientId: '12', clientTypeId: '0', currencyId: '3', orderDate: '2026-12-23' };

function settingsOf(orderType: OrderType, config: Record<string, unknown>) {
  const rawData = { config: { currency: '3', ...config }, purview: { Product: ['view', 'insert'] } };
  const snapshot: Partial<AppFixedConfigSnapshot> = {
    rawData,
    objectForNestedKeyPath: path => valueAtPath(rawData, path),
    boolValueForNestedKeyPath: (path, value) => isSwitchedOn(valueAtPath(rawData, path), value),
  };
  return selectionSheetSettings(orderType, snapshot as AppFixedConfigSnapshot, history);
}

test.each<[OrderType, Record<string, unknown>, [boolean, boolean, boolean, string | undefined]]>([
  ['sales-order', {}, [true, false, true, '2026-12-23']],
  ['sales-order', { allow_oversell: '1' }, [false, true, true, '2026-12-23']],
  ['return-order', {}, [false, true, false, undefined]],
  ['stock-in-order', {}, [false, true, true, '2026-12-23']],
  ['pre-order', {}, [false, true, false, '2026-12-23']],
])('a %s with %j lists its own products', (orderType, config, expected) => {
  const { listData, mayAddProducts, priceDisplay, listPrices } = settingsOf(orderType, config);
  const { hideOutOfStockProducts, useStorageInventory, orderDate } = listData;
  expect([hideOutOfStockProducts, mayAddProducts, useStorageInventory, orderDate]).toEqual(expected);
  expect(priceDisplay.currencySymbol).toBe('$');
  expect(listPrices).toMatchObject({ standardCurrency: true, clientId: '12', clientTypeId: '' });
});

test.each<[string, string[], Partial<Parameters<typeof warehouseToOpen>[0]>, string]>([
  ['the default one for a new product', [], {}, '1'],
  ["the first of the cart's list that has the product", ['3', '2'], {}, '2'],
  ["a saved sale's first, though it isn't listed", ['9', '2'], { editingSalesOrder: true }, '9'],
  ['the default one where the order has it only elsewhere', ['9'], {}, '1'],
])('a product opens in %s', (_name, used, changes, expected) => {
  const cart = {
    selectedLines: used.map(warehouseId => ({
      lineKey: warehouseId,
      warehouseId,
      productId: '5',
      quantity: 1,
      price: 1,
      discount: 0,
      amount: 1,
    })),
    getProductWarehousesWithQuantity: () => [],
    editingSalesOrder: false,
    warehouses: ['1', '2', '3'].map(id => ({
      id,
      warehouseNo: id,
      warehouseName: id,
      isDefault: id === '1',
    })),
    defaultWarehouseId: '1',
    ...changes,
  };
  expect(warehouseToOpen(cart, '5')).toBe(expected);
});
