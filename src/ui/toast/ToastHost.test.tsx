/*
 * Runs the toast host against the real store with fake timers, so display times and fades can be
 * stepped through exactly. Each test puts a toast into the store, moves the clock and looks at
 * what is on the screen. The store outlives a single test, which is why it is emptied before the
 * host is rendered.
 */
import { act, render, screen } from '@testing-library/react-native';
import { Dimensions, StyleSheet } from 'react-native';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { ToastHost } from './ToastHost';

const { actions } = useAppStore.getState();
/**
 * The async form lets promises and state updates that the timers set off finish before the next
 * check.
 */
const pass = (milliseconds: number) => act(async () => jest.advanceTimersByTimeAsync(milliseconds));

beforeEach(() => {
  jest.useFakeTimers();
  actions.hideToast();
  render(<ToastHost />);
});
afterEach(() => jest.useRealTimers());

// With 1400 the toast is looked for at 1350 and must be gone at 1700, which leaves room for the
// fade of 200 after its time is up.
test.each([
  [undefined, 1400],
  [2000, 2000],
])('a toast goes by itself after its time and the fade-out: %p', async (given, shown) => {
  act(() => showToast('Saved', given));
  await pass(shown - 50);
  expect(screen.getByText('Saved')).toBeTruthy();
  await pass(350);
  expect(screen.queryByText('Saved')).toBeNull();
});

test('a toast shown while another fades out stays for its own time', async () => {
  act(() => actions.showToast({ message: 'First' }));
  await pass(1100);
  act(() => actions.showToast({ message: 'Second', title: 'Order' }));
  expect(screen.queryByText('First')).toBeNull();
  // Counted from the second toast's own start: there at 950, gone at 1300. The first one's fade
  // would have ended long before, and must not take its successor with it.
  await pass(950);
  expect(screen.getByText('Second')).toBeTruthy();
  expect(screen.getByText('Order')).toBeTruthy();
  await pass(350);
  expect(screen.queryByText('Second')).toBeNull();
});

test('a loading toast stays and takes the touches until another replaces it', async () => {
  act(() => actions.showLoadingToast('Saving'));
  await pass(60_000);
  expect(screen.getByText('Saving')).toBeTruthy();
  // The root is the full-window layer: 'auto' makes it catch touches, 'none' lets them through to
  // the app.
  expect(screen.root.props.pointerEvents).toBe('auto');
  act(() => actions.showToast({ message: 'Saved' }));
  expect(screen.queryByText('Saving')).toBeNull();
  expect(screen.root.props.pointerEvents).toBe('none');
});

test('a toast stays inside a window that is turned on its side', () => {
  const upright = Dimensions.get('window');
  act(() => {
    Dimensions.set({ window: { ...upright, width: 800, height: 360 } });
    showToast('Saved');
  });
  // Three quarters of the shorter side: 360 * 0.75 = 270. Taken from the width it would be 600,
  // below the window's bottom edge.
  expect(StyleSheet.flatten(screen.root.props.style).paddingTop).toBe(270);
  act(() => Dimensions.set({ window: upright }));
});
