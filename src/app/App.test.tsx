/*
 * Renders the app's two roots on a test host and checks what they ask of that host. Each test gets
 * a new host, whose recorded calls are the evidence, and a session id of its own.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { LEGACY_CONFIGURATION_KEYS } from '#/store/useAppStore';
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { AppRoot, PreloadRoot } from './roots';

// The first start loads the whole app.
jest.setTimeout(60_000);

let host: Host;
/**
 * Filters at each call, so a `waitFor` around it sees calls that came in meanwhile.
 */
const calls = (method: string) => host.calls.filter(call => call.method === method);
const session = (session_id: string) => ({
  baseUrl: 'http://standin.invalid/api.php',
  baseQuery: { session_id, sys_id: '88' },
  initialRouteName: 'ClientList',
  initialStatusBarHeight: 24,
});

beforeEach(() => {
  host = installTestHost();
  // Silences the console for each test; `restoreAllMocks` gives it back afterwards.
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

test('a root asks the host once for pictures and configuration, and again for a new session', async () => {
  const props = session('first');
  const { rerender } = render(<AppRoot {...props} />);
  expect(await screen.findByText('Customers', {}, { timeout: 30_000 })).toBeTruthy();
  rerender(<AppRoot {...props} navigationBarBottomInset={20} />);
  // Lets effects and settled promises run, so that a wrongly repeated request would be counted
  // below.
  await act(async () => {});
  expect(calls('getPicPathConfiguration')).toHaveLength(1);
  // Counts only the request for all 50 legacy keys; `getAppConfig` calls with another number of
  // keys don't matter here.
  const asked = () =>
    calls('getAppConfig').filter(({ args }) => Array.isArray(args[0]) && args[0].length === 50);
  expect(asked()).toHaveLength(1);
  expect(asked()[0]?.args[0]).toEqual([...LEGACY_CONFIGURATION_KEYS]);

  // `session` returns a new `baseQuery` with another id, which makes this a new session to the
  // root.
  rerender(<AppRoot {...session('second')} />);
  await waitFor(() => expect(asked()).toHaveLength(2));
  expect(calls('getPicPathConfiguration')).toHaveLength(2);
});

test('at the bottom of the stack the back button asks the host to go back', async () => {
  render(<AppRoot {...session('third')} />);
  fireEvent.press(await screen.findByLabelText('Back'));
  await waitFor(() => expect(calls('goBack')).toHaveLength(1));
});

test('the preloaded root tells the host that it is up', async () => {
  render(<PreloadRoot {...session('fourth')} isPreload={true} />);
  await waitFor(() => expect(calls('removePreloadView')).toHaveLength(1));
});
