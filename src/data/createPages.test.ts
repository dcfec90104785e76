/*
 * Checks createPages against a made-up server whose orders change while requests are under way.
 * Each read waits in a queue until the test delivers or loses its answer, so the test decides what
 * happens first. The random test mixes loads, deletions, changes and answers, then expects the
 * list to equal the server's orders. The tests after it trace single cases by hand: reloading,
 * retrying, headings, and an order that leaves the server's list.
 */
import { createRandom, type Random } from '#standin/company/random';
import { createPages, type PageRequest } from './createPages';

interface Order {
  id: number;
  day: number;
  text: string;
}
type Row = { heading: number; total: number } | Order;

const isHeading = (row: Row) => 'heading' in row;
const keyOf = (row: Row) => ('heading' in row ? `day-${row.heading}` : String(row.id));

/** As the production orders come: each page under its days, with the day's whole total. */
function underDays(orders: readonly Order[], all: readonly Order[]): Row[] {
  return orders.flatMap((order, at) => {
    // The first order of a page has no predecessor here, so it gets a heading even if its day
    // began on the page before. With ten orders to a page, 10 and 11 both fall on day 2, whose
    // heading comes twice under one key.
    if (orders[at - 1]?.day === order.day) return [order];
    return [{ heading: order.day, total: all.filter(({ day }) => day === order.day).length }, order];
  });
}

interface Waiting {
  request: PageRequest<string>;
  /** The server has seen the request; its answer is on the way. */
  answer?: { rows: readonly Row[]; hasMore: boolean };
  deliver: (answer: { rows: readonly Row[]; hasMore: boolean }) => void;
  lose: (failure: Error) => void;
}

function openList(hasHeadings: boolean, orderCount: number) {
  const server = { orders: [] as Order[], waiting: [] as Waiting[] };
  for (let id = 1; id <= orderCount; id += 1) {
    server.orders.push({ id, day: Math.ceil(id / 7), text: 'new' });
  }
  const rowsOf = (orders: readonly Order[]) => (hasHeadings ? underDays(orders, server.orders) : orders);
  const list = createPages<string, Row, unknown>('all', {
    read: request =>
      new Promise((deliver, lose) => {
        server.waiting.push({ request, deliver, lose });
      }),
    keyOf,
    isHeading,
    pageSize: 10,
  });

  const see = (waiting: Waiting) => {
    const { page, listRows } = waiting.request;
    const end = page * listRows;
    const orders = server.orders.slice(end - listRows, end);
    // The first look fixes the answer: what is deleted or changed afterwards is still in it as it
    // was, like a response already on its way.
    waiting.answer ??= { rows: rowsOf(orders), hasMore: end < server.orders.length };
    return waiting.answer;
  };
  const settle = async (waiting: Waiting, isLost = false) => {
    server.waiting.splice(server.waiting.indexOf(waiting), 1);
    if (isLost) waiting.lose(new Error('Network Error'));
    else waiting.deliver(see(waiting));
    // Lets the promise callbacks inside the list run, so that its new state, or a request that it
    // repeats, is there when the caller goes on.
    await new Promise(process.nextTick);
  };
  return {
    list,
    server,
    see,
    settle,
    async settleAll() {
      // Looks at the queue afresh each time, as an outdated load asks again once its answer has
      // come. Replaced loads are answered too, and the list has to ignore them.
      for (let [next] = server.waiting; next; [next] = server.waiting) await settle(next);
    },
    /** What a user would see who opened the list now. */
    wholeList: () => rowsOf(server.orders),
  };
}

/** Somebody scrolls, pulls, deletes and finishes orders, on a line that delays and loses answers. */
async function workAtRandom(
  { list, server, see, settle }: ReturnType<typeof openList>,
  { chance, pick, integer }: Random,
  isToldLate: boolean,
) {
  let untold: (() => void)[] = [];
  const tell = () => {
    for (const word of untold) word();
    untold = [];
  };
  void list.search();
  for (let step = 0; step < 60; step += 1) {
    const action = integer(0, 9);
    const order = server.orders.length > 0 && pick(server.orders);
    const isOrder = (row: Row) => order && keyOf(row) === String(order.id);
    if (action < 3) {
      tell();
      const load = chance(0.92) ? list.loadMore : pick([list.refresh, list.reload, () => list.search()]);
      void load();
    } else if (action === 3 && order) {
      server.orders = server.orders.filter(other => other !== order);
      untold.push(() => list.remove(row => isOrder(row) === true));
    } else if (action === 4 && order) {
      const changed = { ...order, text: `changed in step ${step}` };
      server.orders = server.orders.map(other => (other === order ? changed : other));
      untold.push(() => list.change(row => (isOrder(row) ? changed : row)));
    } else if (server.waiting.length > 0) {
      const waiting = pick(server.waiting);
      // Either the server merely sees the request, so that its answer can grow stale, or the
      // request ends, now and then in a failure.
      if (chance(0.4)) see(waiting);
      else await settle(waiting, chance(0.2));
    }
    // When told late, the list hears of a deletion just before the next load or at the very end,
    // so an answer from after the deletion can arrive before the word of it.
    if (!isToldLate) tell();
    const { rows } = list.current();
    if (new Set(rows.map(keyOf)).size < rows.length) throw new Error('A row is here twice');
  }
  tell();
}

/** Each order with the heading that it stands under. */
function placesOf(rows: readonly Row[]) {
  // Headings become a field of their orders and their totals drop out, since a total in the list
  // may date from before a deletion.
  let heading: number | undefined;
  return rows.flatMap(row => {
    if (!('heading' in row)) return { heading, ...row };
    heading = row.heading;
    return [];
  });
}

test.each([
  { hasHeadings: false, isToldLate: false },
  { hasHeadings: true, isToldLate: false },
  { hasHeadings: true, isToldLate: true },
])('at random, after deletions, changes, late and lost pages the list is the server’s: %j', async of => {
  for (let seed = 1; seed <= 400; seed += 1) {
    const opened = openList(of.hasHeadings, seed % 60);
    await workAtRandom(opened, createRandom(seed), of.isToldLate);
    const { list, settleAll, wholeList } = opened;
    await settleAll();
    while (list.current().hasMore) {
      void list.loadMore();
      await settleAll();
    }
    const rows = placesOf(list.current().rows);
    // An order that was missed until the word of the deletion came ends its day.
    if (of.isToldLate) rows.sort((one, other) => one.id - other.id);
    expect({ seed, rows }).toEqual({ seed, rows: placesOf(wholeList()) });
    expect(list.current()).toMatchObject({ isLoading: false, isRefreshing: false });
  }
});

test('all loaded pages are read again as one, and the next page follows them', async () => {
  const { list, server, settle, settleAll } = openList(false, 45);
  const asked = () => server.waiting.map(({ request: { page, listRows } }) => ({ page, listRows }));
  void list.search();
  await settleAll();
  void list.loadMore();
  await settleAll();
  void list.loadMore();
  // The page that is on its way counts, too.
  void list.reload();
  expect(server.waiting[0]?.request.signal.aborted).toBe(true);
  // Two pages are loaded and the third was asked for, so the reload takes 3 × 10 rows in one
  // request.
  expect(asked()[1]).toEqual({ page: 1, listRows: 30 });
  expect(list.current()).toMatchObject({ isRefreshing: true, isLoading: false });
  await settleAll();
  expect(list.current().rows).toHaveLength(30);

  void list.loadMore();
  expect(asked()).toEqual([{ page: 4, listRows: 10 }]);
  for (const lost of [...server.waiting]) await settle(lost, true);
  expect(list.current()).toMatchObject({ hasMore: true, isLoading: false, failure: expect.any(Error) });
  // The failure left the count of loaded pages at 3, so this asks for page 4 once more.
  void list.loadMore();
  expect(asked()).toEqual([{ page: 4, listRows: 10 }]);
  await settleAll();
  expect(list.current().rows).toHaveLength(40);
});

test('a heading keeps its place, takes the newest total and goes with its last row', async () => {
  const { list, server, settleAll } = openList(true, 16);
  void list.search();
  await settleAll();
  server.orders.push({ id: 17, day: 2, text: 'new' });
  // The sort is stable, so 17 lands between 14 and 15. The second page then begins within day 2
  // and brings its heading again, now with a total of 8.
  server.orders.sort((one, other) => one.day - other.day);
  void list.loadMore();
  await settleAll();
  const headings = () => list.current().rows.filter(isHeading);
  expect(headings()).toEqual([
    { heading: 1, total: 7 },
    { heading: 2, total: 8 },
    { heading: 3, total: 2 },
  ]);
  // Headings have no day field and aren't matched; this one goes because heading 3 now follows it
  // directly.
  list.remove(row => 'day' in row && row.day === 2);
  expect(headings()).toEqual([
    { heading: 1, total: 7 },
    { heading: 3, total: 2 },
  ]);
});

test('an order that is finished, and so leaves the server’s list, hides no other one', async () => {
  const { list, server, settleAll } = openList(false, 25);
  void list.search();
  await settleAll();
  server.orders = server.orders.filter(({ id }) => id !== 4);
  list.change(row => (keyOf(row) === '4' ? { id: 4, day: 1, text: 'finished' } : row));
  // With 4 gone from the server, order 11 has moved up to the first page and the second begins at
  // 12. The list therefore reads both pages; the second alone would leave 11 out.
  void list.loadMore();
  await settleAll();
  expect(list.current().rows.map(keyOf)).toEqual(Array.from({ length: 21 }, (_, at) => String(at + 1)));
});
