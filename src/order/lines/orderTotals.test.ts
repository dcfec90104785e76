/*
 * Checks the money totals of orders, the tax and discount rates exchanged with the server, and the
 * tracking of changed lines. Fixed cases with worked numbers come first and go through
 * `buildOrderSummaryPatch`, which picks sales order or plain totals by the config it is given, or
 * straight to the sales order functions. Random orders are then built twice from the same
 * integers, once as a draft for the real code and once as bigint fractions, and both results are
 * compared in whole money units. The configured money decimals are shared state that every total
 * reads, so a test that needs others sets them before it calculates.
 */
import fc from 'fast-check';
import { setTestConfig } from '#standin/jest/fixedConfig';
import type { OrderItem } from './OrderItem';
import { orderLineAmount } from './orderArithmetic';
import { collectOrderItemChanges, mergeOrderItemChanges } from './orderItemChanges';
import { cartLineToOrderItem } from './orderItemConversions';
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
import { defaultSaleInfo } from './saleInfo';

// Some tests below set other money decimals; the fixed amounts here count on two, so the
// configuration is set anew before each test.
beforeEach(() => setTestConfig());

/**
 * Quantity 1 and no discount make each line's amount equal its price, so expected sums can be read
 * off the arguments. Ids follow the position: `line-0`, `line-1` and so on.
 */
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

/**
 * With `buildAmountPatch` present, `buildOrderSummaryPatch` hands over to the sales order totals;
 * the tests that pass `{}` instead get the plain ones.
 */
const salesOrder = {
  buildAmountPatch: ({ draft, patch }: { draft: OrderAmountPatch; patch: OrderAmountPatch }) =>
    buildSalesOrderAmountPatch(draft, patch),
};

describe('totals of a sales order', () => {
  test('line sums are rounded, entered amounts are cut', () => {
    // The lines add up to 30.005, which rounds to 30.01, while 1.239 is cut to 1.23. The payable
    // amount comes from the unrounded sum: 30.005 - 1.23 = 28.775, so 28.78.
    const patch = buildOrderSummaryPatch(salesOrder, lines(10.005, 20), { discountAmount: 1.239 });
    expect(patch).toMatchObject({ productAmount: 30.01, discountAmount: 1.23, actualPayableAmount: 28.78 });
  });

  test('switching tax on takes the customer’s rate', () => {
    // The draft has no `taxRate`, so `customerProfile.iva` is used. The text keeps its comma in
    // the result and is read as 7.5 only for the calculation.
    const draft = { items: lines(100), customerProfile: { iva: '7,5' } };
    expect(enableSalesOrderTaxPatch(draft)).toMatchObject({
      taxRate: '7,5',
      taxableAmount: 100,
      taxAmount: 7.5,
      actualPayableAmount: 107.5,
    });
  });

  // Each row is a patch on the same taxed draft. Which fields the patch carries decides whether
  // the tax is worked out anew: `taxAmount` wins over the rate, while `items` or `discountAmount`
  // move the taxable amount and the tax with it. In the last row 10 of tax less the first payment
  // of 4 leaves 6.
  test.each<[string, OrderAmountPatch, Partial<OrderAmountPatch>]>([
    ['a given tax stays', { taxAmount: 12 }, { taxAmount: 12, taxableAmount: 100 }],
    ['no rate is no tax', { taxRate: '' }, { taxAmount: 0 }],
    ['new prices of the lines change it', { items: lines(50) }, { taxableAmount: 50, taxAmount: 5 }],
    ['a discount lowers the taxable amount', { discountAmount: 20 }, { taxableAmount: 80, taxAmount: 8 }],
    [
      'only the first tax payment counts',
      { taxPaymentDetails: [{ amount: 4 }, { amount: 5 }] },
      { taxPaidAmount: 4, taxOwedAmount: 6 },
    ],
  ])('with tax: %s', (_, patch, expected) => {
    // Tax is already on in the draft, so these cases do not take the path that switches it on and
    // looks up the customer's rate.
    const taxed = { taxEnabled: true, taxRate: '10', taxableAmount: 100, taxAmount: 10 };
    const draft: OrderAmountPatch = { items: lines(100), ...taxed };
    expect(buildSalesOrderAmountPatch(draft, patch)).toMatchObject(expected);
  });

  test('a rate that the user has cleared stays cleared', () => {
    const draft: OrderAmountPatch = { items: lines(100), customerProfile: { iva: '22' } };
    // The spread order matters: tax is switched on at 22 first, then rate and amount are emptied
    // over it. As the draft is already taxed, the next change of lines must not fetch the
    // customer's rate again.
    const cleared = { ...draft, ...enableSalesOrderTaxPatch(draft), taxRate: '', taxAmount: 0 };
    expect(buildSalesOrderAmountPatch(cleared, { items: lines(50) })).toMatchObject({
      taxRate: '',
      taxAmount: 0,
    });
  });

  test('an overpayment becomes change, and change without one goes', () => {
    // Payable is 95 and 100 was paid, so the balance is -5. The change record takes that amount,
    // which brings the received amount down to 95 and the arrears to 0.
    const draft = { items: lines(95), paymentDetails: [{ amount: 100 }, { amount: 0, isChange: true }] };
    expect(buildSalesOrderAmountPatch(draft, {})).toMatchObject({
      paymentDetails: [{ amount: 100 }, { amount: -5 }],
      receivedAmount: 95,
      unreceivedAmount: 0,
    });
    // At 100 payable nothing is overpaid, and the change record is dropped from the payments.
    const paid = buildSalesOrderAmountPatch(draft, { items: lines(100) });
    expect(paid.paymentDetails).toEqual([{ amount: 100 }]);
    // Without a change record none is added: the overpayment stays visible as arrears of -5.
    const withoutChange = buildSalesOrderAmountPatch({ ...draft, paymentDetails: [{ amount: 100 }] }, {});
    expect(withoutChange).toMatchObject({ receivedAmount: 100, unreceivedAmount: -5 });
  });

  test('wiping the fraction moves it into the discount, except where tax is charged', () => {
    // 128.45 less 5 leaves 123.45 owed. The 0.45 goes into the discount, and `wipeZeroPatch` reads
    // it from `unreceivedAmount`, so the draft must carry that field.
    const draft = { items: lines(128.45), discountAmount: 5, unreceivedAmount: 123.45 };
    expect(wipeZeroPatch(draft)).toMatchObject({ discountAmount: 5.45, unreceivedAmount: 123 });
    expect(wipeZeroPatch({ ...draft, unreceivedAmount: 123 })).toEqual({});
    expect(wipeZeroPatch({ ...draft, taxEnabled: true, taxAmount: 1 })).toEqual({});
    // Negative arrears have nothing to wipe, and 1.234 is first cut to 1.23, which still leaves 23
    // units.
    expect([0.5, 100, -0.5, 1.234].map(amount => canWipeZeroAmount(amount, 2))).toEqual([
      true,
      false,
      false,
      true,
    ]);
  });
});

test('an order type without totals of its own never owes less than nothing', () => {
  // 30 less a discount of 50 is held at 0 payable, but the arrears are not held: the payment of 1
  // makes them -1.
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
  // The sales order reader passes over the empty text and finds 3 decimals, so 1.2345 becomes
  // 1.235. The plain reader stops at the empty text and falls back to 2, giving 1.23.
  setTestConfig({ config: { money_length: '' }, money_length: '3' });
  const draft: OrderAmountPatch = {};
  expect(buildOrderSummaryPatch(salesOrder, lines(1.2345), draft).productAmount).toBe(1.235);
  expect(buildOrderSummaryPatch({}, lines(1.2345), draft).productAmount).toBe(1.23);
});

test('tax and discounts as the server counts them', () => {
  // The amounts are whole units: 7.5 % of 10000 is 750. A text that is no number and a negative
  // rate both count as 0.
  expect(['7,5', '0', 'abc', '-5'].map(rate => salesOrderTaxAmountUnits(10000, rate, 2))).toEqual([
    750, 0, 0, 0,
  ]);
  // Percentages are clamped to 0 to 100 before they become the remaining rate, so 150 leaves 0 and
  // -5 leaves 1.
  expect([10, 12.5, 150, -5, 'abc'].map(salesOrderDiscountForApi)).toEqual([0.9, 0.875, 0, 1, 1]);
  // Anything above 1 is read as percent, so 0.9 and 90 both take off 0.1, and 150 is capped at no
  // reduction. A rate of 0 takes off everything, whereas an empty one takes off nothing.
  const rates = [0.9, 90, 1, 0, '', -0.2, 150];
  expect(rates.map(salesOrderDiscountReductionFromApi)).toEqual([0.1, 0.1, 0, 1, 0, 0, 0]);
});

/** Every order is worked out a second time, slowly, in exact fractions. */
describe('against exact fractions', () => {
  /** Prices have four decimals, quantities one and remaining rates three: no amount needs more than eight. */
  const AMOUNT = 10n ** 8n;
  const sum = (amounts: bigint[]) => amounts.reduce((total, amount) => total + amount, 0n);
  // Bigint division cuts towards zero, so negative amounts are mirrored to round halves away from
  // zero: 5 over 10 gives 1 and -5 over 10 gives -1.
  const halfUp = (over: bigint, under: bigint) =>
    over < 0n ? -((-over * 2n + under) / (under * 2n)) : (over * 2n + under) / (under * 2n);

  // Three decimals are finer than two or none, so entered amounts often have something to cut.
  const thousandths = (most: number) => fc.integer({ min: 0, max: most * 1000 });
  // Everything is drawn as integers that convert exactly to bigint: prices in ten-thousandths,
  // quantities in tenths, discounts in half percents. Negative quantities stand for returns, so
  // net amounts can fall below zero.
  const order = fc.record({
    places: fc.constantFrom(0, 2, 3),
    products: fc.array(
      fc.record({
        price: fc.integer({ min: 0, max: 9_999_999 }),
        quantity: fc.integer({ min: -100, max: 500 }),
        capability: fc.constantFrom(1, 6),
        isPromotion: fc.boolean(),
      }),
      { maxLength: 20 },
    ),
    customerDiscount: fc.integer({ min: 0, max: 200 }).map(halves => halves / 2),
    discount: thousandths(500),
    extraFee: thousandths(300),
    taxRate: fc.constantFrom('', '0', '4', '7,5', '22'),
    taxPayment: thousandths(50),
    payments: fc.array(thousandths(5000), { maxLength: 4 }),
    hasChange: fc.boolean(),
  });
  type Order = typeof order extends fc.Arbitrary<infer Value> ? Value : never;

  // Lines pass through the same sale and conversion functions as in the application, so the
  // comparison covers their discounts and amounts as well as the totals.
  function draftOf(given: Order): OrderAmountPatch {
    const items = given.products.map(({ price, quantity, capability, isPromotion }, at) => {
      const context = { orderType: 'sales-order', clientDiscount: given.customerDiscount } as const;
      const sale = defaultSaleInfo({ price: price / 10_000, isPromotion }, context);
      return cartLineToOrderItem({
        lineKey: `line-${at}`,
        price: sale.price,
        discount: sale.discountPercent,
        quantity: quantity / 10,
        capability,
        amount: orderLineAmount(quantity / 10, capability, sale.price, sale.discountPercent),
      });
    });
    return {
      items,
      discountAmount: given.discount / 1000,
      extraFeeAmount: given.extraFee / 1000,
      taxEnabled: given.taxRate !== '',
      taxRate: given.taxRate,
      taxPaymentDetails: [{ amount: given.taxPayment / 1000 }],
      paymentDetails: [
        ...given.payments.map(amount => ({ amount: amount / 1000 })),
        ...(given.hasChange ? [{ amount: 0, isChange: true }] : []),
      ],
    };
  }

  /** In whole units of the money decimals. An order type without totals of its own has none below zero. */
  function totalsOf(given: Order, kind: 'sales order' | 'plain', wiped = 0n) {
    const unit = 10n ** BigInt(given.places);
    // Cuts thousandths to money units: 1239 at two decimals is 1239 * 100 / 1000 = 123.
    const entered = (amount: number) => (BigInt(amount) * unit) / 1000n;
    const atLeastZero = (amount: bigint) => (kind === 'plain' && amount < 0n ? 0n : amount);

    // In thousandths, so 12.5 % off is 875. Half percents times ten are whole, as `BigInt`
    // requires.
    const remainingRate = BigInt(1000 - given.customerDiscount * 10);
    // Price, quantity and rate carry four, one and three decimals, so their product is already in
    // units of `AMOUNT`. Promotion lines keep the full price.
    const products = sum(
      given.products.map(
        ({ price, quantity, capability, isPromotion }) =>
          BigInt(price) * BigInt(quantity * capability) * (isPromotion ? 1000n : remainingRate),
      ),
    );
    const discount = entered(given.discount) + wiped;
    const net = atLeastZero(products + ((entered(given.extraFee) - discount) * AMOUNT) / unit);
    const inUnits = (amount: bigint) => halfUp(amount * unit, AMOUNT);
    // In tenths of a percent, so "7,5" is 75, which is why the tax is divided by 1000.
    const rate = BigInt(Number(given.taxRate.replace(',', '.')) * 10);
    const tax = halfUp(inUnits(net) * rate, 1000n);
    // Plain totals count tax payment records only when the patch brings them, and here they are in
    // the draft. Sales orders ignore them while the tax is 0.
    const taxPaid = kind === 'plain' || tax === 0n ? 0n : entered(given.taxPayment);
    const payable = atLeastZero(inUnits(net + (tax * AMOUNT) / unit));
    const paid = sum(given.payments.map(entered)) + taxPaid;
    // Change needs a payable amount above zero; otherwise the change record is dropped and the
    // whole payment counts as received.
    const givesChange = kind === 'sales order' && given.hasChange && payable > 0n && paid > payable;
    const received = givesChange ? payable : paid;
    return { products: inUnits(products), discount, tax, payable, received, arrears: payable - received };
  }

  function unitsOf(totals: OrderAmountPatch, { places }: Order) {
    const units = (amount = 0) => {
      const whole = BigInt(Math.round(amount * 10 ** places));
      // Rejects leftovers of floating point such as 0.30000000000000004, which rounding alone
      // would hide, and also -0, since `toBe` tells it from 0.
      expect(Number(whole) / 10 ** places).toBe(amount);
      return whole;
    };
    return {
      products: units(totals.productAmount),
      discount: units(totals.discountAmount),
      tax: units(totals.taxAmount),
      payable: units(totals.actualPayableAmount),
      received: units(totals.receivedAmount),
      arrears: units(totals.unreceivedAmount),
    };
  }

  test('no total of a random order differs, nor one after its fraction was wiped', () => {
    const check = (given: Order) => {
      // `beforeEach` runs once for the whole property, so each random order has to set its own
      // decimals.
      setTestConfig({ config: { money_length: given.places } });
      const draft = draftOf(given);
      const items = draft.items ?? [];
      expect(unitsOf(buildOrderSummaryPatch({}, items, draft), given)).toEqual(totalsOf(given, 'plain'));

      const totals = buildOrderSummaryPatch(salesOrder, items, draft);
      const expected = totalsOf(given, 'sales order');
      expect(unitsOf(totals, given)).toEqual(expected);

      // Only positive arrears have a fraction to wipe: 12345 units at two decimals give 45.
      // Without decimals the remainder is always 0.
      const wiped = expected.arrears > 0n ? expected.arrears % 10n ** BigInt(given.places) : 0n;
      // The totals must overlay the draft, because wiping starts from their arrears, discount and
      // tax.
      const patch = wipeZeroPatch({ ...draft, ...totals });
      if (expected.tax > 0n || wiped === 0n) expect(patch).toEqual({});
      else expect(unitsOf(patch, given)).toEqual(totalsOf(given, 'sales order', wiped));
    };
    fc.assert(fc.property(order, check), { numRuns: 500 });
  });
});

describe('what changed between two versions of the lines', () => {
  const [a, b, c] = lines(1, 2, 3) as [OrderItem, OrderItem, OrderItem];
  // Same id but a new object, as when a line is edited.
  const b2 = { ...b, amount: 9 };

  // `changed` lists a removed line as undefined, while a mere reordering lists nothing and shows
  // only in `structureChanged`.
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
    // The arrays are kept in constants so that the end of one change set is the very array the
    // next one starts from.
    const first = [a, b, c];
    const second = [a, b2, c];
    const third = [a, c];
    const earlier = collectOrderItemChanges(first, second);
    const later = collectOrderItemChanges(second, third);
    const merged = mergeOrderItemChanges(earlier, later);
    expect(merged).toMatchObject({ before: first, after: third, structureChanged: true });
    expect([...merged.changed]).toEqual([[b.id, undefined]]);
    // The first set ends at `[a]`, not at `second`, so they do not connect and the later set must
    // come back as the same object.
    expect(mergeOrderItemChanges(collectOrderItemChanges(first, [a]), later)).toBe(later);
  });
});
