/*
 * Checks lines on their way from the cart to the order and to and from the batch screen, then the
 * choice of a group's warehouse and the texts shown around lines. The cases lean on missing, empty
 * and contradictory fields, since the conversions mostly decide which source wins. One plain line
 * and one cart line serve as the base that each case changes by spreading.
 */
import { setTestConfig } from '#standin/jest/fixedConfig';
import {
  orderItemMatchesHeaderWarehouse,
  orderItemWithHeaderWarehouse,
  resolveHeaderWarehouseId,
} from './headerWarehouse';
import type { OrderItem } from './OrderItem';
import {
  batchProductToOrderItem,
  type CartLine,
  cartLineToOrderItem,
  orderItemToBatchProduct,
} from './orderItemConversions';
import {
  formatQuantityDisplay,
  formatQuestionTitle,
  formatSummaryQuantity,
  normalizedDiscountPercent,
} from './orderTexts';

// Discount places are read from the config when a cart line is converted; 12.345 reads as 12.35%
// below only with two of them.
beforeEach(() => setTestConfig());

const line: OrderItem = {
  id: 'A',
  lineKey: 'A',
  productNo: 'P1',
  priceText: '10×2',
  price: 10,
  discount: 0,
  quantity: 2,
  amount: 20,
};
const cartLine: CartLine = { lineKey: 'K', price: 12.5, quantity: 3, discount: 10, amount: 33.75 };

// A zero quantity leaves the price standing alone, even with a discount, and a zero discount adds
// no percent.
test.each<[Partial<CartLine>, string]>([
  [{}, '12.5×3 -10%'],
  [{ price: 0, quantity: 2, discount: 0 }, '0×2'],
  [{ quantity: 1234.5 }, '12.5×1,234.5 -10%'],
  [{ quantity: 0, discount: 150 }, '12.5'],
  [{ discount: 12.345 }, '12.5×3 -12.35%'],
])('a cart line with %j reads %j', (change, priceText) => {
  expect(cartLineToOrderItem({ ...cartLine, ...change }).priceText).toBe(priceText);
});

test('a cart line keeps its key, and an empty server id is none', () => {
  const item = cartLineToOrderItem({ ...cartLine, serverLineId: '' });
  expect(item).toMatchObject({ id: 'K', lineKey: 'K', discountManuallyChanged: false });
  // The in operator tells a field that was left out from one that is present but undefined.
  expect('serverLineId' in item || 'productRemark' in item).toBe(false);
});

test('a batch row becomes a line again', () => {
  expect(batchProductToOrderItem({})).toBeUndefined();
  // Texts from the row become numbers, the given money is kept as the amount, and the quantity of
  // 2 comes from the previous line.
  expect(batchProductToOrderItem({ price: '9', money: '18.00' }, line)).toMatchObject({
    id: 'A',
    productNo: 'P1',
    price: 9,
    amount: 18,
    priceText: '9×2',
  });
  // No money is given, so the amount is worked out: 2 × 10 less 10% is 18. The capability of 0
  // counts as 1 there, yet stays 0 on the line.
  const calculated = {
    product_no: 'P2',
    __orderItemId: 'B',
    quantity: 2,
    capability: 0,
    price: 10,
    discount: '10',
  };
  expect(batchProductToOrderItem(calculated)).toMatchObject({
    id: 'B',
    lineKey: 'B',
    amount: 18,
    capability: 0,
  });
  // A negative discount on the previous line falls back to 0, a positive one is carried over.
  expect(batchProductToOrderItem({}, { ...line, discount: -5 })?.discount).toBe(0);
  expect(batchProductToOrderItem({}, { ...line, discount: 15 })?.discount).toBe(15);
});

test('a row for the batch screen tells of returns and promotions in the server’s form', () => {
  // The empty is_use gives way to isUse, and one of the two promotion fields is enough. The money
  // stays 20 despite the negative quantity because the amount is copied, not worked out again.
  const returned = orderItemToBatchProduct({
    ...line,
    quantity: -1,
    is_use: '',
    isUse: '2',
    is_promotion: '1',
    isPromotion: false,
  });
  expect(returned).toMatchObject({ is_use: '2', is_promotion: '1', money: 20, mantissa: '1' });
  expect('is_use' in orderItemToBatchProduct(line)).toBe(false);
});

test('a pressed group is opened in its warehouse', () => {
  // The group has only a number, so its id 5 must come from the list.
  const warehouses = [{ id: '5', warehouseNo: 'W1', warehouseName: 'Prato' }];
  const group = { items: [line], warehouseNo: 'W1' };
  expect(resolveHeaderWarehouseId(group, warehouses)).toBe('5');
  expect(orderItemMatchesHeaderWarehouse({ ...line, warehouseId: '5' }, group, '5', warehouses)).toBe(true);
  // A line with another id and neither number nor name has nothing that could match.
  expect(orderItemMatchesHeaderWarehouse({ ...line, warehouseId: '6' }, group, '5', warehouses)).toBe(false);
  expect(orderItemMatchesHeaderWarehouse(line, group, '5', warehouses)).toBe(true);
  // Each field has another source here: the id is the header's, the number the group's and the
  // name the list's.
  expect(orderItemWithHeaderWarehouse(line, group, '5', warehouses)).toMatchObject({
    warehouseId: '5',
    warehouseNo: 'W1',
    warehouseName: 'Prato',
  });
});

test('texts around order lines', () => {
  const quantities = (...all: number[]) =>
    formatSummaryQuantity(all.map(quantity => ({ ...line, quantity })));
  // Returns and sales are summed apart when both occur: 2 and 3.5 make +5.5 beside -1. With one
  // kind only, a single total without a plus remains.
  expect([quantities(), quantities(2, -1, 3.5), quantities(1000, 500), quantities(-2, -3)]).toEqual([
    '0',
    '-1 +5.5',
    '1,500',
    '-5',
  ]);
  // A comma counts as a decimal point and empty text as no discount, while text outside 0 to 100
  // or without a number gives undefined.
  expect(['12,5', '101', '-1', 'abc', ''].map(normalizedDiscountPercent)).toEqual([
    12.5,
    undefined,
    undefined,
    undefined,
    0,
  ]);
  expect([formatQuestionTitle('Delete?'), formatQuestionTitle('Delete')]).toEqual(['Delete?', 'Delete ?']);
});

test('quantities as the cart shows them', () => {
  // At most three decimals are shown without trailing zeros; a tiny negative loses its sign, and
  // what isn't finite reads 0.
  const shown = [12, 1.5, 2.3456, 1 / 3, 2.0004, -1.25, -0.0001, 1.0005, Number.NaN, Infinity];
  expect(shown.map(formatQuantityDisplay)).toEqual([
    '12',
    '1.5',
    '2.346',
    '0.333',
    '2',
    '-1.25',
    '0',
    '1.001',
    '0',
    '0',
  ]);
});
