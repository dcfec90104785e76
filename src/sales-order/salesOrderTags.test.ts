/*
 * Plays random deeds on a new sales order, with the sample company's server and a simulated reader
 * but no screen. A tag that is read goes from the device session to the batch session, which hands
 * it on resolved to `tags.merge`, and that writes to the page's draft. Each change of the page
 * leads back to `follow`, which compares the draft with the one before and releases tags whose
 * lines are gone. Whatever fails on the way, each tag must end up counted once or waiting for a
 * decision.
 */
import { salesOrderRfidExceptionsToImportedGroups } from '#/import-association/soldTagGroups';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { createOrderPage } from '#/order/workflow/createOrderPage';
import { createHolder } from '#/order/workflow/page/holder';
import { deleteOrderLines } from '#/order/workflow/page/orderPageEdits';
import { createRfidBatchSession } from '#/rfid/rfidBatchSession';
import { createRfidDeviceSession, type RfidReaderView } from '#/rfid/rfidDeviceSession';
import { releaseDeletedSalesOrderRfidEpcsPatch } from '#/rfid/salesOrderRfidMerge';
import { useAppStore } from '#/store/useAppStore';
import { fixedConfiguration } from '#standin/company/configuration';
import { createRandom } from '#standin/company/random';
import { epcOf } from '#standin/company/tags';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { moveTags } from '#standin/server/tagPlaces';
import { salesOrderConfig } from './salesOrderConfig';
import { createSalesOrderTags } from './salesOrderTags';

const company = withSampleCompany();
const PRICES = '/App/getPriceByProductIds';

const pause = (duration: number) => new Promise(resolve => setTimeout(resolve, duration));

beforeAll(() => {
  const { server, baseQuery } = company;
  setTestConfig(fixedConfiguration({ serverUrl: server.url, sessionId: '', locale: 'en' }));
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
});
beforeEach(() => {
  // Failed requests are part of the test and would otherwise fill the console.
  for (const method of ['error', 'warn', 'debug'] as const) jest.spyOn(console, method).mockImplementation();
});
afterEach(() => {
  // The server is shared by the whole file, so trouble that is still pending must not outlast the
  // test.
  company.server.behave(PRICES);
  jest.restoreAllMocks();
});

/** Tags that another order has sold. */
function sell(epcs: readonly string[]): void {
  const order = { id: '900', lock_version: '1', order_no: 'XS900', document: { epc: epcs } };
  moveTags(company.server, { controller: '/SaleOrder', order }, undefined);
}

/** A new order on a terminal, without its screen. */
async function openOrder() {
  const { rfid } = company.host;
  rfid.connect();
  const page = createOrderPage(
    { config: salesOrderConfig },
    {
      storage: { getItem: async () => null, setItem: async () => {}, removeItem: async () => {} },
      goBack() {},
      settleFields: async () => {},
    },
  );
  const { getDraft, handleDraftChange: onDraftChange } = page.read();
  const tags = createSalesOrderTags();
  const failed = jest.fn();
  // With five tags to a batch, a read of nine is split, and other deeds can fall between its
  // parts.
  const seen = createRfidBatchSession(() => ({
    batchSize: 5,
    flushDelayMs: 2,
    onResolved: tags.merge,
    onError: failed,
  }));
  let view: RfidReaderView | undefined;
  let isCovered = false;
  // The options are a function, so the reader finds the present value of `isCovered`. The window
  // of 0 leaves it to `seen` to hold back tags that were read before.
  const reader = createRfidDeviceSession({
    options: () => ({ suspended: isCovered, dedupeWindowMs: 0, onTag: ({ epc }) => seen.enqueue(epc) }),
    bridgeContext: () => undefined,
    show: next => {
      view = next;
    },
  });
  // As after a drawing.
  const follow = () => tags.follow({ mode: page.read().mode, getDraft, onDraftChange }, seen);
  // `follow` may change the draft itself. Put off like this, it doesn't run inside the very change
  // that called for it.
  page.subscribe(() => setImmediate(follow));
  page.open();
  // Tells the tags which order they belong to. Until then `merge` has no order and drops what it
  // gets, so this comes before the reader is set up.
  follow();
  const stopReader = reader.setUp();
  const lines = {
    config: salesOrderConfig,
    getDraft,
    onDraftChange,
    buildDeleteSelectedItemsPatch: releaseDeletedSalesOrderRfidEpcsPatch,
    entry: createHolder<never>(),
  };
  return {
    draft: getDraft,
    onDraftChange,
    tags,
    seen,
    rfid,
    failed,
    // Without any lines the slice is empty, and nothing is deleted.
    removeLine: (at: number) => deleteOrderLines(lines, getDraft().items.slice(at, at + 1)),
    // Takes just the first product of the first group, so other sold tags may go on waiting.
    accept: () => {
      const [group] = salesOrderRfidExceptionsToImportedGroups(getDraft().rfidExceptions ?? []);
      return tags.accept(group?.products.slice(0, 1) ?? [], async () => {});
    },
    cover(value: boolean) {
      // Set before the reader is told, because its options look at this flag.
      isCovered = value;
      tags.setCovered(value);
      reader.suspensionChanged(value);
    },
    async scan() {
      // Starting may fail, for instance while the order is covered; the next step simply tries
      // again.
      if (!view?.scanning) await reader.actions.start().catch(() => {});
    },
    async settled() {
      await seen.flushAndWait();
      // Leaves time for the `follow` that the last change has put off.
      await pause(5);
    },
    close() {
      stopReader();
      seen.reset();
      page.close();
    },
  };
}

/** Of each tag the pieces that are counted for it, and whether it waits for a decision. */
function tagsOf({ items, rfidCurrentEpcs = [], rfidExceptions = [] }: OrderDraft) {
  // Sorted, because only which tags there are matters and not the order in which they came.
  return {
    counted: [...rfidCurrentEpcs].sort(),
    onLines: items.flatMap(({ epcTags = [] }) => epcTags).sort(),
    pieces: items.reduce((sum, { quantity }) => sum + quantity, 0),
    waiting: rfidExceptions.map(({ epc }) => normalizedEpc(epc)).sort(),
  };
}

test('whatever is read, removed, covered and broken: one piece for each tag', async () => {
  // Three colours in two sizes make six goods, and four pieces of each make 24 tags. Every fifth
  // is sold beforehand, at 0, 5, 10, 15 and 20, which makes five.
  const goods = [1, 2, 3].flatMap(color => [2, 3].map(size => [10, color, size] as const));
  const all = goods.flatMap(sku => [1, 2, 3, 4].map(piece => epcOf(...sku, piece))).sort();
  const sold = all.filter((_, at) => at % 5 === 0);
  sell(sold);
  // The same seed gives the same choices, though the timing may still differ. It stands on both
  // sides of the comparisons below, so that a failure names its run. `SEEDS` sets how many runs
  // there are.
  for (let seed = 1; seed <= Number(process.env.SEEDS ?? 12); seed += 1) {
    const { chance, integer, pick, sample } = createRandom(seed);
    const order = await openOrder();
    let isCovered = false;
    const deeds = {
      read: () => order.rfid.read(...sample(all, integer(1, 9))),
      removeLine: () => order.removeLine(integer(0, Math.max(0, order.draft().items.length - 1))),
      // Not waited for, so that later deeds fall into the middle of it.
      accept: () => void order.accept().catch(() => {}),
      remark: () => order.onDraftChange({ remark: `${integer(1, 1000)}` }),
      deduct: () => order.tags.switchDeduction(chance(0.3), order.seen),
      cover() {
        isCovered = !isCovered;
        order.cover(isCovered);
      },
      // Strikes a single request for prices, which is delayed or fails.
      trouble: () =>
        company.server.behave(PRICES, {
          times: 1,
          ...pick([{ delay: 15 }, { status: 0 }, { disconnect: 'before' as const }]),
        }),
      reconnect() {
        order.rfid.disconnect();
        order.rfid.connect();
      },
    };
    // Eight deeds and four repeats make twelve names: reading stands there four times and removing
    // a line twice, so that lines keep coming and going.
    const names = [...Object.keys(deeds), 'read', 'read', 'read', 'removeLine'] as (keyof typeof deeds)[];
    for (let step = 0; step < 60; step += 1) {
      void order.scan();
      await deeds[pick(names)]();
      // Tags are passed on after 2 ms, so the next deed comes sometimes before that and sometimes
      // after.
      await pause(integer(0, 8));
    }
    // Trouble and cover have to end before the wait, or the last batches could not reach the
    // order.
    company.server.behave(PRICES);
    order.cover(false);
    await order.settled();
    const { counted, onLines, pieces, waiting } = tagsOf(order.draft());
    // The set leaves out repeats: a tag that was counted twice makes the pieces outnumber it.
    expect({ seed, onLines, pieces }).toEqual({ seed, onLines: counted, pieces: new Set(counted).size });
    expect(waiting.filter(epc => counted.includes(epc))).toEqual([]);

    // What failed, was dropped or taken off can be read again.
    if (order.draft().rfidDeductionEnabled) order.tags.switchDeduction(false, order.seen);
    await order.scan();
    // Tags that are still known as seen are held back, so only those that were released count
    // anew.
    order.rfid.read(...all);
    await order.settled();
    const end = tagsOf(order.draft());
    expect({ seed, tags: [...end.counted, ...end.waiting].sort() }).toEqual({ seed, tags: all });
    expect(end.onLines).toEqual(end.counted);
    // Nothing but sold tags may wait, though some of the five may have been accepted by now.
    expect(sold).toEqual(expect.arrayContaining(end.waiting));
    order.close();
  }
}, 60_000);
