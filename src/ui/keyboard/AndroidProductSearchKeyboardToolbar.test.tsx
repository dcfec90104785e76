/*
 * Renders the toolbar as the app itself draws it and checks that a keyboard event sets its bottom
 * edge to the reported height, or to 0 when that is negative.
 */
import { act, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { AndroidProductSearchKeyboardToolbar } from './AndroidProductSearchKeyboardToolbar';
import type { NativeInput } from './useInputKeyboard';

test.each([
  ['stands on the keyboard', 260, 260],
  ['stays above the navigation bar under a keyboard that floats', -48, 0],
])('the toolbar %s', (_, height, bottom) => {
  // This object isn't the focused input, so setNativeProps isn't called on it.
  render(<AndroidProductSearchKeyboardToolbar enabled={true} input={{} as NativeInput} onDone={() => {}} />);
  act(() => void DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { height, screenY: 500 } }));
  expect(screen.root).toHaveStyle({ bottom });
});
