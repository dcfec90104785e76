/*
 * Tests opening native pages, waiting for their results, and going back through the newer router.
 * The host's calls here carry context, extra and request, and `requests` picks out the third. A
 * page's result comes separately through `host.sendRouteResult` and finds its opener by
 * `requestId`, so most tests first let the request go out, then read its id and answer it.
 */
import type { Host } from '#standin/host/createHost';
import { installHostModules } from '#standin/host/registry';
import { installTestHost } from '#standin/jest/host';
import { goBackWithContext, type OpenOptions, openNativePage, smartGoBackWithContext } from './nativeRouter';

let host: Host;
const settle = () => new Promise(resolve => setTimeout(resolve, 0));
/** What the host was asked to open, or to go back with. */
const requests = () => host.calls.filter(({ args }) => args.length === 3).map(({ args }) => args[2]);
/**
 * `at` counts the requests in the order they reached the host, not the order in which pages close.
 */
const requestId = (at: number) => (requests()[at] as { requestId: string }).requestId;

beforeEach(() => {
  host = installTestHost();
});

/**
 * With `waitResult` the promise stays open until a result with its own id arrives, or until the
 * opening is refused or fails.
 */
const newClient = () => openNativePage('NativeClientList', 'newClientAction', null, { waitResult: true });

test('each opener gets the result of its own page, in whatever order the pages close', async () => {
  const [first, second] = [newClient(), newClient()];
  await settle();
  expect([requestId(0), requestId(1)]).toEqual([
    expect.stringMatching(/^route-result-\d+-1$/),
    expect.stringMatching(/^route-result-\d+-2$/),
  ]);
  // An id that nobody waits for must settle neither opener. The results then arrive in reverse
  // order, so matching by position would mix them up.
  host.sendRouteResult('route-result-0-99', { success: true, data: { id: 'nobody' } });
  host.sendRouteResult(requestId(1), { success: true, data: { id: '2' } });
  host.sendRouteResult(requestId(0), { success: true, data: { id: '1' } });
  expect(await first).toEqual({ success: true, data: { id: '1' } });
  expect(await second).toEqual({ success: true, data: { id: '2' } });
});

test('a page that reports before the host has answered is heard', async () => {
  host.answer('RnRouterBridge', 'openUrl', async (_context, _extra, request) => {
    // The result is sent while the request to open is still being answered. The opener must be
    // listening before it sends the request, or this result would be lost and the promise never
    // settle.
    host.sendRouteResult(request.requestId, { success: true, data: { id: '7' } });
    return { success: true };
  });
  expect(await newClient()).toEqual({ success: true, data: { id: '7' } });
});

test('a page that did not open answers at once, and what comes later is ignored', async () => {
  const refusal = { success: false, message: 'No right' };
  host.answer('RnRouterBridge', 'openUrl', async () => refusal);
  // The refusal itself is handed back, the same object, without waiting for a result.
  expect(await newClient()).toBe(refusal);
  // The opener has its answer already, so this late result must pass without effect.
  host.sendRouteResult(requestId(0), { success: true });

  host.answer('RnRouterBridge', 'openUrl', () => {
    throw new Error('No such page');
  });
  await expect(newClient()).rejects.toThrow('No such page');
});

// `waitResult` stands beside `options`, not inside it, and `options` is left out altogether when
// `replace` was not given.
test.each([
  [
    { replace: false, waitResult: true },
    { options: { replace: false }, waitResult: true },
  ],
  [{ waitResult: true }, { waitResult: true }],
  [{ replace: true }, { options: { replace: true } }],
  [undefined, {}],
])('of %j the page gets only its own options', async (given: OpenOptions | undefined, sent) => {
  // Not awaited, because no result is sent here and the waiting variants would stay pending.
  void openNativePage('NativeSaleOrderDetail', 'toProductDeAction', { productId: 3 }, given);
  await settle();
  const url = 'qxapp://NativeSaleOrderDetail/toProductDeAction?productId=3';
  // An id is expected only where a result is awaited; `toEqual` fails if the other requests carry
  // one.
  const id = 'waitResult' in sent ? { requestId: expect.any(String) } : {};
  expect(requests()).toEqual([{ url, ...sent, ...id }]);
});

test('a page without an action is the caller’s mistake, told at once', () => {
  // Thrown at the call itself, not as a rejection, hence the wrapping function and no `await`.
  expect(() => openNativePage('NativeSaleOrder', '')).toThrow('[openNativePage] methodName is required');
});

test('back pops the own stack, else asks the host, else takes the fallback', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  const navigation = { canGoBack: () => true, goBack: jest.fn(), replace: jest.fn() };
  const fallback = { fallbackRoute: 'ProductList', fallbackParams: { from: 'order' } };
  smartGoBackWithContext(navigation, fallback);
  expect(navigation.goBack).toHaveBeenCalledTimes(1);
  expect(requests()).toEqual([]);

  navigation.canGoBack = () => false;
  smartGoBackWithContext(navigation, fallback);
  await goBackWithContext();
  // The two calls differ in what they send: `smartGoBackWithContext` puts in a `data` record,
  // while a plain `goBackWithContext()` sends an empty request.
  expect(requests()).toEqual([{ data: {} }, {}]);
  expect(navigation.replace).not.toHaveBeenCalled();

  // The fallback route is taken only once the host's own `goBack` has failed. That is known a turn
  // later, so the test settles before looking at `replace`.
  host.answer('RnRouterBridge', 'goBack', () => Promise.reject(new Error('No page below')));
  smartGoBackWithContext(navigation, fallback);
  await settle();
  expect(navigation.replace).toHaveBeenCalledWith('ProductList', { from: 'order' });
  warn.mockRestore();
});

test.each(['RnRouterBridge', 'RnVendorBridge'])('a host without %s is told so at the start', name => {
  const { [name]: _missing, ...others } = host.modules;
  installHostModules(others);
  // A fresh module registry makes `require` run `appBridge` again; a copy already loaded would not
  // repeat its check of the host's modules.
  jest.isolateModules(() => {
    expect(() => require('./appBridge')).toThrow(name);
  });
});
