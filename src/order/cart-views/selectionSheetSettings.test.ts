/*
 * Checks what the product selection of each order type shows and permits, with settings derived
 * from a small hand-made configuration.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { isSwitchedOn, valueAtPath } from '#/config/configPaths';
import type { OrderType } from '#/order/lines/saleInfo';
import { selectionSheetSettings } from './selectionSheetSettings';

const history = { clientId: '12', clientTypeId: '0', currencyId: '3', orderDate: '2026-12-23' };

function settingsOf(orderType: OrderType, config: Record<string, unknown>) {
  const rawData = { config: { currency: '3', ...config }, purview: { Product: ['view', 'insert'] } };
  // Both readers look up paths in the same raw data; the cast covers the members left out here.
  const snapshot: Partial<AppFixedConfigSnapshot> = {
    rawData,
    objectForNestedKeyPath: path => valueAtPath(rawData, path),
    boolValueForNestedKeyPath: (path, value) => isSwitchedOn(valueAtPath(rawData, path), value),
  };
  return selectionSheetSettings(orderType, snapshot as AppFixedConfigSnapshot, history);
}

// Expected, in order: out of stock hidden, products may be added, storage inventory used, order
// date. The right to insert is granted throughout, so the plain sales order is refused for want of
// overselling.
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
  // Currency 3 is both the configured and the order's one, and client type 0 counts as none.
  expect(listPrices).toMatchObject({ standardCurrency: true, clientId: '12', clientTypeId: '' });
});
