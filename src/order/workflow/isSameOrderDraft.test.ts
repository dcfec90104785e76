/*
 * Checks the two comparisons of drafts: one for equal content, one for what a save would send. The
 * table varies one order at a time and states whether it still counts as the same.
 */
import { emptyOrder, orderLine } from '#standin/jest/orderPhone';
import { isSameOrderDraft, isSameOrderToSend } from './isSameOrderDraft';

const order = { ...emptyOrder(), items: [orderLine('a'), orderLine('b'), orderLine('c')] };
/**
 * Copies have the same content but another identity, so the comparison has to look inside the
 * lines.
 */
const [a, b, c] = order.items.map(line => ({ ...line }));

test.each([
  [
    'empty and missing values',
    { ...order, remark: undefined, relatedSalesOrders: [], customerProfile: {} },
    true,
  ],
  ['a carrier whose name was erased', { ...order, formerLogisticsId: '7' }, true],
  ['a customer whose name was erased', { ...order, formerCustomer: { id: '7', discount: '10' } }, true],
  ['an empty text in one line', { ...order, items: [a, { ...b, remark: '' }, c] }, true],
  ['the order of members', Object.fromEntries(Object.entries(order).reverse()), true],
  ['another quantity', { ...order, items: [a, { ...b, quantity: 2 }, c] }, false],
  ['the order of lines', { ...order, items: [b, a, c] }, false],
  ['a line less', { ...order, items: [a, b] }, false],
  ['a number as text', { ...order, discountAmount: '0' }, false],
  ['a switch', { ...order, taxEnabled: true }, false],
])('a draft that differs in %s', (_, other, isSame) => {
  // Asked in both directions, since the lists are walked side by side and either may be the longer
  // one.
  expect(isSameOrderDraft(order, other as typeof order)).toBe(isSame);
  expect(isSameOrderDraft(other as typeof order, order)).toBe(isSame);
});

test('a save sends nothing again for what lines only show', () => {
  const withLine = (changes: object) => ({ ...order, items: [a, { ...b, ...changes }, c] }) as typeof order;
  // The two fields that differ here are dropped before the comparison for sending, which leaves
  // equal lines.
  const compared = withLine({ clientTypePrice: 3, compareResult: '1' });
  expect([isSameOrderDraft(order, compared), isSameOrderToSend(order, compared)]).toEqual([false, true]);
  expect(isSameOrderToSend(compared, withLine({ price: 3 }))).toBe(false);
  // The two shared lines drop out by identity, leaving nothing against line c.
  expect(isSameOrderToSend({ ...order, items: order.items.slice(0, 2) }, order)).toBe(false);
});
