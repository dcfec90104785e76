/*
 * Checks how the store follows the host's sessions, and how it resets and handles toasts. Each
 * test gets a newly installed host and a reset store; the session tests hand over settings or emit
 * a login or logout, wait with settle where the host must answer, and read the state. A reset
 * doesn't clear what the store remembers of an ended session, so that memory passes from test to
 * test, and the ids 'ended' and 'kept' each stay within one test.
 */
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { useAppStore } from './useAppStore';

let host: Host;
const state = () => useAppStore.getState();
const session = (session_id: string) => ({ apiUrl: 'https://server/api.php', baseQuery: { session_id } });
/**
 * Five real milliseconds let the store's unawaited requests run through their promises before the
 * state is read.
 */
const settle = () => new Promise(resolve => setTimeout(resolve, 5));

beforeEach(() => {
  host = installTestHost();
  state().actions.reset();
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

test('a late answer of the former session changes nothing, and a failure drops its values', async () => {
  // Filled in when the host is asked, so the test must settle before it takes the function; until
  // then a call does nothing.
  let answerFormer = (_: unknown) => {};
  host.answer('AppDataRepository', 'getAppConfig', () => new Promise(resolve => (answerFormer = resolve)));
  state().actions.updateSettings(session('first'));
  await settle();
  const former = answerFormer;
  host.answer('AppDataRepository', 'getAppConfig', () => ({ multi_client: 'second' }));
  state().actions.updateSettings(session('second'));
  await settle();
  former({ multi_client: 'first' });
  await settle();
  expect(state().fixConfiguration).toEqual({ multi_client: 'second' });

  // The change to 'third' has emptied the map already, and the rejected request writes nothing to
  // it.
  host.answer('AppDataRepository', 'getAppConfig', () => Promise.reject(new Error('No host')));
  state().actions.updateSettings(session('third'));
  await settle();
  expect(state().fixConfiguration).toEqual({});
});

test('a late failure leaves what the same session has loaded since', async () => {
  let failFirst = (_: Error) => {};
  host.answer('AppDataRepository', 'getAppConfig', () => new Promise((_, reject) => (failFirst = reject)));
  state().actions.updateSettings(session('first'));
  await settle();
  // The second request is answered while the first still hangs; both belong to 'first', so the
  // session check alone wouldn't tell them apart.
  host.answer('AppDataRepository', 'getAppConfig', () => ({ multi_client: '1' }));
  state().actions.updateSettings(session('first'));
  await settle();
  failFirst(new Error('Too slow'));
  await settle();
  expect(state().fixConfiguration).toEqual({ multi_client: '1' });
});

test('a logout takes the account along, and its session doesn’t come back with a page’s other properties', async () => {
  state().actions.updateSettings(session('ended'));
  await settle();
  expect(state().fixConfiguration).toHaveProperty('purview');
  // Kept for the end of the test, where the host's same answer must bring the same pictures to the
  // next session.
  const { picPath } = state().settings;
  expect(picPath.uploads_path).not.toBe('');
  host.emit('AppLogout');
  state().actions.updateSettings(session('ended'));
  await settle();
  expect(state().settings.baseQuery).toEqual({});
  expect(state().settings.picPath.uploads_path).toBe('');
  expect(state().fixConfiguration).toEqual({});

  state().actions.updateSettings(session('next'));
  await settle();
  expect(state().settings).toMatchObject({ baseQuery: { session_id: 'next' }, picPath });
});

test('the next login may be given the session that has ended, but an old page doesn’t replace another', async () => {
  state().actions.updateSettings(session('kept'));
  host.emit('AppLogout');
  host.emit('AppLoginSuccess');
  state().actions.updateSettings(session('kept'));
  await settle();
  expect(state().settings.baseQuery).toEqual({ session_id: 'kept' });
  expect(state().fixConfiguration).toHaveProperty('purview');

  host.emit('AppLogout');
  state().actions.updateSettings(session('kept'));
  // No wait is needed: the query is decided before updateSettings returns.
  expect(state().settings.baseQuery).toEqual({});
  host.emit('AppLoginSuccess');
  state().actions.updateSettings(session('other'));
  state().actions.updateSettings(session('kept'));
  expect(state().settings.baseQuery).toEqual({ session_id: 'other' });
});

test('a new session never has the rights of the former one', async () => {
  state().actions.updateSettings(session('first'));
  await settle();
  state().actions.updateSettings(session('second'));
  // Read before the host's answers are waited for: the former rights must be gone at once and not
  // just be replaced later.
  expect(state().fixConfiguration).toEqual({});
  expect(state().settings.picPath.uploads_path).toBe('');
});

// The numbers are the expected requests for the configuration and for the pictures. Blanks are a
// session id to the first request but not to the second; a patch without a query leaves 'first' in
// force, while a query without an id ends it.
test.each([
  ['a new session', session('second'), 1, 1],
  ['the same session', session('first'), 1, 0],
  ['a session of blanks', session('  '), 1, 0],
  ['no session query', { apiUrl: 'https://server/other.php' }, 1, 0],
  ['a query without a session', { baseQuery: { sys_id: '88' } }, 0, 0],
])('settings with %s ask the host for what they need', async (_, patch, configurations, pictures) => {
  state().actions.updateSettings(session('first'));
  await settle();
  // Drops the requests that the session 'first' has caused, so that only those of the patch are
  // counted.
  host.calls.length = 0;
  state().actions.updateSettings(patch);
  await settle();
  const asked = (method: string) => host.calls.filter(call => call.method === method);
  expect(asked('getAppConfig')).toHaveLength(configurations);
  expect(asked('getPicPathConfiguration')).toHaveLength(pictures);
});

test('a reset keeps only the inset of the navigation bar', () => {
  const { updateSetting, setNavigationBarBottomInset, setKeyboardHeight, reset } = state().actions;
  setNavigationBarBottomInset(-5);
  expect(state().ui.navigationBarBottomInset).toBe(0);
  setNavigationBarBottomInset(48);
  setKeyboardHeight(300);
  updateSetting('apiUrl', 'https://server/api.php');
  reset();
  expect(state().ui).toEqual({ isLoading: false, keyboardHeight: 0, navigationBarBottomInset: 48 });
  expect(state().settings.apiUrl).toBe('');
});

test('toasts fade by themselves, a loading toast stays until it is hidden', () => {
  const { showToast, showLoadingToast, hideToast } = state().actions;
  showToast({ message: 'Saved' });
  expect(state().ui.toast).toMatchObject({ message: 'Saved', type: 'toast', duration: 1000 });
  // The id must differ between toasts, even when one replaces another.
  const { id } = state().ui.toast ?? {};
  showLoadingToast('Saving');
  expect(state().ui.toast).toMatchObject({ message: 'Saving', type: 'loading' });
  expect(state().ui.toast?.duration).toBeUndefined();
  expect(state().ui.toast?.id).not.toBe(id);
  hideToast();
  expect(state().ui.toast).toBeUndefined();
});
