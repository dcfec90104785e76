/*
 * Drives both schedulers with fake timers, so that frames and delays pass only when a test moves
 * the clock. One part checks when held-back work starts, the other which of several calls
 * survives.
 */
import { renderHook } from '@testing-library/react-native';
import { runAfterStableLayout, screenMovement } from './runAfterStableLayout';
import { useDebounce } from './useDebounce';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('late work waits for everything that moves, but not for a movement whose end is never told', () => {
  const [page, popup] = [screenMovement(), screenMovement()];
  const action = jest.fn();
  runAfterStableLayout(action);
  page.begin();
  popup.begin();
  jest.advanceTimersByTime(300);
  page.end();
  jest.advanceTimersByTime(300);
  // The page has ended, but the popup is 600 ms into its movement, still under the limit of 1000.
  expect(action).not.toHaveBeenCalled();
  popup.end();
  jest.advanceTimersByTime(100);
  expect(action).toHaveBeenCalledTimes(1);

  // This movement gets no `end()`. Its own limit ends it after 1000 ms, and the action follows
  // some frames later.
  page.begin();
  runAfterStableLayout(action);
  jest.advanceTimersByTime(2000);
  expect(action).toHaveBeenCalledTimes(2);
});

test('of a burst of calls the last one runs, with the newest callback, and none after its owner has gone', () => {
  const [first, newest] = [jest.fn<void, [number]>(), jest.fn<void, [number]>()];
  const { result, rerender, unmount } = renderHook(
    ({ callback }: { callback: typeof first }) => useDebounce(callback),
    {
      initialProps: { callback: first },
    },
  );
  for (const call of [1, 2, 3, 4, 5]) result.current(call);
  // The callback changes while the timer is running: the pending call must reach the new one, with
  // the arguments of the fifth call.
  rerender({ callback: newest });
  jest.advanceTimersByTime(300);
  expect(first).not.toHaveBeenCalled();
  expect(newest.mock.calls).toEqual([[5]]);
  result.current(6);
  unmount();
  jest.advanceTimersByTime(300);
  // Still the one call from before: unmounting cleared the timer of the sixth.
  expect(newest).toHaveBeenCalledTimes(1);
});
