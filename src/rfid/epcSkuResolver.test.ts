/*
 * Runs the tag resolver against a sample company's host and checks both the ids it gives and how
 * many SQL calls it costs. Tags are built by `epcOf`, looked up through the batch or single
 * function, and their numbers end up in a cache that the module keeps between calls. The tests
 * then disturb that cache by logout, login, synchronisation or failing answers. Since the cache
 * would carry over from one test to the next, it is emptied before each.
 */
import { AppStockInOrder } from '#/bridge/AppStockInOrder';
import { syncDataWithServer } from '#/bridge/appChannels';
import { syncDataWithServer as syncDataWithServerOfHost } from '#/bridge/nativeHelpers';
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
/**
 * Tests compare this with a count taken shortly before, so that their own `sql` calls don't
 * matter.
 */
const queries = () => company.host.calls.filter(({ method }) => /sql/i.test(method)).length;

// Failed batch lookups warn on the console, so it is silenced here.
beforeEach(() => {
  clearEpcSkuResolverCache();
  jest.spyOn(console, 'warn').mockImplementation();
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

// In the short form the product stands at 1 to 12, the colour at 12 to 16 and the size at 16 to
// 18, so "0007" gives 7 and whatever follows is ignored. A second digit of 1 means the long form,
// which needs 24 characters: the fourth code has 20 and gives null. The fifth has 17, one less
// than the short form needs. A number of nothing but zeros keeps one zero.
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
  // The empty code is dropped, the one that starts with E has no numbers to ask for, and product
  // 400 has no relation although its colour and size do.
  const epcs = [` ${epcOf(3, 2, 1, 1)} `, epcOf(3, 2, 1, 2), '', 'E28011700000020F', epcOf(400, 2, 1, 1)];
  const tags = await resolveEpcSkuIdsFromEpcs(epcs);
  expect(tags.map(({ epc, skuIds }) => [epc, skuIds])).toEqual([
    [epcOf(3, 2, 1, 1), shirt],
    [epcOf(3, 2, 1, 2), shirt],
    ['E28011700000020F', unknown],
    [epcOf(400, 2, 1, 1), { ...shirt, product_id: '' }],
  ]);
  expect(queries()).toBe(before + 1);
  // The tag of product 400 is left out: a number without a relation isn't remembered and would
  // cost another query.
  await resolveEpcSkuIdsFromEpcs(epcs.slice(0, 2));
  expect(await resolveEpcSkuIdsFromEpc(epcOf(3, 2, 1, 9))).toMatchObject({ skuIds: shirt });
  expect(queries()).toBe(before + 1);
  expect(resolveCachedEpcSkuIdsFromContent('x 700003 y')).toMatchObject({ product_id: '3' });
});

test('the newest relation counts, and with another account all are asked for anew', async () => {
  const epc = epcOf(5, 2, 1, 1);
  const productId = async () => (await resolveEpcSkuIdsFromEpcs([epc]))[0]?.skuIds.product_id;
  expect(await productId()).toBe('5');
  // The higher id puts this row first in the answer, and the first row for a number wins. The
  // cached 5 stands until the cache is emptied.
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
  // The lookup notes its account before it waits, so the logout that follows makes its answer too
  // old to be remembered.
  const late = productId();
  company.host.emit('AppLogout');
  await late;
  expect(resolveCachedEpcSkuIdsFromContent(epc)).toEqual(unknown);
});

test('after a synchronisation each number is asked for once more, and is known until the answer', async () => {
  const epcs = [epcOf(5, 2, 1, 1)];
  // With `passOnFailure` a failing query rejects here instead of passing for an unknown product.
  const productId = async () =>
    (await resolveEpcSkuIdsFromEpcs(epcs, { passOnFailure: true }))[0]?.skuIds.product_id;
  const link = (id: number, product: number) =>
    company.host.sql(
      `INSERT INTO epc_relation (id, order_product_id, product_id) VALUES (${id}, 700005, ${product})`,
    );
  const before = await productId();
  const synchronisations = [
    () => AppStockInOrder.syncEpcRelation(),
    () => syncDataWithServer(),
    () => syncDataWithServerOfHost(),
  ];
  for (const method of ['syncEpcRelation', 'syncDataWithServer']) {
    company.host.answer('AppStockInOrder', method, async () => 'sync_success');
    company.host.answer('AppDataRepository', method, async () => 'sync_success');
  }
  let known = before;
  // The ids rise from 10000, so each new link is newer than those before it.
  for (const [at, synchronise] of synchronisations.entries()) {
    await link(10_000 + at, 20 + at);
    // Read before the host had brought the table up to date.
    const early = productId();
    expect(await early).toBe(known);
    await synchronise();
    known = String(20 + at);
    const asked = queries();
    // The first call asks again because the round has changed; the second finds the number read in
    // the current round.
    expect([await productId(), await productId()]).toEqual([known, known]);
    expect(queries()).toBe(asked + 1);
  }

  await syncDataWithServer();
  const answers: ((answer: unknown) => void)[] = [];
  company.host.answer('AppDataRepository', 'executeSql', () => new Promise(resolve => answers.push(resolve)));
  // The array is evaluated from left to right: the slow lookup starts in the old round, and the
  // synchronisation ends before `newer` asks in the next one.
  const [slow] = [productId(), await syncDataWithServer()];
  const newer = productId();
  const relation = (product_id: number) => ({
    success: true,
    rows: [
      { order_product_id: 700005, product_id, order_color_id: 2, color_id: 2, order_size_id: 1, size_id: 1 },
    ],
  });
  answers[1]?.(relation(31));
  expect(await newer).toBe('31');
  // This answer carries the older round, so 30 doesn't replace 31, and the slow caller reads 31
  // from the cache too.
  answers[0]?.(relation(30));
  expect(await slow).toBe('31');
});

test('a failed lookup leaves tags unknown, unless the caller wants to hear of it', async () => {
  // The cache has to be empty here, as a failure is swallowed when all the numbers asked for are
  // already known.
  company.host.answer('AppDataRepository', 'executeSql', () => ({ success: false }));
  const epcs = [epcOf(3, 2, 1, 1)];
  jest.useFakeTimers();
  /** What becomes of a look-up once it isn't asked again. */
  const outcomeOf = async (lookUp: Promise<unknown>) =>
    (await Promise.allSettled([lookUp, jest.advanceTimersByTimeAsync(5000)]))[0];
  expect(await outcomeOf(resolveEpcSkuIdsFromEpcs(epcs))).toMatchObject({ value: [{ skuIds: unknown }] });
  const refused = await outcomeOf(resolveEpcSkuIdsFromEpcs(epcs, { passOnFailure: true }));
  expect(refused.status).toBe('rejected');
  company.host.answer('AppDataRepository', 'executeSql', () => Promise.reject(new Error('Locked')));
  expect(await outcomeOf(resolveEpcSkuIdsFromEpcs(epcs))).toMatchObject({ value: [{ skuIds: unknown }] });
  expect(await outcomeOf(resolveEpcSkuIdsFromEpc(epcs[0] ?? ''))).toMatchObject({
    reason: new Error('Locked'),
  });
  jest.useRealTimers();
});
