import { type RefObject, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { Keyboard, type KeyboardEvent, TextInput } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { type FooterMode, footerHeight } from './footerHeight';
import { useKeyboardToolbarBounds } from './KeyboardToolbarWindow';

export interface KeyboardFooterOptions {
  /** How long a field may be without focus before the footer drops: moving to the next field keeps it. */
  blurDelay?: number;
  listenKeyboard?: boolean;
  showFooterOnFocus?: boolean;
  showFooterOnKeyboard?: boolean;
  onKeyboardShow?: (event: KeyboardEvent) => void;
  onKeyboardHide?: () => void;
}

export interface KeyboardFooter {
  /** With the toolbar over it. */
  keyboardHeight: number;
  /** The upper edge of keyboard and toolbar while the keyboard shows. */
  keyboardY: number | undefined;
  keyboardHeightRef: RefObject<number>;
  keyboardVisible: boolean;
  inputFocusCountRef: RefObject<number>;
  footerInset: number;
  footerVisible: boolean;
  /** The same object while the height is the same. */
  footerSpacerStyle: { height: number };
  setInputFocused(mode?: FooterMode): void;
  notifyInputBlur(): void;
  clearFooter(): void;
  clearFooterTimer(): void;
}

/** The empty space below a form while a field is focused, so that the lowest field can be scrolled clear. */
export function useKeyboardFooter({
  blurDelay = 80,
  listenKeyboard = true,
  showFooterOnFocus = true,
  showFooterOnKeyboard = false,
  onKeyboardShow,
  onKeyboardHide,
}: KeyboardFooterOptions = {}): KeyboardFooter {
  const toolbar = useKeyboardToolbarBounds();
  const toolbarHeight = toolbar?.height ?? 0;
  const storedHeight = useAppStore(state => state.ui.keyboardHeight);

  const [lastHeight, setLastHeight] = useState(0);
  const [keyboardTop, setKeyboardTop] = useState<number>();
  const [footerInset, setFooterInset] = useState(0);
  const keyboardHeightRef = useRef(0);
  const inputFocusCountRef = useRef(0);
  const mode = useRef<FooterMode>('keyboard');
  const blurTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  function rememberHeight(height: number) {
    keyboardHeightRef.current = height;
    setLastHeight(height);
  }

  function coveredHeight(): number {
    const height = keyboardHeightRef.current || useAppStore.getState().ui.keyboardHeight;
    return toolbar?.keyboardHeight ?? Math.max(0, height);
  }

  function applyFooter() {
    const next = footerHeight(mode.current, coveredHeight(), toolbarHeight);
    // Fractions of a pixel aren't worth a new layout of the form.
    setFooterInset(current => (Math.abs(next - current) < 1 ? current : next));
  }

  function clearFooterTimer() {
    clearTimeout(blurTimer.current);
  }

  function clearFooter() {
    clearFooterTimer();
    inputFocusCountRef.current = 0;
    mode.current = 'keyboard';
    setFooterInset(0);
  }

  function setInputFocused(nextMode: FooterMode = 'keyboard') {
    clearFooterTimer();
    const wasFocused = inputFocusCountRef.current > 0;
    inputFocusCountRef.current = 1;
    const covered = coveredHeight();
    // While the focus moves from field to field the largest footer stays, else the form would jump.
    const needsMore =
      footerHeight(nextMode, covered, toolbarHeight) > footerHeight(mode.current, covered, toolbarHeight);
    if (!wasFocused || needsMore) mode.current = nextMode;
    if (showFooterOnFocus && covered > 0) applyFooter();
  }

  function notifyInputBlur() {
    clearFooterTimer();
    blurTimer.current = setTimeout(() => {
      inputFocusCountRef.current = 0;
      setFooterInset(0);
    }, blurDelay);
  }

  const followHeights = useEffectEvent(() => {
    if (!listenKeyboard || storedHeight > 0) rememberHeight(storedHeight);
    const isKeyboardKnown = storedHeight > 0 || !listenKeyboard || toolbar != null;
    const isFooterWanted = inputFocusCountRef.current > 0 || (showFooterOnKeyboard && toolbar != null);
    if (isKeyboardKnown && isFooterWanted) applyFooter();
  });
  useEffect(
    () => followHeights(),
    [storedHeight, toolbarHeight, toolbar?.keyboardHeight, listenKeyboard, showFooterOnKeyboard],
  );

  const keyboardShown = useEffectEvent((event: KeyboardEvent) => {
    // Less than 0 if it floats.
    const height = Math.max(0, event.endCoordinates.height);
    rememberHeight(height);
    setKeyboardTop(event.endCoordinates.screenY);
    useAppStore.getState().actions.setKeyboardHeight(height);
    if (showFooterOnKeyboard || (showFooterOnFocus && inputFocusCountRef.current > 0)) applyFooter();
    onKeyboardShow?.(event);
  });
  const keyboardHidden = useEffectEvent(() => {
    setKeyboardTop(undefined);
    onKeyboardHide?.();
    // The back key hides the keyboard while the field keeps the focus; its footer then stays.
    requestAnimationFrame(() => {
      if (TextInput.State.currentlyFocusedInput() == null) clearFooter();
    });
  });
  useEffect(() => {
    if (!listenKeyboard) return;
    const shown = Keyboard.addListener('keyboardDidShow', event => keyboardShown(event));
    const hidden = Keyboard.addListener('keyboardDidHide', () => keyboardHidden());
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, [listenKeyboard]);

  useEffect(() => clearFooterTimer, []);

  return {
    keyboardHeight: (toolbar?.keyboardHeight ?? lastHeight) + toolbarHeight,
    keyboardY: keyboardTop == null ? undefined : keyboardTop - toolbarHeight,
    keyboardHeightRef,
    keyboardVisible: keyboardTop != null || toolbar != null,
    inputFocusCountRef,
    footerInset,
    footerVisible: footerInset > 0,
    // A list that gets a new style object lays its footer out again.
    footerSpacerStyle: useMemo(() => ({ height: footerInset }), [footerInset]),
    setInputFocused,
    notifyInputBlur,
    clearFooter,
    clearFooterTimer,
  };
}
