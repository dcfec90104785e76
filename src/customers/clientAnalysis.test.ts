/*
 * Feeds malformed groups and rows to the two readers of the arrears data.
 */
import { arrearsGroups, owedCurrencies } from './clientAnalysis';

test('what is no debt is passed over, in the rows and for the payment page', () => {
  const euros = { currency_id: '2', dml_need_paid: '40.00' };
  const groups = [
    { basic_id: 1, list: [euros, null, { currency_id: 3 }] },
    { basic_id: 2, list: { currency_id: '4' } },
    { basic_id: 3, list: [null] },
    null,
    { basic_id: 4, currency_id: '5' },
  ];
  const data = { client_need_paid: groups as never };
  expect(arrearsGroups(data)).toEqual([{ basic_id: 1, list: [euros, { currency_id: 3 }] }]);
  // 2 and 3 come from the first group's rows, 5 from a group that names its own currency without a
  // list.
  expect(owedCurrencies(data)).toBe('2,3,5');
  expect(owedCurrencies({})).toBeUndefined();
});
