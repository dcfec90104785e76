/*
 * Checks that a stock-in order's goods are added up per currency, with amounts to two decimals.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderAmountLines } from './orderFooterTexts';

const goods = (amount: number, currencyId?: string, currencyName?: string) =>
  ({ amount, currencyId, currencyName }) as OrderItem;

// The first case adds 5 and 1 under id 2; the second puts id '0' and no id in one group, 40 + 20,
// without a symbol.
test.each([
  ['each currency has a line of its own', [goods(5, '2'), goods(7, '1'), goods(1, '2')], ['€6.00', '￥7.00']],
  ['goods that were stored without one name none', [goods(40, '0', '0'), goods(20)], ['60.00']],
])('what a stock-in order comes to: %s', (_, items, lines) => {
  const draft = { items, productAmount: 0, currencyId: '', currencyName: '', currencySymbol: '' };
  expect(orderAmountLines(draft, 'stock-in-order', 2)).toEqual(lines);
});
