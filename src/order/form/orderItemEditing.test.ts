/*
 * Checks what editing a line's price, discount and quantity changes in it, how a customer's
 * discount spreads over the lines, and how much of the stock a line may still take. The cases vary
 * one base line by spreading over it, so the base has to stay unchanged. The stock limits and
 * messages come from selectedItemEditor.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { applyCustomerDiscountToOrderItems, updateOrderItemPriceAndDiscount } from './orderItemEditing';
import {
  maxPurchaseMessage,
  selectedCapabilityText,
  selectedItemMaxQuantity,
  selectedSkuDeleteMessage,
} from './selectedItemEditor';

beforeEach(() => setTestConfig());

/**
 * Consistent in itself: 10 × 4 without a discount is 40, and the price text says the same. The
 * test for an unchanged line depends on that.
 */
const line: OrderItem = {
  id: 'a',
  productId: '7',
  productNo: 'P7',
  colorId: '1',
  sizeId: '1',
  warehouseId: '1',
  priceText: '10×4',
  price: 10,
  discount: 0,
  discountManuallyChanged: false,
  quantity: 4,
  amount: 40,
  stock: 10,
};

test('a line that stays as it is stays the same line', () => {
  // The flag has to be passed as false, because its default of true would already differ from the
  // line.
  const same = updateOrderItemPriceAndDiscount(line, 10, 0, 4, { discountManuallyChanged: false });
  expect(same).toBe(line);
  expect(applyCustomerDiscountToOrderItems([line], 'abc')[0]).toBe(line);
});

// The first case is 12.5 × 3 × 6 = 225, less 12.345 percent = 197.22375. The text rounds the
// discount to 12.35, the amount doesn't. With a kept price the amount still follows the price
// passed in: 20 × 4 = 80.
test.each<
  [string, Partial<OrderItem>, Parameters<typeof updateOrderItemPriceAndDiscount>, Partial<OrderItem>]
>([
  [
    'price, quantity and discount',
    { capability: 6 },
    [line, 12.5, 12.345, 3],
    { priceText: '12.5×3 -12.35%', amount: 197.22375, discount: 12.345, discountManuallyChanged: true },
  ],
  ['a discount below zero is none', {}, [line, 10, -5], { discount: 0, amount: 40, priceText: '10×4' }],
  ['above the client type’s price', { clientTypePrice: 10 }, [line, 12, 0], { compareResult: '1' }],
  ['below it', { clientTypePrice: 10 }, [line, 8, 0], { compareResult: '2' }],
  ['nothing to compare with', { compareResult: '2' }, [line, 8, 0], { compareResult: '2' }],
  [
    'a kept price',
    { clientTypePrice: 10, compareResult: '2' },
    [line, 20, 0, 4, { preservePrice: true }],
    { price: 10, compareResult: '2', amount: 80 },
  ],
  [
    'a kept discount',
    { discount: 5 },
    [line, 10, 20, 4, { preserveDiscount: true }],
    { discount: 5, discountManuallyChanged: false },
  ],
  ['a saved line', { serverLineId: '9' }, [line, 10, 0, 6], { originalQuantity: 4 }],
  [
    'a saved line once more',
    { serverLineId: '9', originalQuantity: 3 },
    [line, 10, 0, 7],
    { originalQuantity: 3 },
  ],
])('an edited line: %s', (_, fields, [, ...change], expected) => {
  // The line at the head of each argument list is skipped; the one edited is the base line with
  // the case's fields over it.
  expect(updateOrderItemPriceAndDiscount({ ...line, ...fields }, ...change)).toMatchObject(expected);
});

test('a new customer’s discount goes over every line', () => {
  const lines = [line, { ...line, id: 'b', discount: 30, discountManuallyChanged: true }];
  // Both lines have to end up with the same discount, although the second had 30 typed by hand.
  const discounts = (customer: unknown) =>
    applyCustomerDiscountToOrderItems(lines, customer).map(each => each.discount);
  expect([discounts('12,5'), discounts(120), discounts(null)]).toEqual([
    [12.5, 12.5],
    [100, 100],
    [0, 0],
  ]);
});

describe('the most that a line may take', () => {
  // The fourth argument, true here, keeps the stock of different warehouses apart.
  const most = (lines: OrderItem[], loaded?: OrderItem[], changed = line) =>
    selectedItemMaxQuantity(changed, false, lines, true, loaded);
  const other = { ...line, id: 'b', quantity: 3 };

  test('lines of one stock share it, those of another don’t', () => {
    // The line's own 4 aren't taken off its limit; the other line's 3 are, which gives 10 - 3 = 7.
    // Where others take 30 of 10, the limit is 0 and not negative.
    expect(most([line])).toBe(10);
    expect(most([line, other])).toBe(7);
    expect(most([line, { ...other, quantity: 30 }])).toBe(0);
    expect(most([line, { ...other, sizeId: '2' }, { ...other, productId: '8' }])).toBe(10);
    expect(most([line, { ...other, warehouseId: '2' }])).toBe(10);
    // With warehouses not kept apart, the line in warehouse 2 draws on the same stock and takes
    // its 3.
    expect(selectedItemMaxQuantity(line, false, [line, { ...other, warehouseId: '2' }], false)).toBe(7);
  });

  test('saved quantities are there again, also those of deleted lines', () => {
    const saved = { ...line, serverLineId: '1' };
    const deleted = { ...other, serverLineId: '2' };
    // The stock of 10 gets back the 4 of the saved line and the 3 of the deleted one, which is no
    // longer in the list: 17.
    expect(most([saved], [saved, deleted], saved)).toBe(17);
  });

  test('no limit where stock doesn’t bind or isn’t known', () => {
    expect(selectedItemMaxQuantity(line, true)).toBeUndefined();
    expect(selectedItemMaxQuantity({ ...line, stock: undefined }, false)).toBeUndefined();
    expect(selectedItemMaxQuantity(null, false)).toBeUndefined();
  });
});

test('what the editor says', () => {
  // Repeated, zero and absent values drop out, and the rest keep their order.
  const capabilities = [12, 6, 12, 0, undefined].map(capability => ({ capability }));
  expect(selectedCapabilityText(capabilities, { capabilityEnabled: true })).toBe('12 / 6');
  expect(selectedCapabilityText(capabilities, { capabilityEnabled: false })).toBe('');
  expect(maxPurchaseMessage(2.5, true)).toBe('At most 2.5 cartons');
  // The name is trimmed for the question; one of spaces alone gives the wording without a name.
  const question = (colorName: string) => selectedSkuDeleteMessage({ ...line, colorName }, 'QUANTITY_COLOR');
  expect([question(' Red '), question('  ')]).toEqual([
    'Remove the colour "Red" ?',
    'Delete the whole colour?',
  ]);
});
