/*
 * Checks what sales settings do to document numbers, change, tax funds, returned goods and the
 * defaults of a new order. Most cases put their settings into the shared test configuration before
 * they call the code, as the functions take no reader of their own. The last test passes a reader
 * instead, along with a callback that says whether a field may still be filled in.
 */
import { setTestConfig } from '#standin/jest/fixedConfig';
import { resolveMissingSaleCompany, resolveMissingSaleSalesman } from './saleCreateDefaults';
import { saleGiveChangeEnabled, saleTaxCreatesFund } from './salePaymentConfig';
import { salesOrderDocumentNumberPolicy } from './salesOrderDocumentNumber';
import { salesOrderReturnAvailabilityForItem } from './salesOrderReturnConfig';

/**
 * The whole path is one key, so dots have no meaning and nothing nested is found.
 */
const reader = (settings: Record<string, unknown>) => (path: string) => settings[path];

// Rule " 3 " works like "3", while an empty or other rule leaves the number to the server.
test.each([
  ['1', 'manual', 'editable'],
  [' 3 ', 'prefetch', 'editable'],
  ['2', 'server', 'readonly'],
  ['', 'server', 'readonly'],
])('under number rule %j a new number comes from: %s', (rule, assignment, edit) => {
  setTestConfig({ config: { sale: { sale_doc_no_rules: rule } } });
  expect(salesOrderDocumentNumberPolicy()).toEqual({ assignment, edit });
});

// Change needs exactly "1" or 1: a padded " 1" fails, and an empty text under `sale` hides the
// outer "1". Tax funds are on when the setting is absent or empty.
test.each([
  [{ sale: { give_change: 1 } }, true, true],
  [{ sale: { give_change: ' 1' } }, false, true],
  [{ sale: { give_change: '' }, give_change: '1' }, false, true],
  [{ sale: { give_change: '1', sale_with_return: 1 } }, false, true],
  [{ sale: { sale_tax_funds: '' } }, false, true],
  [{ sale: { sale_tax_funds: 0 } }, false, false],
])('with %j: change %s, tax funds %s', (config, change, funds) => {
  setTestConfig({ config });
  expect([saleGiveChangeEnabled(), saleTaxCreatesFund()]).toEqual([change, funds]);
});

// Only a negative quantity in a sale that carries returns gets an answer. "1" also needs
// `is_open_rfid` set to 0, and `is_use` goes before `isUse`.
test.each([
  [{ sale_with_return: '1' }, { quantity: -1, is_use: '1' }, '2'],
  [{ sale_with_return: '1', is_open_rfid: '1' }, { quantity: -1, is_use: '1' }, '2'],
  [{ sale_with_return: '1', is_open_rfid: 0 }, { quantity: -1, isUse: '1' }, '1'],
  [{ sale_with_return: '1', is_open_rfid: 0, return_order_is_available: '1' }, { quantity: -1 }, '1'],
  [{ sale_with_return: '1', is_open_rfid: 0 }, { quantity: -1, is_use: '3', isUse: '1' }, '2'],
  [{ sale_with_return: '1', is_open_rfid: 0 }, { quantity: 5, is_use: '1' }, undefined],
  [{ sale_with_return: '0', is_open_rfid: 0 }, { quantity: -1, is_use: '1' }, undefined],
])('with %j a line %j may be sold again: %s', (sale, line, expected) => {
  setTestConfig({ config: { sale } });
  expect(salesOrderReturnAvailabilityForItem(line)).toBe(expected);
});

test('a late configuration fills in only what nobody has touched', async () => {
  const read = reader({
    default_basic_id: '9',
    salesman_config: '3',
    salesman_config_default_salesman: '15',
  });
  const untouched = () => true;
  // A company id of "0" counts as missing, but a name alone, as in the next case, counts as
  // chosen.
  expect(resolveMissingSaleCompany({ basicId: '0' }, read, untouched)).toEqual({ basicId: '9' });
  expect(resolveMissingSaleCompany({ basicName: 'Own' }, read, untouched)).toEqual({});
  expect(resolveMissingSaleCompany({}, read, () => false)).toEqual({});

  const salesman = (draft: object, canApply: (...keys: string[]) => boolean) =>
    resolveMissingSaleSalesman(draft, read, { canApply });
  expect(await salesman({}, untouched)).toMatchObject({ salesmanId: '15' });
  // With a customer in the draft the configured salesman is no longer filled in.
  expect(await salesman({ customerId: '4' }, untouched)).toEqual({});
  // Permission is given once and then refused. The empty patch shows that a later refusal still
  // discards the salesman.
  let asked = 0;
  expect(await salesman({}, () => ++asked === 1)).toEqual({});
  expect(await salesman({}, (...keys) => !keys.includes('customerId'))).toEqual({});
});
