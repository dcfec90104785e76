import fc from 'fast-check';
import { setTestConfig } from '#standin/jest/fixedConfig';
import type { OrderItem } from './OrderItem';
import { collectOrderItemChanges, mergeOrderItemChanges } from './orderItemChanges';
import {
  buildOrderSummaryPatch,
  buildSalesOrderAmountPatch,
  canWipeZeroAmount,
  enableSalesOrderTaxPatch,
  type OrderAmountPatch,
  salesOrderDiscountForApi,
  salesOrderDiscountReductionFromApi,
  salesOrderTaxAmountUnits,
  wipeZeroPatch,
} from './orderTotals';

beforeEach(() => setTestConfig());

function lines(...amounts: number[]): OrderItem[] {
  return amounts.map((amount, at) => ({
    id: `line-${at}`,
    priceText: '',
    price: amount,
    discount: 0,
    quantity: 1,
    amount,
  }));
}

const salesOrder = {
  buildAmountPatch: ({ draft, patch }: { draft: OrderAmountPatch; patch: OrderAmountPatch }) =>
    buildSalesOrderAmountPatch(draft, patch),
};

describe('totals of a sales order', () => {
  test('line sums are rounded, entered amounts are cut', () => {
    const patch = buildOrderSummaryPatch(salesOrder, lines(10.005, 20), { discountAmount: 1.239 });
    expect(patch).toMatchObject({ productAmount: 30.01, discountAmount: 1.23, actualPayableAmount: 28.78 });
  });

  test('switching tax on takes the customer’s rate', () => {
    const draft = { items: lines(100), customerProfile: { iva: '7,5' } };
    expect(enableSalesOrderTaxPatch(draft)).toMatchObject({
      taxRate: '7,5',
      taxableAmount: 100,
      taxAmount: 7.5,
      actualPayableAmount: 107.5,
    });
  });

  test.each<[string, OrderAmountPatch, Partial<OrderAmountPatch>]>([
    ['a given tax stays', { taxAmount: 12 }, { taxAmount: 12, taxableAmount: 100 }],
    ['no rate is no tax', { taxRate: '' }, { taxAmount: 0 }],
    ['a discount lowers the taxable amount', { discountAmount: 20 }, { taxableAmount: 80, taxAmount: 8 }],
    [
      'only the first tax payment counts',
      { taxPaymentDetails: [{ amount: 4 }, { amount: 5 }] },
      { taxPaidAmount: 4, taxOwedAmount: 6 },
    ],
  ])('with tax: %s', (_, patch, expected) => {
    const draft = { items: lines(100), taxEnabled: true, taxRate: '10', taxableAmount: 100, taxAmount: 10 };
    expect(buildSalesOrderAmountPatch(draft, patch)).toMatchObject(expected);
  });

  test('an overpayment becomes change, and change without one goes', () => {
    const draft = { items: lines(95), paymentDetails: [{ amount: 100 }, { amount: 0, isChange: true }] };
    expect(buildSalesOrderAmountPatch(draft, {})).toMatchObject({
      paymentDetails: [{ amount: 100 }, { amount: -5 }],
      receivedAmount: 95,
      unreceivedAmount: 0,
    });
    const paid = buildSalesOrderAmountPatch(draft, { items: lines(100) });
    expect(paid.paymentDetails).toEqual([{ amount: 100 }]);
    const withoutChange = buildSalesOrderAmountPatch({ ...draft, paymentDetails: [{ amount: 100 }] }, {});
    expect(withoutChange).toMatchObject({ receivedAmount: 100, unreceivedAmount: -5 });
  });

  test('wiping the fraction moves it into the discount, except where tax is charged', () => {
    const draft = { items: lines(128.45), discountAmount: 5, unreceivedAmount: 123.45 };
    expect(wipeZeroPatch(draft)).toMatchObject({ discountAmount: 5.45, unreceivedAmount: 123 });
    expect(wipeZeroPatch({ ...draft, unreceivedAmount: 123 })).toEqual({});
    expect(wipeZeroPatch({ ...draft, taxEnabled: true, taxAmount: 1 })).toEqual({});
    expect([0.5, 100, -0.5, 1.234].map(amount => canWipeZeroAmount(amount, 2))).toEqual([
      true,
      false,
      false,
      true,
    ]);
  });
});

test('an order type without totals of its own never owes less than nothing', () => {
  const draft = { discountAmount: 50, paymentDetails: [{ amount: 1 }] };
  expect(buildOrderSummaryPatch({}, lines(10, 20), draft)).toMatchObject({
    productAmount: 30,
    totalQuantityText: '2',
    actualPayableAmount: 0,
    unreceivedAmount: -1,
  });
  expect(buildOrderSummaryPatch({}, lines(100), { taxEnabled: true, taxRate: '22' })).toMatchObject({
    taxAmount: 22,
    taxOwedAmount: 22,
    actualPayableAmount: 122,
  });
});

test('an empty setting of the money decimals counts for one reader and not for the other', () => {
  setTestConfig({ config: { money_length: '' }, money_length: '3' });
  expect(buildOrderSummaryPatch(salesOrder, lines(1.2345), {}).productAmount).toBe(1.235);
  expect(buildOrderSummaryPatch({}, lines(1.2345), {}).productAmount).toBe(1.23);
});

test('tax and discounts as the server counts them', () => {
  expect(['7,5', '0', 'abc', '-5'].map(rate => salesOrderTaxAmountUnits(10000, rate, 2))).toEqual([
    750, 0, 0, 0,
  ]);
  expect([10, 12.5, 150, -5, 'abc'].map(salesOrderDiscountForApi)).toEqual([0.9, 0.875, 0, 1, 1]);
  const rates = [0.9, 90, 1, 0, '', -0.2, 150];
  expect(rates.map(salesOrderDiscountReductionFromApi)).toEqual([0.1, 0.1, 0, 1, 0, 0, 0]);
});

/** Worked out a second time, slowly, in exact fractions. */
describe('against exact fractions', () => {
  type Fraction = { over: bigint; under: bigint };
  const of = (value: number): Fraction => {
    const [whole = '0', fraction = ''] = value.toFixed(10).split('.');
    return { over: BigInt(whole + fraction), under: 10n ** 10n };
  };
  const plus = (a: Fraction, b: Fraction): Fraction => ({
    over: a.over * b.under + b.over * a.under,
    under: a.under * b.under,
  });
  const times = (a: Fraction, b: Fraction): Fraction => ({ over: a.over * b.over, under: a.under * b.under });
  /** Whole cents, half away from zero. */
  const cents = ({ over, under }: Fraction): bigint => {
    const size = over < 0n ? -over : over;
    const rounded = (size * 200n + under) / (under * 2n);
    return over < 0n ? -rounded : rounded;
  };
  const fromCents = (amount: bigint): Fraction => ({ over: amount, under: 100n });

  const money = (most: number) => fc.integer({ min: 0, max: most * 100 }).map(units => units / 100);
  const order = fc.record({
    amounts: fc.array(
      fc.integer({ min: -1e6, max: 1e8 }).map(units => units / 10_000),
      { maxLength: 30 },
    ),
    discountAmount: money(500),
    extraFeeAmount: money(300),
    rate: fc.constantFrom('', '0', '4', '7,5', '10', '22'),
    payments: fc.array(money(5000), { maxLength: 4 }),
    hasChange: fc.boolean(),
  });

  test('no total of a random order differs', () => {
    fc.assert(
      fc.property(order, ({ amounts, discountAmount, extraFeeAmount, rate, payments, hasChange }) => {
        const draft: OrderAmountPatch = {
          items: lines(...amounts),
          discountAmount,
          extraFeeAmount,
          paymentDetails: [
            ...payments.map(amount => ({ amount })),
            ...(hasChange ? [{ amount: 0, isChange: true }] : []),
          ],
        };
        const totals = buildSalesOrderAmountPatch(
          draft,
          rate === '' ? {} : { taxEnabled: true, taxRate: rate },
        );

        const products = amounts.map(of).reduce(plus, of(0));
        const net = [of(extraFeeAmount), of(-discountAmount)].reduce(plus, products);
        const taxRate = of(Number(rate.replace(',', '.')) / 100);
        const tax = cents(times(fromCents(cents(net)), taxRate));
        const payable = cents(plus(net, fromCents(tax)));
        const paid = payments.reduce((sum, amount) => sum + cents(of(amount)), 0n);
        const change = hasChange && payable > 0n && paid > payable ? payable - paid : 0n;

        const inCents = (amount = 0) => BigInt(Math.round(amount * 100));
        expect({
          products: inCents(totals.productAmount),
          tax: inCents(totals.taxAmount),
          payable: inCents(totals.actualPayableAmount),
          received: inCents(totals.receivedAmount),
          arrears: inCents(totals.unreceivedAmount),
        }).toEqual({
          products: cents(products),
          tax,
          payable,
          received: paid + change,
          arrears: payable - paid - change,
        });
      }),
      { numRuns: 300 },
    );
  });
});

describe('what changed between two versions of the lines', () => {
  const [a, b, c] = lines(1, 2, 3) as [OrderItem, OrderItem, OrderItem];
  const b2 = { ...b, amount: 9 };

  test.each<[string, OrderItem[], [string, OrderItem | undefined][], boolean]>([
    ['a replaced line', [a, b2, c], [[b.id, b2]], false],
    ['a removed line', [a, c], [[b.id, undefined]], true],
    ['another order', [b, a, c], [], true],
    ['nothing', [a, b, c], [], false],
  ])('%s', (_, after, changed, structureChanged) => {
    const changes = collectOrderItemChanges([a, b, c], after);
    expect([...changes.changed]).toEqual(changed);
    expect(changes.structureChanged).toBe(structureChanged);
  });

  test('two change sets join only where one leads to the other', () => {
    const first = [a, b, c];
    const second = [a, b2, c];
    const third = [a, c];
    const earlier = collectOrderItemChanges(first, second);
    const later = collectOrderItemChanges(second, third);
    const merged = mergeOrderItemChanges(earlier, later);
    expect(merged).toMatchObject({ before: first, after: third, structureChanged: true });
    expect([...merged.changed]).toEqual([[b.id, undefined]]);
    expect(mergeOrderItemChanges(collectOrderItemChanges(first, [a]), later)).toBe(later);
  });
});
