/*
 * Checks the cart's SKU rows from key building through stock merging and carton splitting to
 * quantity limits. The fixtures `row` and `line` describe the same specification of product 102,
 * so a row built from the line can be compared with `KEY` directly. Many expected numbers depend
 * on the order of the rows, because earlier rows use up stock before later ones.
 */
import { splitCartonSkuRow } from './cartonSplit';
import type { OrderItem } from './OrderItem';
import { buildCartonSplitGroupKey, buildCartonSplitSkuKey, buildSkuKey } from './skuKeys';
import {
  applyRowsQuantityDelta,
  applyRowsQuantityDeltaChange,
  applyRowsQuantityValueChange,
  applySkuQuantityDeltaChange,
  applySkuQuantityUpdatesChange,
  clampSkuQuantitiesToRowsStockChange,
  clearSkuQuantityKeysChange,
  orderItemStockOriginalQuantity,
} from './skuQuantities';
import type { SkuRow } from './skuRow';
import {
  cartSkuRowsForOrderItem,
  findExactSkuRow,
  mergeSkuRowsWithNetworkRows,
  networkStorageRowToSqlRow,
  normalizeSkuRows,
  scopeStockInSkuRowsByCurrency,
  visibleSkuRowsForStockConfig,
} from './skuRows';
import { createSkuStockLimits } from './skuStockLimits';

/**
 * Product, warehouse, colour, size, capability, dozen and mantissa; the values must agree with
 * `row` and `line` below.
 */
const KEY = '102-3-15-7-12-1-1';

/**
 * The key is not recomputed from the changes: a row with another capability still carries `KEY`
 * unless a key is passed too.
 */
function row(change: Partial<SkuRow> = {}): SkuRow {
  return {
    key: KEY,
    warehouseId: '3',
    warehouseNo: '',
    warehouseName: '',
    colorId: '15',
    colorName: 'Red',
    sizeId: '7',
    sizeName: 'M',
    stock: 10,
    capability: 12,
    dozen: 1,
    mantissa: '1',
    ...change,
  };
}

/**
 * The filled `serverLineId` makes this a saved line, and its 556 returns in the keys of bound
 * rows.
 */
const line: OrderItem = {
  id: 'x',
  serverLineId: '556',
  priceText: '',
  price: 1,
  discount: 0,
  quantity: 4,
  amount: 4,
  colorId: '15',
  sizeId: '7',
  capability: 12,
  warehouseId: '3',
};

test('keys name a specification, whatever is missing of it', () => {
  expect(buildSkuKey('102', '3', '15', '7', 12, 1, '1')).toBe(KEY);
  // Missing ids turn into 0, but capability, dozen and mantissa into 1, even from 0 or NaN.
  expect(buildSkuKey('102', '', undefined, '', 0, Number.NaN, '')).toBe('102-0-0-0-1-1-1');
  // Named as 7 and 5, stored as 5+7: the smaller goes first, so both halves find the same group.
  const group = buildCartonSplitGroupKey(KEY, 7, 5, '556');
  expect(group).toBe(`${KEY}::order-item::556::carton-split::5+7`);
  expect(buildCartonSplitSkuKey(group, 0.333333333)).toBe(`${group}::child::0.33333333`);
});

test('stock rows of the phone and of the server become the same rows, by colour and size', () => {
  // Colour 2 comes first although it sorts second, and the last entry repeats colour 1 and size 1
  // with another name and stock.
  const sqlRows = [
    {
      color_id: 2,
      color_name: '',
      color_no: 'C02',
      color_numeric_sort: 2,
      color_sort_name: 'b',
      size_id: 1,
      sale_storage: '8',
    },
    {
      color_id: 1,
      color_name: 'Black',
      color_numeric_sort: 1,
      color_sort_name: 'a',
      size_id: 1,
      sale_storage: 3,
    },
    {
      color_id: 1,
      color_name: 'twice',
      color_numeric_sort: 1,
      color_sort_name: 'a',
      size_id: 1,
      sale_storage: 9,
    },
  ];
  const rows = normalizeSkuRows({ id: '9' }, { success: true, rows: sqlRows });
  // The first of the duplicates wins with its stock of 3, neither replaced by 9 nor added up. An
  // empty colour name gives way to the colour number, and the text '8' becomes a number.
  expect(rows.map(({ key, colorName, stock }) => [key, colorName, stock])).toEqual([
    ['9-0-1-1-1-1-1', 'Black', 3],
    ['9-0-2-1-1-1-1', 'C02', 8],
  ]);
  const server = networkStorageRowToSqlRow(
    { color_id: 1, size_id: 1, edml_quantity: '', sale_storage: '8' },
    { id: '3' },
  );
  expect(normalizeSkuRows({ id: '9' }, [server])).toMatchObject([{ warehouseId: '3', stock: 8 }]);
});

test('fresh stock keeps bound lines, order and what split cartons took', () => {
  const bound = row({ key: `${KEY}::order-item::556`, orderItemKey: '556', orderItemBaseSkuKey: KEY });
  const merged = mergeSkuRowsWithNetworkRows(
    [bound],
    [row({ stock: 4 }), row({ key: 'new', colorId: '16' })],
    true,
    { colorEnabled: true, sizeEnabled: true },
  );
  // The bound row has a longer key than the fresh one, yet takes its stock of 4 and keeps its own
  // key and place; the unknown row follows.
  expect(merged).toMatchObject([{ key: bound.key, orderItemKey: '556', stock: 4 }, { key: 'new' }]);
  const local = [row()];
  // An empty answer hands back the very same array; only with the last argument set does it bring
  // the stock down to 0.
  expect(mergeSkuRowsWithNetworkRows(local, [], true, {})).toBe(local);
  expect(mergeSkuRowsWithNetworkRows(local, [], true, {}, true)).toMatchObject([{ stock: 0 }]);
});

test('two lines of one specification stay two rows, and both halves of a split carton are there', () => {
  const [bound] = cartSkuRowsForOrderItem({ id: '102', inventory: 5 }, line);
  expect(bound).toMatchObject({
    key: `${KEY}::order-item::556`,
    orderItemBaseSkuKey: KEY,
    originalQuantity: 4,
  });
  const cartonSplit = {
    groupKey: 'g',
    parentSkuKey: KEY,
    parentOrderItemKey: KEY,
    parentCapability: 12,
    siblingCapability: 7,
  };
  // The line holds the half of 5, so only that row is bound to 556; its sibling of 7 is added
  // without a binding.
  const halves = cartSkuRowsForOrderItem(
    { id: '102', inventory: 5 },
    { ...line, capability: 5, cartonSplit },
  );
  expect(halves.map(half => [half.key, half.capability])).toEqual([
    ['g::child::5::order-item::556', 5],
    ['g::child::7', 7],
  ]);
});

test('stock-in rows join only lines of their own supplier and currency', () => {
  const bound = row({ key: 'bound', orderItemKey: '1', supplierId: '9', currencyId: '2' });
  const other = row({ key: 'other', orderItemKey: '2', supplierId: '9', currencyId: '1' });
  const supplier = { supplierId: '9', supplierCurrencyId: '2' };
  // The fresh row has the specification of both bound rows but joins the one in currency 2. The
  // row in currency 1 stays in the list, though it is not among the visible keys.
  const scoped = scopeStockInSkuRowsByCurrency([bound, other], [row()], supplier, {});
  expect(scoped.visibleSkuKeys).toEqual(['bound']);
  expect(scoped.rows.map(({ key }) => key)).toEqual(['other', 'bound']);
});

test('rows out of stock are hidden unless something asks for them', () => {
  const rows = [
    row({ key: 'a', stock: 0 }),
    row({ key: 'b', stock: 0 }),
    row({ key: 'c', stock: 0 }),
    row({ key: 'd' }),
    row({ key: 'last piece of a saved sale', stock: 0, originalQuantity: 1 }),
  ];
  // Only 'a' drops out: 'b' has a quantity in the cart, 'c' is asked for by key, 'd' has stock,
  // and the last one has an original quantity.
  expect(visibleSkuRowsForStockConfig(rows, { b: 1 }, false, ['c']).map(({ key }) => key)).toEqual([
    'b',
    'c',
    'd',
    'last piece of a saved sale',
  ]);
  expect(visibleSkuRowsForStockConfig(rows, {}, true)).toBe(rows);
  expect(findExactSkuRow(rows, { colorId: '0', sizeId: '' })).toBeUndefined();
  // The number 15 matches the text '15'; every row here has that colour, so the first is returned.
  expect(findExactSkuRow(rows, { colorId: 15 })).toBe(rows[0]);
});

describe('opening a carton', () => {
  test('takes one from the row and adds two smaller ones, again and again', () => {
    const first = splitCartonSkuRow([row()], { [KEY]: 10 }, KEY, 5);
    // One of 10 cartons of 12 is opened, which leaves 9 and adds one of 5 and one of 12 - 5 = 7.
    // The quantity of 10 follows the stock down to 9.
    expect(first.rows.map(({ capability, stock }) => [capability, stock])).toEqual([
      [12, 9],
      [5, 1],
      [7, 1],
    ]);
    expect(first.quantities[KEY]).toBe(9);
    const second = splitCartonSkuRow(first.rows, first.quantities, KEY, 5);
    expect(second.rows.map(({ stock }) => stock)).toEqual([8, 2, 2]);
    expect(second.quantities[KEY]).toBe(8);
    // Equal halves would have the same key, so they become one row with a stock of 2.
    const halves = splitCartonSkuRow([row()], {}, KEY, 6);
    expect(halves.rows.map(({ capability, stock }) => [capability, stock])).toEqual([
      [12, 9],
      [6, 2],
    ]);
    expect(splitCartonSkuRow(first.rows, {}, first.rows[1]?.key ?? '', 2).failureReason).toBe('generated');
    // Plain floating-point subtraction of 1 from 2.3 gives 1.2999999999999998, so the quantity has
    // to be rounded.
    const partOfCarton = splitCartonSkuRow([row({ stock: 2.3 })], { [KEY]: 2.3 }, KEY, 5);
    expect(partOfCarton.quantities[KEY]).toBe(1.3);
  });

  // The last capability is below 12, but keys keep eight decimals, where it reads as 12 and its
  // sibling as 0.
  test.each([
    ['none', 5, 'sku-not-found'],
    [KEY, 12, 'invalid-capability'],
    [KEY, -1, 'invalid-capability'],
    [KEY, 11.999999996, 'invalid-capability'],
  ])('of row %s into %d fails: %s', (key, capability, reason) => {
    const rows = [row()];
    expect(splitCartonSkuRow(rows, {}, key, capability)).toEqual({
      rows,
      quantities: {},
      failureReason: reason,
    });
  });

  test('a saved line gives up its own cartons first', () => {
    // Stock is 0, but the saved line's own 3 cartons count when the last argument is true, so the
    // row's stock may go to -1 while its quantity drops from 3 to 2. Without that argument the
    // same row is out of stock.
    const saved = row({ stock: 0, orderItemKey: '556', originalQuantity: 3 });
    const split = splitCartonSkuRow([saved], { [KEY]: 3 }, KEY, 5, true);
    expect(split.failureReason).toBeNull();
    expect(split.rows[0]?.stock).toBe(-1);
    expect(split.quantities[KEY]).toBe(2);
    expect(splitCartonSkuRow([saved], {}, KEY, 5).failureReason).toBe('out-of-stock');
  });
});

describe('quantities', () => {
  // Only the keys differ, so both rows name one specification and draw on a single stock of 5, not
  // on 10.
  const shared = [row({ key: 'a', stock: 5 }), row({ key: 'b', stock: 5 })];
  const byStock = { limitByRowStock: true, includeOriginalQuantityInStockLimit: true };

  test('a plus never lowers, a minus drops to the bound', () => {
    const change = (from: number, delta: number, options = {}) =>
      applySkuQuantityDeltaChange({ a: from }, 'a', delta, options);
    // 7 + 1 is cut to 5, then raised back to the current 7; the minus below has no such floor and
    // lands on 5.
    expect(change(7, 1, { maxQuantity: 5 }).quantities.a).toBe(7);
    expect(change(7, -1, { maxQuantity: 5 }).quantities.a).toBe(5);
    expect(change(0, -1)).toEqual({ quantities: { a: 0 }, totalDelta: 0 });
    expect(change(0, -1, { allowNegative: true, maxQuantity: 5 }).quantities.a).toBe(-1);
    expect(change(0.1, 0.2).quantities.a).toBe(0.3);
  });

  test('rows of one stock share it', () => {
    const set = (value: number, before = { a: 3, b: 3 }) =>
      applyRowsQuantityValueChange(before, shared, value, byStock);
    // Row 'a' may have 5 - 3 = 2, then 'b' may have 5 - 2 = 3, which makes 5 in place of 6.
    expect(set(4)).toEqual({ quantities: { a: 2, b: 3 }, totalDelta: -1 });
    // 'b' is lowered from 4 to 2 before any limit is worked out; otherwise 'a' would find only 5 -
    // 4 = 1 left.
    expect(set(2, { a: 1, b: 4 })).toEqual({ quantities: { a: 2, b: 2 }, totalDelta: -1 });
    // Without the shared limit each row is held to its own 5, so both reach 4.
    const apart = applyRowsQuantityValueChange({ a: 3, b: 3 }, shared, 4, { limitByRowStock: true });
    expect(apart.quantities).toEqual({ a: 4, b: 4 });
    const less = shared.map(each => ({ ...each, stock: 4 }));
    // Both rows restart from 0: 'a' takes 3 of the 4, which leaves 1 for 'b'. The negative 'c'
    // belongs to no row and is untouched.
    expect(clampSkuQuantitiesToRowsStockChange({ a: 3, b: 3, c: -2 }, less, byStock)).toEqual({
      quantities: { a: 3, b: 1, c: -2 },
      totalDelta: -2,
    });
  });

  test('a saved line’s quantity is there for it again', () => {
    const saved = row({ key: 'a', stock: 5, orderItemKey: '1', originalQuantity: 2 });
    const limits = createSkuStockLimits([saved, row({ key: 'b', stock: 5 })], true);
    // Stock 5 plus the saved 2, minus the 1 that 'b' holds.
    expect(limits(saved, { b: 1 })).toBe(6);
    expect(limits.skuKeysForRow(saved)).toEqual(['a', 'b']);
    // Loose goods are another specification, so this row shares with nobody and answers with its
    // own key.
    expect(limits.skuKeysForRow(row({ key: 'z', capability: 1 }))).toEqual(['z']);
    expect(orderItemStockOriginalQuantity(line)).toBe(4);
    expect(orderItemStockOriginalQuantity({ ...line, serverLineId: ' ' })).toBeUndefined();
    // Lines restored from storage and those of older servers hold numbers.
    expect(orderItemStockOriginalQuantity({ ...line, serverLineId: 7 as never })).toBe(4);
  });

  test('repeated keys', () => {
    const twice = [shared[0], shared[0]] as SkuRow[];
    // The plain delta runs once per entry, 0 + 2 + 2 = 4, whereas the variant that reports a
    // change handles each key once and stops at 2.
    expect(applyRowsQuantityDelta({}, twice, 2)).toEqual({ a: 4 });
    expect(applyRowsQuantityDeltaChange({}, twice, 2)).toEqual({ quantities: { a: 2 }, totalDelta: 2 });
    const updates = [
      { skuKey: 'a', quantity: 2 },
      { skuKey: 'a', quantity: 5 },
    ];
    // Each update is measured against the one before it: (2 - 1) + (5 - 2) = 4, the same as 5 - 1.
    expect(applySkuQuantityUpdatesChange({ a: 1 }, updates, {})).toEqual({
      quantities: { a: 5 },
      totalDelta: 4,
    });
    // The repeated 'a' is counted once, so the total is -(2 + 3).
    expect(clearSkuQuantityKeysChange({ a: 2, b: 3 }, ['a', 'a', 'b'])).toEqual({
      quantities: { a: 0, b: 0 },
      totalDelta: -5,
    });
  });
});
