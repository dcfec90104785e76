/*
 * Tables of keys and expressions check the pad's chains, their results and limits, and the simpler
 * rules of the plain number field.
 */
import { applyNumericKey } from './applyNumericKey';
import { applyNumberPadKey, getCalculationState, type NumberPadKey } from './numberPadExpression';

/** What the pad shows after these keys. */
function typed(keys: string, start = '', decimalPlaces = 2): string {
  // Each character is one key applied to the text left by the one before, so delete needs a sign
  // of its own, "<".
  return [...keys].reduce(
    (text, key) => applyNumberPadKey(text, (key === '<' ? 'delete' : key) as NumberPadKey, { decimalPlaces }),
    start,
  );
}

test.each([
  ['12+3×4', '12+3×4'],
  ['5+×', '5×'],
  ['5.+', '5+'],
  ['-+', ''],
  ['--', '-'],
  ['-.', '-0.'],
  ['-07', '-7'],
  ['.', '0.'],
  ['1.253', '1.25'],
  ['0<', ''],
  ['007', '7'],
  ['3×.5', '3×0.5'],
])('the keys %s show %s', (keys, shown) => {
  expect(typed(keys)).toBe(shown);
});

// 0.5×0.25 is exactly 0.125 and rounds up to 0.13; 1.005 is stored slightly below its written
// value and rounds down to 1.
test.each([
  ['12+3×4', 2, '24'],
  ['5+', 2, '5'],
  ['0.1×3', 2, '0.3'],
  ['0.5×0.25', 2, '0.13'],
  ['0.5×2.01', 2, '1'],
  ['1.005', 2, '1'],
  ['10-4-3', 0, '3'],
  ['', 2, '0'],
  ['-', 2, '0'],
])('%s with %i decimals comes to %s', (expression, decimalPlaces, result) => {
  expect(getCalculationState(expression, decimalPlaces)).toMatchObject({
    resultValue: result,
    canConfirm: true,
  });
});

test('limits look at the result and at each number, the sign at the exact result', () => {
  expect(getCalculationState('99999999+1', 0, 8).resultLimitExceeded).toBe(true);
  // The result -123456788 has nine digits; its sign doesn't count.
  expect(getCalculationState('1-123456789', 0, 8).canConfirm).toBe(false);
  expect(getCalculationState('99999999', 0, 8).canConfirm).toBe(true);
  // Each number keeps to eight digits, but the product is near 1e24, where `toFixed` would write
  // an exponent.
  expect(getCalculationState('99999999×99999999×99999999', 0, 8).canConfirm).toBe(false);
  // The exact result is -0.001: it reads "0" but stays negative, unlike a plain "-0".
  expect(getCalculationState('-0.01×0.1', 2)).toMatchObject({ resultValue: '0', isNegativeResult: true });
  expect(getCalculationState('-0', 2)).toMatchObject({ resultValue: '0', isNegativeResult: false });
});

// `undefined` marks a refused key, while an empty string is a valid next value.
test.each([
  ['', '.', '0.'],
  ['0', '5', '5'],
  ['12', '.', '12.'],
  ['12.3', '.', undefined],
  ['12.34', '5', undefined],
  ['12.3', '4', '12.34'],
  ['12.', 'del', '12'],
  ['', 'del', ''],
  ['1', 'a', undefined],
])('in a number field %j and %s give %j', (value, key, next) => {
  expect(applyNumericKey(value, key, { maxDecimalPlaces: 2 })).toBe(next);
});
