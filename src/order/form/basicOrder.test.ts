/*
 * Checks how a basic order starts out, how its totals follow from lines, fee, discount and
 * payments, and what a document looks like once made storable. The code under test reads the
 * configuration when it is called, so a case has to call setTestConfig before the function it
 * checks.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import { setTestConfig } from '#standin/jest/fixedConfig';
import {
  basicOrderAmountInputText,
  basicOrderFormatAmount,
  basicOrderMoneyDecimalPlaces,
  buildBasicOrderAmountPatch,
  createBasicOrderDraft,
} from './basicOrder';
import { createOrderDocumentDescriptor, toOrderJsonValue } from './orderDocument';

beforeEach(() => setTestConfig());
// Runs after a failed case too, so the fixed clock of the date test doesn't reach the next one.
afterEach(() => jest.useRealTimers());

/**
 * Holds just the two fields these totals are tested with; the cast hides that the rest of a line
 * is absent.
 */
const lines = (...amounts: number[]) => amounts.map(amount => ({ amount, quantity: 1 }) as OrderItem);
const draft = createBasicOrderDraft();

// The comparison with 'eur' is exact: the same word in capitals gets the ISO form.
test.each([
  ['eur', '05/03/25'],
  ['EUR', '2025-03-05'],
])('with the date format %s a new order is of %s', (digital_format, date) => {
  // Months count from 0, so this is 5 March, and its single digits show the padding.
  jest.useFakeTimers({ now: new Date(2025, 2, 5, 9, 7, 3) });
  setTestConfig({ config: { digital_format, currency: '2' } });
  expect(createBasicOrderDraft({ documentKind: 'pre-order' })).toMatchObject({
    document: { kind: 'pre-order', meta: {}, modules: { preOrder: {} }, extensions: {} },
    saleDate: `${date} 09:07:03`,
    deliveryDate: date,
    currencyId: '2',
    currencyName: '2',
    currencySymbol: '€',
  });
  // An empty date from the caller stays empty, because just null and undefined give way to the
  // current one.
  expect(createBasicOrderDraft({ saleDate: '', currencyId: '3', currencySymbol: '$' })).toMatchObject({
    saleDate: '',
    currencyId: '3',
    currencySymbol: '$',
  });
});

// In the first case 15.005 rounds up to 15.01 while the fee 1.239 is cut to 1.23. Then 15.01 +
// 1.23 - 0.5 = 15.74, and payments of 10 + 2.99 = 12.99 leave 2.75 open.
test.each([
  [
    'sums are rounded, entered amounts cut',
    {
      items: lines(10.005, 5),
      extraFeeAmount: 1.239,
      discountAmount: 0.5,
      paymentDetails: [{ amount: 10 }, { amount: 2.999 }],
    },
    {
      productAmount: 15.01,
      extraFeeAmount: 1.23,
      actualPayableAmount: 15.74,
      receivedAmount: 12.99,
      unreceivedAmount: 2.75,
    },
  ],
  ['an empty order costs nothing', { items: [], productAmount: 7 }, { productAmount: 0 }],
  [
    'a discount above everything',
    { items: lines(10), discountAmount: 50 },
    { actualPayableAmount: 0, unreceivedAmount: 0 },
  ],
  [
    'change comes off what was received',
    { items: lines(10), paymentDetails: [{ amount: 20 }, { amount: -5, isChange: true }] },
    { receivedAmount: 15, unreceivedAmount: 0 },
  ],
])('totals: %s', (_, patch, expected) => {
  expect(buildBasicOrderAmountPatch<object>(draft, patch)).toMatchObject(expected);
});

test('a change of other fields counts the lines anew, and keeps the sum of an order without any', () => {
  // The values stand in the draft and the patch is empty, as when a field without influence on the
  // totals is edited.
  const change = (present: object) => buildBasicOrderAmountPatch<object>({ ...draft, ...present }, {});
  expect(change({ items: lines(3), productAmount: 9 })).toMatchObject({ productAmount: 3 });
  expect(change({ productAmount: 9 })).toMatchObject({ productAmount: 9 });
});

test('amounts follow the money decimals', () => {
  // The last three aren't whole numbers from 0 up, so they fall back to 2 decimals.
  const places = ['3', '0', '-1', '2.5', 'x'].map(money_length => {
    setTestConfig({ config: { money_length } });
    return [
      basicOrderMoneyDecimalPlaces(),
      basicOrderFormatAmount(5.1299),
      basicOrderAmountInputText('12,7'),
    ];
  });
  expect(places).toEqual([
    [3, '5.129', '12.7'],
    [0, '5', '12'],
    [2, '5.12', '12.7'],
    [2, '5.12', '12.7'],
    [2, '5.12', '12.7'],
  ]);
});

test('what is stored with a draft is plain data', () => {
  // Plain objects inherit toString, so a lookup without an own-member check would find a function
  // here.
  expect(createOrderDocumentDescriptor('toString' as never).modules).toEqual({});
  expect(toOrderJsonValue({ a: undefined, b: [undefined, 1], c: { d: new Date(0) } })).toEqual({
    a: null,
    b: [null, 1],
    c: { d: {} },
  });
  expect(toOrderJsonValue(undefined)).toBeNull();
});
