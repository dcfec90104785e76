/*
 * Pins down the order calculations: which quantities are refused under which mode, and that
 * products, percentages and sums don't pick up binary rounding errors. Fixed examples cover the
 * known edges, and a property test compares the fast sum with a plain decimal one over random
 * amounts.
 */
import fc from 'fast-check';
import {
  ExactDecimal,
  orderLineAmount,
  orderPercentageAmount,
  roundOrderAmount,
  saleQuantityError,
  saleTotalQuantity,
  sumOrderAmounts,
  sumOrderQuantities,
} from './orderArithmetic';

const rules = {
  quantityDecimalPlaces: 0,
  capabilityEnabled: true,
  capabilityDecimalPlaces: 0,
  requiresWholeSkuQuantity: true,
};

// 1.5 cartons of 2 make 3 whole pieces, so a calculated quantity passes although typing 1.5 breaks
// the limit of no decimals. 1.5 cartons of 3 make 4.5 pieces and fail, unless whole pieces are
// explicitly not required.
test.each([
  [1.5, 2, rules, 'quantity-input', 'numeric_format_error'],
  [1.5, 2, rules, 'calculated', undefined],
  [1.5, 3, rules, 'calculated', 'Box Amount Specs Error'],
  [2, 0, rules, 'calculated', 'numeric_format_error'],
  [2, 1.5, rules, 'specification-input', 'numeric_format_error'],
  [2, 1.5, rules, 'quantity-input', undefined],
  [Number.NaN, 1, rules, 'calculated', 'numeric_format_error'],
  [2, 0, { ...rules, capabilityEnabled: false }, 'quantity-input', undefined],
  [1.5, 3, { ...rules, requiresWholeSkuQuantity: false }, 'calculated', undefined],
  [1.5, 3, { ...rules, requiresWholeSkuQuantity: undefined }, 'calculated', 'Box Amount Specs Error'],
] as const)('%d cartons of %d pieces under %j as %s: %s', (quantity, capability, given, mode, error) => {
  expect(saleQuantityError(quantity, capability, given, mode)).toBe(error);
});

test('money is worked out exactly', () => {
  expect(orderLineAmount(3, 1, 19.9, 10)).toBe(53.73);
  expect(orderLineAmount(2, 12, 5.5, 0)).toBe(132);
  expect(orderPercentageAmount(19.99, 7.5)).toBe(1.49925);
  expect([saleTotalQuantity(0.07, 100), saleTotalQuantity(2.3, 3)]).toEqual([7, 6.9]);
  expect([2.675, 1.005, -2.675].map(amount => roundOrderAmount(amount, 2))).toEqual([2.68, 1.01, -2.68]);
  // Rounding comes after adding: 1.004 + 0.001 is 1.005 and gives 1.01, while amounts rounded one
  // by one would give 1.
  expect([sumOrderAmounts([1.004, 0.001], 2), sumOrderAmounts([], 2)]).toEqual([1.01, 0]);
  // Each amount fits the whole units of the fast path, but two together pass its limit, so the
  // running total has to move to the decimal rest.
  expect(sumOrderAmounts([9_000_000.01, 9_000_000.02, 9_000_000.1])).toBe(27_000_000.13);
  expect(sumOrderQuantities([1, Number.NaN])).toBeNaN();
});

test('a sum is exact however many decimals and digits its amounts have', () => {
  // Up to ten decimals go beyond the eight that whole units hold, so both paths of the sum are
  // exercised.
  const amount = fc.oneof(
    fc.double({ min: -1e6, max: 1e6, noNaN: true }),
    fc
      .tuple(fc.integer({ min: -1e9, max: 1e9 }), fc.integer({ min: 0, max: 10 }))
      .map(([n, places]) => n / 10 ** places),
  );
  fc.assert(
    fc.property(fc.array(amount), amounts => {
      const exact = amounts.reduce((sum, each) => sum.plus(each), new ExactDecimal(0)).toNumber();
      // Adding 0 turns -0 into 0, which toBe would otherwise tell apart.
      expect(sumOrderAmounts(amounts) + 0).toBe(exact + 0);
    }),
  );
});
