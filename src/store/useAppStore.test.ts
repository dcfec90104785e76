import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { useAppStore } from './useAppStore';

let host: Host;
const state = () => useAppStore.getState();
const session = (session_id: string) => ({ apiUrl: 'https://server/api.php', baseQuery: { session_id } });
const settle = () => new Promise(resolve => setTimeout(resolve, 5));

beforeEach(() => {
  host = installTestHost();
  state().actions.reset();
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

test('a late answer of the former session changes nothing, and a failure drops its values', async () => {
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

  host.answer('AppDataRepository', 'getAppConfig', () => Promise.reject(new Error('No host')));
  state().actions.updateSettings(session('third'));
  await settle();
  expect(state().fixConfiguration).toEqual({});
});

test('toasts fade by themselves, a loading toast stays until it is hidden', () => {
  const { showToast, showLoadingToast, hideToast } = state().actions;
  showToast({ message: 'Saved' });
  expect(state().ui.toast).toMatchObject({ message: 'Saved', type: 'toast', duration: 1000 });
  const { id } = state().ui.toast ?? {};
  showLoadingToast('Saving');
  expect(state().ui.toast).toMatchObject({ message: 'Saving', type: 'loading' });
  expect(state().ui.toast?.duration).toBeUndefined();
  expect(state().ui.toast?.id).not.toBe(id);
  hideToast();
  expect(state().ui.toast).toBeUndefined();
});
