/*
 * Tests the older helpers against a test host, where `host.answer` sets what a method gives and
 * `host.calls` records what reached it. The console is replaced by the mocks in `lines`, because
 * warnings and the absence of private values in the output are part of the behaviour tested. Each
 * test starts with a new host and cleared mocks, and ends with real timers restored, so a test may
 * switch to fake ones without undoing it.
 */
import type { Host } from '#standin/host/createHost';
import { installHostModules } from '#standin/host/registry';
import { installTestHost } from '#standin/jest/host';
import { executeSqlWithContext } from './appChannels';
import {
  buildOpenUrl,
  executeSql,
  getFixConfiguration,
  getNativeData,
  getPicPath,
  Logout,
  openPage,
  smartGoBack,
  syncDataWithServer,
} from './nativeHelpers';

let host: Host;
/**
 * Created once for the whole run, so the calls would pile up across tests if `beforeEach` did not
 * clear them.
 */
const lines = { debug: jest.fn(), warn: jest.fn(), error: jest.fn() };
const printed = () => JSON.stringify(Object.values(lines).map(line => line.mock.calls));
/**
 * Lets promise callbacks that are already queued run first. It needs real timers; under fake ones
 * it would wait until they are advanced.
 */
const settle = () => new Promise(resolve => setTimeout(resolve, 0));

beforeEach(() => {
  host = installTestHost();
  for (const level of ['debug', 'warn', 'error'] as const) {
    lines[level].mockClear();
    jest.spyOn(console, level).mockImplementation(lines[level]);
  }
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

// Null and undefined values are dropped only after the check for an empty record, so `{ factory:
// null }` still leaves a bare "?", while 0, false and '' are kept. Names are encoded like values.
// In the last row `slice` cuts an emoji's surrogate pair in half; `encodeURIComponent` alone would
// throw on that, and the expected `%EF%BF%BD` is the replacement character.
test.each([
  [undefined, ''],
  [{}, ''],
  [{ clientID: 12, clientName: 'A&B Co' }, '?clientID=12&clientName=A%26B%20Co'],
  [{ count: 0, isNew: true, remark: '', factory: null, size: undefined }, '?count=0&isNew=true&remark='],
  [{ factory: null }, '?'],
  [{ 'größe=': "(l'été)*" }, "?gr%C3%B6%C3%9Fe%3D=(l'%C3%A9t%C3%A9)*"],
  [{ cut: '🧵'.slice(0, 1) }, '?cut=%EF%BF%BD'],
])('the page address for %j ends in "%s"', (params, query) => {
  expect(buildOpenUrl('NativeClientDetail', 'editClientAction', params)).toBe(
    `qxapp://NativeClientDetail/editClientAction${query}`,
  );
});

test('what is left out reaches the host as an empty record or text', async () => {
  host.answer('AppDataRepository', 'executeSql', () => null);
  host.answer('AppDataRepository', 'syncDataWithServer', () => 'sync_success');
  await executeSql('select 1');
  await getNativeData('app_info');
  await syncDataWithServer();
  await openPage('NativeClientList', 'newClientAction');
  // The empty value differs by method: `syncDataWithServer` sends a text, the others a record.
  // `openUrl` gets its `{}` although `openPage` passes no options.
  expect(host.calls.map(({ method, args }) => [method, ...args])).toEqual([
    ['executeSql', 'select 1', {}],
    ['getData', 'app_info', {}],
    ['syncDataWithServer', ''],
    ['openUrl', 'qxapp://NativeClientList/newClientAction', {}],
  ]);
});

// Modules are looked up at each call and not remembered. The host here first has no modules, then
// one without the method, then all of them, and the same helper works once the module is there.
test('a module that the host lacks gives null, and one that comes later is found', async () => {
  installHostModules({});
  expect(await executeSql('select 1')).toBeNull();
  expect(lines.warn).toHaveBeenCalledWith('AppDataRepository.executeSql 方法不存在');
  installHostModules({ AppDataRepository: {} });
  expect(await getPicPath()).toBeNull();
  expect(lines.warn).toHaveBeenLastCalledWith('AppDataRepository.getPicPathConfiguration 方法不存在');
  installHostModules(host.modules);
  expect(await getPicPath()).toHaveProperty('uploads_path');
});

test('a failure inside the host is named and reaches the caller', async () => {
  const busy = new Error('busy');
  host.answer('AppRouter', 'openUrl', () => {
    throw busy;
  });
  // `toBe` demands the very same error, not a wrapped one. The host's throw is synchronous, yet
  // arrives as a rejection because `callHost` is async. It is logged twice, once by `callHost` and
  // once by `openPage`.
  await expect(openPage('NativePrint', 'order')).rejects.toBe(busy);
  expect(lines.error.mock.calls).toEqual([
    ['[openUrl] 调用失败:', busy],
    ['[openPage] 调用失败:', busy],
  ]);
});

test.each([
  ['executeSql', executeSql],
  ['executeNativeSql', (sql: string) => executeSqlWithContext({ sql })],
])('a read through %s has failed after three times, anything else at once', async (method, run) => {
  jest.useFakeTimers();
  const locked = new Error('locked');
  const answer = jest.fn();
  host.answer('AppDataRepository', method, answer);
  // Two kinds of failure in a row: a rejection, then an answer of `{ success: false }`. Both must
  // lead to another attempt, and the third gives the rows.
  answer.mockRejectedValueOnce(locked).mockResolvedValueOnce({ success: false }).mockResolvedValue([]);
  const read = run('select 1');
  // The two pauses come to 1300 ms together: at 1299 ms there have been two attempts, and one more
  // millisecond brings the third.
  await jest.advanceTimersByTimeAsync(1299);
  expect(answer).toHaveBeenCalledTimes(2);
  await jest.advanceTimersByTimeAsync(1);
  expect(await read).toEqual([]);

  answer.mockReset().mockRejectedValue(locked);
  // The expectation is attached before the clock moves, so that the rejection has a handler when
  // it comes. The statement begins with WITH and must still count as a read.
  const lost = expect(run('WITH known AS (SELECT 1) SELECT * FROM known')).rejects.toBe(locked);
  await jest.advanceTimersByTimeAsync(1300);
  await lost;
  expect(answer).toHaveBeenCalledTimes(3);
  await expect(run('UPDATE size SET sort = 1')).rejects.toBe(locked);
  // Three attempts from the read before plus a single one for the UPDATE: a write is not repeated.
  expect(answer).toHaveBeenCalledTimes(4);
});

test('neither answers nor the parameters of pages are printed', async () => {
  host.answer('AppDataRepository', 'getAppConfig', () => ({ login_user: { session_id: 'secret' } }));
  await getFixConfiguration(['login_user']);
  await openPage('NativeClientDetail', 'editClientAction', { clientName: 'secret' });
  // Shows that something was printed at all; without this the next line would also pass on an
  // empty log.
  expect(lines.debug).toHaveBeenCalled();
  expect(printed()).not.toContain('secret');
});

test('back pops the own stack, at its bottom asks the host, and survives its failure', async () => {
  const asked = () => host.calls.filter(({ method }) => method === 'goBack').map(({ args }) => args);
  const goBack = jest.fn();
  smartGoBack({ canGoBack: () => true, goBack });
  expect(goBack).toHaveBeenCalledTimes(1);
  expect(asked()).toEqual([]);

  smartGoBack({ canGoBack: () => false, goBack });
  smartGoBack({ goBack });
  // Without focus the page on top is not this one's to close, and with no `getState` or `dispatch`
  // nothing is closed either. Hence two requests to the host from these three calls.
  smartGoBack({ canGoBack: () => false, isFocused: () => false, goBack });
  expect(goBack).toHaveBeenCalledTimes(1);
  expect(asked()).toEqual([[{}], [{}]]);

  const gone = new Error('gone');
  host.answer('AppRouter', 'goBack', () => Promise.reject(gone));
  smartGoBack({ goBack });
  // `smartGoBack` returns nothing to await, so the test waits for its `catch` to run.
  await settle();
  expect(lines.warn).toHaveBeenCalledWith('原生返回失败:', gone);
});

test('a page that waited under another root to close asks the host once, even if it is touched on its back button', () => {
  let isFocused = false;
  const shown: (() => void)[] = [];
  // Meets both conditions for waiting: its parent is not focused, and it is the only route in its
  // stack. `popOwnStack` then registers a focus listener instead of closing anything.
  const page = {
    canGoBack: () => false,
    isFocused: () => isFocused,
    goBack: jest.fn(),
    getState: () => ({ key: 'stack', routes: [{}] }),
    getParent: () => ({ isFocused: () => isFocused }),
    addListener: (_: 'focus', listener: () => void) => {
      shown.push(listener);
      return () => {};
    },
  };
  smartGoBack(page);
  expect(host.calls).toEqual([]);
  // Must change before the listener runs, since `leave` goes through `popOwnStack` again and would
  // find the page still covered.
  isFocused = true;
  shown[0]?.();
  // The touch on the back button: the page is marked in `leaving`, so this call uses up the mark
  // and sends no second request.
  smartGoBack(page);
  expect(host.calls.map(({ method }) => method)).toEqual(['goBack']);
});

test('a logout never fails inside its caller, also without a host bridge', async () => {
  await Logout();
  expect(host.calls).toEqual([{ module: 'AppRouter', method: 'loginOut', args: [{ info: '' }] }]);
  installHostModules({});
  const outcome = Logout('Session expired');
  // The returned promise still rejects for a caller who awaits it. `Logout` has attached its own
  // `catch`, so one who ignores it causes no unhandled rejection.
  await expect(outcome).rejects.toThrow('AppHostBridge');
  expect(lines.warn).toHaveBeenCalledWith('[loginOut]', expect.any(Error));
});
