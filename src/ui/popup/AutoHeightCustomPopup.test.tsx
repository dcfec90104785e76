/*
 * Checks how the popup closes: a refused close, presses during the exit, and removal in the middle
 * of a movement. The helpers render it inside the portal host it draws into, and fake timers let a
 * test stop at a chosen moment of the animation. Waits of 1000 ms outlast both the 350 ms entrance
 * and the 280 ms exit.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef, type ReactNode } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { installPlatformGlobals } from '#/bridge/platform';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { Pressable } from '../Pressable';
import { ActualDimensionsProvider } from '../portal/ActualDimensions';
import { OverlayPortal } from '../portal/OverlayPortal';
import { Text } from '../Text';
import { AutoHeightCustomPopup, type AutoHeightCustomPopupHandle } from './AutoHeightCustomPopup';

beforeAll(installPlatformGlobals);
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const host = (children?: ReactNode) => (
  <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
    <ActualDimensionsProvider>
      <OverlayPortal.Host>{children}</OverlayPortal.Host>
    </ActualDimensionsProvider>
  </SafeAreaInsetsContext>
);
const popup = (onClose: () => unknown) =>
  host(
    <AutoHeightCustomPopup visible={true} onClose={onClose} popupStyle={{ height: 300 }}>
      <Text>Content</Text>
    </AutoHeightCustomPopup>,
  );
/**
 * The backdrop lies beside a modal panel, which hides it from queries unless hidden elements are
 * included.
 */
const closeButton = () => screen.getByLabelText('Close', { includeHiddenElements: true });
const wait = (time: number) => act(async () => jest.advanceTimersByTime(time));

test('a popup stays when its owner refuses to close it', async () => {
  // Refuses once; after that the mock returns undefined, which counts as consent.
  const onClose = jest.fn().mockReturnValueOnce(false);
  render(popup(onClose));
  await wait(1000);
  fireEvent.press(closeButton());
  await wait(1000);
  screen.getByText('Content');
  fireEvent.press(closeButton());
  await wait(1000);
  expect(screen.queryByText('Content')).toBeNull();
  expect(onClose).toHaveBeenCalledTimes(2);
});

test('what is pressed in a popup that moves out does nothing', async () => {
  const onClose = jest.fn();
  const onPress = jest.fn(() => popupRef.current?.handleClose());
  const popupRef = createRef<AutoHeightCustomPopupHandle>();
  const drawing = (visible: boolean) =>
    host(
      <AutoHeightCustomPopup ref={popupRef} visible={visible} onClose={onClose}>
        <Pressable testID="share" onPress={onPress} />
      </AutoHeightCustomPopup>,
    );
  const { rerender } = render(drawing(true));
  await wait(1000);
  // The text has five characters, so this presses five times; only the first may count, as it
  // starts the exit.
  for (const _ of 'twice') fireEvent.press(screen.getByTestId('share'));
  fireEvent.press(closeButton());
  expect([onPress, onClose].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  rerender(drawing(false));
  rerender(drawing(true));
  // Reopening in the middle of the exit must make the content take presses again at once.
  fireEvent.press(screen.getByTestId('share'));
  expect(onPress).toHaveBeenCalledTimes(2);
  await wait(1000);
});

test('a popup that is removed while it moves holds nothing up', async () => {
  const { rerender } = render(popup(() => {}));
  // Stops inside the entrance. Together with the 100 ms below it stays short of 350 ms, so the
  // entrance cannot have ended by itself when `next` is expected.
  await wait(50);
  rerender(host());
  const next = jest.fn();
  runAfterStableLayout(next);
  await wait(100);
  expect(next).toHaveBeenCalled();
});
