/*
 * Checks what the cart presents from its raw state: the order lines with their sequence, prices,
 * discounts and suppliers, the products and the rows of the one on screen. A test fills a store
 * with rows, quantities and prices, then reads a record derived from the current state. The record
 * maker is kept for the life of a cart, which is what lets the last test compare objects between
 * two reads. One test calls saleInfoForActiveSkuRows directly, without a store.
 */
import { type SaleInfo, saleInfoChoosers, stockInPriceInfo } from '#/order/lines/saleInfo';
import type { SkuRow } from '#/order/lines/skuRow';
import { sampleProduct, testCartStore, testSkuRow } from '#standin/jest/cart';
import { saleInfoForActiveSkuRows } from './activeSaleInfo';
import { type CartOperations, createCartRecords } from './cartRecords';
import type { OrderProductCartContext } from './cartSettings';
import type { CartChange } from './cartState';

const { id } = sampleProduct;
const severalWarehouses = { multi_storage: '1' };

function openCart(
  context: OrderProductCartContext,
  contents: CartChange,
  configuration?: Record<string, unknown>,
) {
  const store = testCartStore(context, contents, configuration);
  // No operations are given, as these tests only read the records.
  const recordOf = createCartRecords({} as CartOperations);
  return { store, cart: () => recordOf(store.read()) };
}

const filled = (rows: readonly SkuRow[], quantity = 1): CartChange => ({
  rows: { [id]: [...rows] },
  quantities: { [id]: Object.fromEntries(rows.map(({ key }) => [key, quantity])) },
});

const priced = (rows: readonly SkuRow[], price = 12) => ({
  selectedSkuPricesByProductId: { [id]: Object.fromEntries(rows.map(({ key }) => [key, price])) },
});

/**
 * Blue has the higher id but the lower sort index, so sorting by id would show up as a wrong
 * order.
 */
const blue = { colorId: '2', colorName: 'Blue', colorSortIndex: 0 };
const red = { colorId: '1', colorName: 'Red', colorSortIndex: 1 };
const entered = [
  testSkuRow({ ...red, sizeId: '2', sizeName: 'M', sizeSortIndex: 1 }),
  testSkuRow({ ...blue, sizeId: '2', sizeName: 'M', sizeSortIndex: 1 }),
  testSkuRow({ ...red, sizeId: '3', sizeName: 'L', sizeSortIndex: 2 }),
  testSkuRow({ ...red, sizeId: '1', sizeName: 'S', sizeSortIndex: 0 }),
];

// The entries come as Red M, Blue M, Red L, Red S. Sort indexes put Blue first and the sizes as S,
// M, L. In a stock-in Red leads because it was entered first, and the names give L, M, S.
test.each<[string, OrderProductCartContext, string[]]>([
  ['by the order of colours and sizes', {}, ['Blue M', 'Red S', 'Red M', 'Red L']],
  ['as entered, sizes by name', { orderType: 'stock-in-order' }, ['Red L', 'Red M', 'Red S', 'Blue M']],
])('lines stand %s', (_, context, lines) => {
  const { cart } = openCart(context, { ...filled(entered), ...priced(entered) });
  expect(cart().selectedLines.map(({ colorName, sizeName }) => `${colorName} ${sizeName}`)).toEqual(lines);
});

test('a warehouse that got its first quantity earlier comes first, as long as it keeps one', () => {
  const north = testSkuRow({ warehouseId: '1' });
  const south = testSkuRow({ warehouseId: '2' });
  const { store, cart } = openCart(
    {},
    { rows: { [id]: [north, south] }, ...priced([north, south]) },
    severalWarehouses,
  );
  // Keeps the other quantities of the product, so each call changes one key.
  const enter = (key: string, quantity: number) =>
    store.change(({ quantities }) => ({ quantities: { [id]: { ...quantities[id], [key]: quantity } } }));
  const warehouses = () => cart().selectedLines.map(({ warehouseId }) => warehouseId);
  enter(south.key, 1);
  enter(north.key, 1);
  expect(warehouses()).toEqual(['2', '1']);
  // At zero the warehouse loses its place; entering a quantity again puts it behind warehouse 1.
  enter(south.key, 0);
  expect(warehouses()).toEqual(['1']);
  enter(south.key, 1);
  // A quantity whose key belongs to no row adds no line and no warehouse.
  enter('unknown', 1);
  expect(warehouses()).toEqual(['1', '2']);
  expect(cart().getProductWarehousesWithQuantity(id)).toEqual(['1', '2']);
});

// The product's own price is 7 and no price was chosen for the row. The sale leaves the row out
// and reports an unpriced quantity, while the return makes a line at 7.
test('a sale waits for its price, a return takes the one of the product', () => {
  const [row] = entered as [SkuRow];
  const contents = { ...filled([row]), saleInfoByScope: { [`${id}\n`]: stockInPriceInfo(7) } };
  const sale = openCart({}, contents).cart();
  expect([sale.selectedLines, sale.hasUnpricedQuantities]).toEqual([[], true]);
  const returned = openCart({ orderType: 'return-order' }, contents).cart();
  expect(returned.selectedLines).toMatchObject([{ price: 7, is_use: '2', colorId: '1' }]);
});

// The customer's discount is 10, but the bound row has its own of 0, which must not pass for a
// missing one: 2 times 12 is 24. The free row counts 12 pieces to a carton: 2 times 12 times 12 is
// 288, less 10 percent 259.2.
test('a line keeps its key while it is bound to one, and its own discount, even none', () => {
  const bound = testSkuRow({ orderItemKey: '77', key: 'bound', originalQuantity: 3 });
  const free = testSkuRow({ sizeId: '2', capability: 12 });
  const { cart } = openCart(
    { clientDiscount: 10 },
    {
      ...filled([bound, free], 2),
      ...priced([bound, free]),
      selectedSkuDiscountsByProductId: { [id]: { [bound.key]: 0 } },
      serverLineIdBySkuKeyByProductId: { [id]: { [bound.key]: '77' } },
    },
  );
  expect(cart().selectedLines).toMatchObject([
    { lineKey: '77', serverLineId: '77', originalQuantity: 3, discount: 0, amount: 24 },
    { lineKey: `${free.key}-${id}-12-10`, discount: 10, amount: 259.2 },
  ]);
});

const supplier = { supplierId: 'S', supplierName: 'Silk', currencyId: '3' };
// In the first case the order's supplier has a currency without a symbol, and the row's € must not
// slip in beside currency 3. In the second the id comes from the row, and the name and currency
// from the product.
test.each<[string, OrderProductCartContext, Partial<SkuRow>, object]>([
  [
    'the one that is being entered',
    { orderType: 'stock-in-order', ...supplier },
    { supplierId: 'R', currencyId: '2', currencySymbol: '€' },
    { ...supplier, currencySymbol: undefined },
  ],
  [
    "the row's, else the product's",
    { orderType: 'stock-in-order' },
    { supplierId: 'R' },
    { supplierId: 'R', supplierName: 'Own', currencyId: '1', currencySymbol: '￥' },
  ],
])('a line names one supplier and one currency: %s', (_, context, change, line) => {
  const product = {
    ...sampleProduct,
    supplierId: 'P',
    supplierName: 'Own',
    supplierCurrencyId: '1',
    supplierCurrencySymbol: '￥',
  };
  const { cart } = openCart(context, {
    ...filled([testSkuRow(change)]),
    selectedProductById: { [id]: product },
  });
  expect(cart().selectedLines).toMatchObject([line]);
});

// Rows with a quantity vote, including the negative c; d has zero and its 99 is ignored. In a tie
// a sale takes the highest price and the lowest discount, a return the reverse: 12 and 0 against
// 10 and 8.
test('the most frequent price and discount speak for the product', () => {
  const rows = ['a', 'b', 'c', 'd'].map(key => ({ key }));
  const quantities = { a: 1, b: 1, c: -1, d: 0 };
  const saleInfo: SaleInfo = { ...stockInPriceInfo(5), discountPercent: 3 };
  const voted = (orderType: 'sales-order' | 'return-order', prices: Record<string, number>) => {
    const choosers = saleInfoChoosers(orderType);
    const { price, discountPercent } = saleInfoForActiveSkuRows(
      saleInfo,
      rows,
      quantities,
      prices,
      { a: 0, b: 8 },
      ...choosers,
    );
    return [price, discountPercent];
  };
  expect(voted('sales-order', { a: 10, b: 12, c: 11, d: 99 })).toEqual([12, 0]);
  expect(voted('return-order', { a: 10, b: 12, c: 11, d: 99 })).toEqual([10, 8]);
  // Here c votes for 10 as well, so two votes beat the higher 12.
  expect(voted('sales-order', { a: 10, b: 12, c: 10 })).toEqual([10, 0]);
  // Without quantities nobody votes, and the very same object comes back.
  expect(saleInfoForActiveSkuRows(saleInfo, rows, {}, {}, {})).toBe(saleInfo);
});

test('the cart shows the product on screen, else the last one, halves of cartons behind their carton', () => {
  const carton = testSkuRow({ capability: 12 });
  const half = testSkuRow({
    capability: 4,
    key: 'half',
    cartonSplit: {
      groupKey: 'group',
      parentSkuKey: carton.key,
      parentOrderItemKey: carton.key,
      parentCapability: 12,
      siblingCapability: 8,
    },
  });
  const other = testSkuRow({ sizeId: '2' });
  // JavaScript lists integer-like keys in ascending order before all others, hence 9 before 10 and
  // A1 last, whatever the order of insertion.
  const products = Object.fromEntries(['10', '9', 'A1', id].map(key => [key, { ...sampleProduct, id: key }]));
  const { store, cart } = openCart(
    {},
    {
      selectedProductById: products,
      rows: { [id]: [half, carton, other] },
    },
  );
  expect(cart().selectedProducts.map(({ product }) => product.id)).toEqual([id, '9', '10', 'A1']);
  // The half was stored ahead of its carton and still has to follow it.
  expect(cart().activeProduct?.skuRows).toEqual([carton, half, other]);

  // Once keys of order items are set for the product, only those rows are shown.
  store.change({ orderItemSkuKeysByProductId: { [id]: [other.key] } });
  expect(cart().activeProduct?.skuRows).toEqual([other]);
  // With no product on screen the last one, A1, takes over. It has no stored rows, so a single row
  // is made up for it.
  store.change({ activeProductId: '' });
  expect(cart().activeProduct?.product.id).toBe('A1');
  expect(cart().activeProduct?.skuRows).toMatchObject([{ key: 'A1-0-0-0-1-1-1', stock: 40 }]);
  store.change({ selectedProductById: {} });
  expect(cart().activeProduct).toBeNull();
});

// The first change concerns another product only, so both the entry and the active product must be
// the identical objects, not just equal ones.
test('what has not changed stays the same object, so that nobody redraws it', () => {
  const products = { [id]: sampleProduct, '6': { ...sampleProduct, id: '6' } };
  const contents = {
    ...filled(entered),
    selectedProductById: products,
    saleInfoByScope: { [`${id}\n`]: stockInPriceInfo(7) },
  };
  const { store, cart } = openCart({}, contents);
  const before = cart();
  const [product] = before.selectedProducts;
  const skuRows = before.activeProduct?.skuRows;
  store.change(({ quantities }) => ({ quantities: { ...quantities, '6': { x: 1 } }, changeVersion: 1 }));
  expect(cart().selectedProducts[0]).toBe(product);
  expect(cart().activeProduct).toBe(before.activeProduct);
  // Even when the quantities go, the list of rows stays the same object, because the rows
  // themselves did not change.
  store.change({ quantities: {} });
  expect(cart().activeProduct?.skuRows).toBe(skuRows);
  // A record read earlier goes on returning the product it had, untouched by later changes.
  expect(before.selectedProducts[0]).toBe(product);
});
