/*
 * Runs useGoBack on fake timers and counts how often the host is asked to go back. Each case may
 * act before `leavesAfter` is set or 500 ms into its 1000 ms, so the user, the phone's button or
 * an unmount competes with the timer.
 */
import { act, type RenderHookResult, renderHook } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { installTestHost } from '#standin/jest/host';
import { useGoBack } from './useGoBack';

type Screen = RenderHookResult<() => void, { leavesAfter?: number }>;

const goBack = ({ result }: Screen) => act(() => result.current());
const stay = () => {};

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  ['the user only reads', 1, stay, stay],
  ['the user goes back before', 1, goBack, stay],
  ['the user goes back meanwhile', 1, stay, goBack],
  [
    "the phone's button is pressed meanwhile",
    1,
    stay,
    () => act(() => DeviceEventEmitter.emit('hardwareBackPress')),
  ],
  ['the host closes the page meanwhile', 0, stay, ({ unmount }: Screen) => unmount()],
])('a screen that leaves by itself asks the host once at most: %s', async (_, times, before, meanwhile) => {
  const host = installTestHost();
  const navigation = { canGoBack: () => false, goBack: stay };
  const screen: Screen = renderHook(({ leavesAfter }) => useGoBack(navigation, leavesAfter), {
    initialProps: {},
  });
  before(screen);
  screen.rerender({ leavesAfter: 1000 });
  act(() => jest.advanceTimersByTime(500));
  meanwhile(screen);
  // By now 5500 ms have passed since the 1000 ms were set, so a timer that wasn't cleared would
  // show up as one call too many.
  act(() => jest.advanceTimersByTime(5000));
  expect(host.calls.filter(({ method }) => method === 'goBack')).toHaveLength(times);
});
