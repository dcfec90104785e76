/*
 * Checks when a draft gets the default currency and when it keeps its own. `currencyOf` builds a
 * draft with just the fields that matter and answers configuration paths from a plain record.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { createOrderDocumentDescriptor } from '#/order/form/orderDocument';
import type { OrderType } from '#/order/lines/saleInfo';
import { missingCurrencyPatch } from './missingCurrencyPatch';

function currencyOf(
  config: Record<string, string>,
  currencyId: string,
  kind: OrderType = 'sales-order',
  extensions = {},
  further: Partial<OrderDraft> = {},
) {
  const document = { ...createOrderDocumentDescriptor(kind), extensions };
  return missingCurrencyPatch({ currencyId, document, ...further } as OrderDraft, path => config[path]);
}

/**
 * Currencies 3 and 1 are sold, and 1 is the default.
 */
const sellsInTwo = { 'config.client_currency': '3,1', 'config.currency': '1' };

test('a new order without a currency that the company sells in gets the default one', () => {
  expect(currencyOf(sellsInTwo, '2')).toEqual({ currencyId: '1', currencyName: '1', currencySymbol: '￥' });
  // The default 5 isn't among those sold, so the first of the list, 3, is taken.
  expect(currencyOf({ ...sellsInTwo, 'config.currency': '5' }, '0')?.currencyId).toBe('3');
  // With a count of 1, the first of the list wins over the default 1.
  expect(currencyOf({ ...sellsInTwo, 'config.client_currency_count': '1' }, '')?.currencyId).toBe('3');
  expect(currencyOf({ client_currency: '3' }, '1')?.currencyId).toBe('3');
  // The sales that are returned were in the former one.
  expect(currencyOf(sellsInTwo, '2', 'return-order')?.relatedSalesOrders).toEqual([]);
});

const refunded = { paymentDetails: [{ bankId: '1' }] as never };

// The calls run while the table is built, so each row already holds its result. In the first, ' 3
// ' matches 3 once trimmed.
test.each([
  ['one that the company sells in', currencyOf(sellsInTwo, ' 3 ')],
  ['any, where none is set up', currencyOf({}, '7')],
  ['a supplier’s', currencyOf(sellsInTwo, '2', 'stock-in-order')],
  ['a copied order’s', currencyOf(sellsInTwo, '2', 'sales-order', { 'sales.sourceWarehouseAssigned': true })],
  ['a converted order’s', currencyOf(sellsInTwo, '2', 'sales-order', { 'sales.isAppOrderTransform': true })],
  ['that of a refund’s account', currencyOf(sellsInTwo, '2', 'return-order', {}, refunded)],
])('it keeps %s', (_, patch) => {
  expect(patch).toBeUndefined();
});
