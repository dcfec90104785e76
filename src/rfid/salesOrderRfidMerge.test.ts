/*
 * Checks how tags that are read change the lines of a sales order, and which tags have to wait or
 * are released. The tests build drafts with newOrder and line, and most send codes through read,
 * which resolves them to goods and merges them into the draft. They share one company server, on
 * which a tag is sold before the first test, so that tag is never free in the tests that follow.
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
import { applyNewRfidProductPricing } from './newRfidItems';
import {
  acceptedSalesOrderRfidExceptionPatch,
  attachSalesOrderEpcsToItems,
  mergeAcceptedSalesOrderRfidExceptions,
  mergeSalesOrderRfidTags,
  releaseDeletedSalesOrderRfidEpcsPatch,
} from './salesOrderRfidMerge';

const company = withSampleCompany();
const PRICES = '/App/getPriceByProductIds';
/**
 * Product 10, colour 1 and size 2 are the goods of line below, so these tags fit its lines and
 * differ only in the piece.
 */
const [a, b, c] = [1, 2, 3].map(piece => epcOf(10, 1, 2, piece)) as [string, string, string];
const sold = epcOf(10, 1, 2, 9);

beforeAll(() => {
  const { server, baseQuery } = company;
  setTestConfig(fixedConfiguration({ serverUrl: server.url, sessionId: '', locale: 'en' }));
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  // This makes the tag a sold one for the company, and XS900 is the order number that its
  // exception must show later.
  const order = { id: '900', lock_version: '1', order_no: 'XS900', document: { epc: [sold] } };
  moveTags(server, { controller: '/SaleOrder', order }, undefined);
});
afterEach(() => company.server.behave(PRICES));

const newOrder = (changes: Partial<OrderDraft> = {}): OrderDraft => ({
  ...createBasicOrderDraft(),
  customerId: '1',
  currencyId: '2',
  ...changes,
});

/** Black, size S. */
const line = (id: string, changes: Partial<OrderItem> = {}): OrderItem => ({
  id,
  productId: '10',
  colorId: '1',
  sizeId: '2',
  warehouseId: '1',
  price: 99,
  priceText: '',
  discount: 10,
  quantity: 2,
  amount: 178.2,
  ...changes,
});

/**
 * The merge answers with changed fields only, so they are laid over the draft that was passed in.
 * A quantityDelta of -1 takes the tags off. Negative quantities are allowed because lines for
 * returned pieces would otherwise leave the order.
 */
async function read(draft: OrderDraft, epcs: string[], quantityDelta = 1, getDraft?: () => OrderDraft) {
  const tags = (await resolveEpcSkuIdsFromEpcs(epcs)).map(tag => ({ ...tag, quantityDelta }));
  const merged = await mergeSalesOrderRfidTags({ draft, tags, getDraft, allowNegativeQuantity: true });
  return { ...draft, ...merged };
}

const figures = ({ items }: Pick<OrderDraft, 'items'>) =>
  items.map(({ id, quantity, price, discount, amount, epcTags }) => [
    id,
    quantity,
    price,
    discount,
    amount,
    epcTags,
  ]);

test('a tag joins the first line of its goods, and begins one that costs what the product costs here', async () => {
  const other = line('other', { colorId: '2' });
  const returned = line('returned', { quantity: -1 });
  const draft = newOrder({ items: [other, returned, line('first'), line('second')] });
  // The same code in lower case is no further piece: three codes add two to the 2 of the first
  // line, and 4 × 99 less 10% is 356.4.
  const merged = await read(draft, [a, a.toLowerCase(), b]);
  // Lines that take no tag must stay the very same objects, hence toBe and not toEqual.
  expect(merged.items[0]).toBe(other);
  expect(merged.items[1]).toBe(returned);
  expect(figures(merged)[2]).toEqual(['first', 4, 99, 10, 356.4, [a, b]]);
  expect(merged.items[3]).toBe(draft.items[3]);

  const begun = await read(newOrder({ items: [other] }), [a]);
  // The name is joined from supplier, product, colour and size, with 0 for the unknown supplier.
  // Price 99 and discount 10 match the other colour's line, and 99 less 10% is 89.1.
  expect(figures(begun)[1]).toEqual(['0#10#1#2', 1, 99, 10, 89.1, [a]]);
  expect(begun.items[1]).toMatchObject({
    productNo: 'N26010',
    colorName: 'Black',
    sizeName: 'S',
    warehouseId: '1',
  });

  // An empty order has no line to follow, yet the new one still needs a price and a warehouse.
  const [first] = (await read(newOrder(), [a])).items;
  expect(first?.price).toBeGreaterThan(0);
  expect(first?.warehouseName).toBe('Prato');
});

test('a tag taken off leaves every line that held it, and others change nothing', async () => {
  const shared = { epcTags: [a, b] };
  const draft = newOrder({
    items: [line('one', shared), line('two', shared)],
    rfidOriginalEpcs: [a, b],
    rfidCurrentEpcs: [a, b],
  });
  // Tag a is current, so both lines lose it, but only one piece goes: 2 and 2 become 2 and 1. Tag
  // c isn't current and is passed over.
  const merged = await read(draft, [a, c, sold], -1);
  expect(merged.items.map(({ quantity }) => quantity).sort()).toEqual([1, 2]);
  expect(merged.items.map(({ epcTags }) => epcTags)).toEqual([[b], [b]]);
  expect(merged.rfidCurrentEpcs).toEqual([b]);
  expect(merged.rfidExceptions?.map(({ epc }) => epc)).toEqual([sold]);

  // With one piece on each line, the two tags empty both, and lines without pieces leave the
  // order.
  const items = ['one', 'two'].map(id => line(id, { ...shared, quantity: 1 }));
  expect((await read({ ...draft, items }, [a, b], -1)).items).toEqual([]);
});

test('a line that a tag begins never takes the name of one that the user made a return of', async () => {
  // A line with a negative quantity takes no tag, so a new line is needed although its usual name
  // is in use; the next free name ends in -2.
  const draft = newOrder({ items: [line('0#10#1#2', { quantity: -1 })] });
  const merged = await read(draft, [a]);
  expect(merged.items.map(({ id, quantity }) => [id, quantity])).toEqual([
    ['0#10#1#2', -1],
    ['0#10#1#2-2', 1],
  ]);
});

test('a sold tag waits until the user lets it in, unless this order sold it', async () => {
  const waiting = await read(newOrder(), [sold, a]);
  const [exception] = waiting.rfidExceptions ?? [];
  if (!exception) throw new Error('Nothing waits');
  expect(exception).toMatchObject({ epc: sold, saleOrderNo: 'XS900', productId: '10' });
  expect(waiting.rfidCurrentEpcs).toEqual([a]);

  // It could stand on no line.
  expect(acceptedSalesOrderRfidExceptionPatch(waiting, { ...exception, sizeId: '' })).toEqual({});
  // Letting a tag in takes two steps, and the merge has to be given the draft that already holds
  // the acceptance. The exception is passed twice to show that it counts once: 1 + 1 = 2.
  const letIn = { ...waiting, ...acceptedSalesOrderRfidExceptionPatch(waiting, exception) };
  const merged = {
    ...letIn,
    ...(await mergeAcceptedSalesOrderRfidExceptions({ draft: letIn, exceptions: [exception, exception] })),
  };
  expect(merged.items).toMatchObject([{ quantity: 2, epcTags: [a, sold] }]);
  expect(merged.rfidExceptions).toEqual([]);
  expect((await read(merged, [sold])).items).toEqual(merged.items);

  // The tag is among the order's original ones, so it goes straight onto a line, and the exception
  // that was waiting for it is cleared.
  const own = await read(
    newOrder({ rfidOriginalEpcs: [sold], rfidCurrentEpcs: [], rfidExceptions: [exception] }),
    [sold],
  );
  expect(own.items).toMatchObject([{ quantity: 1, epcTags: [sold] }]);
  expect(own.rfidExceptions).toEqual([]);
});

test('what the user changes while the server answers is kept, and a failed answer changes nothing', async () => {
  let current = newOrder({ items: [line('first')] });
  const merging = read(current, [a], 1, () => current);
  // Gives the read a turn of the event loop, so that the change below comes while it is under way.
  // The merge must then count on the newer draft: 7 + 1 = 8, not 3.
  await new Promise(setImmediate);
  current = { ...current, items: [line('first', { quantity: 7 })] };
  expect((await merging).items).toMatchObject([{ quantity: 8 }]);

  company.server.behave(PRICES, { status: 0, info: 'Closed' });
  await expect(read(current, [b])).rejects.toThrow(t('network_error_check_and_retry'));
});

test('loaded lines of the same goods share their tags, and a deleted one releases none that others hold', async () => {
  const items = await attachSalesOrderEpcsToItems(
    [line('one'), line('two'), line('red', { colorId: '2' })],
    [a, b],
  );
  expect(items.map(({ epcTags }) => epcTags)).toEqual([[a, b], [a, b], undefined]);
  const draft = newOrder({ items, rfidCurrentEpcs: [a, b, c], rfidAcceptedSoldEpcs: [b] });
  // Deleting only the first line releases nothing, since the second still holds both tags. Once
  // both are gone, a and b are released, b from the accepted ones too, while c stays because no
  // deleted line held it.
  expect(releaseDeletedSalesOrderRfidEpcsPatch(items.slice(0, 1), draft)).toEqual({});
  expect(releaseDeletedSalesOrderRfidEpcsPatch(items.slice(0, 2), draft)).toEqual({
    rfidCurrentEpcs: [c],
    rfidAcceptedSoldEpcs: [],
  });
});

// Two lines of three at 10 without discount decide the first case. With one line each at 10 and 12
// there is no majority: the sales order then follows the later line, the return order the first.
test.each([
  ['sales-order', [10, 10, 12], [5, 0, 0], [10, 0]],
  ['sales-order', [10, 12], [5, 0], [12, 0]],
  ['return-order', [10, 12], [5, 0], [10, 5]],
] as const)(
  'a new line of a %s takes the price and discount of most others',
  (orderType, prices, discounts, expected) => {
    const others = prices.map((price, at) => line(`${at}`, { price, discount: discounts[at] }));
    // Its own price of 50 and discount of 10 have to give way to those of the other lines.
    const added = line('new', { sizeId: '3', price: 50 });
    const priced = applyNewRfidProductPricing(others, [...others, added], { orderType, clientDiscount: '' });
    const { price, discount } = priced[priced.length - 1] as OrderItem;
    expect([price, discount]).toEqual(expected);
  },
);

test('tags that the phone doesn’t know are on no line, and an order whose tags it can’t look up isn’t edited', async () => {
  const [strange, asked] = [1, 2].map(piece => epcOf(990, 1, 2, piece)) as [string, string];
  const lines = [line('one')];
  expect(await attachSalesOrderEpcsToItems(lines, [strange, 'E200'])).toEqual(lines);

  jest.spyOn(console, 'error').mockImplementation();
  // Unlike the unknown tags above, a failed query must reject: lines handed back without tags
  // would look as if the order had none.
  company.host.answer('AppDataRepository', 'executeSql', () => ({ success: false }));
  await expect(attachSalesOrderEpcsToItems(lines, [asked])).rejects.toThrow(t('Data error'));
});
