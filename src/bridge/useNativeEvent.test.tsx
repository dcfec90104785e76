/*
 * Checks the two hooks for host notices by emitting them through a test host that is installed
 * anew for every test.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { notificationService } from './platform';
import { useNativeEvent, useNativeEvents } from './useNativeEvent';

let host: Host;
/**
 * Within `act`, so that drawings a callback causes are done before the next expectation.
 */
const notify = (type: string, data: object) => act(() => host.emit(type, data));

beforeEach(() => {
  host = installTestHost();
});
afterEach(() => jest.restoreAllMocks());

test('a notice reaches the newest callback of every screen that waits for its type', () => {
  // The spy still calls through; it counts how often the hook subscribes.
  const subscribe = jest.spyOn(notificationService, 'subscribe');
  const heard: string[] = [];
  const listen = (screen: string, type = 'NativeNotNewClient') => ({
    type,
    callback: ({ id }: Record<string, unknown>) => heard.push(`${screen} ${id}`),
  });
  const hook = ({ type, callback }: ReturnType<typeof listen>) => useNativeEvent(type, callback);
  const first = renderHook(hook, { initialProps: listen('old') });
  const second = renderHook(hook, { initialProps: listen('other') });
  first.rerender(listen('new'));
  notify('NativeNotNewClient', { id: 1 });
  expect(heard).toEqual(['new 1', 'other 1']);
  // One subscription for each screen: the new callback of the first was picked up without another.
  expect(subscribe).toHaveBeenCalledTimes(2);

  first.rerender(listen('new', 'NativeNotNewFactory'));
  second.unmount();
  notify('NativeNotNewClient', { id: 2 });
  notify('NativeNotNewFactory', { id: 3 });
  // Notice 2 finds nobody, as the first screen has changed its type and the second is gone;
  // `slice(2)` skips the two entries of the first round.
  expect(heard.slice(2)).toEqual(['new 3']);
});

test('of two entries of one type the later is called, once', () => {
  const [earlier, later, other] = [jest.fn(), jest.fn(), jest.fn()];
  const entries = [
    { eventType: 'NativeNotNewCloth', callback: earlier },
    { eventType: 'NativeNotNewCloth', callback: later },
    { eventType: 'NativeNotNewProduct', callback: other },
  ];
  // The same array with every drawing, since the hook subscribes anew whenever `entries` is
  // another one.
  const { unmount } = renderHook(() => useNativeEvents(entries));
  notify('NativeNotNewCloth', { id: 1 });
  expect([earlier, later, other].map(({ mock }) => mock.calls.length)).toEqual([0, 1, 0]);
  unmount();
  notify('NativeNotNewProduct', { id: 2 });
  expect(other).not.toHaveBeenCalled();
});
