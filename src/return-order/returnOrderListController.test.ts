/*
 * Runs the list controller against the sample company's server and compares what it shows with
 * what a newly opened list would load. The tests share that server and its orders, so they top up
 * the orders that earlier ones deleted and put its behaviour back afterwards. Delays and failures
 * are set on the list's path alone, which leaves deletions working.
 */
import { refreshBaseURL } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { createRandom } from '#standin/company/random';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { returnOrderStore } from '#standin/server/returnOrderActions';
import { createReturnOrderListController } from './returnOrderListController';
import { createReturnOrderListFilters } from './returnOrderListFilters';
import type { ReturnOrderListItem } from './returnOrderListItem';

const company = withSampleCompany();

beforeAll(() => {
  const { server, host, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  refreshBaseURL(server.apiUrl);
  setTestConfig({ login_user: { role_price: ['2', '7'] } });
  // Each deletion asks for it.
  host.answer('AppDataRepository', 'syncDataWithServer', async () => {});
});
// Without options the path answers normally again; otherwise the disconnect that ends one test
// would reach into the next.
afterEach(() => company.server.behave('/ReturnSaleOrder/index'));

const idsOf = (items: readonly ReturnOrderListItem[]) => items.map(({ id }) => id);

async function openedList() {
  const list = createReturnOrderListController();
  await list.loadReturnOrderList({ reset: true });
  // Functions, because the controller replaces its state with each change; a stored array would
  // stay at the old rows.
  return { list, items: () => list.current().items, ids: () => idsOf(list.current().items) };
}

/** What the server would list now, all at once. */
async function freshList() {
  const { list, ids } = await openedList();
  // Up to eight pages in all. Once the last page is in, further calls return without a request.
  for (let page = 2; page < 9; page += 1) await list.loadReturnOrderList();
  return { ids: ids(), state: list.current() };
}

test('after any deletions, changes and further pages the list is that of the server', async () => {
  // The same seed repeats the same steps, so a failing run can be replayed by passing its SEED.
  const random = createRandom(Number(process.env.SEED ?? 7));
  for (let round = 0; round < 4; round += 1) {
    const { list, items, ids } = await openedList();
    for (let step = 0; step < 14; step += 1) {
      const item = random.pick(items());
      const order = returnOrderStore.ordersOf(company.server).find(({ id }) => id === item.id);
      const change = random.integer(0, 3);
      if (change === 0 && order) {
        const other = random.pick(items());
        // Takes the date of a listed order, so the row has to move into a block that may already
        // be there. The document is replaced, not changed in place, because refilled orders share
        // theirs with the sample.
        order.document = { ...order.document, return_order_date: `${other.returnDate} 10:00:00` };
        await list.refreshReturnOrderListItem(item.id);
      } else if (change === 1) {
        list.dragged();
        await list.loadReturnOrderList();
      } else if (items().length > 8) await list.deleteReturnOrderListItem(item);
      // Checked after each step, since a row that moved between pages could otherwise be listed
      // twice for a while unnoticed.
      expect(new Set(ids()).size).toBe(ids().length);
    }
    // The last step may have been a deletion, which blocks loading more until a drag.
    list.dragged();
    for (let page = 0; page < 9; page += 1) await list.loadReturnOrderList();
    const fresh = await freshList();
    // Sorted, so this compares which orders are listed and not their sequence.
    expect([...ids()].sort()).toEqual([...fresh.ids].sort());
    expect(list.current().totals).toEqual(fresh.state.totals);
    refill();
  }
});

/**
 * Outside the function, so that ids stay unique across rounds and tests.
 */
let lastNumber = 1000;

/** New orders in place of those that were deleted. */
function refill(): void {
  const orders = returnOrderStore.ordersOf(company.server);
  const [sample] = orders;
  while (sample && orders.length < 60) {
    lastNumber += 1;
    orders.push({ ...sample, id: String(lastNumber), order_no: `TH${lastNumber}` });
  }
}

// Two pages give 40 rows, and 23 deletions leave 17. The refill then reads ceil(23 / 20) = 2 pages
// again, pages 1 and 2, and adds only the orders not yet listed; going straight on to page 3 would
// skip those that moved up.
test('a shortened list finds all orders that have moved up, however many were deleted', async () => {
  refill();
  const { list, items, ids } = await openedList();
  await list.loadReturnOrderList();
  for (const item of items().slice(0, 23)) await list.deleteReturnOrderListItem(item);
  // Until the user asks for more by a drag.
  await list.loadReturnOrderList();
  expect(items()).toHaveLength(17);
  list.dragged();
  for (let page = 0; page < 4; page += 1) await list.loadReturnOrderList();
  expect(ids()).toEqual((await freshList()).ids);
});

test('when all listed orders are deleted, the next ones take their place', async () => {
  refill();
  const { list, items, ids } = await openedList();
  // The loop runs over the rows as they were at its start. Deleting the last of them empties the
  // list, which loads the first page without a drag.
  for (const item of items()) await list.deleteReturnOrderListItem(item);
  expect(ids()).toHaveLength(20);
});

test('a deleted order leaves list and totals before the server has told the new figures', async () => {
  const { list, items } = await openedList();
  const before = list.current().totals;
  const [item] = items();
  if (!item) throw new Error('No orders');
  // Set after the list was opened, so the one delayed answer is that of the page read again after
  // the deletion.
  company.server.behave('/ReturnSaleOrder/index', { delay: 300, times: 1 });
  const removal = list.deleteReturnOrderListItem(item);
  // Confirmed twice, it is deleted once.
  await list.deleteReturnOrderListItem(item);
  // Half of the delay: the row must be gone and the totals deducted while the server's figures are
  // still on their way.
  await new Promise(resolve => setTimeout(resolve, 150));
  expect(idsOf(items())).not.toContain(item.id);
  expect(Number(list.current().totals?.quantity)).toBe(Number(before?.quantity) - Number(item.totalQuantity));
  const deducted = list.current().totals;
  await removal;
  // The server's figures have arrived by now and must match those deducted locally.
  expect(list.current().totals).toEqual(deducted);
});

test('a failed load tells of it only where the list would be wrong', async () => {
  const { list, items } = await openedList();
  const listed = items();
  company.server.behave('/ReturnSaleOrder/index', { status: 0, info: 'Closed for today' });
  // Same filters, so the rows still fit them and the failure stays silent.
  await list.loadReturnOrderList({ reset: true });
  expect(list.current()).toMatchObject({ items: listed, errorText: '', loading: undefined });
  // A new filters object: the rows on show belong to the former choice, so the error has to
  // appear.
  const filters = { ...createReturnOrderListFilters(), customer: { id: '4', value: 'Conti' } };
  await list.loadReturnOrderList({ reset: true, filters });
  expect(list.current().errorText).toBe('Closed for today');

  company.server.behave('/ReturnSaleOrder/index');
  // Loads with the filters whose load failed, as these were already taken over before the request.
  await list.retry();
  expect(list.current().errorText).toBe('');
  expect(new Set(items().map(({ customerName }) => customerName)).size).toBe(1);

  company.server.behave('/ReturnSaleOrder/index', { disconnect: 'before' });
  // Here the list is empty, which also makes the failure visible.
  const { list: other } = await openedList();
  expect(other.current().errorText).toBe(t('network_error_click_retry'));
});

test('after a failed refresh the list goes on where it stood', async () => {
  refill();
  const { list, items } = await openedList();
  await list.loadReturnOrderList();
  const listed = items();
  company.server.behave('/ReturnSaleOrder/index', { disconnect: 'before' });
  // A failed reset must leave the page counter alone, so that the next call asks for page 3 and
  // not for page 2 again.
  await list.loadReturnOrderList({ reset: true });
  company.server.behave('/ReturnSaleOrder/index');
  await list.loadReturnOrderList();
  expect(items().slice(0, listed.length)).toEqual(listed);
  expect(items().length).toBeGreaterThan(listed.length);
});

test('the latest load wins', async () => {
  const { list, items } = await openedList();
  company.server.behave('/ReturnSaleOrder/index', { delay: 200, times: 1 });
  // Not awaited: the reset below has to overtake it.
  const more = list.loadReturnOrderList();
  const filters = { ...createReturnOrderListFilters(), status: '2' };
  await list.loadReturnOrderList({ reset: true, filters });
  const found = items();
  await more;
  // Identity, not equality: the overtaken load may not even write the same rows again. Its promise
  // still resolves, since the controller catches the aborted request.
  expect(items()).toBe(found);
  expect(list.current().loading).toBeUndefined();
});
