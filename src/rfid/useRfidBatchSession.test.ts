/*
 * Checks the session that collects tags into batches, looks them up and hands them to the order.
 * Fake timers make the moment of each batch exact, and the screen below notes arrivals and
 * failures. The first tests each fix one rule: repeats, timing, draining, reset and what waiting
 * callers hear. The last one mixes all of these at random and compares the session with a simple
 * count of its own.
 */
import { renderHook } from '@testing-library/react-native';
import { createRandom } from '#standin/company/random';
import type { ResolvedRfidTag } from './ResolvedRfidTag';
import type { RfidBatchSessionOptions } from './rfidBatchSession';
import { useRfidBatchSession } from './useRfidBatchSession';

const tagOf = (epc: string): ResolvedRfidTag => ({
  epc,
  orderIds: {},
  skuIds: { product_id: '1', color_id: '1', size_id: '1' },
});
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time));

/** A screen that notes when each batch arrived, and what failed. */
function openScreen(options: Partial<RfidBatchSessionOptions> = {}) {
  // Times count from the opening of the screen; the fake timers move Date.now along too.
  const batches: { at: number; epcs: string[] }[] = [];
  const failures: unknown[] = [];
  const opened = Date.now();
  const { result, unmount } = renderHook(() =>
    useRfidBatchSession({
      resolveBatch: async epcs => epcs.map(tagOf),
      onResolved: tags => batches.push({ at: Date.now() - opened, epcs: tags.map(({ epc }) => epc) }),
      onError: (_, context) => failures.push(context),
      ...options,
    }),
  );
  const read = (from: number, to: number) => {
    for (let tag = from; tag <= to; tag += 1) result.current.enqueue(`T${tag}`);
  };
  // The session is taken once, so the tests also rely on its methods staying valid for the life of
  // the hook.
  return { session: result.current, batches, failures, read, unmount };
}

const wait = (time: number) => jest.advanceTimersByTimeAsync(time);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a tag goes through once, whatever the reader makes of its code', async () => {
  const { session, batches } = openScreen();
  // Case and surrounding blanks don't make a new tag, and a blank code is refused.
  expect(['e1', ' E1 ', '  ', 'E2', 'e1'].map(session.enqueue)).toEqual([true, false, false, true, false]);
  // Restored tags count as seen without being queued, so E3 appears in no batch below.
  session.restoreSeenEpcs([' e3']);
  expect(session.enqueue('E3')).toBe(false);
  await wait(300);
  // A released tag may come again, even though it has already been delivered.
  session.releaseSeenEpcs(['e1']);
  expect(session.enqueue('E1')).toBe(true);
  expect(session.hasSeenEpc('e2 ')).toBe(true);
  await wait(300);
  expect(batches.map(({ epcs }) => epcs)).toEqual([['E1', 'E2'], ['E1']]);
});

test('a batch waits for others from its first tag on, and begins at once when it is full', async () => {
  const { batches, read } = openScreen({
    resolveBatch: async epcs => {
      await pause(50);
      return epcs.map(tagOf);
    },
  });
  read(1, 40);
  await wait(200);
  // The later tags join the running wait and don't prolong it: it ends at 300, and the look-up
  // takes 50 more.
  read(41, 79);
  await wait(400);
  // At 600 the 80th of these 81 tags fills a batch, which arrives at 650. The one left over waits
  // 300 from then, plus 50 for its look-up, and arrives at 1000.
  read(80, 160);
  await wait(1000);
  expect(batches.map(({ at, epcs }) => [at, epcs.length])).toEqual([
    [350, 79],
    [650, 80],
    [1000, 1],
  ]);
});

test('whoever waits for the tags gets them without pause, and a session that was stopped takes none', async () => {
  const { session, batches, read } = openScreen({ batchSize: 10 });
  // With nothing queued this must resolve by itself, as no timer is moved on here.
  await session.flushAndWait();
  read(1, 35);
  const isDone = jest.fn();
  session.stopAndDrain().then(isDone);
  expect(session.enqueue('late')).toBe(false);
  // Far less than the usual wait of 300, so the four batches must follow each other directly.
  await wait(60);
  expect(isDone).toHaveBeenCalled();
  expect(batches.map(({ epcs }) => epcs.length)).toEqual([10, 10, 10, 5]);
  session.resume();
  expect(session.enqueue('late')).toBe(true);
});

test('after a reset nothing of before arrives, fails or keeps anybody waiting', async () => {
  const isWantedAtEnd: boolean[] = [];
  const { session, batches, failures, read } = openScreen({
    batchSize: 2,
    async onResolved(tags, isWanted) {
      await pause(100);
      isWantedAtEnd.push(isWanted());
      if (tags[0]?.epc === 'T1') throw new Error('No network');
    },
  });
  // After 50 the first batch, T1 and T2, is in the middle of its merge, with the rest still
  // queued.
  read(1, 5);
  await wait(50);
  const drained = session.stopAndDrain();
  session.reset();
  await drained;
  // T1 now counts as seen, so of the next two only T2 is queued. Its batch doesn't begin with T1
  // and so doesn't fail.
  session.restoreSeenEpcs(['T1']);
  read(1, 2);
  await wait(1000);
  // The merge from before the reset runs to its end but learns that it is no longer wanted, and
  // its error is reported to nobody.
  expect(isWantedAtEnd).toEqual([false, true]);
  expect(failures).toEqual([]);
  expect(session.hasSeenEpc('T1')).toBe(true);
  expect(batches).toEqual([]);
});

test('whoever waits hears whether the tags were forgotten', async () => {
  const { session, read } = openScreen();
  read(1, 5);
  // The promise is kept, not awaited: the reset has to happen while it is still open.
  const outcomes = [session.flushAndWait()];
  session.reset();
  read(6, 9);
  outcomes.push(session.flushAndWait());
  await wait(1000);
  expect(await Promise.all(outcomes)).toEqual([false, true]);
});

/**
 * A reader repeats itself, answers come late or not at all, the order lets go of tags, and now and then another order
 * is begun.
 */
test('at random: no tag is counted twice, and each tag of a failed batch can be read again', async () => {
  for (let seed = 1; seed <= 40; seed += 1) {
    // The same seed gives the same run, and the seed is part of the last comparison, so a failing
    // run can be repeated.
    const { chance, integer, pick } = createRandom(seed);
    const tags = Array.from({ length: 120 }, (_, at) => `T${at}`);
    const counted = new Map<string, number>();
    let isBroken = true;
    const merging: (() => boolean)[] = [];
    let isAlone = true;
    // Serves look-up and merge alike, so a batch can fail at either stage.
    const work = async () => {
      await pause(integer(0, 400));
      if (isBroken && chance(0.3)) throw new Error('No network');
    };
    const { session, unmount } = openScreen({
      batchSize: pick([5, 80]),
      async resolveBatch(epcs) {
        await work();
        return epcs.map(tagOf);
      },
      async onResolved(batch, isWanted) {
        // Merges from before a reset may still be running and don't count; two wanted ones at the
        // same time would break the rule.
        if (merging.some(isStillWanted => isStillWanted())) isAlone = false;
        merging.push(isWanted);
        await work().finally(() => merging.splice(merging.indexOf(isWanted), 1));
        // Checked after the wait and directly before counting, so a reset in between can't let old
        // tags into the new order.
        if (!isWanted()) return;
        for (const { epc } of batch) counted.set(epc, (counted.get(epc) ?? 0) + 1);
      },
    });
    for (let step = 0; step < 300; step += 1) {
      session.enqueue(pick(tags));
      if (chance(0.2)) await wait(integer(0, 200));
      if (chance(0.03)) void session.flushAndWait();
      if (chance(0.02)) {
        // Stands for goods deleted from the order. The extra entry gives pick something to choose
        // while nothing is counted yet, and releases a code that was never read.
        const [deleted] = pick([...counted, ['none', 0] as const]);
        counted.delete(deleted);
        session.releaseSeenEpcs([deleted]);
      }
      if (chance(0.01)) {
        counted.clear();
        session.reset();
      }
      // Resuming while the drain is still under way must neither lose tags nor deliver them twice.
      if (chance(0.01)) {
        void session.stopAndDrain();
        session.resume();
      }
    }
    isBroken = false;
    await wait(60_000);
    // Once all is settled, a tag is accepted exactly if it isn't in the order: tags of failed
    // batches were let go, counted ones weren't. This also queues all that is missing, so in the
    // end each of the 120 tags is counted once.
    for (const tag of tags) expect([tag, session.enqueue(tag)]).toEqual([tag, !counted.has(tag)]);
    const isDone = jest.fn();
    session.flushAndWait().then(isDone);
    await wait(60_000);
    expect(isDone).toHaveBeenCalled();
    expect({ seed, isAlone, counted: [...counted.values()] }).toEqual({
      seed,
      isAlone: true,
      counted: tags.map(() => 1),
    });
    unmount();
  }
});
