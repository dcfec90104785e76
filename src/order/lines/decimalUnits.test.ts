/*
 * Pins two ways of handling decimals that must not be mixed up: amounts are cut at their last
 * place, while discounts are rounded. Both have a lenient and a strict side: amount input is
 * repaired into something usable, whereas a discount field refuses bad text and keeps what it had.
 */
import { decimalUnits } from './decimalUnits';
import {
  discountDecimalPlaces,
  formatDiscountInputValue,
  formatDiscountPercent,
  normalizeDiscountPercent,
  parseDiscountPercent,
} from './discountPercent';

/**
 * Called without their object from here on, so none of them may rely on `this`.
 */
const { toUnits, sanitizeInput, format, formatTrim, sum, sub } = decimalUnits;

// The number 1e-7 keeps its value, but the text "1e-7" loses its letter and inner sign and is read
// as 17. A precision of 2.5 or -1 acts like 0.
test.each([
  ['12.349', 2, 1234],
  ['-12.349', 2, -1234],
  ['.5', 2, 50],
  ['5.', 2, 500],
  ['', 2, 0],
  [null, 2, 0],
  ['abc', 2, 0],
  ['a-5', 0, -5],
  ['5-', 0, 5],
  ['--5', 0, -5],
  ['1.2.3', 2, 123],
  ['1,5', 1, 15],
  [1e-7, 8, 10],
  ['1e-7', 8, 1_700_000_000],
  [0.1 + 0.2, 2, 30],
  ['1.25', '2', 125],
  ['1.25', 2.5, 1],
  ['1.25', -1, 1],
])('%j at %j places is %j units', (value, precision, units) => {
  expect(toUnits(value, precision)).toBe(units);
});

// A lone point or comma marks decimals; where both occur, the last one does. An unfinished "1."
// keeps its point so that typing can go on.
test.each([
  ['1.239', 2, '1.23'],
  ['1.', 2, '1.'],
  ['.', 2, '.'],
  ['.', 0, '0'],
  ['-', 2, '-0'],
  ['-.5', 0, '-0'],
  ['007', 2, '007'],
  ['1-2', 2, '12'],
  ['', 2, '0'],
  ['1.234', 2, '1.23'],
  ['1234,5', 2, '1234.5'],
  ['1.234,50', 2, '1234.50'],
  ['-1,234,567.509', 2, '-1234567.50'],
])('for %j, typed or pasted, a field of %i places shows %j', (typed, precision, shown) => {
  expect(sanitizeInput(typed, precision)).toBe(shown);
});

test('amounts are cut, never rounded, and written without a sign when nothing is left', () => {
  expect([format('1.005', 2), format(7, 0), format('-0.004', 2)]).toEqual(['1.00', '7', '0.00']);
  expect([formatTrim('1.50', 2), formatTrim('2.00', 2), formatTrim('10', 0)]).toEqual(['1.5', '2', '10']);
  expect([sum(['0.1', '0.2'], 2), sum([], 2), sub('1', '0.9', 2)]).toEqual([0.3, 0, 0.1]);
});

test.each(['', '0', '0.', '0.5', '100', '100.', '100.0'])('a discount field takes %j', typed => {
  expect(formatDiscountInputValue(typed, 'old', 2)).toBe(typed);
});

// The field held "old", so getting it back shows that the typed text was refused.
test.each(['00', '05', '.5', '-5', '101', '100.01', '1000', '1.234', '1,2,', '٣'])(
  'a discount field keeps its text when %j is typed',
  typed => expect(formatDiscountInputValue(typed, 'old', 2)).toBe('old'),
);

// 1.005 gives 1.01 here, where `format` above cuts it to 1.00.
test('discounts are rounded half away from zero', () => {
  expect(formatDiscountInputValue('12,5', '', 2)).toBe('12.5');
  expect(formatDiscountInputValue('5.', '5', 0)).toBe('5');
  expect([formatDiscountPercent(1.005, 2), formatDiscountPercent(12.5, 0)]).toEqual(['1.01', '13']);
  expect(normalizeDiscountPercent(0.1 + 0.2, 2)).toBe(0.3);
  expect([' 7 ', '12,5', '1,2,3', ''].map(parseDiscountPercent)).toEqual([7, 12.5, undefined, undefined]);
  expect(discountDecimalPlaces(() => undefined)).toBe(2);
});
