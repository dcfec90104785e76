/*
 * Checks how tags from suppliers are booked into a stock-in order, mostly by running the merge
 * against the server of a sample company. The tests share that server and a few tag codes, while
 * lines and merge index are built anew in each. Several cut off the tag lookup to show what works
 * without an answer, and it is put back after each test. The last two need no server: one joins
 * exception records, the other puts the index through random changes and compares it with a
 * freshly built one.
 */
import { Network } from '#/network/Network';
import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import type { OrderItem } from '#/order/lines/OrderItem';
import { collectOrderItemChanges } from '#/order/lines/orderItemChanges';
import { useAppStore } from '#/store/useAppStore';
import { fixedConfiguration } from '#standin/company/configuration';
import { createRandom } from '#standin/company/random';
import { epcOf } from '#standin/company/tags';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { moveTags } from '#standin/server/tagPlaces';
import type { RfidMergeTag } from './ResolvedRfidTag';
import { StockInRfidMergeIndex } from './StockInRfidMergeIndex';
import { mergeStockInRfidExceptions } from './stockInRfidExceptions';
import { mergeStockInRfidTagsToItems } from './stockInRfidMerge';

const company = withSampleCompany();
/**
 * The request that tells the goods of tags. With status 0 it is out of reach.
 */
const LOOKUP = '/App/getCrossInstockByEpc';
const PRODUCT = 10;

beforeAll(() => {
  const { server, baseQuery } = company;
  setTestConfig(fixedConfiguration({ serverUrl: server.url, sessionId: '', locale: 'en' }));
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  // The codes are declared further down, which works because this runs only after the whole module
  // has been evaluated. They belong to stock-in 70 before the first test begins.
  const order = { id: '70', lock_version: '1', order_no: 'RK70', document: { epc: elsewhere } };
  moveTags(server, { controller: '/Instock', order }, undefined);
});
// Without this, a test that cuts the lookup off would leave the following ones without answers.
afterEach(() => company.server.behave(LOOKUP));

/**
 * The third number is the size and the last tells pieces apart: two pieces of size 2 and one of
 * size 3.
 */
const goods = [epcOf(PRODUCT, 1, 2, 1), epcOf(PRODUCT, 1, 2, 2), epcOf(PRODUCT, 1, 3, 1)];
const elsewhere = [epcOf(PRODUCT, 1, 2, 8), epcOf(PRODUCT, 1, 2, 9)];
/** The company doesn't have these goods yet. */
const unlinked = [epcOf(900, 1, 2, 1), epcOf(900, 1, 2, 2)];

/**
 * The goods are left blank, so a merge has to learn them from the server or from the line that
 * holds the tag.
 */
function tag(epc: string, quantityDelta: number): RfidMergeTag {
  return { epc, quantityDelta, orderIds: {}, skuIds: { product_id: '', color_id: '', size_id: '' } };
}
const add = (epcs: readonly string[]) => epcs.map(epc => tag(epc, 1));
const takeOff = (epcs: readonly string[]) => epcs.map(epc => tag(epc, -1));
const piecesOf = (items: readonly OrderItem[]) => items.map(({ sizeId, quantity }) => [sizeId, quantity]);

/**
 * Hands out the index together with its lines, so that a test can go on merging with what the
 * index knows already.
 */
async function orderWith(epcs: readonly string[]) {
  const mergeIndex = new StockInRfidMergeIndex();
  const { items } = await mergeStockInRfidTagsToItems({ items: [], tags: add(epcs), mergeIndex });
  return { items, mergeIndex };
}

test('a supplier’s tags become lines at the supplier’s price and currency, and are asked about once', async () => {
  // Six reads of three tags make three pieces, as a code counts once within a read too.
  const { items, mergeIndex } = await orderWith([...goods, ...goods]);
  expect(piecesOf(items)).toEqual([
    ['2', 2],
    ['3', 1],
  ]);
  const [line] = items;
  expect(line).toMatchObject({
    productId: '10',
    orderProductNo: expect.stringMatching(/^S/),
    supplierName: expect.stringMatching(/./),
    currencyId: expect.stringMatching(/^[12]$/),
    currencySymbol: expect.stringMatching(/[€￥]/),
    epcTags: goods.slice(0, 2),
  });
  expect(line?.price).toBeGreaterThan(0);
  // Compared loosely because the product of prices may carry a rounding error.
  expect(line?.amount).toBeCloseTo(2 * Number(line?.price));

  // From here a question to the server would make the merge fail, so its success shows that known
  // tags aren't asked about.
  company.server.behave(LOOKUP, { status: 0 });
  // Readers may tell only the beginning of a code.
  const again = await mergeStockInRfidTagsToItems({
    items,
    tags: add([...goods, goods[0]?.slice(0, 23) ?? '']),
    mergeIndex,
  });
  // The same array, not just equal lines: nothing may look changed to the order when nothing was
  // counted.
  expect(again.items).toBe(items);
  expect(again.itemChanges).toEqual({
    before: items,
    after: items,
    changed: new Map(),
    structureChanged: false,
  });
});

test('a tag’s price stays in the currency that it came in, whatever the supplier’s other lines are in', async () => {
  const { items: own } = await orderWith(goods.slice(0, 1));
  const pesos = { currencyId: '9', currencyName: 'MXN', currencySymbol: 'Mex$' };
  // The tag lists are emptied, or the tag would count as known and be skipped before its price
  // matters.
  const items = own.map(line => ({ ...line, ...pesos, price: 20, epcTags: [] }));
  const { items: both } = await mergeStockInRfidTagsToItems({ items, tags: add(goods.slice(0, 1)) });
  const { price, currencyId, currencyName, currencySymbol } = own[0] as OrderItem;
  // Matching an array also checks its length, so the tag must have made a second line instead of
  // joining the one in pesos.
  expect(both).toMatchObject([
    { price: 20, ...pesos },
    { price, currencyId, currencyName, currencySymbol },
  ]);
});

test('tags without a supplier join what comes from the product’s own', async () => {
  // Taken before the spy replaces it, so that the spy can still pass the request on and alter only
  // the answer.
  const { post } = Network.session;
  const asked = jest.spyOn(Network.session, 'post').mockImplementation(async (path, request) => {
    const answer = await post(path, request);
    const rows = answer.body?.mapped_detail as Record<string, unknown>[];
    const mapped_detail = rows.map(({ factory_id: _, factory_name: __, ...row }) => row);
    return { ...answer, body: { ...answer.body, mapped_detail } };
  });
  const { items, mergeIndex } = await orderWith(goods.slice(0, 1));
  // The first tag is on its line already, so only the other two are counted: one joins size 2, one
  // opens size 3.
  const { items: both } = await mergeStockInRfidTagsToItems({ items, tags: add(goods), mergeIndex });
  asked.mockRestore();
  expect(piecesOf(both)).toEqual([
    ['2', 2],
    ['3', 1],
  ]);
  // The spy is gone by now, so this order is built from answers that do name the supplier. Both
  // ways have to lead to equal lines.
  expect(both).toEqual((await orderWith(goods)).items);
});

test('tags of unknown goods, and those of other stock-ins, are told apart', async () => {
  const read = (currentInstockId?: string) =>
    mergeStockInRfidTagsToItems({ items: [], tags: add([...unlinked, ...elsewhere]), currentInstockId });
  // Neither kind makes a line. The tags are reported instead, two codes to a record, as they share
  // their goods.
  expect(await read()).toMatchObject({
    items: [],
    unlinkedEpcs: [{ epcList: unlinked, quantity: 2, orderProductNo: 'S700900' }],
    instockedEpcs: [{ epcList: elsewhere, instockId: '70', instockNo: 'RK70', operatorName: 'Anna Conti' }],
  });
  // Now the order being edited is the one that holds these tags, so they are counted as its own
  // two pieces of size 2.
  const own = await read('70');
  expect(piecesOf(own.items)).toEqual([['2', 2]]);
  expect(own.instockedEpcs).toEqual([]);
});

test('a piece is taken off by its tag, even when the server is out of reach; the last takes the line along', async () => {
  const { items, mergeIndex } = await orderWith(goods);
  company.server.behave(LOOKUP, { status: 0 });
  // Takes off the second and third tag: size 2 goes from two pieces to one, and size 3 loses its
  // only piece and with it the line.
  const takenOff = await mergeStockInRfidTagsToItems({ items, tags: takeOff(goods.slice(1)), mergeIndex });
  expect(piecesOf(takenOff.items)).toEqual([['2', 1]]);
  expect(takenOff.items[0]?.epcTags).toEqual(goods.slice(0, 1));
  expect(takenOff.itemChanges.structureChanged).toBe(true);
  // Two of these tags are new and need an answer. The merge must fail, since dropping them
  // silently would lose them.
  await expect(
    mergeStockInRfidTagsToItems({ items: takenOff.items, tags: add(goods), mergeIndex }),
  ).rejects.toThrow(t('rfid_inbound_detail_process_failed'));
});

test('what the user changes while the server answers is kept', async () => {
  const { items, mergeIndex } = await orderWith(goods.slice(0, 1));
  let current = items;
  const merging = mergeStockInRfidTagsToItems({
    items,
    tags: add(goods),
    mergeIndex,
    getItems: () => current,
  });
  // The merge is waiting for its answer by now. It reads the lines again afterwards and adds one
  // piece to the 5 set here, which makes 6.
  current = items.map(line => ({ ...line, quantity: 5 }));
  expect(piecesOf((await merging).items)).toEqual([
    ['2', 6],
    ['3', 1],
  ]);
});

test('reports of the same goods become one, but not those of two suppliers, prices or orders', () => {
  const report = (epc: string, changes: Partial<StockInRfidException> = {}): StockInRfidException => ({
    epcList: [epc],
    quantity: 1,
    orderProductId: '7',
    supplierId: '5',
    price: 10,
    ...changes,
  });
  // The first three share their goods, and e1 and E1 are one code, which leaves two pieces.
  // Another supplier, price or order makes a key of its own. The last record has neither goods nor
  // codes, so it has no key and is dropped.
  const merged = mergeStockInRfidExceptions(
    [report('e1')],
    [
      report('E1'),
      report('E2'),
      report('E3', { supplierId: '6' }),
      report('E4', { price: 11 }),
      report('E5', { instockId: '70' }),
      { epcList: [], quantity: 3 },
    ],
  );
  expect(merged.map(({ epcList, quantity }) => [epcList, quantity])).toEqual([
    [['E1', 'E2'], 2],
    [['E3'], 1],
    [['E4'], 1],
    [['E5'], 1],
  ]);
});

test('after any changes the index knows what one that is built anew knows', () => {
  // A fixed seed, so that a failure comes back on the next run.
  const random = createRandom(7);
  const index = new StockInRfidMergeIndex();
  // Counting in base 3 gives short codes of which some begin others, such as E1, E10 and E100, so
  // matching by beginnings is put to the test.
  const codes = Array.from({ length: 40 }, (_, at) => `E${at.toString(3)}`);
  // Few values to pick from, so lines often share goods. A blank size makes a line that no piece
  // can be taken off by tag.
  const line = (id: string): OrderItem => ({
    id,
    productId: String(random.integer(1, 4)),
    colorId: '1',
    sizeId: random.pick(['', '1', '2']),
    supplierId: random.pick(['', '5', '6']),
    ...(random.chance(0.5) && { currencyId: '1', currencyName: 'CNY', currencySymbol: '￥' }),
    priceText: '',
    price: random.integer(1, 2),
    discount: 0,
    quantity: 1,
    amount: 0,
    epcTags: random.sample(codes, random.integer(0, 3)),
  });
  index.sync(
    Array.from({ length: 6 }, (_, at) => line(`line ${at}`)),
    '5',
  );
  for (let round = 0; round < 300; round += 1) {
    const places = [...index.items.keys()];
    // At most two places a round, in rising order, as the replacements below are given in the same
    // order.
    const affected = random
      .sample(places, Math.min(places.length, random.integer(0, 2)))
      .sort((a, b) => a - b);
    // About four in five lines only get other tags, the rest also new goods under the old id.
    const merged = affected.map(at => {
      const former = index.items[at] as OrderItem;
      return random.chance(0.8) ? { ...former, epcTags: random.sample(codes, 2) } : line(former.id);
    });
    // One line more than the places given is a new one. Its id may be one that another line has.
    if (index.items.length < 10) merged.push(line(`line ${random.integer(0, 9)}`));
    const { before, after, changed, structureChanged } = index.apply(affected, merged);
    expect(index.items).toBe(after);
    for (const own of after) if (changed.has(own.id)) expect(after).toContain(changed.get(own.id));
    // The order takes over what the index tells of its lines, in place of comparing them all.
    const compared = collectOrderItemChanges(before, after);
    // The index may report a changed structure where comparing finds none, but not the reverse.
    expect(structureChanged || !compared.structureChanged).toBe(true);
    // Naming too many changed lines is allowed while the structure changes, missing one isn't.
    // Otherwise both must agree exactly.
    expect([...changed.keys()]).toEqual(expect.arrayContaining([...compared.changed.keys()]));
    if (!structureChanged) expect(changed).toEqual(compared.changed);

    const anew = new StockInRfidMergeIndex();
    anew.sync(after, '5');
    const found = (deductible: boolean) => codes.map(code => index.findEpc(code, deductible)?.position ?? -1);
    // The plain way to the same answer: the first line with a tag that begins the code or is begun
    // by it, for deductions only among lines with a size.
    const expected = (deductible: boolean) =>
      codes.map(code =>
        after.findIndex(
          ({ epcTags = [], sizeId }) =>
            (!deductible || sizeId !== '') &&
            epcTags.some(epc => epc.startsWith(code) || code.startsWith(epc)),
        ),
      );
    expect([found(false), found(true)]).toEqual([expected(false), expected(true)]);
    expect(new Set(index.pendingCurrencies([]).keys())).toEqual(new Set(anew.pendingCurrencies([]).keys()));
    const taken = takeOff(codes);
    // No prices are given, so the places must come from the tags that the lines hold.
    expect(index.affectedPositions(taken, new Map())).toEqual(anew.affectedPositions(taken, new Map()));
  }
});
