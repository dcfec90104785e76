/*
 * Runs the merging of tags into a return order against the sample server, from the tag texts
 * through goods lookup and price request to the finished lines. One setup places the tags: four
 * are sold, one of these then comes back, and one is never sold. The tests share that state and
 * don't change it; those that alter the answer to the price request have it reset afterwards. Most
 * go through read, which resolves tags, merges them and gives back the next draft, so that
 * readings can be chained.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import { useAppStore } from '#/store/useAppStore';
import { fixedConfiguration } from '#standin/company/configuration';
import { epcOf } from '#standin/company/tags';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { moveTags } from '#standin/server/tagPlaces';
import { resolveEpcSkuIdsFromEpcs } from './epcSkuResolver';
import {
  mergeAcceptedReturnOrderRfidExceptions,
  mergeReturnOrderRfidTags,
  releaseDeletedReturnOrderRfidEpcsPatch,
} from './returnOrderRfidMerge';

const company = withSampleCompany();
const PRICES = '/App/getPriceByProductIds';
const PRODUCT = 10;

beforeAll(() => {
  const { server, baseQuery } = company;
  setTestConfig(fixedConfiguration({ serverUrl: server.url, sessionId: '', locale: 'en' }));
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
});
// Runs also after a failed test, so a planted refusal can't spoil the next one.
afterEach(() => company.server.behave(PRICES));

const tag = (color: number, size: number, piece: number) => epcOf(PRODUCT, color, size, piece);
/**
 * Two pieces of colour 1, size 2 and one of size 3, which makes two lines with the quantities 2
 * and 1.
 */
const sold = [tag(1, 2, 1), tag(1, 2, 2), tag(1, 3, 1)];
const returned = tag(2, 2, 1);
const unsold = tag(2, 3, 1);

beforeAll(() => {
  const line = (color_id: string, size_id: string) => ({
    product_id: String(PRODUCT),
    color_id,
    size_id,
    price: '7.5',
  });
  const order = (id: string, epc: string[]) => ({
    id,
    lock_version: '1',
    order_no: `N${id}`,
    document: { epc, detail: [line('1', '2'), line('1', '3'), line('2', '2')] },
  });
  // The sale comes first and takes all four tags; the return then takes one of them, which is why
  // that tag is reported with the number N901.
  moveTags(company.server, { controller: '/SaleOrder', order: order('900', [...sold, returned]) }, undefined);
  moveTags(company.server, { controller: '/ReturnSaleOrder', order: order('901', [returned]) }, undefined);
});

function newOrder(changes: Partial<OrderDraft> = {}): OrderDraft {
  return {
    ...createBasicOrderDraft({ documentKind: 'return-order' }),
    customerId: '1',
    currencyId: '2',
    ...changes,
  };
}

/**
 * The draft given back holds the merged lines, tags and exceptions, as the order would after the
 * patch. Pass it to the next call to test a second reading.
 */
async function read(
  draft: OrderDraft,
  epcs: string[],
  more: { onlySold?: boolean; getDraft?: () => OrderDraft } = {},
) {
  const tags = await resolveEpcSkuIdsFromEpcs(epcs);
  const merged = await mergeReturnOrderRfidTags({ draft, tags, ...more });
  const { items, rfidCurrentEpcs, rfidExceptions } = merged;
  return { merged, draft: { ...draft, items, rfidCurrentEpcs, rfidExceptions } };
}

const figures = ({ items }: { items: readonly OrderItem[] }) =>
  items.map(({ colorId, sizeId, quantity, price }) => [colorId, sizeId, quantity, price]);

test('what was sold comes back once, at its price; what came back already waits for the user', async () => {
  const all = [...sold, returned, unsold, 'unknown'];
  // The batch holds each tag twice, yet each may count only once. 'unknown' appears in none of the
  // results, not even among the rejected.
  const first = await read(newOrder(), [...all, ...all]);
  expect(figures(first.draft)).toEqual([
    ['1', '2', 2, 7.5],
    ['1', '3', 1, 7.5],
  ]);
  expect(first.draft.items[0]).toMatchObject({ is_use: '2', amount: 15, epcTags: sold.slice(0, 2) });
  expect(first.merged).toMatchObject({
    rfidCurrentEpcs: sold,
    rejectedEpcs: [returned, unsold],
    returnedEpcs: [returned],
    rfidExceptions: [{ epc: returned, saleOrderNo: 'N901', colorId: '2', salePrice: 7.5 }],
  });

  // Reading everything again must change nothing: the counted tags add no second piece, and the
  // waiting one is asked about again but stays a single exception.
  const again = await read(first.draft, all);
  expect(again.draft).toEqual(first.draft);

  // With onlySold the returned tag is still rejected, but it is neither held for the user nor
  // listed as returned.
  const onlySold = await read(newOrder(), all, { onlySold: true });
  expect(onlySold.merged).toMatchObject({
    rfidExceptions: [],
    returnedEpcs: [],
    rejectedEpcs: [returned, unsold],
  });
});

test('a returned tag that the user lets in counts, and doesn’t wait again when it is read again', async () => {
  const { draft } = await read(newOrder(), [returned]);
  const exceptions = draft.rfidExceptions ?? [];
  const accepted = await mergeAcceptedReturnOrderRfidExceptions({ draft, exceptions });
  expect(accepted).toMatchObject({ rfidCurrentEpcs: [returned], rfidExceptions: [] });
  // Today's price, not that of the sale.
  expect(accepted.items).toMatchObject([{ colorId: '2', sizeId: '2', quantity: 1 }]);
  // The order has no line of colour 2, size 2, so the price is asked for anew instead of keeping
  // the 7.5 of the sale.
  expect(accepted.items[0]?.price).toBeGreaterThan(7.5);
  // The server still lists the tag as returned. It isn't held again because rfidCurrentEpcs has it
  // by now.
  const again = await read({ ...draft, ...accepted }, [returned]);
  expect(again.merged).toMatchObject({ rfidExceptions: [], returnedEpcs: [], items: accepted.items });
});

test('a failure tells why, and leaves the order alone', async () => {
  const { draft } = await read(newOrder(), [returned]);
  const exceptions = draft.rfidExceptions ?? [];
  company.server.behave(PRICES, { status: 0, info: 'Closed for today' });
  // The server's own text must arrive as the error's message, since that is what the user is
  // shown.
  await expect(read(draft, sold)).rejects.toThrow('Closed for today');
  await expect(mergeAcceptedReturnOrderRfidExceptions({ draft, exceptions })).rejects.toThrow(
    'Closed for today',
  );
  // The server has to answer again here: this case is about a successful answer that has no price
  // for the product, which fails with the general text.
  company.server.behave(PRICES);
  const gone = exceptions.map(exception => ({ ...exception, productId: '999999' }));
  await expect(mergeAcceptedReturnOrderRfidExceptions({ draft, exceptions: gone })).rejects.toThrow(
    t('request_failed'),
  );
});

test('what the user changes while the server answers is kept', async () => {
  const { draft } = await read(newOrder(), sold.slice(0, 1));
  let current = draft;
  const getDraft = jest.fn(() => current);
  const reading = read(draft, sold.slice(1), { getDraft });
  // This runs as soon as read reaches its first await, before the merge asks for the draft. The
  // piece is therefore added to the 5 just typed and gives 6, not to the 1 that the merge was
  // started with.
  current = { ...draft, items: draft.items.map(line => ({ ...line, quantity: 5 })) };
  expect(figures((await reading).draft)).toEqual([
    ['1', '2', 6, 7.5],
    ['1', '3', 1, 7.5],
  ]);
});

test('a piece joins the block that stands highest, and takes price and discount of its product', async () => {
  const line = (id: string, changes: Partial<OrderItem>): OrderItem => ({
    id,
    productId: String(PRODUCT),
    colorId: '1',
    sizeId: '2',
    warehouseId: '2',
    priceText: '',
    price: 10,
    discount: 5,
    quantity: 1,
    amount: 9.5,
    productRemark: '',
    ...changes,
  });
  // Line b has the same colour and size but another is_use than the block on top, so it must stay
  // untouched, its amount included. Line c is in that block and takes both pieces: 2 + 2 = 4, and
  // 4 × 10 less 5% is 38.
  const items = [
    line('a', { colorId: '9', is_use: '1' }),
    line('b', { is_use: '2', price: 12, discount: 0 }),
    line('c', { is_use: '1', quantity: 2, amount: 19 }),
  ];
  const { draft } = await read(newOrder({ items }), sold);
  expect(
    draft.items.map(({ quantity, price, discount, amount }) => [quantity, price, discount, amount]),
  ).toEqual([
    [1, 10, 5, 9.5],
    [1, 12, 0, 9.5],
    [4, 10, 5, 38],
    [1, 10, 5, 9.5],
  ]);
  // Size 3 had no line, so one is added with price 10, discount 5 and the warehouse of the others,
  // not with the 7.5 of the sale.
  expect(draft.items[3]).toMatchObject({ sizeId: '3', warehouseId: '2' });

  // With its first tag, a line that never had a remark joins that of the second: their block is the highest now.
  const { productRemark: _, ...typed } = line('a', { sizeId: '3' });
  const remarked = [typed, line('b', { productRemark: 'Torn' }), line('c', {})];
  // Reversed, the size 3 tag comes first and raises line a to 2. Both size 2 tags then join b, 1 +
  // 2 = 3, and c keeps its 1.
  const joined = await read(newOrder({ items: remarked }), [...sold].reverse());
  expect(joined.draft.items.map(({ quantity }) => quantity)).toEqual([2, 3, 1]);
  // Without the size 3 tag nothing joins a, and the same two pieces go to c instead of b.
  const apart = await read(newOrder({ items: remarked }), sold.slice(0, 2));
  expect(apart.draft.items.map(({ quantity }) => quantity)).toEqual([1, 1, 3]);
});

test('a deleted line frees its tags, but for those that another line shares', () => {
  const line = (id: string, epcTags: string[]) => ({ id, epcTags }) as OrderItem;
  const items = [line('a', ['E1', 'E2']), line('b', ['E2', 'E3'])];
  const draft = newOrder({ items, rfidOriginalEpcs: ['E1'], rfidCurrentEpcs: ['E1', 'E2', 'E3'] });
  // E2 is also on line b, so only E1 is freed. The original tags stay complete although E1 is one
  // of them.
  expect(releaseDeletedReturnOrderRfidEpcsPatch(items.slice(0, 1), draft, { reason: 'delete' })).toEqual({
    rfidOriginalEpcs: ['E1'],
    rfidCurrentEpcs: ['E2', 'E3'],
  });
  // Clearing doesn't look at the lines: it empties the current tags and also the exceptions, which
  // a deletion leaves out of its patch.
  expect(releaseDeletedReturnOrderRfidEpcsPatch(items, draft, { reason: 'clear' })).toEqual({
    rfidOriginalEpcs: ['E1'],
    rfidCurrentEpcs: [],
    rfidExceptions: [],
  });
});

test('a line’s amount is exact', async () => {
  const goods = { id: 'a', productId: String(PRODUCT), colorId: '1', sizeId: '2', warehouseId: '2' };
  const items = [{ ...goods, priceText: '', price: 1.15, discount: 30, quantity: 6, amount: 4.83 }];
  const { draft } = await read(newOrder({ items }), sold.slice(0, 1));
  // 7 × 1.15 is 8.05, and 30% off leaves 5.635. The comparison has no tolerance, so a rounding
  // error of binary fractions would fail it, as would rounding to cents.
  expect(draft.items).toMatchObject([{ quantity: 7, amount: 5.635 }]);
});
