/*
 * Checks the way of a price or quantity from typed text to a confirmed change. It covers reading
 * decimals, showing a price, confirming an edit over several lines, and stepping a quantity within
 * its limits. The edits run on plain values and mock callbacks, without drawing anything.
 */
import { typedDecimal } from '#/utils/numberText';
import { sampleProduct } from '#standin/jest/cart';
import {
  compactPriceDisplayText,
  formatCartHeaderPriceText,
  resolveCartProductPriceDisplay,
} from './cartPriceTexts';
import { confirmedPriceEdit, type EditedQuantity, steppedQuantity } from './priceEditing';

// Further decimals are cut: 12.345 gives 12.34, where rounding up would give 12.35. Other signs
// and a second point drop out, so "€1.2.3" reads 1.23.
test.each([
  ['1,5', 2, '1.5'],
  ['12.345', 2, '12.34'],
  ['12.3', 0, '12'],
  ['€1.2.3', 2, '1.23'],
])('a typed price %s with %d decimals reads %s', (text, places, price) => {
  expect(typedDecimal(text, places)).toBe(price);
});

test.each([
  ['12.50 €', '12.5 €'],
  ['7.000', '7'],
  ['10.00 €', '10 €'],
  ['-3.10', '-3.1'],
  ['1,234.50', '1,234.50'],
  ['0.05', '0.05'],
])('%s is shown as %s', (text, compact) => {
  expect(compactPriceDisplayText(text)).toBe(compact);
});

test('the price over the cart is in the currency that it is paid in, and never an old one', () => {
  const display = { visible: true, currencySymbol: '$', priceLength: 2 };
  const product = { ...sampleProduct, supplierCurrencyId: '2' };
  expect(formatCartHeaderPriceText(8, display)).toBe('8 $');
  expect(formatCartHeaderPriceText(8, display, true)).toBe('--');
  expect(formatCartHeaderPriceText(8, { ...display, visible: false })).toBe('');
  expect(resolveCartProductPriceDisplay(display, 'stock-in-order', product).currencySymbol).toBe('€');
  // A sale keeps the very same display object, whatever currency the supplier has.
  expect(resolveCartProductPriceDisplay(display, 'sales-order', product)).toBe(display);
});

describe('of lines that differ', () => {
  // Fills in an untouched form, so that a case names just the fields it enters.
  // `partialEditValues` holds what the lines have in common.
  const confirm = (fields: object, partialEditValues: object) =>
    confirmedPriceEdit(
      { price: '', discount: '', quantity: 0, wholeDiscount: false, ...fields },
      { mode: 'priceDiscount', canEditDiscount: true, showWholeDiscount: true, partialEditValues },
    );
  // "10" over a shared 10 is no change, as the values and not the texts count. A price of 12 is
  // new while the empty discount is preserved. With `wholeDiscount` on, the discount counts as
  // entered although its number is the same.
  test.each([
    [{}, {}, 'unchanged'],
    [{ price: '10', discount: '5' }, { price: 10, discountPercent: 5 }, 'unchanged'],
    [{ price: '12' }, { discountPercent: 5 }, { preservePrice: false, preserveDiscount: true }],
    [
      { price: '10', discount: '5', wholeDiscount: true },
      { price: 10, discountPercent: 5 },
      { preservePrice: true, preserveDiscount: false },
    ],
  ])('%j over %j changes what was entered', (fields, shared, expected) => {
    const edit = confirm(fields, shared);
    if (typeof expected === 'string') expect(edit).toBe(expected);
    else expect(edit).toMatchObject({ details: expected });
  });
  // A lone point is no number and 101 percent is too much. Both give undefined, which differs from
  // 'unchanged'.
  test.each([{ price: '.' }, { discount: '101' }])('%j can not be confirmed', fields => {
    expect(confirm(fields, {})).toBeUndefined();
  });
});

test('a step keeps to the limits, and tells a lowered quantity from one that only can not rise', () => {
  const onLimitExceeded = jest.fn();
  const onMaxDigitsExceeded = jest.fn();
  const editor: EditedQuantity = {
    value: 0,
    label: '',
    maxQuantity: 5,
    onLimitExceeded,
    onMaxDigitsExceeded,
  };
  expect(steppedQuantity(5, 1, editor)).toBe(5);
  // The second argument tells whether the quantity was lowered: 5 stays 5 and gives false, while 9
  // comes down to 5 and gives true.
  expect(onLimitExceeded).toHaveBeenLastCalledWith(5, false);
  expect(steppedQuantity(9, 1, editor)).toBe(5);
  expect(onLimitExceeded).toHaveBeenLastCalledWith(5, true);
  // Zero is the floor unless negative quantities are allowed.
  expect(steppedQuantity(0, -1, editor)).toBe(0);
  expect(steppedQuantity(0, -1, { ...editor, allowNegative: true })).toBe(-1);
  // Has to stand before the next step, which does call this mock.
  expect(onMaxDigitsExceeded).not.toHaveBeenCalled();
  // One more would be 100,000,000, a ninth digit, so the quantity stays even without a limit.
  expect(steppedQuantity(99_999_999, 1, { ...editor, maxQuantity: undefined })).toBe(99_999_999);
  expect(onMaxDigitsExceeded).toHaveBeenCalledTimes(1);
});
