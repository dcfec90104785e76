/*
 * Pins down the axis of the trade chart: known ranges by table, the general rules by random
 * amounts, then the tick labels and the reading of the server's amounts.
 */
import fc from 'fast-check';
import { computeChartYRange, formatChartAxisLabel, parseChartAmount } from './computeChartYRange';

// For 12345 steps of 1000 would need 14 ticks, so the step becomes 2000 and the top 14000, with 8.
// For 9.5 the step is 10, and the top grows from 10 to 30 to reach 4 ticks.
test.each([
  [
    [0, 0],
    [0, 3, 1],
  ],
  [
    [0, 9],
    [0, 10, 2],
  ],
  [
    [0, 9.5],
    [0, 30, 10],
  ],
  [
    [0, 90],
    [0, 100, 20],
  ],
  [
    [0, 95],
    [0, 300, 100],
  ],
  [
    [0, 480],
    [0, 500, 100],
  ],
  [
    [0, 12345],
    [0, 14000, 2000],
  ],
  [
    [0, 99999],
    [0, 100000, 20000],
  ],
  [
    [0, 0.25],
    [0, 0.3, 0.1],
  ],
  [
    [5, 5],
    [0, 5, 1],
  ],
  [
    [-5, -5],
    [-5, 0, 1],
  ],
  [
    [-1200, 0],
    [-3000, 0, 1000],
  ],
  [
    [-30, 80],
    [-40, 80, 20],
  ],
  [
    [-0.05, 0.02],
    [-0.2, 0.2, 0.1],
  ],
])('the axis of %j runs %j', (values, [min, max, interval]) => {
  expect(computeChartYRange(values)).toEqual({ min, max, interval });
});

test('every axis has 4 to 8 ticks, zero, all values and whole steps', () => {
  const amount = fc.integer({ min: -1e9, max: 1e9 }).map(cents => cents / 100);
  const amounts = fc.array(amount, { minLength: 1 });
  fc.assert(
    fc.property(amounts, values => {
      // The result may lack its bounds; NaN then fails the comparisons below.
      const { min = NaN, max = NaN, interval = NaN } = computeChartYRange(values);
      const ticks = Math.round((max - min) / interval) + 1;
      expect(ticks).toBeGreaterThanOrEqual(4);
      expect(ticks).toBeLessThanOrEqual(8);
      expect(min).toBeLessThanOrEqual(Math.min(0, ...values));
      expect(max).toBeGreaterThanOrEqual(Math.max(0, ...values));
      // Close, not equal: 0.3 / 0.1 gives 2.9999999999999996.
      expect(max / interval).toBeCloseTo(Math.round(max / interval));
    }),
  );
  expect(computeChartYRange([])).toEqual({});
});

// Halves round upwards, so 1250 gives 1.3k but -1250 gives -1.2k. 999.996 is below a thousand
// before it is rounded, hence no "k".
test.each([
  [1e-11, '0'],
  [3 * 0.1, '0.3'],
  [-0.004, '0'],
  [999.996, '1000'],
  [1000, '1k'],
  [1250, '1.3k'],
  [-1250, '-1.2k'],
  [1234567, '1234.6k'],
])('the tick %f reads %s', (value, label) => {
  expect(formatChartAxisLabel(value)).toBe(label);
});

test.each([
  [undefined, 0],
  ['1,234.56', 1234.56],
  ['1,5', 15],
  [' 12.5€', 12.5],
  ['€12', 0],
  ['0x1A', 0],
  ['Infinity', 0],
  [42, 42],
])('the amount %j is %f', (text, amount) => {
  expect(parseChartAmount(text)).toBe(amount);
});
