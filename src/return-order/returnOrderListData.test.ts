/*
 * Checks the plain functions behind the list of return orders on literal data, without a server or
 * a screen. The tests follow the list's life: filters become request parameters, an answer becomes
 * items and sums, and items become rows under dates. After that come the two ways the list changes
 * without a full reload, by deducting a deleted order and by moving an edited one, and last the
 * rights that hide money or totals.
 */
import { deductReturnOrderListItemSummary, subtractDecimalText } from './deductReturnOrderListItemSummary';
import { replaceReturnOrderListItem } from './replaceReturnOrderListItem';
import { mapReturnOrderListPage } from './returnOrderListData';
import { buildReturnOrderListParams, createReturnOrderListFilters } from './returnOrderListFilters';
import { mapReturnOrderListItem } from './returnOrderListItem';
import { returnOrderListRights } from './returnOrderListRights';
import { buildReturnOrderListRows } from './returnOrderListRows';

/**
 * What an auto-complete field holds. An empty id stands for text that was typed without picking a
 * suggestion.
 */
const entry = (id: string, value = '') => ({ id, value });

test('only what was chosen filters, and a fragment of a number', () => {
  // Months count from 0, so this is 23 December, and 179 days earlier is 27 June. At half past
  // midnight a detour through UTC could yield another day.
  jest.useFakeTimers({ now: new Date(2026, 11, 23, 0, 30) });
  const filters = createReturnOrderListFilters();
  const date = { from_return_order_date: '2026-06-27' };
  // The default status and the empty fields are dropped, and so are `like` and `query`, which have
  // no members left.
  expect(buildReturnOrderListParams(filters, 1, 20)).toEqual({ nextPage: '1', listRows: '20', date });
  // "Conti" has no id and must vanish, while the order number needs none and goes out trimmed.
  const typed = {
    ...filters,
    orderNo: entry('', ' 004 '),
    customer: entry('', 'Conti'),
    salesman: '',
    product: entry('12', 'C26003'),
    status: '1',
    date: { start: '', end: '23/12/26' },
  };
  expect(buildReturnOrderListParams(typed, 3, 20)).toEqual({
    nextPage: '3',
    listRows: '20',
    like: { return_sale_order_no: '004' },
    query: { is_use: '1', product_id: '12' },
    date: { to_return_order_date: '23/12/26' },
  });
  jest.useRealTimers();
});

test.each([
  ['1,000.00', '1000', false, false],
  ['0', '100', true, false],
  ['40', '100', true, true],
  ['', '100', false, false],
  ['1,00', '100', false, false],
])('refunded %p of %p', (dml_have_paid, dml_total_money, isOwed, isPartly) => {
  // "1,000.00" and "1000" are one number, so nothing is owed. "1,00" is no number at all, which
  // also counts as nothing owed.
  const item = mapReturnOrderListItem({ dml_have_paid, dml_total_money });
  expect([item.hasOutstandingBalance, item.hasPartialRefund]).toEqual([isOwed, isPartly]);
});

test('reads the parts of the answer wherever the server puts them', () => {
  const orders = [{ order_id: 4, order_date: 'A', relation_sale_order: 1, tax_money: '0.00' }];
  // The quantities add up to 1000.1 over both entries, but only the first has an amount, so the
  // text stays on one line.
  const date_detail = {
    A: { 2: { sum_quantity: '1,000', money: '12.00', currency_symbol: '€' }, 3: { sum_quantity: 0.1 } },
  };
  const currency_id_sum = { 2: { dml_discount_money: '12.00', currency_symbol: '€' } };
  const all_total = { dml_sum_qua: 3, currency_id_sum };
  // The same parts, once at the top and once nested under `data`, with the page count under its
  // other name and as text.
  for (const envelope of [
    { list: orders, pageInfo: { totalPages: 3 }, date_detail, all_total },
    { data: { list: { list: orders, pageInfo: { total_pages: '3' } }, date_detail, all_total } },
  ]) {
    const page = mapReturnOrderListPage(envelope);
    expect(page.items).toMatchObject([{ id: '4', hasRelatedSalesOrder: true, hasTax: false }]);
    expect(page.totalPages).toBe(3);
    expect(page.dateTotals.get('A')).toMatchObject({ quantity: '1000.1', amount: '12.00€' });
    expect(page.totals).toMatchObject({ quantity: '3', amount: '12.00 €', tax: '' });
  }
  // An empty answer gives an empty page instead of an exception.
  expect(mapReturnOrderListPage(null)).toMatchObject({ items: [], totalPages: 0, totals: undefined });
});

test('orders stand under their dates', () => {
  const items = ['A', 'A', 'B'].map((order_date, id) => mapReturnOrderListItem({ order_date, id }));
  const rows = buildReturnOrderListRows(items);
  const texts = rows.map(row => (row.type === 'date' ? `${row.date}: ${row.orderCount}` : row.key));
  expect(texts).toEqual(['A: 2', 'order-0', 'order-1', 'B: 1', 'order-2']);
});

test.each([
  ['12.50', '2.5', '10.00'],
  ['3', '3', '0'],
  ['1', '2.25', '-1.25'],
  ['1,120.00', '1', undefined],
  ['', '1', undefined],
])('%p less %p', (text, other, rest) => expect(subtractDecimalText(text, other)).toBe(rest));

test('a deleted order is taken out of the sums of its own currency alone, or not at all', () => {
  const item = mapReturnOrderListItem({
    sum_quantity: '2',
    dml_total_money: '50.00',
    currency_id: '2',
    currency_symbol: '€',
  });
  const dollars = { currencyId: '3', currencySymbol: '$', quantity: '1', amount: '9.00' };
  const euros = { currencyId: '2', currencySymbol: '€', quantity: '5', amount: '120.00' };
  // Yields undefined when the remaining sums can't be worked out.
  const deduct = (...currencyTotals: (typeof euros)[]) =>
    deductReturnOrderListItemSummary(item, { quantity: '6', amount: '', currencyTotals }, undefined, true)
      ?.dateTotal;
  expect(deduct(euros, dollars)).toMatchObject({ quantity: '4', amount: '70.00€\n9.00$' });
  // Nothing is left in euros, so their line disappears instead of showing zero.
  expect(deduct({ ...euros, quantity: '2', amount: '50.00' }, dollars)?.amount).toBe('9.00$');
  // Two entries without an id can't be told apart, so there is no telling which one to reduce.
  const nameless = { ...euros, currencyId: '' };
  expect(deduct(nameless, nameless)).toBeUndefined();
  expect(deduct({ ...euros, amount: '1,120.00' })).toBeUndefined();
});

test.each([
  ['its own date', 'A', 'a1 x a2 b1 c1'],
  ['a listed date', 'B', 'a1 a2 x b1 c1'],
  ['a date between two others', 'AB', 'a1 a2 x b1 c1'],
  ['a date behind all others', 'D', 'a1 a2 b1 c1 x'],
])('an order moved to %s stands beside its new neighbours', (_, date, expected) => {
  const order = (id: string, order_date: string) => mapReturnOrderListItem({ id, order_date });
  const listed = [order('a1', 'A'), order('x', 'A'), order('a2', 'A'), order('b1', 'B'), order('c1', 'C')];
  const fresh = order('x', date);
  // The freshly loaded page shows the order between its new neighbours. This matters for "AB" and
  // "D", dates that no listed order has.
  const page = date === 'D' ? [...listed.slice(4), fresh] : [order('a2', 'A'), fresh, order('b1', 'B')];
  const items = replaceReturnOrderListItem(listed, 'x', fresh, page);
  expect(items?.map(({ id }) => id).join(' ')).toBe(expected);
});

test.each([
  [{}, true, false],
  [{ login_user: { role_price: '1, 7' } }, false, true],
  [{ login_user: { role_price: ['2'] }, role_list_total: 'TRUE' }, true, true],
  [
    { login_user: { role_price: ['2', '7'] }, role_product_sale_money: '0', role_list_total: 0 },
    false,
    false,
  ],
])('what %j shows of money and totals', (tree: Record<string, unknown>, showsMoney, showsTotals) => {
  // A missing part of the path reads as undefined, which lets the rights fall back to their other
  // sources.
  const read = (path: string) =>
    path.split('.').reduce<unknown>((part, name) => (part as Record<string, unknown>)?.[name], tree);
  // An explicit setting beats the role's codes: "0" hides the money although code 2 is there.
  expect(returnOrderListRights(read)).toMatchObject({ showsMoney, showsTotals });
});
