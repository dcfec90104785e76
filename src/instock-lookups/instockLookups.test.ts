/*
 * Checks the lookups for a stock-in's head, the supplier search and the choice of mode. Database
 * lookups run against a sample company, whose data the expected names come from; settings and
 * modes are worked out from plain objects.
 */
import { withSampleCompany } from '#standin/jest/host';
import {
  currencySymbolFromNo,
  fetchDefaultInstockWarehouse,
  fetchInstockCurrenciesByIds,
  getClothInstockWarehouseComplete,
  getFixedConfigValue,
  getInstockConfigValue,
  getInstockLogisticsComplete,
  getInstockWarehouseComplete,
} from './instockLookups';
import { getInstockModeConfig, isAccessoryInstock } from './instockModes';
import { fetchSupplierCandidates } from './supplierCandidates';

const company = withSampleCompany();

const names = (options: { value: string }[]) => options.map(({ value }) => value);

// The user id goes into the SQL without quotes, so '07', '7 OR 1=1', -7 and a missing one must
// find nothing. With `multiStorage` false no user is needed. The term is trimmed, and its quote
// must not break the query.
test.each([
  [{ userId: '7' }, ['Prato', 'Milano showroom', '杭州仓']],
  [{ userId: 7, term: ' lano ' }, ['Milano showroom']],
  [{ userId: 7, term: "o'" }, []],
  [{ userId: 8, multiStorage: true }, ['Roma outlet']],
  [{ multiStorage: false }, ['Prato', 'Milano showroom', '杭州仓', 'Roma outlet']],
  [{ userId: '07' }, []],
  [{ userId: '7 OR 1=1' }, []],
  [{ userId: -7 }, []],
  [{}, []],
])('warehouses for %j are %j', async (query, expected) => {
  expect(names(await getInstockWarehouseComplete(query))).toEqual(expected);
});

// An empty id asks for the default warehouse. Warehouse 4 exists but isn't user 7's, so it is
// found only when access isn't asked for.
test.each([
  ['', 7, true, 'Prato'],
  [' 3 ', 7, true, '杭州仓'],
  ['4', 7, true, undefined],
  ['4', undefined, false, 'Roma outlet'],
  ['5', undefined, false, undefined],
  ["4' OR '1", undefined, false, undefined],
  [null, '', true, undefined],
])('an order that begins in warehouse %j for user %j (only theirs: %j) begins in %j', async (...test) => {
  const [id, userId, onlyOfUser, expected] = test;
  expect((await fetchDefaultInstockWarehouse(id, userId, onlyOfUser))?.value).toBe(expected);
});

test('material warehouses, logistics companies and currencies', async () => {
  expect(names(await getClothInstockWarehouseComplete({ term: 'yarn' }))).toEqual(['Yarn store']);
  expect(names(await getInstockLogisticsComplete({}))).toContain('DHL');
  expect(await fetchInstockCurrenciesByIds(['2', ' 3 '])).toEqual([
    { id: '2', value: 'EUR', symbol: '€' },
    { id: '3', value: 'USD', symbol: '$' },
  ]);
  // Only three capital letters are looked up: 'eur' stays as it is, and '2' isn't taken for the id
  // of EUR.
  expect([' EUR ', 'eur', 'CHF', '2', null].map(currencySymbolFromNo)).toEqual(['€', 'eur', 'CHF', '2', '']);
});

test('a setting is found in whichever section the host hands it over', () => {
  // For a stock-in, `a` is 0, which counts as set and wins over the outer 5; `b` comes from the
  // inner `instock` before the outer 6, and `c` from the outer `instock`.
  const sections = { fixed_config: { config: { a: 0, instock: { b: 1 } } }, a: 5, b: 6, instock: { c: 7 } };
  expect(getFixedConfigValue(sections, 'a')).toBe(0);
  expect(getFixedConfigValue({ config: { a: null }, a: 5 }, 'a')).toBe(5);
  expect(['a', 'b', 'c', 'd'].map(key => getInstockConfigValue(sections, key))).toEqual([0, 1, 7, undefined]);
});

test('suppliers come page by page, the very name first, and only those of the factory class', async () => {
  const all = await fetchSupplierCandidates();
  const expected = await company.host.sql(
    'SELECT COUNT(*) AS count FROM company JOIN factory_class_info ON factory_id = id WHERE factory_class_id = 1',
  );
  expect(all.suppliers).toHaveLength(Number(expected[0]?.count));
  expect(all.hasMore).toBe(false);

  // Each page starts after the suppliers collected so far. Joined, they must equal the single
  // answer, which needs the same order in every query.
  const pages = [];
  for (let hasMore = true; hasMore; ) {
    const page = await fetchSupplierCandidates('', { limit: 4, offset: pages.length });
    pages.push(...page.suppliers);
    hasMore = page.hasMore;
  }
  expect(pages).toEqual(all.suppliers);

  await company.host.sql(`
    INSERT INTO company (id, comp_type, comp_name, to_hide) VALUES (900001, 2, 'O''Dea', 1), (900002, 2, 'Dea', 1), (900003, 2, 'XDea', 2);
    INSERT INTO factory_class_info VALUES (900001, 3), (900002, 3), (900003, 3)
  `);
  const found = async (term: string) =>
    (await fetchSupplierCandidates(term, { factoryClassId: '3' })).suppliers;
  expect(await found("o'dea ")).toEqual([{ id: '900001', comp_name: "O'Dea", currency_id: '' }]);
  // The exact name comes before the one that contains it, and 'XDea' is missing because its
  // `to_hide` is 2.
  expect((await found('Dea')).map(({ id }) => id)).toEqual(['900002', '900001']);
});

// A configured '0' or '' never counts as connected, so even class '' with '' falls back to
// garments. Where two modes share class 4, accessories are tried before cloths.
test.each([
  [undefined, { accessory_factory_class_id: 3 }, '/Instock/insert'],
  [3, { accessory_factory_class_id: '3' }, '/AccessoryInstock/insert'],
  [3, { accessory_factory_class_id: '0' }, '/Instock/insert'],
  ['2', { cloth_factory_class_id: 2 }, '/ClothInstock/insert'],
  [4, { accessory_factory_class_id: 4, cloth_factory_class_id: 4 }, '/AccessoryInstock/insert'],
  ['', { accessory_factory_class_id: '' }, '/Instock/insert'],
])('class %j with %j is saved through %s', (id, configuration, expected) => {
  expect(getInstockModeConfig(id, configuration).saveApi).toBe(expected);
  // Goes by the fixed id 3 alone: true even where class 3 is saved as garments, false for class 4
  // though that is saved as accessories.
  expect(isAccessoryInstock(id)).toBe(id === 3);
});
