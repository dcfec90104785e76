import { act, renderHook } from '@testing-library/react-native';
import type { LayoutChangeEvent } from 'react-native';
import { TestScreen } from '#standin/jest/TestScreen';
import { useFormScroll } from './useFormScroll';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a form that gets more room on its way to a field goes on to the same place', () => {
  const scrollTo = jest.fn();
  const scrollable = { current: { scrollTo } };
  const { result } = renderHook(() => useFormScroll({ scrollable }), { wrapper: TestScreen });
  let fieldTop = 300;
  act(() => {
    result.current.floatingField('color').onInputFocus(undefined, callback => callback(0, fieldTop, 200, 40));
    jest.advanceTimersByTime(50);
  });
  // It moves already, and has told nothing of it yet.
  fieldTop = 220;
  act(() => {
    result.current.spacer.onLayout({ nativeEvent: { layout: { height: 400 } } } as LayoutChangeEvent);
    jest.advanceTimersByTime(50);
  });
  expect(scrollTo.mock.calls).toEqual([[{ y: 300, animated: true }], [{ y: 300, animated: true }]]);
});
