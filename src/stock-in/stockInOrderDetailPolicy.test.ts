/*
 * Checks in tables what rights and switches reveal of a saved stock-in, and how its dates are cut
 * to the day and displayed. Each policy case builds a configuration tree, resolves the policy
 * through a path reader over it and compares the names of the flags that came out true. The date
 * cases bring small readers of their own.
 */
import { valueAtPath } from '#/config/configPaths';
import { stockInOrderDateOnly, stockInOrderDisplayDate } from './stockInOrderDates';
import { resolveStockInOrderDetailPolicy } from './stockInOrderDetailPolicy';

const shown = (tree: object) => {
  const policy = resolveStockInOrderDetailPolicy({
    objectForNestedKeyPath: path => valueAtPath(tree as never, path),
  });
  // Strict `true` drops the numeric lengths and `displayConfig`. The names come in the order of
  // the policy's properties, which the expected lists have to follow.
  return Object.entries(policy)
    .filter(([, value]) => value === true)
    .map(([name]) => name);
};

test.each([
  ['nothing while nothing is known', {}, []],
  [
    'amounts without prices',
    {
      config: { instock: { instock_price_show: '1', show_discount_money: 1 } },
      login_user: { role_price: [4] },
    },
    ['showMoney', 'showDiscount'],
  ],
  [
    'no price where the switch is no "1"',
    { config: { instock: { instock_price_show: true } }, login_user: { role_price: '1,3,4' } },
    [],
  ],
  ['what rights as a text allow', { purview: { Instock: 'index, update' } }, ['showEdit']],
  ['all with the right to all', { purview: { Instock: 'all' } }, ['showEdit', 'showDelete']],
  [
    'rates only between two currencies',
    { edit_instock_rate: '1', factory_currency: '2', currency: 2, config: { multi_storage: '1' } },
    ['showWarehouse'],
  ],
])('a saved stock-in shows %s', (_, tree, expected) => {
  expect(shown(tree)).toEqual(expected);
});

// Slashes are read day first: 12/31/2024 has month 31 and becomes 2024-31-12. Two-digit years from
// 50 on fall in the 1900s, so 75 gives 1975.
test.each([
  ['2024-3-5 08:30:00', '2024-3-5', '2024-03-05', '05/03/24'],
  ['5/3/75T10', '5/3/75', '1975-03-05', '05/03/75'],
  ['12/31/2024', '12/31/2024', '2024-31-12', '12/31/24'],
  ['1/2/123', '1/2/123', '1/2/123', '1/2/123'],
  ['2024-03-05abc', '2024-03-05abc', '2024-03-05abc', '2024-03-05abc'],
])('the date %s is the day %s, shown as %s or %s', (text, day, iso, european) => {
  expect(stockInOrderDateOnly(text)).toBe(day);
  expect(stockInOrderDisplayDate(text, () => undefined)).toBe(iso);
  // The blank before `eur` shows that the setting is trimmed before it is compared.
  expect(stockInOrderDisplayDate(text, path => (path === 'digital_format' ? ' eur' : ''))).toBe(european);
});
