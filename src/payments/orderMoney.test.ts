/*
 * Checks the arithmetic of order money without any server: how amounts are cut and typed, the
 * totals of sales and return orders, and the fees. Small builders make orders with only the fields
 * that the sums read, and each expectation is a partial match unless the whole patch matters. The
 * config is reset before each test, because the number of decimal places comes from it.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { buildSummaryPatch } from './buildSummaryPatch';
import { calcExtraChargeAmount, salesOrderExtraChargeProductAmount } from './extraChargeAmount';
import { decimalText, formatMoney, numberValue, paymentAmountText, singleCurrencyId } from './moneyTexts';
import {
  buildLoadedReturnOrderAmountPatch,
  buildReturnOrderAmountPatch,
  buildReturnOrderTaxAmountPatch,
  enableReturnOrderTaxPatch,
} from './returnOrderAmounts';

// One test changes the decimal places; without the reset they would carry over into the following
// ones.
beforeEach(() => setTestConfig());

/**
 * The cast hides that all other fields are absent, so code under test that starts to read one gets
 * undefined.
 */
const line = (amount: number, quantity = 1) => ({ amount, quantity }) as OrderItem;
const paid = (amount: number, isChange = false) => ({ amount, isChange }) as PaymentDetail;
/**
 * Goods of 100 unless the fields say otherwise; totals are not filled in.
 */
const order = (fields: OrderDraftPatch = {}): OrderDraft => ({
  ...createBasicOrderDraft(),
  items: [line(100)],
  ...fields,
});
/**
 * Consistent from the start: 10% of 100 is 10. Fields given by a case override single values
 * without recalculating the others.
 */
const taxed = (fields: OrderDraftPatch = {}) =>
  order({ taxEnabled: true, taxRate: '10', taxableAmount: 100, taxAmount: 10, ...fields });

test('money is cut to the places of the first setting that is there, even an empty one', () => {
  // 12.345 becomes 12.34 and not 12.35: entered money is cut, unlike calculated sums. What is no
  // number shows as 0.
  expect([12.345, -0.5, undefined, 'x'].map(formatMoney)).toEqual(['12.34', '-0.50', '0.00', '0.00']);
  expect(['', '1,239', '007', '-'].map(decimalText)).toEqual(['0', '1.23', '007', '-0']);
  expect(numberValue('0.009')).toBe(0);
  setTestConfig({ config: { money_length: '3' } });
  expect(formatMoney(1.2)).toBe('1.200');
  // The empty inner setting still wins over the outer 0 and leads to the default of 2 places.
  setTestConfig({ config: { money_length: '' }, money_length: '0' });
  expect(formatMoney(1.2)).toBe('1.20');
});

test('an amount may stay empty, and begin with a minus sign where money may go back', () => {
  expect(['-', '-5', ' '].map(text => paymentAmountText(text, true))).toEqual(['-', '-5', '']);
  expect(paymentAmountText('-5', false)).toBe('5');
  // Parts that are not digits are ignored, so "3, x" still names one currency, while "3,4" names
  // two and gives none.
  expect(['3', '3,4', '3, x', ''].map(singleCurrencyId)).toEqual(['3', '', '3', '']);
});

describe('a sales order’s totals after a change of its money', () => {
  test('sums are rounded once, entered amounts cut, and the tax follows', () => {
    const draft = order({ items: [line(100.005)], taxEnabled: true, taxRate: '10' });
    const charges = [
      { id: '1', name: 'Bag', amount: 0.005 },
      { id: '1', name: 'Bag', amount: 4.995 },
    ];
    // The charges add up to exactly 5. Rounded one by one they would be 0.01 and 5.00, together
    // 5.01. The tax is 10% of 105, and 105 + 10.5 is payable.
    expect(buildSummaryPatch({ ...draft, extraCharges: charges }, { discountAmount: 0.01 })).toMatchObject({
      productAmount: 100.01,
      extraFeeAmount: 5,
      taxableAmount: 105,
      taxAmount: 10.5,
      actualPayableAmount: 115.5,
    });
  });

  // Each case gives its name, the fields laid over the taxed order, the patch and the totals
  // expected. With the comma, 13% of 99.99 is 12.9987 and rounds to 13. An empty rate in the patch
  // gives a tax of 0, but an empty rate already in the draft leaves the 10 untouched when only the
  // taxable amount changes.
  test.each<[string, OrderDraftPatch, OrderDraftPatch, OrderDraftPatch]>([
    ['a given tax stands', {}, { taxAmount: 12 }, { taxAmount: 12, actualPayableAmount: 112 }],
    ['a comma is a decimal point', { taxableAmount: 99.99 }, { taxRate: '13,0' }, { taxAmount: 13 }],
    ['no rate is no tax', {}, { taxRate: '' }, { taxAmount: 0, taxableAmount: 100 }],
    ['without a rate the tax stays', { taxRate: '' }, { taxableAmount: 50 }, { taxAmount: 10 }],
    ['a rate of 0 takes it away', { taxRate: '0' }, { taxableAmount: 50 }, { taxAmount: 0 }],
    ['a payment changes no tax', { taxAmount: 9 }, { paymentDetails: [paid(1)] }, { taxAmount: 9 }],
    [
      'more may have been paid than is due',
      { taxPaidAmount: 30, taxPaymentDetails: [paid(30)] },
      { taxRate: '20' },
      { taxAmount: 20, taxPaidAmount: 30, taxOwedAmount: -10 },
    ],
    [
      'switched off nothing of it is left',
      { taxPaidAmount: 10, taxPaymentDetails: [paid(10)] },
      { taxEnabled: false },
      { taxableAmount: 0, taxAmount: 0, taxPaidAmount: 0, taxOwedAmount: 0, actualPayableAmount: 100 },
    ],
  ])('tax: %s', (_what, fields, patch, expected) => {
    expect(buildSummaryPatch(taxed(fields), patch)).toMatchObject(expected);
  });

  // The stored change of -5 is outdated in both cases that have it. It becomes -20 when 120 is
  // paid on 100, and disappears when exactly 100 is paid. A list in a partial match must still
  // have the same length, so a leftover change entry would fail.
  test.each<[string, PaymentDetail[], OrderDraftPatch]>([
    [
      'change is the overpayment',
      [paid(120), paid(-5, true)],
      { paymentDetails: [paid(120), paid(-20, true)], receivedAmount: 100, unreceivedAmount: 0 },
    ],
    ['without change it stays open', [paid(120)], { receivedAmount: 120, unreceivedAmount: -20 }],
    ['paid exactly there is no change', [paid(100), paid(-5, true)], { paymentDetails: [paid(100)] }],
  ])('payments: %s', (_what, paymentDetails, expected) => {
    expect(buildSummaryPatch(order(), { paymentDetails })).toMatchObject(expected);
  });
});

describe('a return order’s totals', () => {
  test('tax adds to what can be refunded; more may go back than that', () => {
    const draft = order({ paymentDetails: [paid(30)] });
    const totals = (patch: OrderDraftPatch) => [patch.actualPayableAmount, patch.unreceivedAmount];
    // 100 less the 30 already refunded leaves 70; the tax of 10 then raises both figures.
    expect(totals(buildReturnOrderTaxAmountPatch(draft, {}))).toEqual([100, 70]);
    expect(totals(enableReturnOrderTaxPatch({ ...draft, taxRate: '10' }))).toEqual([110, 80]);
    // 7.5% of 99.99 is 7.49925, rounded to 7.50, which gives 107.49.
    expect(totals(enableReturnOrderTaxPatch(order({ items: [line(99.99)], taxRate: '7,5' })))).toEqual([
      107.49, 107.49,
    ]);
    expect(totals(buildReturnOrderAmountPatch(draft, { paymentDetails: [paid(120)] }))).toEqual([100, -20]);
  });

  // Goods of 100 less a discount of 150 count as 0 and not as -50, so just the tax of 5 remains to
  // be refunded.
  test('a discount above the goods leaves the tax, unless that is changed too', () => {
    const draft = order({ discountAmount: 150, taxAmount: 5 });
    expect(buildReturnOrderAmountPatch(draft, {}).actualPayableAmount).toBe(5);
    expect(buildReturnOrderAmountPatch(draft, { taxAmount: 0 }).actualPayableAmount).toBe(0);
  });

  // The tax of 20 is added to the loaded 200. The change of -5 is left out of what was received:
  // 50 and not 45, so 170 stays open.
  test('a loaded order’s amount comes without its tax', () => {
    const loaded = { actualPayableAmount: 200, taxAmount: 20, paymentDetails: [paid(50), paid(-5, true)] };
    expect(buildLoadedReturnOrderAmountPatch(loaded)).toEqual({
      actualPayableAmount: 220,
      receivedAmount: 50,
      unreceivedAmount: 170,
    });
  });
});

// The columns are method, settings, goods, pieces and fee. The free limit is reached at exactly
// 1000. 2.5% of 493.8 is 12.345 and rounds to 12.35, while 2.5% of 1000 is 25 and is capped at 20.
// "2,5" is no number here and counts as 0, unlike a tax rate. 24 pieces are 2 steps of 12, 25 are
// 3.
test.each<[string, Record<string, unknown>, number, number, number]>([
  ['1', { money: 15, free_of_surcharge: 1000 }, 999.99, 1, 15],
  ['1', { money: 15, free_of_surcharge: '1000' }, 1000, 1, 0],
  ['1', { money: 15 }, 0, 1, 0],
  ['1', { money: '15', free_of_surcharge: '-1' }, 5000, 1, 15],
  ['2', { percentage: '2.5', capped_amount: 20 }, 493.8, 1, 12.35],
  ['2', { percentage: '2.5', capped_amount: 20 }, 1000, 1, 20],
  ['2', { percentage: '2,5' }, 1000, 1, 0],
  ['2', { percentage: 2.5, capped_amount: -1 }, 10_000, 1, 250],
  ['3', { quantity: 12, money: 3 }, 0, 24, 6],
  ['3', { quantity: 12, money: 3 }, 0, 25, 9],
  ['3', { quantity: 12, money: 3, capped_amount: '6' }, 0, 25, 6],
  ['3', { quantity: 0, money: 3 }, 0, 25, 0],
  ['4', { money: 3 }, 100, 25, 0],
])('a fee of method %s with %j for goods of %d in %d pieces is %d', (method, info, goods, pieces, fee) => {
  expect(calcExtraChargeAmount({ billingMethod: method, billingMethodInfo: info }, goods, pieces)).toBe(fee);
});

test('returned goods bear no fee', () => {
  // `toBe` demands exact decimals: plain floating point would give 0.30000000000000004. The line
  // with quantity 0 is left out just like the returned one.
  expect(salesOrderExtraChargeProductAmount([line(0.1), line(0.2), line(-5, -1), line(7, 0)])).toBe(0.3);
});
