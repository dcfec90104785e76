/*
 * Checks search, loading, completion and tax rates of customers against a sample database with a
 * few rows of its own. The rows are inserted once for all tests, which only read them. Queries go
 * through the app's SQL bridge, except where a test swaps in a runner that fails or fakes one
 * answer.
 */
import { createAppBridgeSql } from '#/bridge/appChannels';
import { withSampleCompany } from '#standin/jest/host';
import type { SqlRunner } from '../lines/currencies';
import {
  enrichCustomerSelection,
  formatLocalCustomerDiscount,
  loadLocalCustomerById,
  loadLocalCustomerSelection,
  loadLocalDefaultCustomer,
  resolveCustomerTaxRate,
  searchLocalCustomers,
} from './localCustomers';

const company = withSampleCompany();
const run: SqlRunner = (sql, bindings = null, scene) =>
  createAppBridgeSql().executeSql({ sql, bindings }, scene);

beforeAll(() => {
  const { server } = company;
  // The defaults make a customer that is in use; `columns` can override them. The keys serve both
  // as column names and as names of the bound values.
  const customer = (id: number, name: string, columns: Record<string, string | number> = {}) => {
    const row = { id, comp_name: name, comp_type: 1, to_hide: 1, ...columns };
    const names = Object.keys(row);
    server.run(
      `INSERT INTO company (${names.join(', ')}) VALUES (${names.map(column => `:${column}`).join(', ')})`,
      row,
    );
  };
  // These rows test the order and the filter: one exact name, two longer ones of equal length, one
  // out of use and one with a blank name.
  customer(9001, 'qxz');
  customer(9002, 'aqxz');
  customer(9003, 'qxzd');
  customer(9004, 'qxz gone', { to_hide: 2 });
  customer(9005, ' ');
  customer(9006, 'Full', {
    detail_type: 2,
    employee_id: 1,
    discount: '10.00',
    currency_id: 2,
    iva: '0',
    comments: 'Ring twice',
    country_id: 901,
    address_city: 'Prato',
    default_courier: 'DHL',
  });
  for (const [id, iva] of [
    [901, 0],
    [902, 21],
    [903, 19],
  ]) {
    server.run(
      "INSERT INTO district (id, district_name, iva, to_hide) VALUES (:id, 'Land ' || :id, :iva, 1)",
      { id: id ?? 0, iva: iva ?? 0 },
    );
  }
});

test('the search brings the exact name first, then the shorter ones, and none out of use', async () => {
  const names = async (text: string) => (await searchLocalCustomers(run, text)).map(({ name }) => name);
  // The spaces are trimmed. "qxz" is exact, and the other two have four letters each, so the
  // alphabet decides.
  expect(await names(' qxz ')).toEqual(['qxz', 'aqxz', 'qxzd']);
  expect(await names("o'connor outl")).toEqual(["O'Connor Outlet"]);
  // Without a keyword the length comes first. The blank name of 9005 would lead, but a row without
  // a name is dropped after the query.
  expect((await names('')).slice(0, 3)).toEqual(['qxz', 'aqxz', 'Full']);
});

test('a chosen customer comes with its names, address and profile', async () => {
  const chosen = await loadLocalCustomerById(run, '9006');
  const customer = chosen && (await enrichCustomerSelection(run, chosen, false, ''));
  const details = {
    id: '9006',
    name: 'Full',
    typeName: expect.stringMatching(/./),
    employeeId: '1',
    employeeName: expect.stringMatching(/./),
    discount: '10',
    iva: '0',
    comments: 'Ring twice',
    countryId: '901',
    countryName: 'Land 901',
  };
  expect(customer).toMatchObject({
    ...details,
    type: '2',
    currencyId: '2',
    profile: { ...details, typeId: '2' },
  });
  // One entry for each address column, filled or not.
  expect(customer?.address).toHaveLength(12);
  expect(customer?.profile?.address).toEqual(
    expect.arrayContaining([
      { key: 'address_city', show: 'Prato', value: '' },
      { key: 'country_id', show: 'Land 901', value: '901' },
    ]),
  );

  // This loader does look for the tax rate that applies: the customer's own is 0, its country 901
  // has 0 too, so the 19 of country 903 is taken. The call above passed `false` and kept "0".
  expect(await loadLocalCustomerSelection(run, 9006, '903')).toMatchObject({ ...details, iva: '19' });
  expect(await loadLocalCustomerSelection(run, 9005)).toBeNull();
  expect(await loadLocalCustomerById(run, '9004')).toBeNull();
  expect(await loadLocalDefaultCustomer(run)).toMatchObject({ id: '1' });
});

test('what can’t be looked up stays as it was', async () => {
  // Every query fails. A known type name survives, a country name that was never known becomes
  // empty, and a rate above 0 is returned without any query.
  const failing: SqlRunner = () => Promise.reject(new Error('locked'));
  const customer = {
    id: '5',
    name: 'A',
    value: 'A',
    type: '2',
    typeName: 'VIP',
    iva: '7,5',
    countryId: '901',
  };
  expect(await enrichCustomerSelection(failing, customer, true, '')).toMatchObject({
    typeName: 'VIP',
    countryName: '',
    iva: '7,5',
  });
});

test('a customer without a tax rate gets that of its goods’ country, its own or the company’s', async () => {
  const rate = (own: string, system = '') => resolveCustomerTaxRate(run, own, '9006', system);
  // An own rate above 0 comes back as it was written, with its comma.
  expect(await rate('7,5')).toBe('7,5');
  expect(await rate('0')).toBe('0');
  expect(await rate('', '903')).toBe('19');
  // Fakes only the delivery address. Its country 902 goes before the customer's country 901 and
  // the company's 903, hence 21.
  const delivered: SqlRunner = (sql, params, options) =>
    sql.includes('client_delivery_address') ? Promise.resolve([{ found: 902 }]) : run(sql, params, options);
  expect(await resolveCustomerTaxRate(delivered, '0', '9006', '903')).toBe('21');
});

test.each([
  [12.345, '12.35'],
  ['10.00', '10'],
  ['none', 'none'],
  [null, ''],
])('the discount %j is handed over as "%s"', (value, text) => {
  expect(formatLocalCustomerDiscount(value)).toBe(text);
});
