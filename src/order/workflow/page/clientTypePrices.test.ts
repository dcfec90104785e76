/*
 * Runs the price comparison against the sample company's database. The open helper plays the
 * page's part: it holds the draft, calls refresh, writes the returned lines back and passes the
 * resulting order to the next call. Query counts on the wrapped runner show when prices come from
 * memory instead of the database.
 */
import { executeSqlWithContext } from '#/bridge/appChannels';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import { withSampleCompany } from '#standin/jest/host';
import { type ComparedOrder, createClientTypePrices } from './clientTypePrices';

withSampleCompany();
/**
 * Queries really run, but through a mock, so that calls can be counted and a single one made to
 * fail.
 */
const database = jest.fn((sql: string, params?: Record<string, unknown> | null) =>
  executeSqlWithContext({ sql, bindings: params ?? null }),
);
beforeEach(() => database.mockClear());

const line = (id: string, price: number, fields: Partial<OrderItem> = {}): OrderItem => ({
  ...{ id, productId: id, price, priceText: '', discount: 0, quantity: 1, amount: price },
  ...fields,
});

/** An order that its page keeps compared. */
function open(first: Partial<ComparedOrder>, items: OrderItem[]) {
  // One instance for each opened order, since it remembers the last order and the prices read
  // between calls.
  const prices = createClientTypePrices();
  let draft: OrderDraft = { ...createBasicOrderDraft(), customerId: '1', items };
  let order: ComparedOrder = {
    mode: 'create',
    scope: { clientTypeId: '1', currencyId: '2' },
    isPreserved: false,
    ...first,
    draft,
  };
  const compare = async () => {
    // Undefined means nothing to write, and the draft keeps its lines. The order is updated
    // afterwards, so the next call sees these lines as the former ones.
    const lines = await prices.refresh(order, database, () => draft);
    if (lines) draft = { ...draft, items: lines };
    order = { ...order, draft };
    return draft.items.map(({ clientTypePrice, compareResult }) => [clientTypePrice, compareResult]);
  };
  return {
    compare,
    // Draft fields and the rest of the order change together before a single comparison, as when a
    // new customer brings a new scope.
    change(patch: Partial<OrderDraft>, further: Partial<ComparedOrder> = {}) {
      draft = { ...draft, ...patch };
      order = { ...order, ...further, draft };
      return compare();
    },
    lines: () => draft.items,
  };
}

async function priceOf(productId: string, clientType = '1'): Promise<number> {
  const sql =
    'SELECT price FROM product_price_extend WHERE type=2 AND client_type=:clientType AND currency_id=2 AND product_id=:productId';
  const rows = normalizeSqlRows(await database(sql, { clientType, productId }));
  // The query for the expected price must not count among those of the code under test.
  database.mockClear();
  return Number(rows[0]?.price);
}

test('the lines of a new order follow its customer, and each product is read once', async () => {
  const [retail, wholesale] = [await priceOf('10'), await priceOf('10', '2')];
  // Two lines share product 10: one lies above the customer's price ('1'), the other equals it
  // ('').
  const order = open({}, [line('10', retail + 1), line('10b', retail, { productId: '10' })]);
  expect(await order.compare()).toEqual([
    [retail, '1'],
    [retail, ''],
  ]);
  const [before] = order.lines();
  await order.change({ remark: 'x' });
  // A change elsewhere in the draft must leave the very same line object, not just an equal one.
  expect(order.lines()[0]).toBe(before);
  // The replaced line is compared again, now below the price ('2'), yet without a second query.
  expect(await order.change({ items: [line('10', retail - 1)] })).toEqual([[retail, '2']]);
  expect(database).toHaveBeenCalledTimes(1);

  const customer = { scope: { clientTypeId: '2', currencyId: '2' } };
  const compared = await order.change({ customerId: '2' }, customer);
  expect(compared[0]?.[0]).toBe(wholesale);
  // Without a customer nothing is compared, and the lines keep their last results.
  expect(await order.change({ customerId: '' }, customer)).toEqual(compared);
});

test('a loaded order says what it said until a price changes', async () => {
  const known = line('10', 5, { clientTypePrice: 4, compareResult: '1' });
  const other = line('11', 5, { clientTypePrice: 6, compareResult: '2' });
  const order = open({ mode: 'edit' }, [known, other]);
  await order.compare();
  expect(order.lines()).toEqual([known, other]);
  // The price falls from 5 to 3, below the 4 that the line itself carries, so '1' turns into '2'.
  // That carried price is also why no query is needed.
  expect(await order.change({ items: [{ ...known, price: 3 }, other] })).toEqual([
    [4, '2'],
    [6, '2'],
  ]);
  expect(database).not.toHaveBeenCalled();
});

test('what could not be read is asked for again with the next change', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const retail = await priceOf('10');
  const order = open({}, [line('10', retail)]);
  // Only the next query fails; the one after it reaches the database again.
  database.mockRejectedValueOnce(new Error('busy'));
  expect(await order.compare()).toEqual([[undefined, undefined]]);
  // The remark has nothing to do with prices: the line is compared because it was still waiting
  // from the failed attempt.
  expect(await order.change({ remark: 'x' })).toEqual([[retail, '']]);
});

test('many products are read in several statements', async () => {
  // One more than the 400 products that fit into a statement, hence two queries.
  const items = Array.from({ length: 401 }, (_, at) => line(String(at + 1), 5));
  await open({}, items).compare();
  expect(database).toHaveBeenCalledTimes(2);
});
