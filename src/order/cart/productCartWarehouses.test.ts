/*
 * Checks how a warehouse is found for a selection or an order item, how rows without one are bound
 * to one, and how entries move from old SKU keys to new ones. The tests share two warehouses, of
 * which South is the default.
 */
import { buildCartonSplitGroupKey, buildCartonSplitSkuKey } from '#/order/lines/skuKeys';
import { rowToWarehouse } from '#/order/lines/warehouseOption';
import { sampleProduct, testSkuRow } from '#standin/jest/cart';
import {
  migrateSkuDiscountsByKey,
  migrateSkuQuantitiesByKey,
  migrateSkuServerLineIdsByKey,
  type SkuKeyRenames,
} from './productCartKeys';
import {
  bindSkuRowsToWarehouses,
  orderItemWarehouseId,
  selectedWarehouseFallback,
} from './productCartWarehouses';

const north = rowToWarehouse({ id: 1, w_no: 'N', w_name: 'North' });
const south = rowToWarehouse({ id: 2, w_no: 'S', w_name: 'South', is_default: '1' });
const warehouses = [north, south];
const { id } = sampleProduct;

test('a warehouse is found by what is known of it', () => {
  expect(selectedWarehouseFallback('', warehouses)).toBeNull();
  expect(selectedWarehouseFallback('2', warehouses)).toBe(south);
  // An id that isn't listed still gives a warehouse, with an empty name, instead of null.
  expect(selectedWarehouseFallback('9', warehouses)).toMatchObject({ id: '9', warehouseName: '' });
  // An id is trimmed and wins even when it isn't listed; then number and name are tried, and 3 is
  // the last resort.
  expect(orderItemWarehouseId({ warehouseId: ' 7 ' }, warehouses, '3')).toBe('7');
  expect(orderItemWarehouseId({ warehouseId: ' ', warehouseNo: 'N' }, warehouses, '3')).toBe('1');
  expect(orderItemWarehouseId({ warehouseName: 'South' }, warehouses, '3')).toBe('2');
  expect(orderItemWarehouseId({}, warehouses, '3')).toBe('3');
});

test('rows without a warehouse get one and with it another key, halves of cartons too', () => {
  // Four cases: nothing known goes to the default, a known number to its warehouse, an unknown
  // name stays unbound, and a half gets new keys for itself and its carton.
  const plain = testSkuRow();
  const base = `${id}-1-1-1-1-1-1`;
  const bound = testSkuRow({ warehouseNo: 'N', orderItemKey: '77', key: `${plain.key}::order-item::77` });
  const unknown = testSkuRow({ warehouseName: 'West', sizeId: '2' });
  const half = testSkuRow({
    warehouseNo: 'N',
    capability: 4,
    key: 'half',
    cartonSplit: {
      groupKey: 'group',
      parentSkuKey: 'parent',
      parentOrderItemKey: '77',
      parentCapability: 12,
      siblingCapability: 8,
    },
  });
  const result = bindSkuRowsToWarehouses({ [id]: [plain, bound, unknown, half] }, warehouses);
  // The carton's key is the half's own with capability 12 instead of 4, the sum of the halves 4
  // and 8.
  const parentSkuKey = `${id}-1-1-1-12-1-1`;
  const groupKey = buildCartonSplitGroupKey(parentSkuKey, 4, 8, '77');
  expect(result?.firstWarehouse).toBe(south);
  expect(result?.rows[id]).toMatchObject([
    { key: `${id}-2-1-1-1-1-1`, warehouseId: '2', warehouseName: 'South' },
    { key: `${base}::order-item::77`, orderItemBaseSkuKey: base, warehouseId: '1' },
    { key: unknown.key, warehouseId: '' },
    { key: buildCartonSplitSkuKey(groupKey, 4), cartonSplit: { groupKey, parentSkuKey } },
  ]);
  // A second pass finds nothing to do although the row from West is still unbound; otherwise the
  // upkeep would bind without end.
  expect(bindSkuRowsToWarehouses(result?.rows ?? {}, warehouses)).toBeNull();
});

test('what was entered moves along with its row', () => {
  const renames: SkuKeyRenames = { [id]: { old: 'new', same: 'same' }, '6': { old: 'new' } };
  const quantities = { [id]: { old: 2, new: 3, same: 1 } };
  // Where old and new key both have a quantity, they add up: 2 and 3 make 5.
  expect(migrateSkuQuantitiesByKey(quantities, renames)).toEqual({ [id]: { new: 5, same: 1 } });
  // Discounts can't be added, so the moved 10 replaces 12. Of the server's line ids the one
  // already under the new key stays.
  expect(migrateSkuDiscountsByKey({ [id]: { old: 10, new: 12 } }, renames)).toEqual({ [id]: { new: 10 } });
  expect(migrateSkuServerLineIdsByKey({ [id]: { old: '1', new: '2' } }, renames)).toEqual({
    [id]: { new: '2' },
  });
  const untouched = { [id]: { same: 1 } };
  // The same object comes back when no key changes, so comparing by identity sees no difference.
  expect(migrateSkuQuantitiesByKey(untouched, renames)).toBe(untouched);
});
