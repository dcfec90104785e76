/*
 * Tests how calls, events and the bridge context travel between the app and a test host. Before
 * each test a new host is installed and its channel wrapped, so that contexts collects what each
 * call took along while host.calls keeps modules, methods and arguments. Providers rendered around
 * a small screen or a hook supply the context. The current context is module state, so it is set
 * back to null each time.
 */
import { render, renderHook } from '@testing-library/react-native';
import { type ReactNode, useLayoutEffect } from 'react';
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import {
  AppBridgeContextProvider,
  getCurrentAppBridgeContext,
  setCurrentAppBridgeContext,
} from './AppBridgeContext';
import { AppEvent } from './AppEvent';
import { AppStockInOrder } from './AppStockInOrder';
import {
  callAppNativeMethodWithContext,
  createAppBridgeSql,
  loginOut,
  loginOutWithContext,
  showAppUpgradeRequiredWithContext,
  subscribeAppNativeEvent,
  syncDataWithServer,
} from './appChannels';
import { useAppNativeRouter } from './nativeRouter';
import { subscribeModuleEvent } from './platform';
import { useAppBridge } from './useAppBridge';

let host: Host;
/** The context that each channel call took along. */
let contexts: unknown[];

beforeEach(() => {
  host = installTestHost();
  const { call } = host.modules.AppHostBridge ?? {};
  contexts = [];
  // Notes the context, then passes the call on to the method taken above, so the host still
  // handles it.
  Object.assign(host.modules.AppHostBridge ?? {}, {
    call(context: unknown, ...rest: unknown[]) {
      contexts.push(context);
      return call?.(context, ...rest);
    },
  });
  host.answer('AppDataRepository', 'syncDataWithServer', () => 'sync_success');
  setCurrentAppBridgeContext(null);
});
afterEach(() => jest.restoreAllMocks());

const page = { page: 'ClientList' };
/** What screens found when they began to load. */
const found: unknown[] = [];

/**
 * The empty dependency list makes it note the context once, at mounting. It must already be there
 * by then, which is why CurrentContext sits before the children.
 */
function Screen() {
  useLayoutEffect(() => {
    found.push(getCurrentAppBridgeContext());
  }, []);
  return null;
}

/**
 * Takes a context of any type, so that tests can also pass values that the provider must reject.
 */
const within =
  (appBridgeContext: unknown) =>
  ({ children }: { children: ReactNode }) => (
    <AppBridgeContextProvider appBridgeContext={appBridgeContext}>{children}</AppBridgeContextProvider>
  );

test('calls carry the given context, else the one of the page on the screen', async () => {
  const { unmount } = render(<Screen />, { wrapper: within(page) });
  await syncDataWithServer(['product']);
  await callAppNativeMethodWithContext('AppSound', 'play', null, null, { page: 'other' });
  await loginOutWithContext();
  // The free logout may outlive the page.
  await loginOut();
  unmount();
  await syncDataWithServer();
  // The free loginOut sends null even while the page is open, whereas loginOutWithContext takes
  // the page's context. After unmounting, null is left again.
  expect(contexts).toEqual([page, { page: 'other' }, page, null, null]);
  // Missing parameters arrive filled in: null becomes {}, a logout without a text sends an empty
  // info, and a sync without an argument sends an empty data.
  expect(host.calls.map(({ args }) => args[0])).toEqual([
    { data: ['product'] },
    {},
    { info: '' },
    { info: '' },
    { data: '' },
  ]);
});

// Each inner array is one argument list, so the first case passes an array that holds a page; it
// must be turned down just like texts and numbers.
test.each([[[page]], ['ClientList'], [7], [null], [undefined]])('%j is no context', async context => {
  const { result } = renderHook(useAppBridge, { wrapper: within(context) });
  await result.current.syncDataWithServer();
  expect(contexts).toEqual([null]);
});

test('the screens below find the context when they begin to load, and a page that closes leaves that of the others', () => {
  // The array lives outside the tests and the first one fills it too, so it is emptied here.
  found.length = 0;
  const older = render(<Screen />, { wrapper: within(page) });
  // The popup opens and closes over the older page; its cleanup must bring that page's context
  // back.
  render(<Screen />, { wrapper: within({ page: 'popup' }) }).unmount();
  expect(getCurrentAppBridgeContext()).toBe(page);
  const newer = render(<Screen />, { wrapper: within({ page: 'newer' }) });
  expect(found).toEqual([page, { page: 'popup' }, { page: 'newer' }]);
  // Closing the older page first must not disturb the newer one: its entry leaves the list, while
  // the current context stays.
  older.unmount();
  expect(getCurrentAppBridgeContext()).toEqual({ page: 'newer' });
  newer.unmount();
  expect(getCurrentAppBridgeContext()).toBeNull();
});

test.each([
  ['bridge', useAppBridge],
  ['router', useAppNativeRouter],
])('the %s stays the same until the context changes', (_, useBound: () => object) => {
  let context = page;
  // The wrapper reads the variable at each render, so a later assignment takes effect. within is
  // called as a function, not mounted as a component: a new component type at each render would
  // remount the hook and change its result.
  const { result, rerender } = renderHook(useBound, {
    wrapper: ({ children }: { children: ReactNode }) => within(context)({ children }),
  });
  const first = result.current;
  rerender({});
  expect(result.current).toBe(first);
  context = { page: 'ClientDetail' };
  rerender({});
  expect(result.current).not.toBe(first);
});

test('SQL takes its named values, its scene and the context of its screen along', async () => {
  // Replaces the channel, so neither the host nor the contexts list sees this call; the arguments
  // are checked on the spy.
  const call = jest.spyOn(host.modules.AppHostBridge as { call(): unknown }, 'call').mockReturnValue([]);
  const { result } = renderHook(useAppBridge, { wrapper: within(page) });
  const request = { sql: 'SELECT id FROM product WHERE id = :id', bindings: { id: 3 } };
  expect(await result.current.executeSql(request, { scene: 'order-product-cart-sku' })).toEqual([]);
  const scene = { scene: 'order-product-cart-sku' };
  expect(call).toHaveBeenCalledWith(page, scene, 'AppDataRepository', 'executeNativeSql', request);
});

// Blank and missing texts both leave info out of the parameters.
test.each([
  ['   ', {}],
  [undefined, {}],
  ['请升级APP', { info: '请升级APP' }],
])('the upgrade prompt for %j gets %j', async (info, params) => {
  await showAppUpgradeRequiredWithContext(info);
  expect(host.calls[0]?.args).toEqual([params]);
});

test('a published event reaches the app’s own subscribers until they leave', async () => {
  const heard = jest.fn();
  const leave = AppEvent.subscribe('production-order.changed', heard);
  const notice = { name: 'production-order.changed', payload: { id: '5', action: 'updated' } } as const;
  await AppEvent.publish(notice);
  // The handler gets the payload alone, without the event's name.
  expect(heard.mock.calls).toEqual([[notice.payload]]);
  leave();
  await AppEvent.publish(notice);
  expect(heard).toHaveBeenCalledTimes(1);

  subscribeAppNativeEvent('AppLogout', heard);
  // An event emitted without a payload arrives as null, not undefined.
  host.emit('AppLogout');
  expect(heard).toHaveBeenLastCalledWith(null);
});

test('a notice that the host refuses does not fail the save that it tells of', async () => {
  // Silences the console and records the warning, as publish must report the failure there instead
  // of throwing.
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  const refused = new Error('refused');
  host.answer('AppEvent', 'publish', () => {
    throw refused;
  });
  const notice = { name: 'return-order.changed', payload: { id: '5', action: 'deleted' } } as const;
  expect(await AppEvent.publish(notice)).toBeNull();
  expect(warn).toHaveBeenCalledWith('[AppEvent] 发布事件失败', 'return-order.changed', refused);
});

test('a stock-in order stays saved when the host refuses to hear of it', async () => {
  const change = { action: 'created', orderId: '5' } as const;
  await AppStockInOrder.syncEpcRelation();
  await AppStockInOrder.notifyChanged(change);
  // The first half covers a host that accepts: the change goes through as given, and the sync
  // sends an empty object.
  expect(host.calls.map(({ method, args }) => [method, args[0]])).toEqual([
    ['syncEpcRelation', {}],
    ['notifyChanged', change],
  ]);

  const warn = jest.spyOn(console, 'warn').mockImplementation();
  const refused = new Error('refused');
  const refuse = () => {
    throw refused;
  };
  // From here on both methods throw; null and a warning must take the place of the error.
  host.answer('AppStockInOrder', 'syncEpcRelation', refuse);
  host.answer('AppStockInOrder', 'notifyChanged', refuse);
  expect(await AppStockInOrder.syncEpcRelation()).toBeNull();
  expect(await AppStockInOrder.notifyChanged(change)).toBeNull();
  expect(warn.mock.calls).toEqual([
    ['[AppStockInOrder] 同步 EPC 关联失败', refused],
    ['[AppStockInOrder] 通知原生入库单变更失败', refused],
  ]);
});

test('an event of a module reaches its subscribers under its bare name', () => {
  const heard = jest.fn();
  const unsubscribe = subscribeModuleEvent('onRfidTag', heard);
  host.emit('onRfidTag', { epc: 'E280' });
  unsubscribe();
  // Emitted after unsubscribing, so this second tag must not show up in heard.
  host.emit('onRfidTag', { epc: 'E281' });
  expect(heard.mock.calls).toEqual([[{ epc: 'E280' }]]);
});

test('an SQL request may come without bindings and context', async () => {
  host.answer('AppDataRepository', 'executeNativeSql', () => ({ success: true, rows: [] }));
  await createAppBridgeSql().executeSql({ sql: 'SELECT 1' });
  // Bindings that were left out are sent as an explicit null.
  expect(host.calls.map(({ args }) => args[0])).toEqual([{ sql: 'SELECT 1', bindings: null }]);
});
