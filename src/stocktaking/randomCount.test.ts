/*
 * Plays random stocktaking counts over a bad connection and checks what stays behind on the sample
 * server. Each run's seed draws the shelves, the lost look-ups and the order of the steps, while a
 * subscription keeps the groups last shown and gathers contradictions in a list of faults. A save
 * compares those groups with the server's stock; a last full count must then match the shelves
 * piece by piece. Leaving the screen comes last, because the lock records can be judged once the
 * connection has gone quiet.
 */
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { createRandom, type Random } from '#standin/company/random';
import { epcOf } from '#standin/company/tags';
import { callServerOf, playBadConnection } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import { openStocktaking, STOCKTAKING_WAREHOUSE } from '#standin/jest/openStocktaking';
import {
  COLLEAGUES_PRODUCTS,
  countElsewhere,
  lockRecords,
  stockOf,
} from '#standin/server/stocktakingActions';
import type { StocktakingProductGroup } from './StocktakingProductGroup';

const company = withSampleCompany();
callServerOf(company);
// The pauses and repeated attempts run on real timers, so a run needs far more than Jest's usual
// five seconds.
jest.setTimeout(60_000);

const OWN_PRODUCTS = ['1', '2', '3', '4'];
const [COLLEAGUES_PRODUCT = ''] = COLLEAGUES_PRODUCTS;
/**
 * Product '1': it is among the own products, yet `countElsewhere` switches it during the run, so
 * it may end up locked by somebody else.
 */
const [SHARED_PRODUCT = ''] = OWN_PRODUCTS;

const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time));

/** What stands on the shelves: the tags of each colour and size. */
function fillShelves(random: Random) {
  // Five products in two sizes make ten shelves, each in one random colour. The piece number
  // starts at 1 and tells apart the tags of one shelf.
  return [...OWN_PRODUCTS, COLLEAGUES_PRODUCT].flatMap(product_id =>
    [1, 2].map(size => {
      const color = random.integer(1, 4);
      const tags = Array.from({ length: random.integer(1, 6) }, (_, piece) =>
        epcOf(Number(product_id), color, size, piece + 1),
      );
      return { product_id, color_id: String(color), size_id: String(size), tags };
    }),
  );
}

/** The phone's look-ups take their time, and fail sometimes while the connection is bad. */
function playBadLookUps(random: Random, isBad: () => boolean): void {
  const repository = company.host.modules.AppDataRepository as Record<
    'executeSql',
    (...query: unknown[]) => unknown
  >;
  // Taken before the spy is set, since the replacement would otherwise call itself.
  const { executeSql } = repository;
  jest.spyOn(repository, 'executeSql').mockImplementation(async (...query) => {
    // Drawn before the pause, so a look-up that began while the connection was bad can still fail
    // after it has recovered. A lost one answers with `success: false` and doesn't throw.
    const isLost = isBad() && random.chance(0.2);
    await pause(random.integer(0, 5));
    return isLost ? { success: false } : executeSql(...query);
  });
}

function ownGoods(groups: readonly StocktakingProductGroup[]) {
  // Groups locked by somebody else are left out: their stock isn't this count's to set.
  return groups
    .filter(({ isLockedByOther }) => !isLockedByOther)
    .flatMap(({ skus }) => skus)
    .map(({ productId, colorId, sizeId, afterQuantity }) => ({
      goods: {
        product_id: productId,
        color_id: colorId,
        size_id: sizeId,
        warehouse_id: STOCKTAKING_WAREHOUSE.id,
      },
      afterQuantity,
    }));
}

/** Products whose last lock or unlock the phone thinks has failed. */
async function productsInDoubt(): Promise<Set<string>> {
  const { calls, results } = (httpClient.post as jest.Mock).mock;
  const failed = new Set<string>();
  // Jest keeps calls and results at the same index, so `results[at]` is the answer to this very
  // call. Any status but 1 puts each product of the comma-separated list in doubt.
  for (const [at, [path, body]] of calls.entries()) {
    if (path !== '/App/appProductLock') continue;
    const answer = await results[at]?.value;
    if (answer?.status !== 1) for (const id of body.product_id.split(',')) failed.add(id);
  }
  return failed;
}

test.each(Array.from({ length: 12 }, (_, at) => at + 1))(
  'each piece on the shelves is in the stock once, and the products are free again (run %i)',
  async seed => {
    const { host, server } = company;
    const random = createRandom(seed);
    const connection = playBadConnection(random);
    let isBad = true;
    const shelves = fillShelves(random);
    const tags = shelves.flatMap(shelf => shelf.tags);
    playBadLookUps(random, () => isBad);
    const screen = await openStocktaking(company);
    const { count } = screen;

    /** What the screen showed last before it was emptied. */
    let shown: readonly StocktakingProductGroup[] = [];
    const faults: unknown[] = [];
    // Runs at each change of the count. An empty state doesn't overwrite `shown`, so a save can
    // still be checked after the screen has been cleared. A tag that stands in two places makes
    // the set smaller than the list.
    count.subscribe(() => {
      const { groups } = count.current();
      if (groups.length > 0) shown = groups;
      const counted = groups.flatMap(({ skus }) => skus.flatMap(({ epcs }) => epcs));
      if (new Set(counted).size < counted.length) faults.push(counted);
    });

    // Reading stands here three times, which makes it 3 of 11 picks. Steps that return nothing
    // aren't waited for, so a clearing, for instance, overlaps with whatever is picked next.
    const steps = [
      () => count.toggleScanFromButton(),
      () => screen.pressTrigger(),
      () => void host.rfid.read(...random.sample(tags, random.integer(1, 12))),
      () => void host.rfid.read(...random.sample(tags, random.integer(1, 12))),
      () => void host.rfid.read(...random.sample(tags, random.integer(1, 12))),
      () => count.selectFilterProduct(random.pick(OWN_PRODUCTS), ''),
      () => count.clearFilter(),
      () => random.chance(0.3) && void count.clearStocktaking(),
      () => server.behave('/App/appProductLock', { delay: random.integer(0, 30) }),
      () => countElsewhere(server, SHARED_PRODUCT, random.chance(0.5)),
      () => pause(random.integer(0, 60)),
    ];

    async function save(): Promise<boolean> {
      // Without this, the success message of an earlier save could pass for that of this one.
      useAppStore.getState().actions.hideToast();
      const { filter } = count.current();
      // Five tags are read right before saving, so the save has to take in reads that are still
      // being looked up. Those that were heard and pass the filter must appear in `shown`.
      const read = random.sample(tags, 5);
      const heard = host.rfid.read(...read);
      const counting = read.filter((tag, at) => heard[at] && (!filter || productOf(tag) === filter.id));
      await count.saveStocktaking();
      if (useAppStore.getState().ui.toast?.message !== t('stocktaking_save_success')) return false;
      const counted = shown.flatMap(({ skus }) => skus.flatMap(({ epcs }) => epcs));
      const missing = counting.filter(tag => !counted.includes(tag));
      if (missing.length > 0) faults.push({ missing });
      for (const { goods, afterQuantity } of ownGoods(shown)) {
        const stock = stockOf(server, goods);
        if (stock !== afterQuantity) faults.push({ goods, afterQuantity, stock });
      }
      return true;
    }
    const productOf = (tag: string) => shelves.find(shelf => shelf.tags.includes(tag))?.product_id;

    // Each attempt plays 15 steps and saves; whether that save succeeded doesn't matter here.
    // Attempt 4 is the one that reports success.
    await connection.insist(async attempt => {
      for (let step = 0; step < 15; step += 1) await random.pick(steps)();
      await save();
      return attempt === 4;
    });

    // From here on the look-ups succeed, the shared product is no longer counted elsewhere and no
    // filter holds tags back, so reading every tag has to give a complete count.
    isBad = false;
    countElsewhere(server, SHARED_PRODUCT, false);
    if (count.current().filter) count.clearFilter();
    if (random.chance(0.5)) void count.clearStocktaking();
    if (!screen.isScanning()) await count.toggleScanFromButton();
    expect(screen.isScanning()).toBe(true);
    host.rfid.read(...tags);
    expect(await save()).toBe(true);
    expect(faults).toEqual([]);
    const others = shown.filter(({ isLockedByOther }) => isLockedByOther).map(({ productId }) => productId);
    // `others` may be empty or hold either of these two products, but no further one.
    expect([COLLEAGUES_PRODUCT, SHARED_PRODUCT]).toEqual(expect.arrayContaining(others));
    // A shelf with 4 tags must end with a stock of 4, however often its tags were read and saved
    // before.
    for (const { tags: pieces, ...goods } of shelves) {
      if (others.includes(goods.product_id)) continue;
      const place = { ...goods, warehouse_id: STOCKTAKING_WAREHOUSE.id };
      expect({ ...goods, stock: stockOf(server, place) }).toEqual({ ...goods, stock: pieces.length });
    }

    // Starts a new count, so that leaving may meet locks and look-ups still under way.
    await count.toggleScanFromButton();
    host.rfid.read(...random.sample(tags, 10));
    await pause(random.integer(0, 60));
    const leave = async () => {
      let hasLeft = false;
      await count.leave(() => {
        hasLeft = true;
      });
      return hasLeft;
    };
    // Half of the runs must leave at the first try; the others repeat it, with failing look-ups up
    // to attempt 4.
    if (random.chance(0.5)) expect(await leave()).toBe(true);
    else
      await connection.insist(attempt => {
        isBad = attempt < 5;
        return leave();
      });
    await screen.close();
    // Unlocks may still be travelling after the screen has closed; reading the records sooner
    // would report them as kept.
    await connection.untilQuiet();
    const inDoubt = await productsInDoubt();
    const kept = lockRecords(server).filter(({ user_id }) => user_id === '7');
    expect(kept.filter(({ product_id }) => !inDoubt.has(product_id))).toEqual([]);
  },
);
