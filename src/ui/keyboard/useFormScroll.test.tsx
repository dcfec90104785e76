/*
 * Checks where and how `useFormScroll` sends a form when the form doesn't report its movement.
 * Both tests focus a field with a made-up measurement, move the fake clock past the hook's waits
 * and compare the calls that reach `scrollTo`; neither of them calls `onScroll`.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { LayoutChangeEvent } from 'react-native';
import { TestScreen } from '#standin/jest/TestScreen';
import type { MeasureField } from './needScroll';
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
    // The spacer grows from 0 to 400 while no keyboard is up, so the hook repeats its earlier aim
    // of 300. Measuring anew would start from 220, a place the field only passes through.
    result.current.spacer.onLayout({ nativeEvent: { layout: { height: 400 } } } as LayoutChangeEvent);
    jest.advanceTimersByTime(50);
  });
  expect(scrollTo.mock.calls).toEqual([[{ y: 300, animated: true }], [{ y: 300, animated: true }]]);
});

test.each(['floating', 'plain'])('a form that was stopped on its way jumps to its %s field', kind => {
  const scrollTo = jest.fn();
  const scrollable = { current: { scrollTo } };
  const { result } = renderHook(() => useFormScroll({ scrollable }), { wrapper: TestScreen });
  const measure: MeasureField = callback => callback(0, 1900, 200, 40);
  act(() => {
    if (kind === 'floating') result.current.floatingField('color').onInputFocus(undefined, measure);
    else {
      const { scrollType, sourceId = '', ...price } = result.current.textField('price');
      price.onInputFocus?.(sourceId);
      price.onNeedScroll({ scrollType, sourceId, measure });
    }
    // Long enough for the wait for a keyboard, the first attempt and the jump that follows it.
    jest.advanceTimersByTime(2000);
  });
  const { y } = scrollTo.mock.lastCall[0];
  // With no scroll event the form counts as stuck, so the same offset is sent again without
  // animation.
  expect(scrollTo.mock.calls.slice(-2)).toEqual([[{ y, animated: true }], [{ y, animated: false }]]);
  // Only a floating field has options that wait for the form to rest.
  expect(result.current.floatingField('color').dropdownRevealReady).toBe(kind === 'floating');
});
