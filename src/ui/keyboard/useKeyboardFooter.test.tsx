/*
 * Checks how high `useKeyboardFooter` makes the footer as the keyboard comes and goes and the
 * focus moves. Native keyboard events are emitted by hand, focus and blur go through the hook's
 * own functions, and a fake clock decides whether a blur has lasted long enough to count.
 */
import { act, renderHook } from '@testing-library/react-native';
import { DeviceEventEmitter, TextInput } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { type KeyboardFooterOptions, useKeyboardFooter } from './useKeyboardFooter';

beforeEach(() => {
  jest.useFakeTimers();
  // The store outlives a single test, so a height left in it would reach the next one.
  useAppStore.getState().actions.setKeyboardHeight(0);
});
afterEach(() => jest.useRealTimers());

function renderFooter(options?: KeyboardFooterOptions) {
  const { result } = renderHook(() => useKeyboardFooter(options));
  return {
    // A function, because each render replaces `result.current` and a value read once would go
    // stale.
    footer: () => result.current.footerInset,
    act: (step: (current: typeof result.current) => void) => act(() => step(result.current)),
    result,
  };
}

function showKeyboard(height: number) {
  act(() => {
    DeviceEventEmitter.emit('keyboardDidShow', {
      endCoordinates: { height, screenY: 800 - height, screenX: 0, width: 360 },
    });
  });
}

function hideKeyboard() {
  act(() => {
    DeviceEventEmitter.emit('keyboardDidHide', {});
    // Runs whatever the hook has put off until after the hiding, so that the tests see the final
    // footer.
    jest.runAllTimers();
  });
}

test('the footer is as high as the keyboard while a field is focused', () => {
  const form = renderFooter();
  showKeyboard(300);
  expect(form.footer()).toBe(0);
  form.act(current => current.setInputFocused());
  expect(form.footer()).toBe(300);
  expect(form.result.current).toMatchObject({ keyboardY: 500, keyboardVisible: true, keyboardHeight: 300 });
});

test('moving to the next field keeps the footer, leaving the last one drops it', () => {
  const form = renderFooter();
  showKeyboard(300);
  form.act(current => current.setInputFocused());
  form.act(current => current.notifyInputBlur());
  // One millisecond short of the 80 after which a blur drops the footer. The new focus must also
  // cancel that drop, which the 200 that follow would otherwise bring about.
  act(() => jest.advanceTimersByTime(79));
  form.act(current => current.setInputFocused());
  act(() => jest.advanceTimersByTime(200));
  expect(form.footer()).toBe(300);

  form.act(current => current.notifyInputBlur());
  act(() => jest.advanceTimersByTime(80));
  expect(form.footer()).toBe(0);
});

test('the largest footer stays while the focus moves, and goes with the last focus', () => {
  const form = renderFooter();
  showKeyboard(300);
  form.act(current => current.setInputFocused({ dropdownMaxHeight: 200, gap: 5 }));
  form.act(current => current.setInputFocused('keyboard'));
  // The dropdown asked for 300 + 200 + 5; `keyboard` alone would need just 300, but the larger
  // footer stays.
  expect(form.footer()).toBe(505);
  form.act(current => current.setInputFocused('doubleKeyboard'));
  // Twice the keyboard's 300 is more than 505, so the footer grows.
  expect(form.footer()).toBe(600);

  form.act(current => current.notifyInputBlur());
  act(() => jest.advanceTimersByTime(80));
  form.act(current => current.setInputFocused('keyboard'));
  // Back to 300, which shows that the earlier maximum of 600 went with the last focus.
  expect(form.footer()).toBe(300);
});

test('hiding the keyboard drops the footer unless the field keeps the focus', () => {
  const form = renderFooter();
  // Any object stands for an input that still has the focus, and null below for none.
  const focused = jest.spyOn(TextInput.State, 'currentlyFocusedInput').mockReturnValue({} as never);
  showKeyboard(300);
  form.act(current => current.setInputFocused());
  hideKeyboard();
  expect(form.footer()).toBe(300);

  focused.mockReturnValue(null as never);
  showKeyboard(300);
  hideKeyboard();
  expect(form.footer()).toBe(0);
});

test('a keyboard that floats covers nothing, though Android tells of a height below 0', () => {
  const form = renderFooter();
  showKeyboard(-48);
  expect(form.result.current.keyboardHeight).toBe(0);
  expect(useAppStore.getState().ui.keyboardHeight).toBe(0);
});

test('the spacer’s style is the same object while the height differs by less than a pixel', () => {
  const form = renderFooter();
  showKeyboard(300);
  form.act(current => current.setInputFocused());
  const { footerSpacerStyle } = form.result.current;
  showKeyboard(300.4);
  // `toBe` compares identity: 300.4 is only 0.4 away from 300, so the old object is kept, while
  // 340 brings a new one.
  expect(form.result.current.footerSpacerStyle).toBe(footerSpacerStyle);
  showKeyboard(340);
  expect(form.result.current.footerSpacerStyle).toEqual({ height: 340 });
});
