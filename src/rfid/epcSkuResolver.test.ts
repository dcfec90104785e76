import { epcOf } from '#standin/company/tags';
import { withSampleCompany } from '#standin/jest/host';
import {
  clearEpcSkuResolverCache,
  extractEpcOrderIds,
  resolveCachedEpcSkuIdsFromContent,
  resolveEpcSkuIdsFromEpc,
  resolveEpcSkuIdsFromEpcs,
} from './epcSkuResolver';

const company = withSampleCompany();
const unknown = { product_id: '', color_id: '', size_id: '' };
const shirt = { product_id: '3', color_id: '2', size_id: '1' };
const queries = () => company.host.calls.filter(({ method }) => /sql/i.test(method)).length;

beforeEach(() => {
  clearEpcSkuResolverCache();
  jest.spyOn(console, 'warn').mockImplementation();
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

test.each([
  ['000000012345000703', ['12345', '7', '3']],
  [' 010000000001234500070003 ', ['12345', '7', '3']],
  ['000000000000000703FFFF', ['0', '7', '3']],
  ['01000000000123450007', null],
  ['00000001234500070', null],
  ['E28011700000020F', null],
  ['E2801170000002000000', null],
])('the numbers on the tag "%s"', (epc, ids) => {
  expect(extractEpcOrderIds(epc) && Object.values(extractEpcOrderIds(epc) ?? {})).toEqual(ids);
});

test('a batch costs one lookup at most, and one of known goods none', async () => {
  const before = queries();
  const epcs = [` ${epcOf(3, 2, 1, 1)} `, epcOf(3, 2, 1, 2), '', 'E28011700000020F', epcOf(400, 2, 1, 1)];
  const tags = await resolveEpcSkuIdsFromEpcs(epcs);
  expect(tags.map(({ epc, skuIds }) => [epc, skuIds])).toEqual([
    [epcOf(3, 2, 1, 1), shirt],
    [epcOf(3, 2, 1, 2), shirt],
    ['E28011700000020F', unknown],
    [epcOf(400, 2, 1, 1), { ...shirt, product_id: '' }],
  ]);
  expect(queries()).toBe(before + 1);
  await resolveEpcSkuIdsFromEpcs(epcs.slice(0, 2));
  expect(await resolveEpcSkuIdsFromEpc(epcOf(3, 2, 1, 9))).toMatchObject({ skuIds: shirt });
  expect(queries()).toBe(before + 1);
  expect(resolveCachedEpcSkuIdsFromContent('x 700003 y')).toMatchObject({ product_id: '3' });
});

test('the newest relation counts, and with another account all are asked for anew', async () => {
  const epc = epcOf(5, 2, 1, 1);
  const productId = async () => (await resolveEpcSkuIdsFromEpcs([epc]))[0]?.skuIds.product_id;
  expect(await productId()).toBe('5');
  await company.host.sql(
    'INSERT INTO epc_relation (id, order_product_id, product_id) VALUES (9999, 700005, 17)',
  );
  expect(await productId()).toBe('5');
  for (const event of ['AppLogout', 'AppLoginSuccess']) {
    const before = queries();
    company.host.emit(event);
    expect(await productId()).toBe('17');
    expect(queries()).toBe(before + 1);
  }
  clearEpcSkuResolverCache();
  expect(await resolveEpcSkuIdsFromEpc(epc)).toMatchObject({ skuIds: { product_id: '17' } });

  // What an account is told after its end is nothing for the next one.
  clearEpcSkuResolverCache();
  const late = productId();
  company.host.emit('AppLogout');
  await late;
  expect(resolveCachedEpcSkuIdsFromContent(epc)).toEqual(unknown);
});

test('a failed lookup leaves tags unknown, unless the caller wants to hear of it', async () => {
  company.host.answer('AppDataRepository', 'executeSql', () => ({ success: false }));
  const epcs = [epcOf(3, 2, 1, 1)];
  expect(await resolveEpcSkuIdsFromEpcs(epcs)).toMatchObject([{ skuIds: unknown }]);
  await expect(resolveEpcSkuIdsFromEpcs(epcs, { passOnFailure: true })).rejects.toThrow();
  company.host.answer('AppDataRepository', 'executeSql', () => Promise.reject(new Error('Locked')));
  expect(await resolveEpcSkuIdsFromEpcs(epcs)).toMatchObject([{ skuIds: unknown }]);
  await expect(resolveEpcSkuIdsFromEpc(epcs[0] ?? '')).rejects.toThrow('Locked');
});
