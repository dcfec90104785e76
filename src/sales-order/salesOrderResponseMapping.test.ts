/*
 * Checks how server answers become drafts, with small orders that hold just the fields a case is
 * about. Many cases compare only a part of the result, so fields that are not named there can
 * change unnoticed. The tables deal with single lines and with the place of returned goods in
 * edited and copied orders; the tests after them deal with where the order is found, with
 * payments, totals, tax and received money.
 */
import {
  mapDetailItem,
  mapSalesOrderCopyResponseToDraft,
  mapSalesOrderEditResponseToDraft,
  mapSalesOrderViewResponse,
  paymentShowTitle,
} from './salesOrderResponseMapping';

type Fields = Record<string, unknown>;

/**
 * Passing options at all matters here, not just the mode: it makes a total of 0 count, while the
 * mode puts the returned goods before the sold ones.
 */
const edited = (order: Fields) => mapSalesOrderEditResponseToDraft({ rs: order }, { mode: 'edit' });
const lineIds = (order: Fields) => edited(order).items.map(({ id }) => id);

// The percent fields hold what is taken off and the plain discount what remains, so 15 in one and
// 85 in the other give the same line. The pair -0.13 and -0.125 sits on the edge: it differs by
// exactly half of the last decimal, which still passes for rounding.
test.each([
  [{ fdml_discount: '15' }, { discount: 15, priceText: '0 -15%' }],
  [{ fdml_discount: '150' }, { discount: 100 }],
  [{ discount: '0.85' }, { discount: 15 }],
  [{ discount: 85 }, { discount: 15 }],
  [
    { price: '10.00', quantity: '2' },
    { discount: 0, price: 10, priceText: '10.00×2' },
  ],
  [
    { fdml_price: '0.00', price: '1,234.50' },
    { price: 1234.5, priceText: '0.00' },
  ],
  // What the customer gets for nothing is not owed.
  [{ dml_discount: 100, dml_discount_money: 0, dml_money: '50.00' }, { amount: 0 }],
  [{ dml_discount_money: '45', dml_money: '50.00' }, { amount: 45 }],
  // Rounded lines don't add up to what the customer pays.
  [{ dml_discount_money: '1,031.00', discount_money: '1030.9969' }, { amount: 1030.9969 }],
  [{ dml_discount_money: '-0.13', discount_money: -0.125 }, { amount: -0.125 }],
  [{ dml_discount_money: '31.00', discount_money: '30.99' }, { amount: 31 }],
  [
    {
      color_id: 3,
      pics: [
        { target_id: 0, file_url: 'a' },
        { target_id: '3', file_url: 'b' },
      ],
    },
    { imageFileUrl: 'b' },
  ],
  [
    { id: 55, quantity: 4 },
    { id: '55', serverLineId: '55', originalQuantity: 4 },
  ],
  [{ product_no: 'A1' }, { id: 'A1-2', productName: 'A1' }],
])('the server’s line %j is %j', (row, expected) => {
  // The index 2 shows only in the case without a server id, which expects A1-2.
  expect(mapDetailItem(row, 2)).toMatchObject(expected);
});

describe('returned goods are edited with the others', () => {
  // This return is added to each order below. Whether it shows depends on what else has id 9: a
  // row without a quantity reads as 0 and is taken for the return itself, while a row with
  // quantity 2 is a sale, and the return stays beside it.
  const returns = { return_detail: [{ id: 9, quantity: -1 }] };
  test.each([
    ['from a list', { detail: [{ id: 1 }] }, ['return:9', '1']],
    [
      'from a record',
      { detail: { 1: { id: 1 }, 10: { id: 10 }, 2: { id: 2 } } },
      ['return:9', '1', '10', '2'],
    ],
    ['beside an empty delivery', { detail: [{ id: 1 }], delivery: { list: [] } }, ['return:9', '1']],
    ['but once alone', { detail: [{ id: 1 }, { id: 9 }] }, ['1', '9']],
    [
      'also with the id of goods that were sold',
      { detail: [{ id: 1 }, { id: 9, quantity: 2 }] },
      ['return:9', '1', '9'],
    ],
    ['and not beside a delivery, which lists all', { delivery: { list: [{ id: 3 }] } }, ['3']],
  ])('%s', (_, order, expected) => {
    expect(lineIds({ ...returns, ...order })).toEqual(expected);
  });
});

test.each([
  ['apart', [{ id: 1, money: 30 }], 30, ['return:9', '1']],
  [
    'apart and with the others',
    [
      { id: 1, money: 30 },
      { id: 9, quantity: -1, money: -10 },
    ],
    20,
    ['1', '9'],
  ],
])('a copy has returned goods once that the server lists %s', (_, detail, discount_money, expected) => {
  const { items, productAmount } = mapSalesOrderCopyResponseToDraft(
    {
      detail,
      detail_total: { discount_money, edml_discount_money: discount_money },
      return_detail: [{ id: 9, quantity: -1, money: -10 }],
      return_detail_total: { discount_money: -10 },
    },
    { showTax: false, taxCreatesFund: true, moneyPrecision: 2 },
  );
  expect(items.map(({ id }) => id)).toEqual(expected);
  expect(productAmount).toBe(20);
});

test('an order is found wherever the answer has it, with its file token', () => {
  const order = { sale_order_id: '7', client_name: 'Anna' };
  // The last answer has its token beside the data and not in the order, so it has to be carried
  // inwards to be found.
  for (const answer of [order, { rs: order }, { data: order }, { data: { rs: order }, file_tocken: 'f' }]) {
    const { document, customerProfile } = mapSalesOrderEditResponseToDraft(answer);
    expect([document.meta.id, customerProfile?.name]).toEqual(['7', 'Anna']);
    expect(document.modules.sales?.sourceFileToken).toBe('file_tocken' in answer ? 'f' : '');
  }
  // An answer without any order still gives an empty draft instead of an error.
  expect(mapSalesOrderEditResponseToDraft({ status: 1 })).toMatchObject({
    items: [],
    customerProfile: null,
    taxEnabled: false,
  });
});

test('payments end with the change', () => {
  const bank_center = { paid_type: '3', multiple_accounts: '1', account_name: 'ING', edml_money: '50' };
  // The second row has neither a type nor an amount, so it must not become a payment. The account
  // name shows in the title of the first because multiple_accounts is 1.
  const advance = [{ bank_center }, { paid_type: '', edml_money: 0 }];
  const { paymentDetails } = edited({ fund: { advance, change: { paid_type: '1', edml_money: '20' } } });
  expect(paymentDetails).toMatchObject([
    { paidTypeId: '3', amount: 50, accountName: 'ING', showTitle: '-ING' },
    { paidTypeId: '1', amount: -20, isChange: true, remark: '找零' },
  ]);
  // Here arrival_date is a switch and not a date: 1 lets the label and the bill_date appear on a
  // line of their own.
  const cheque = { name: 'Cheque', bill_date: '24/12', arrival_date: '1', arrival_date_lang: 'Due' };
  expect(paymentShowTitle(cheque)).toBe('Cheque\nDue:24/12');
});

test('a total of 0 is one for a saved order, and a missing one for a new order', () => {
  // The line comes to 30 and the total says 0. With options the 0 stands; without them it is
  // passed over and the 30 is found further on.
  const order = { detail: [{ discount_money: 30 }], detail_total: { edml_discount_money: 0 } };
  expect(edited(order).productAmount).toBe(0);
  expect(mapSalesOrderEditResponseToDraft(order).productAmount).toBe(30);
});

test('a copy is taxed at a rate that may have a decimal comma', () => {
  // The edml_tax_money only has to differ from 0 to turn the tax on. The amount is worked out
  // anew: 7,5 percent of the real_money of 100 is 7.5.
  const order = { edml_tax_money: '7.5', iva: '7,5', real_money: '100', detail: [{ discount_money: 100 }] };
  const copy = (options: Partial<Parameters<typeof mapSalesOrderCopyResponseToDraft>[1]>) =>
    mapSalesOrderCopyResponseToDraft(order, {
      showTax: true,
      taxCreatesFund: true,
      moneyPrecision: 2,
      ...options,
    });
  expect(copy({})).toMatchObject({ taxEnabled: true, taxableAmount: 100, taxRate: '7,5', taxAmount: 7.5 });
  expect(copy({ showTax: false })).toMatchObject({ taxEnabled: false });
});

test('what was received is the first figure that is there, 0 too', () => {
  const received = (fund: object) =>
    mapSalesOrderViewResponse({ rs: { fund } }, true).document.detailView.summary.receivedAmount;
  // The 0.00 is present, so the 22 after it is not reached.
  expect(received({ advance_have_paid: { money: '0.00' }, edml_have_receive: '22' })).toBe(0);
  expect(received({ edml_have_receive: '22' })).toBe(22);
});
