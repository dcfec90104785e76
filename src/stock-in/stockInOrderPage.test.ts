/*
 * Drives the stock-in page against the sample server and checks that what was entered is stored
 * exactly once. The long test takes hundreds of random steps: typing, reading tags, mapping
 * unknown goods, taking over stocked ones, and saving while answers get lost. A helper stands in
 * for the screen's handling of tags, with a session that resolves them in batches and a queue for
 * the panel's work; a save waits for both. Stored orders are compared during the walk, faults and
 * total stock after it. The short test covers a creation whose answer was lost.
 */
import type { AssociationProduct } from '#/import-association/associationRecords';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderItem } from '#/order/lines/OrderItem';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import { lineEpcs } from '#/rfid/orderEpcs';
import { createRfidBatchSession } from '#/rfid/rfidBatchSession';
import { epcsOfException } from '#/rfid/stockInRfidExceptions';
import { createRandom } from '#standin/company/random';
import { epcOf } from '#standin/company/tags';
import { withDocumentPhone } from '#standin/jest/documentPhone';
import { withSampleCompany } from '#standin/jest/host';
import { walkOrders } from '#standin/jest/orderWalk';
import type { StoredOrder } from '#standin/server/orderStore';
import { rowsOf } from '#standin/server/saleOrderStock';
import { stockInStore } from '#standin/server/stockInActions';
import { moveTags } from '#standin/server/tagPlaces';
import { rfidExceptionProducts, rfidExceptionsToImportedGroups } from './rfidExceptionGoods';
import { stockInOf, withStockIn } from './stockInModule';
import { stockInOrderConfig } from './stockInOrderConfig';
import { createStockInTags, rawEpcTags } from './stockInTags';

const company = withSampleCompany();
const { createDocumentPhone, meetSaveTrouble, endSaveTrouble } = withDocumentPhone(company, '/Instock');
const LOOKUP = '/App/getCrossInstockByEpc';
const CONFIRM = '/App/confirmCrossInstockByEpc';

/** All that the user entered or read, in the same words for both sides. */
function entered({ items, remark, ...draft }: OrderDraft) {
  // The goods are sorted, so the order of the lines plays no part in the comparison. Freight
  // becomes a number, which makes '5' and '5.00' equal.
  return {
    remark,
    freight: Number(stockInOf(draft).freightAmount),
    goods: items
      .map(({ productId, colorId, sizeId, quantity, price, epcTags = [] }) =>
        goodsText([productId, colorId, sizeId, quantity, price], epcTags),
      )
      .sort(),
  };
}

function stored({ document }: StoredOrder): ReturnType<typeof entered> {
  // The price goes through `Number` because '10.00' and 10 would differ once they are joined into
  // a text.
  return {
    remark: String(document.comments),
    freight: Number(document.delivery_fee),
    goods: rowsOf(document.detail)
      .map(({ product_id, color_id, size_id, quantity, price, epc_list }) =>
        goodsText([product_id, color_id, size_id, quantity, Number(price)], rowsOf(epc_list).map(String)),
      )
      .sort(),
  };
}

/**
 * Product 9, colour 3, size 1, 2 pieces at 10 with the tags B and A give `9/3/1/2/10 A,B`. The
 * copy keeps `sort` from reordering the draft's own tags.
 */
const goodsText = (goods: unknown[], epcs: readonly string[]) => `${goods.join('/')} ${[...epcs].sort()}`;
const ordersOf = (receiptNo: string) =>
  stockInStore.ordersOf(company.server).filter(({ document }) => document.container_no === receiptNo);
/**
 * A tag belongs in exactly one of three places: on a line, among the unlinked exceptions or among
 * those already in stock. If it appears twice in this list, it has been counted twice.
 */
const placesOf = ({ items, stockInRfidUnlinkedEpcs = [], stockInRfidInstockedEpcs = [] }: OrderDraft) => [
  ...lineEpcs(items),
  ...[...stockInRfidUnlinkedEpcs, ...stockInRfidInstockedEpcs].flatMap(epcsOfException),
];

test('whatever goes wrong, no goods are lost or counted twice, whether typed, read, mapped or taken over', async () => {
  // SEED selects another sequence of draws, and STEPS further down sets the length of the walk.
  const random = createRandom(Number(process.env.SEED ?? 11));
  const { chance, integer, pick, sample } = random;
  const { server } = company;
  const stockOf = () => Number(server.rows('SELECT SUM(quantity) AS pieces FROM storage')[0]?.pieces);
  const stockBefore = stockOf();
  const samples = stockInStore.ordersOf(server).length;
  /** From 900 on, goods that the company doesn't have yet. */
  const products = Array.from({ length: 24 }, (_, at) => (at < 6 ? 1 : 900) + at);
  // 24 products in 2 colours with 3 pieces each make 144 tags. The product ids are 1 to 6 and 906
  // to 923.
  const carton = products.flatMap(product =>
    [1, 2].flatMap(color => [1, 2, 3].map(piece => epcOf(product, color, 2, piece))),
  );
  // An earlier order puts the first 24 tags, products 1 to 4 in full, into stock. Reading them
  // later yields the exceptions that `takeOver` works on.
  const earlier = { id: '800', lock_version: '1', order_no: 'RK800', document: { epc: carton.slice(0, 24) } };
  moveTags(server, { controller: '/Instock', order: earlier }, undefined);
  // Counts the panel actions that were carried through, so that a walk which missed one of them
  // fails at the end.
  const met = { mapped: 0, takenOver: 0, subtracted: 0 };
  // Filled before each save and compared with an empty list after the walk, so a failure names the
  // tags concerned.
  const faults: unknown[] = [];
  const config = stockInOrderConfig;
  const ownPhone = createDocumentPhone(config);
  let reader: ReturnType<typeof readerOf> | undefined;

  /** The tags of the page that is open, as its screen treats them. */
  function readerOf(user: ReturnType<typeof ownPhone.open>) {
    // Each opened page gets tags and a session of its own. `rawEpcTags` resolves the batches and
    // `tags.merge` receives the results.
    const tags = createStockInTags();
    const seen = createRfidBatchSession(() => ({
      flushDelayMs: 3,
      resolveBatch: rawEpcTags,
      onResolved: tags.merge,
    }));
    let work = Promise.resolve();
    let isSaving = false;
    const follow = () => {
      const { mode, createDraftReady, loadStatus, getDraft, handleDraftChange } = user.see();
      // Tags are tied to the draft only when it is ready and no loading is under way. Otherwise
      // `follow` gets `undefined`, so that they don't go into a draft that is about to be
      // replaced.
      const isThere = createDraftReady && loadStatus.state === 'idle';
      tags.follow(isThere ? { mode, getDraft, onDraftChange: handleDraftChange } : undefined, seen);
    };
    user.page.subscribe(follow);
    // Called once by hand for the state that the page already has, without waiting for its next
    // change.
    follow();

    user.input.beforeSave = async () => {
      // The order matters: the flag stops new reads and panel work, then the work under way ends,
      // then the last batch is flushed. Only now can the draft be expected to hold what was read,
      // and tags that appear twice or were seen but have no place are real faults.
      isSaving = true;
      await work;
      await seen.flushAndWait();
      const places = placesOf(user.see().draft);
      const twice = places.filter((epc, at) => places.indexOf(epc) !== at);
      const lost = carton.filter(epc => seen.hasSeenEpc(epc) && !places.includes(epc));
      if (twice.length > 0 || lost.length > 0) faults.push({ twice, lost });
      // Lifts the block again. Reads and panel work that came in the meantime were dropped, not
      // put off.
      return () => {
        isSaving = false;
      };
    };
    /** Under the panel and during a switch nothing else happens to the tags. */
    const next = (step: () => Promise<unknown>): undefined => {
      if (isSaving) return;
      // The promise chain is a queue: a step starts when the one before it has settled. Rejections
      // are swallowed, since a step that fails would otherwise keep all later ones from running.
      work = work.then(step).then(
        () => {},
        () => {},
      );
    };
    const read = (epcs: readonly string[]): undefined => {
      if (isSaving) return;
      // While subtracting, only tags that the draft holds are let through; for the others there is
      // nothing to take away.
      for (const epc of epcs) if (!tags.reading().isSubtracting || tags.holds(epc)) seen.enqueue(epc);
    };
    /** The panel opens for tags that have just been read. */
    const readFor = (step: () => Promise<unknown>): undefined => {
      // The read comes before the queued step, and the flush inside that step has the new tags
      // resolved before the panel looks at the exceptions.
      read(sample(carton, integer(1, 9)));
      next(async () => {
        await seen.flushAndWait();
        await step();
      });
    };
    return {
      async end() {
        await work;
        await seen.flushAndWait();
      },
      read,
      subtract: (epcs: readonly string[]) =>
        next(async () => {
          // The first round switches subtracting on and reads the tags in that mode, the second
          // switches it off. Each begins with a flush, so that a batch read in one mode isn't
          // merged in the other.
          for (const isSubtracting of [true, false]) {
            await seen.flushAndWait();
            tags.changeReading({ isSubtracting });
            tags.forget(seen, { keepsHeld: !isSubtracting });
            if (isSubtracting) read(epcs);
          }
          met.subtracted += 1;
        }),
      map: () =>
        readFor(async () => {
          const unknown = rfidExceptionProducts(tags.draft()?.stockInRfidUnlinkedEpcs, true);
          if (unknown.length === 0) return;
          await tags.confirm(sample(unknown, integer(1, 3)).map(mapped), {});
          // Reached only when `confirm` has resolved; a rejected confirmation isn't counted.
          met.mapped += 1;
        }),
      takeOver: () =>
        readFor(async () => {
          const [group] = rfidExceptionsToImportedGroups(tags.draft()?.stockInRfidInstockedEpcs);
          const product = group && pick(group.products);
          if (!product) return;
          // About half the time a single colour is taken over instead of the whole product, so
          // that partial takeovers occur too.
          await tags.takeOver(
            [chance(0.5) ? product : { ...product, colors: [pick(product.colors)] }],
            false,
          );
          met.takenOver += 1;
        }),
    };
  }

  /** Some get the company's own product and colour; the server creates what is left open. */
  function mapped(product: AssociationProduct): AssociationProduct {
    // Several unknown products can draw the same own product, so mapped goods may meet on one
    // product.
    const linkedProductId = pick(['', '5', '6']);
    return {
      ...product,
      supplierId: '100001',
      purchaseUnitPrice: integer(1, 9),
      ...(linkedProductId !== '' && { linkedProductId, linkedProductNo: `own ${linkedProductId}` }),
      colors: product.colors.map(color => (chance(0.5) ? color : { ...color, linkedColorId: '3' })),
    };
  }

  function typedGoods(): OrderItem {
    // The random id keeps typed lines apart even if product, colour and size are the same.
    const id = `typed ${integer(0, 1e9)}`;
    const sku = { productId: '9', productNo: 'T', colorId: String(integer(1, 9)), sizeId: '1' };
    return { ...sku, ...priced(integer(1, 9)), id, price: 10, discount: 0, priceText: '', capability: 1 };
  }
  // The factor 10 is the price set in `typedGoods`; the two have to change together.
  const priced = (quantity: number) => ({ quantity, amount: quantity * 10 });
  const withItems = (draft: OrderDraft, items: readonly OrderItem[]) =>
    buildOrderSummaryPatch<OrderDraft>(config, items, draft);

  function edit(draft: OrderDraft): OrderDraftPatch {
    const { items } = draft;
    const place = integer(0, items.length - 1);
    // Reading and taking over are listed twice, which gives them more weight. Removing a line
    // doesn't empty the order: the last one is replaced with newly typed goods.
    const step = pick<() => OrderDraftPatch | undefined>([
      () => ({ remark: pick(['none', 'wet', 'one carton open']) }),
      () => withStockIn(draft, { freightAmount: String(integer(1, 90)) }),
      () => withItems(draft, [...items, typedGoods()]),
      () => withItems(draft, items.length > 1 ? items.filter((_, at) => at !== place) : [typedGoods()]),
      () => reader?.read(sample(carton, integer(1, 9))),
      () => reader?.read(sample(carton, integer(1, 30))),
      () => reader?.subtract(sample(carton, integer(1, 9))),
      () => reader?.map(),
      () => reader?.takeOver(),
      () => reader?.takeOver(),
    ]);
    // The tag steps return nothing, because their changes reach the draft later through
    // `handleDraftChange`; the walk gets an empty patch for them.
    return step() ?? {};
  }

  function meetTrouble(): void {
    meetSaveTrouble(random);
    // `undefined` lifts what an earlier round has set, as `endTrouble` does.
    server.behave(LOOKUP, chance(0.2) ? { status: 0, times: 1 } : undefined);
    // With 'after' the server has acted and just its answer is lost, so a repeated confirmation
    // meets goods that are already mapped.
    const isLost = { disconnect: pick(['before', 'after'] as const), times: 1 };
    server.behave(CONFIRM, chance(0.3) ? isLost : undefined);
  }

  const steps = Number(process.env.STEPS ?? 500);
  const phone = {
    ...ownPhone,
    // Gives each page that the walk opens its own reader; `edit` uses the latest one.
    open(...given: Parameters<typeof ownPhone.open>) {
      const user = ownPhone.open(...given);
      reader = readerOf(user);
      return user;
    },
  };
  const orders = await walkOrders(phone, random, steps, {
    begin: number => {
      const draft = config.createDefaultDraft();
      const head = {
        warehouseId: '1',
        receiptNo: `No ${number}`,
        freightAmount: '5',
        freightCurrencyId: '2',
      };
      return {
        logisticsId: '200001',
        logisticsName: 'DHL',
        ...withItems(draft, [typedGoods()]),
        ...withStockIn(draft, head),
      };
    },
    // The receipt number is also what `ordersOf` finds the order by on the server.
    isBegun: draft => Boolean(stockInOf(draft).receiptNo),
    edit,
    meetTrouble,
    endTrouble() {
      endSaveTrouble();
      server.behave(LOOKUP);
      server.behave(CONFIRM);
    },
    // The list must hold exactly one order: a lost one would leave it empty, a doubled one would
    // give two entries.
    expectStored: shown =>
      expect(ordersOf(stockInOf(shown).receiptNo ?? '').map(stored)).toEqual([entered(shown)]),
  });
  // Pending batches and panel work have to end before the phone does, or they could still change a
  // closed page.
  await reader?.end();
  phone.end();

  expect(faults).toEqual([]);
  // Fewer than two rather than exactly one, since an order may have been begun and not saved.
  for (let number = 1; number <= orders.begun; number += 1) {
    expect(ordersOf(`No ${number}`).length).toBeLessThan(2);
  }
  // Skips the sample company's own stock-ins by their number, which relies on new orders coming
  // after them.
  const cameIn = stockInStore
    .ordersOf(server)
    .slice(samples)
    .flatMap(({ document }) => rowsOf(document.detail))
    .reduce((sum, { quantity }) => sum + Number(quantity), 0);
  // The stock may grow only by the pieces on the new orders. A save that was repeated after a lost
  // answer and booked twice would show here.
  expect(stockOf()).toBe(stockBefore + cameIn);
  // Keeps an idle walk from passing: 500 steps need at least 17 saves, and each panel action must
  // have succeeded at least once.
  expect(orders.saved).toBeGreaterThan(steps / 30);
  expect(Math.min(...Object.values(met))).toBeGreaterThan(0);
}, 600_000);

test('a new order is told to the host as such, though its answer was lost and an update has stored it', async () => {
  const { host, server } = company;
  const phone = createDocumentPhone(stockInOrderConfig);
  const order = phone.open();
  await order.ready();
  const goods = { id: '1', productId: '9', productNo: 'T', quantity: 1, capability: 1 };
  const items = [{ ...goods, price: 10, discount: 0, priceText: '', amount: 10 }];
  const head = { warehouseId: '1', receiptNo: 'New', freightAmount: '5', freightCurrencyId: '2' };
  order.change({ items, logisticsId: '200001', ...withStockIn(order.see().draft, head) });
  // Clears the calls made while opening and filling in, so that only notices from the saves are
  // judged.
  host.calls.length = 0;
  // The server carries out the insert, but the answer is cut off: the page sees a failure although
  // the order exists.
  server.behave('/Instock/insert', { disconnect: 'after', times: 1 });
  expect(await order.save()).toBe(false);
  // The new remark makes the second save differ from what is stored. One single order with 'wet'
  // then proves that it was updated and not inserted again.
  order.change({ remark: 'wet' });
  expect(await order.save()).toBe(true);
  phone.end();

  expect(ordersOf('New').map(({ document }) => document.comments)).toEqual(['wet']);
  const notices = host.calls.filter(({ method }) => method === 'notifyChanged').flatMap(({ args }) => args);
  // The last request was an update, yet the host hears 'created', once, because it hasn't been
  // told of this order before.
  expect(notices).toEqual([{ action: 'created', orderId: ordersOf('New')[0]?.id }]);
});
