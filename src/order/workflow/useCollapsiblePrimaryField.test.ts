/*
 * Drives the hook with made-up touches, scrolls and timers, and reads from the shared offset
 * whether the field is in sight: 0 means shown, COLLAPSED means away. openField sets the hook up
 * and gives each test the gestures it needs.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { makeMutable } from 'react-native-reanimated';
import { useCollapsiblePrimaryField } from './useCollapsiblePrimaryField';

const COLLAPSED = 55;

// The offset is reached over time, so the tests move the clock themselves.
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * Handlers are read from result.current at each call, so that a gesture after a change meets the
 * latest ones.
 */
function openField(settings: Partial<Parameters<typeof useCollapsiblePrimaryField>[0]> = {}) {
  const offset = makeMutable(0);
  const usual = { enabled: true, sharedCollapseOffset: offset, resetKey: 'sales-order:create', ...settings };
  const { result, rerender } = renderHook(useCollapsiblePrimaryField, { initialProps: usual });
  const touch = (pageY: number) => ({ nativeEvent: { touches: [{ pageY }] } }) as GestureResponderEvent;
  const scroll = (y: number) =>
    ({ nativeEvent: { contentOffset: { y } } }) as NativeSyntheticEvent<NativeScrollEvent>;
  // Lets 300 ms pass before reading, so that a movement under way can finish.
  const settled = () => {
    act(() => jest.advanceTimersByTime(300));
    return offset.get();
  };
  return {
    settled,
    // Merged with the first settings, not with the last change: whatever is left out goes back to
    // its beginning.
    change: (change: typeof settings) => rerender({ ...usual, ...change }),
    interact: (active: boolean) => act(() => result.current.handleInteractionChange(active)),
    /** A finger goes through these heights and lifts. */
    drag(...heights: number[]) {
      const [first = 0, ...rest] = heights;
      result.current.handleTouchStart(touch(first));
      for (const height of rest) result.current.handleTouchMove(touch(height));
      result.current.handleTouchEnd();
      return settled();
    },
    // Like drag, but by the list's position, where a growing number means that lines go up.
    scroll(...positions: number[]) {
      const [first = 0, ...rest] = positions;
      result.current.handleScrollBeginDrag(scroll(first));
      for (const position of rest) result.current.handleScroll(scroll(position));
      result.current.handleScrollEndDrag();
      return settled();
    },
  };
}

test('lines pushed up take the field away, pulled down they bring it back', () => {
  const { drag, scroll } = openField();
  // Three points are too few; four are enough, even in two steps of two as in the next line.
  expect(drag(300, 297)).toBe(0);
  expect(drag(300, 298, 296)).toBe(COLLAPSED);
  expect(drag(300, 303)).toBe(COLLAPSED);
  expect(drag(300, 304)).toBe(0);
  // The way back was too short to count.
  expect(drag(300, 290, 293)).toBe(COLLAPSED);
  expect(scroll(50, 20)).toBe(0);
  // Coming back from beyond the top, from -10 to 3, does not count as pushing the lines up.
  expect(scroll(0, -10, 3)).toBe(0);
  expect(scroll(0, 10)).toBe(COLLAPSED);
});

test('the field comes back and stays while the user works in it', () => {
  const { drag, interact, settled } = openField();
  drag(300, 200);
  interact(true);
  expect(settled()).toBe(0);
  // The same drag that took the field away before has no effect during the interaction.
  expect(drag(300, 200)).toBe(0);
  interact(false);
  expect(drag(300, 200)).toBe(COLLAPSED);
});

test('a short screen keeps it away, until a message asks for it', () => {
  const { change, drag, settled } = openField({ forceCollapsed: true });
  expect(settled()).toBe(COLLAPSED);
  expect(drag(200, 300)).toBe(COLLAPSED);
  // The new request wins although the screen is still short.
  change({ forceCollapsed: true, revealRequestId: 1 });
  expect(settled()).toBe(0);
  // This also drops the request id, and the field must stay in sight all the same.
  change({ forceCollapsed: false });
  expect(settled()).toBe(0);
});

test('another mode begins with the field in sight', () => {
  const { change, drag, settled } = openField();
  drag(300, 200);
  change({ resetKey: 'sales-order:edit' });
  expect(settled()).toBe(0);
  // Switched off, the field no longer follows a drag.
  change({ enabled: false });
  expect(drag(300, 200)).toBe(0);
});
