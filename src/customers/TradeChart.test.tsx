/*
 * Tests the pause that TradeChart keeps between a zoom and the next touch. The gesture hooks are
 * wrapped in mocks that still call the library, so the test can take the handlers from their
 * arguments and call them without real touches. Fake timers move the clock.
 */
import { act, render, screen } from '@testing-library/react-native';
import { GestureHandlerRootView, usePinchGesture, useTapGesture } from 'react-native-gesture-handler';
import { TradeChart } from './TradeChart';
import { TRADE_DAYS, tradePoints } from './tradeDays';

jest.mock('react-native-gesture-handler', () => {
  const library = jest.requireActual('react-native-gesture-handler');
  return {
    ...library,
    usePinchGesture: jest.fn(library.usePinchGesture),
    useTapGesture: jest.fn(library.useTapGesture),
  };
});

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a touch opens no card until the fingers have rested since the end of a zoom', () => {
  const points = tradePoints(Array(TRADE_DAYS).fill({ date: 'A day' }));
  render(
    <GestureHandlerRootView>
      <TradeChart points={points} />
    </GestureHandlerRootView>,
  );
  // Looked up anew for each gesture, because a redraw passes new handlers to the hooks.
  const gesture = (hook: unknown) => (hook as jest.Mock).mock.lastCall?.[0];
  const zoom = (scale: number) => act(() => gesture(usePinchGesture).onUpdate({ scale, focalX: 100 }));
  const touch = () => act(() => gesture(useTapGesture).onActivate({ x: 100, y: 100 }));
  zoom(1.2);
  act(() => jest.advanceTimersByTime(150));
  zoom(1.4);
  // Now 300 ms since the first zoom but 150 since the second, so the touch is ignored. Another 50
  // complete the rest of 200.
  act(() => jest.advanceTimersByTime(150));
  touch();
  expect(screen.queryByText('A day')).toBeNull();
  act(() => jest.advanceTimersByTime(50));
  touch();
  expect(screen.getByText('A day')).toBeOnTheScreen();
});
