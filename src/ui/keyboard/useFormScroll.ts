import { useEffect, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  TextInput as NativeTextInput,
  type ScrollView,
  type View,
} from 'react-native';
import type { Rectangle } from '../autocomplete/panelGeometry';
import type { ScrollRequest } from '../input/TextInput';
import type { MeasureField } from './needScroll';
import { useDropdownMaxHeight } from './useDropdownMaxHeight';
import { useKeyboardFooter } from './useKeyboardFooter';
import { useNeedScroll } from './useNeedScroll';

const ASSUMED_KEYBOARD_HEIGHT = 250;
const FIELD_HEIGHT = 40;
const PANEL_GAP = 50;

/** Keeps the field in use, and the choices below it, clear of the keyboard. */
export function useFormScroll({ isPickingTime }: { isPickingTime: boolean }) {
  const page = useRef<View>(null);
  const scrollView = useRef<ScrollView>(null);
  const focused = useRef<{ id: string; isPlain: boolean }>(undefined);
  /** While something is asked to come into view whose picker opens only afterwards. */
  const isShowing = useRef(false);
  const [isScrollEnabled, setScrollEnabled] = useState(true);
  const footer = useKeyboardFooter();
  const { keyboardHeight, keyboardVisible, clearFooter } = footer;
  const { dropdownMaxHeight, onContainerLayout } = useDropdownMaxHeight({
    inputHeight: FIELD_HEIGHT,
    keyboardHeight,
    keyboardVisible,
  });
  const needScroll = useNeedScroll({
    viewportRef: page,
    scrollTo: (y, animated) => scrollView.current?.scrollTo({ y, animated }),
    // A picker takes the place of the keyboard, which leaves.
    getViewportBottomInset: () =>
      keyboardHeight > 0 && !isPickingTime ? keyboardHeight : ASSUMED_KEYBOARD_HEIGHT,
    getExtraHeight: ({ position }) => position.height * (focused.current?.id === 'comments' ? 1.25 : 2),
    getScrollEnabled: () => focused.current !== undefined || isPickingTime || isShowing.current,
    scrollDropdownToTop: true,
  });
  useEffect(() => clearFooter, []);

  const leave = (id: string) => {
    if (focused.current?.id !== id) return;
    focused.current = undefined;
    needScroll.cancelNeedScroll(id);
    footer.notifyInputBlur();
    setScrollEnabled(true);
  };

  return {
    page,
    scrollView,
    footerHeight: footer.footerInset,
    isScrollEnabled,
    onPageLayout: onContainerLayout,
    onScroll: (event: NativeSyntheticEvent<NativeScrollEvent>) => needScroll.onScroll(event),

    /** A touch beside a field whose keyboard the back key has hidden. */
    onPageTouch() {
      if (keyboardVisible || !focused.current?.isPlain) return;
      NativeTextInput.State.currentlyFocusedInput()?.blur();
      leave(focused.current.id);
    },

    abort() {
      needScroll.abortNeedScroll();
      clearFooter();
    },

    /** Brings something that is no input into view. */
    show(id: string, measure: MeasureField) {
      needScroll.beginNeedScroll(id);
      isShowing.current = true;
      needScroll.onNeedScroll(null, 'formLabel', undefined, measure, id);
      isShowing.current = false;
    },

    textField(id: string): ScrollRequest {
      return {
        scrollType: 'formLabel',
        sourceId: id,
        onInputFocus() {
          focused.current = { id, isPlain: true };
          needScroll.beginNeedScroll(id);
          footer.setInputFocused();
        },
        onNeedScroll: ({ scrollType, dropDownHeight, measure, sourceId }) =>
          needScroll.onNeedScroll(null, scrollType, dropDownHeight, measure, sourceId),
        onCancelNeedScroll: leave,
      };
    },

    searchField(id: string) {
      return {
        maxDropdownHeight: dropdownMaxHeight,
        updatePosition: true,
        setScrollEnabled,
        onNeedScroll: (field: Rectangle | undefined, measure?: MeasureField) =>
          needScroll.onNeedScroll(field, 'autoComplete', dropdownMaxHeight, measure, id),
        onInputFocus() {
          focused.current = { id, isPlain: false };
          needScroll.beginNeedScroll(id);
          footer.setInputFocused({ dropdownMaxHeight, gap: PANEL_GAP });
        },
        onInputBlur: () => leave(id),
      };
    },
  };
}

export type FormScroll = Omit<ReturnType<typeof useFormScroll>, 'page' | 'scrollView'>;
