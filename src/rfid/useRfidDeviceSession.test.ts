/*
 * Renders the hook as a screen would and checks it against a simulated host whose reader answers
 * after a set delay. openScreen puts up host, screen and helpers; the tests then change options,
 * queue failures or let the reader hang, advance the fake clock, and compare what the session
 * shows with what the reader does. The host has to be there before the hook is rendered, and the
 * clock is advanced within act, so that React's state has settled when it is read.
 */
import { act, renderHook } from '@testing-library/react-native';
import { createRandom } from '#standin/company/random';
import { installHostModules } from '#standin/host/registry';
import type { ReaderError, ReaderType } from '#standin/host/rfidReader';
import { installTestHost } from '#standin/jest/host';
import type { RfidDeviceSessionOptions } from './rfidDeviceSession';
import { useRfidDeviceSession } from './useRfidDeviceSession';

const TAG = '000000700003100141000001';

/** A screen on a terminal with this reader, which takes its time for each answer. */
async function openScreen(options: RfidDeviceSessionOptions = {}, reader: ReaderType | null = 'xinda') {
  // Host and reader come before renderHook, because the hook's effects set the session up as soon
  // as it is mounted. With null for the reader, the host has none.
  const host = installTestHost();
  if (reader) host.rfid.connect(reader);
  // Even a ready reader needs 10 ms for an answer, which leaves a gap in which a test can stop or
  // cover a start that is under way.
  host.rfid.answerAfter(10);
  const [onTag, onError] = [jest.fn(), jest.fn()];
  const wait = (time = 2000) => act(() => jest.advanceTimersByTimeAsync(time));
  const { result, rerender, unmount } = renderHook(useRfidDeviceSession, {
    initialProps: { onTag, onError, ...options },
  });
  await wait();
  /** What becomes of a start, a stop or the like once all is quiet again. */
  const outcomeOf = async (work: () => Promise<unknown>, time?: number) => {
    // Stays undefined until the work settles, so undefined means either still pending or resolved
    // with nothing.
    let outcome: unknown;
    act(() => {
      // The work isn't awaited here: it settles only when the clock moves on, which the wait below
      // does, so awaiting it first would hang the test.
      work().then(
        answer => {
          outcome = answer;
        },
        failure => {
          // A failure is turned into its message, so that one comparison serves for answers and
          // failures alike.
          outcome = failure.message;
        },
      );
    });
    await wait(time);
    return outcome;
  };
  return {
    host,
    rfid: host.rfid,
    onTag,
    onError,
    wait,
    outcomeOf,
    unmount,
    // Looked up anew with each call, as the hook returns a new object with each render; one kept
    // from earlier would show an old state.
    session: () => result.current,
    start: (time?: number) => outcomeOf(() => result.current.start(), time),
    // Changes don't add up: each call starts from the options the screen was opened with. After
    // change({ suspended: true }), a change of something else alone uncovers the screen again.
    change: (changes: RfidDeviceSessionOptions) => rerender({ onTag, onError, ...options, ...changes }),
    isRead: () => {
      onTag.mockClear();
      // Long after the last read: the host passes on each tag.
      jest.setSystemTime(Date.now() + 60_000);
      // True only for exactly one call of onTag, so a tag passed on twice counts as a failure too.
      // The earlier calls were cleared above and can't be counted afterwards.
      act(() => void host.rfid.read(TAG));
      return onTag.mock.calls.length === 1;
    },
    // Names of the bridge's methods in the order they were called. getState is left out, so a test
    // that expects an empty list still allows questions about the state.
    asked: () =>
      host.calls
        .filter(({ module, method }) => module === 'RnRfidBridge' && method !== 'getState')
        .map(({ method }) => method),
  };
}

beforeEach(() => {
  // The clock is faked before a test opens its screen, since openScreen itself advances it.
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('a screen reads with the power of the host’s settings, and hears only of its own scan', async () => {
  const screen = await openScreen();
  const { session, rfid, start, isRead, outcomeOf } = screen;
  expect(session()).toMatchObject({
    settingsEnabled: true,
    ready: true,
    scanning: false,
    deviceType: 'xinda',
    power: 25,
  });
  expect(isRead()).toBe(false);
  expect(await start()).toBe(true);
  expect(isRead()).toBe(true);
  // This tag bears another owner's id. The count below stays at the one call that isRead has just
  // made.
  screen.host.emit('onRfidTag', { deviceType: 'xinda', epc: TAG, ownerId: 'another', clientSessionId: 1 });
  expect(screen.onTag).toHaveBeenCalledTimes(1);
  await outcomeOf(session().stop);
  expect(session().scanning).toBe(false);
  expect(isRead()).toBe(false);

  // Another screen sets the power otherwise, and the reader falls silent and comes back.
  act(() => rfid.connect());
  expect(await start()).toBe(true);
  expect(rfid.state().devices[0]).toMatchObject({ power: 25 });
  // No stop is called: the scan has to end through the unmounting alone.
  screen.unmount();
  await screen.wait();
  expect(rfid.state().scanning).toBe(false);
});

const busy: ReaderError = {
  code: 'start_failed',
  message: 'Busy',
  deviceType: 'xinda',
  sdkData: { errCode: 252 },
};
const broken: ReaderError = { code: 'start_failed', message: 'Broken' };

// Each row gives the failures in their order, the time waited, the outcome and how often the
// reader was released. In the third row two failures have passed after 900 ms and the start is
// still undecided, hence undefined. Only rows with the busy failure expect a release.
test.each<[string, ReaderType, ReaderError[], number, unknown, number]>([
  ['is made again, with the reader opened anew', 'xinda', [busy], 400, true, 1],
  ['is made three times at most', 'xinda', [busy, broken, broken], 2000, 'Broken', 1],
  ['waits longer before the third time', 'xinda', [broken, broken], 900, undefined, 0],
  ['is told at once by the other reader', 'yuanwanggu', [broken], 100, 'Broken', 0],
])('a start that fails %s', async (_, reader, failures, time, outcome, opened) => {
  const { rfid, start, asked } = await openScreen({}, reader);
  for (const failure of failures) rfid.failNext('startScan', failure);
  expect(await start(time)).toBe(outcome);
  expect(asked().filter(method => method === 'releaseDevice')).toHaveLength(opened);
});

test('what was stopped or covered while it started comes to an end, and starts again once uncovered', async () => {
  const { rfid, session, start, change, wait, outcomeOf, isRead } = await openScreen();
  // Start and stop are called in one go, before the reader can answer. The start then resolves to
  // false; it doesn't reject.
  const stopped = outcomeOf(async () => {
    const started = session().start();
    await session().stop();
    return started;
  });
  expect(await stopped).toBe(false);
  expect(rfid.state().scanning).toBe(false);

  change({ suspended: true });
  // A start on a covered screen is refused and not remembered: uncovering the screen afterwards
  // mustn't begin a scan.
  expect(await start()).toBe(false);
  change({ suspended: false });
  await wait();
  expect(session().scanning).toBe(false);

  act(() => void session().start());
  change({ suspended: true });
  // With answers after 10 ms, 15 ms let the covering take hold in the middle of the start. The
  // start was asked for before the covering, so it has to come through once the screen is
  // uncovered.
  await wait(15);
  change({ suspended: false });
  await wait();
  expect(isRead()).toBe(true);

  change({ suspended: true });
  await wait();
  expect(rfid.state().scanning).toBe(false);
  // The scan already rests under the cover; this stop withdraws the wish to go on, so that
  // uncovering leaves the reader silent.
  await outcomeOf(session().stop);
  change({ suspended: false });
  await wait();
  expect(rfid.state().scanning).toBe(false);

  await start();
  act(() => void session().stop());
  // The covering follows before the stop is answered, and mustn't mistake the scan that is ending
  // for one to resume.
  change({ suspended: true });
  await wait();
  change({ suspended: false });
  await wait();
  expect(rfid.state().scanning).toBe(false);
});

test('whatever is pressed, covered and broken: what the screen shows is what the reader does', async () => {
  // Runs seeds 1 to 60 unless SEEDS says otherwise. The seed is part of each expectation, so a
  // failing run names the one to repeat.
  for (let seed = 1; seed <= Number(process.env.SEEDS ?? 60); seed += 1) {
    const { chance, integer, pick } = createRandom(seed);
    const { rfid, session, start, outcomeOf, change, wait, isRead, unmount } = await openScreen();
    let suspended = false;
    // Failures are queued on purpose here, so rejections are swallowed; left unhandled they could
    // fail the test by themselves.
    const ignored = (work: Promise<unknown>) => void work.catch(() => {});
    const deeds = {
      start: () => ignored(session().start()),
      stop: () => ignored(session().stop()),
      trigger: () => rfid.pressTrigger(),
      cover() {
        // The screen was opened without the trigger, and the change below switches it on, so
        // pressing it has no effect before the first covering.
        suspended = !suspended;
        change({ suspended, hardwareTriggerEnabled: true });
      },
      fail: () =>
        rfid.failNext(pick(['startScan', 'stopScan', 'setPower', 'releaseDevice']), pick([busy, broken])),
      // 15 seconds lie beyond the 10 after which the session gives a call up, so late answers get
      // mixed in as well.
      hang: () => rfid.answerAfter(pick([10, 15_000])),
      reconnect() {
        rfid.disconnect();
        rfid.connect();
      },
    };
    for (let step = 0; step < 25; step += 1) {
      await act(async () => deeds[pick(Object.keys(deeds) as (keyof typeof deeds)[])]());
      // About three steps in ten follow without a wait, and the waits of 0 to 40 ms lie around the
      // 10 ms of an answer, so deeds overlap.
      if (chance(0.7)) await wait(integer(0, 40));
    }
    // Queued failures are dropped and a minute passes, so that answers still due after 15 seconds
    // come in before anything is compared.
    rfid.forgetFailures();
    rfid.answerAfter(10);
    await wait(60_000);
    // A scan that couldn't be stopped ends once it is covered.
    for (const isCovered of [false, true, false]) {
      change({ suspended: isCovered });
      await wait(5000);
    }
    const { scanning } = session();
    // Three things must agree: the reader's own state, whether a tag arrives, and what the session
    // shows.
    expect({ seed, scanning: rfid.state().scanning, read: isRead() }).toEqual({
      seed,
      scanning,
      read: scanning,
    });
    // Whatever state the deeds have led to, a stop and a start must bring back a working scan.
    await outcomeOf(session().stop);
    await start();
    expect({ seed, read: isRead() }).toEqual({ seed, read: true });
    unmount();
    await wait();
    expect({ seed, scanning: rfid.state().scanning }).toEqual({ seed, scanning: false });
  }
});

test('a paused reader rests, and then goes on unless it was stopped', async () => {
  const { session, rfid, start, outcomeOf, wait, isRead } = await openScreen({
    hardwareTriggerEnabled: true,
  });
  // The first round resumes the scan; the second stops it during the pause, after which resuming
  // mustn't start it.
  for (const isStopped of [false, true]) {
    await start();
    await outcomeOf(session().pause);
    act(() => rfid.pressTrigger());
    // Neither the trigger nor a start gets through a pause, and the start answers false.
    expect([await start(), isRead(), rfid.state().scanning]).toEqual([false, false, false]);
    if (isStopped) await outcomeOf(session().stop);
    act(() => session().resume());
    await wait();
    expect(isRead()).toBe(!isStopped);
  }
});

test('a reader that hangs has failed after 10 seconds; what it answers then only shows whether it scans', async () => {
  const { rfid, session, start, change, outcomeOf, wait, isRead, asked } = await openScreen();
  rfid.answerAfter(15_000);
  expect(await start(9000)).toBeUndefined();
  // A second start, 9 seconds after the first, fails with it at 10 seconds. startScan was asked
  // for only once, so the two share one call.
  expect(await start(1000)).toBe(t('rfid_scan_start_failed'));
  expect(asked().filter(method => method === 'startScan')).toHaveLength(1);
  await wait(5000);
  // The answer has come after 15 seconds: the session shows that the reader scans, but tags aren't
  // passed on, as the start had already failed.
  expect([session().scanning, isRead()]).toEqual([true, false]);

  expect(await outcomeOf(session().stop, 10_000)).toBe(t('rfid_scan_stop_failed'));
  // A stop that has failed leaves the scan shown as running until the late answer proves
  // otherwise.
  expect(session().scanning).toBe(true);
  await wait(5000);
  expect(session().scanning).toBe(false);

  // Nobody sees that it scans, and could stop it.
  await start(10_000);
  change({ suspended: true });
  rfid.answerAfter(10);
  await wait(6000);
  expect(rfid.state().scanning).toBe(false);
  change({ suspended: false });

  // It is stopped before it has begun.
  rfid.answerAfter(15_000);
  await start(1000);
  await outcomeOf(session().stop, 9500);
  rfid.answerAfter(10);
  // By now 1 + 9.5 + 6 = 16.5 seconds have passed since the start, so its answer, due after 15,
  // has come in and the scan has been ended.
  await wait(6000);
  expect([session().scanning, rfid.state().scanning]).toEqual([false, false]);
  expect(await start()).toBe(true);
  expect(isRead()).toBe(true);

  // It is stopped, and wakes up while it is started anew.
  await outcomeOf(session().stop);
  rfid.answerAfter(15_000);
  await start(1000);
  await outcomeOf(session().stop, 9500);
  rfid.answerAfter(5000);
  // The old start is 10.5 seconds old, so its answer comes about 4.5 seconds from now, just before
  // the new one's after 5. The delay is shortened below only once this start has been made.
  const restarted = start(7000);
  rfid.answerAfter(10);
  expect(await restarted).toBe(true);
  expect(isRead()).toBe(true);

  rfid.answerAfter(15_000);
  const rests = outcomeOf(
    () =>
      session()
        .pause()
        .then(() => 'rests'),
    2000,
  );
  // Tags stop as soon as the pause is asked for, although the reader takes 15 seconds to answer.
  // The pause itself is done within 2.
  expect(isRead()).toBe(false);
  expect(await rests).toBe('rests');
});

test('the trigger starts when the screen agrees, and always stops', async () => {
  const { session, rfid, wait, change, onError } = await openScreen({ hardwareTriggerEnabled: true });
  const press = () => {
    act(() => rfid.pressTrigger());
    return wait();
  };
  change({ hardwareTriggerEnabled: true, shouldHandleHardwareTrigger: () => false });
  await press();
  expect(session().scanning).toBe(false);
  change({ hardwareTriggerEnabled: true });
  await press();
  expect(session().scanning).toBe(true);
  // The screen refuses the trigger again, but now a scan is running, and the press ends it all the
  // same.
  change({ hardwareTriggerEnabled: true, shouldHandleHardwareTrigger: () => false });
  await press();
  expect(session().scanning).toBe(false);

  // Rejects with a bare string, not a reader's error, so the session has to build the error that
  // onError receives.
  const onHardwareTrigger = jest.fn().mockRejectedValue('no');
  change({ hardwareTriggerEnabled: true, onHardwareTrigger });
  await press();
  change({ hardwareTriggerEnabled: true, onHardwareTrigger, suspended: true });
  await press();
  // The second press came while the screen was covered and wasn't handed on.
  expect(onHardwareTrigger).toHaveBeenCalledTimes(1);
  expect(onError.mock.calls).toEqual([
    [{ code: 'sdk_error', message: t('rfid_scan_start_failed'), deviceType: 'xinda', sdkData: null }],
  ]);
});

test('a reader given back rests until the screen sets up anew', async () => {
  const { session, start, outcomeOf, change, wait, rfid } = await openScreen();
  await start();
  rfid.failNext('releaseDevice', broken);
  expect(await outcomeOf(session().release)).toBe('Broken');
  // The first release failed; a second one goes through, so a failure doesn't bar another try.
  expect(await outcomeOf(session().release)).toBeUndefined();
  expect(rfid.state().devices[0]).toMatchObject({ initialized: false });
  expect(await start()).toBe(false);
  // Switching enabled off and on makes the hook's effect set the session up again, which lifts the
  // rest.
  change({ enabled: false });
  change({ enabled: true });
  await wait();
  expect(await start()).toBe(true);
});

test('phones without a reader and screens without use for it hear nothing', async () => {
  const phone = await openScreen({}, null);
  expect(phone.session()).toMatchObject({ settingsEnabled: false, ready: false, deviceType: null });
  expect(await phone.start()).toBe(false);
  expect(phone.onError).not.toHaveBeenCalled();
  phone.unmount();

  const disabled = await openScreen({ enabled: false });
  // null stands for settings not asked for, whereas the phone without a reader above has false.
  expect(disabled.session()).toMatchObject({ settingsEnabled: null, ready: false });
  expect(await disabled.start()).toBe(false);
  expect(disabled.asked()).toEqual([]);

  // Now the bridge module is missing altogether; enabling the screen then must neither report an
  // error nor make it ready.
  const { RnRfidBridge, ...others } = disabled.host.modules;
  installHostModules(others);
  disabled.change({ enabled: true });
  await disabled.wait();
  expect(disabled.onError).not.toHaveBeenCalled();
  expect(disabled.session().ready).toBe(false);
});

test('errors of the reader in use reach the screen, and so does one that can’t be set up', async () => {
  const { rfid, onError, change, wait } = await openScreen();
  rfid.reportError({ code: 'low_battery', message: 'Charge it' });
  // Names a reader other than the connected one and is dropped; the error before it names none and
  // passes.
  rfid.reportError({ code: 'low_battery', message: 'Charge it', deviceType: 'yuanwanggu' });
  rfid.failNext('configure', broken);
  // A change of logTagEvents sets the session up anew, which runs into the queued failure. It is
  // reported as init_failed, not under its own code.
  change({ logTagEvents: false });
  await wait();
  expect(onError.mock.calls.map(([{ code, message }]) => [code, message])).toEqual([
    ['low_battery', 'Charge it'],
    ['init_failed', 'Broken'],
  ]);
});
