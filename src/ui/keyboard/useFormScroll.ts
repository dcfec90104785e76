import { type RefObject, useEffect, useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  TextInput as NativeTextInput,
  type ScrollView,
  type View,
} from 'react-native';
import type { Rectangle } from '../autocomplete/panelGeometry';
import type { ScrollRequest } from '../input/TextInput';
import { FORM_LABEL_DELAY, type MeasureField } from './needScroll';
import type { RevealFocusedInputOptions } from './revealFocusedInput';
import { useDropdownMaxHeight } from './useDropdownMaxHeight';
import { useKeyboardFooter } from './useKeyboardFooter';
import { useNeedScroll } from './useNeedScroll';

interface OffsetList {
  scrollToOffset(target: { offset: number; animated?: boolean }): void;
}

interface Options {
  /** What scrolls: a scroll view or a list. */
  scrollable: RefObject<Pick<ScrollView, 'scrollTo'> | OffsetList | null>;
  /** Height of a search field. */
  fieldHeight?: number;
  /** Stays free below a search field's options. */
  gap?: number;
  /** Of a heading that stays at the top: on a short screen a plain field keeps less free below it than go behind that. */
  pinnedHeight?: number;
  /** A picker has taken the keyboard's place. */
  isPicking?: boolean;
}

interface FocusedField {
  id: string;
  kind: 'plain' | 'search' | 'floating';
  /** What stays free below a plain field, in heights of the field. */
  heightsBelow: number;
  measure?: MeasureField;
}

const ASSUMED_KEYBOARD_HEIGHT = 250;
const ROW_HEIGHT = 48;
/** A keyboard that takes longer isn't coming: the device has keys of its own. */
const KEYBOARD_OPENS = 400;
/** A form that hasn't moved for so long has come to rest. */
const RESTS = 80;

/**
 * Keeps the field in use, and the choices below it, clear of the keyboard. `page` and `onPageLayout` are for the view
 * that frames what scrolls, `spacer` for one at the end of its content. A field takes what `textField`, `searchField`
 * (`AutoComplete`) or `floatingField` (`PortalFastAutoComplete`) answers for its id.
 */
export function useFormScroll({
  scrollable,
  fieldHeight = 40,
  gap = 50,
  pinnedHeight,
  isPicking = false,
}: Options) {
  const page = useRef<View>(null);
  const focused = useRef<FocusedField>(undefined);
  /** While something is asked to come into view whose picker opens only afterwards. */
  const isShowing = useRef(false);
  const room = useRef(0);
  /** Where the form was sent for the focused field. */
  const aim = useRef<number>(undefined);
  /** It was sent, and hasn't moved since. */
  const isStuck = useRef(false);
  const jumps = useRef(false);
  /** Runs until the focused field has found its place. */
  const placing = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [isSearching, setSearching] = useState(false);
  /** The floating field whose options may open. Opened earlier, they would hang where it was before the scrolling. */
  const [restingId, setRestingId] = useState<string>();
  const [isScrollEnabled, setScrollEnabled] = useState(true);
  const footer = useKeyboardFooter();
  const { keyboardHeight, keyboardVisible, clearFooter } = footer;
  const { containerHeight, dropdownMaxHeight, onContainerLayout } = useDropdownMaxHeight({
    inputHeight: fieldHeight,
    gap,
    keyboardHeight,
    keyboardVisible,
  });
  // A picker takes the place of the keyboard, which leaves.
  const coveredHeight = keyboardHeight > 0 && !isPicking ? keyboardHeight : ASSUMED_KEYBOARD_HEIGHT;
  const needScroll = useNeedScroll({
    viewportRef: page,
    scrollTo,
    getViewportBottomInset: () => coveredHeight,
    getExtraHeight({ position: { height } }) {
      const wanted = height * (focused.current?.heightsBelow ?? 2);
      if (pinnedHeight === undefined) return wanted;
      return Math.min(wanted, Math.max(0, containerHeight - coveredHeight - pinnedHeight - height));
    },
    getScrollEnabled: () => focused.current !== undefined || isPicking || isShowing.current,
    scrollDropdownToTop: true,
  });

  function scrollTo(offset: number) {
    aim.current = offset;
    isStuck.current = true;
    const animated = !jumps.current;
    const target = scrollable.current;
    if (target && 'scrollToOffset' in target) target.scrollToOffset({ offset, animated });
    else target?.scrollTo({ y: offset, animated });
  }

  function askForScroll(measure?: MeasureField) {
    const field = focused.current;
    if (!field) return;
    field.measure = measure ?? field.measure;
    const scrollType = field.kind === 'plain' ? 'formLabel' : 'autoComplete';
    needScroll.onNeedScroll(null, scrollType, undefined, field.measure, field.id);
  }

  function stopPlacing() {
    clearTimeout(placing.current);
    placing.current = undefined;
  }

  /** Sends the form to the focused field; `then` runs once it must have arrived, unless it moves again. */
  function place(then: () => void) {
    isStuck.current = false;
    askForScroll();
    const isPlain = focused.current?.kind === 'plain';
    placing.current = setTimeout(then, isPlain ? FORM_LABEL_DELAY + RESTS : RESTS);
  }

  function rest() {
    placing.current = undefined;
    jumps.current = false;
    if (focused.current?.kind === 'floating') setRestingId(focused.current.id);
  }

  /** Looks at the field's place again once nothing moves: measured on the way, it comes out wrong. */
  function placeAfter(delay: number) {
    clearTimeout(placing.current);
    jumps.current = false;
    setRestingId(undefined);
    placing.current = setTimeout(
      () =>
        place(() => {
          if (!isStuck.current) {
            rest();
            return;
          }
          // What is typed or touched meanwhile ends the sliding, even before it begins. A jump arrives.
          jumps.current = true;
          place(rest);
        }),
      delay,
    );
  }

  useEffect(
    () => () => {
      stopPlacing();
      clearFooter();
    },
    [],
  );

  function forget() {
    focused.current = undefined;
    stopPlacing();
    setSearching(false);
    setScrollEnabled(true);
  }

  function enter(id: string, kind: FocusedField['kind'], heightsBelow = 2) {
    focused.current = { id, kind, heightsBelow };
    aim.current = undefined;
    needScroll.beginNeedScroll(id);
    const isPlain = kind === 'plain';
    setSearching(!isPlain);
    placeAfter(keyboardVisible ? RESTS : KEYBOARD_OPENS);
    footer.setInputFocused(
      isPlain ? { dropdownMaxHeight: heightsBelow * ROW_HEIGHT, gap: 0 } : { dropdownMaxHeight, gap },
    );
  }

  function leave(id: string) {
    if (focused.current?.id !== id) return;
    forget();
    needScroll.cancelNeedScroll(id);
    footer.notifyInputBlur();
  }

  return {
    page,
    isScrollEnabled,
    onPageLayout: onContainerLayout,

    spacer: {
      pointerEvents: 'none' as const,
      // Also without a keyboard the lowest field needs room for its options.
      style: { height: Math.max(footer.footerInset, isSearching ? dropdownMaxHeight + gap : 0) },
      onLayout({ nativeEvent }: LayoutChangeEvent) {
        const { height } = nativeEvent.layout;
        const hasGrown = height > room.current + 1;
        room.current = height;
        if (!hasGrown || !focused.current) return;
        // Until now the form may have ended before the field was clear.
        if (keyboardVisible) placeAfter(RESTS);
        // It may be on its way still, and measured there, its place comes out wrong.
        else if (aim.current !== undefined) scrollTo(aim.current);
        else askForScroll();
      },
    },

    onScroll(event: NativeSyntheticEvent<NativeScrollEvent>) {
      const before = needScroll.scrollTopRef.current;
      needScroll.onScroll(event);
      // At rest the browser tells its place once more.
      if (Math.abs(needScroll.scrollTopRef.current - before) < 1) return;
      isStuck.current = false;
      if (placing.current && keyboardVisible) placeAfter(RESTS);
    },

    /** A touch beside a field whose keyboard the back key has hidden. */
    onPageTouch() {
      const field = focused.current;
      // The second tap of two comes while the keyboard is still on its way.
      if (keyboardVisible || placing.current || field?.kind !== 'plain') return;
      NativeTextInput.State.currentlyFocusedInput()?.blur();
      leave(field.id);
    },

    abort() {
      forget();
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

    textField(id: string, heightsBelow?: number): ScrollRequest {
      return {
        scrollType: 'formLabel',
        sourceId: id,
        onInputFocus: () => enter(id, 'plain', heightsBelow),
        onNeedScroll: ({ measure }) => askForScroll(measure),
        onCancelNeedScroll: leave,
      };
    },

    searchField(id: string) {
      return {
        maxDropdownHeight: dropdownMaxHeight,
        updatePosition: true,
        useMeasure: true,
        setScrollEnabled,
        onInputFocus: () => enter(id, 'search'),
        onInputBlur: () => leave(id),
        onNeedScroll(field: Rectangle | undefined, measure?: MeasureField) {
          const scrolled = needScroll.scrollTopRef.current;
          askForScroll(
            measure ??
              (field &&
                (callback => {
                  const y = field.y + scrolled - needScroll.scrollTopRef.current;
                  callback(field.x, y, field.width, field.height);
                })),
          );
        },
      };
    },

    floatingField(id: string) {
      return {
        maxDropdownHeight: dropdownMaxHeight,
        setScrollEnabled,
        dropdownRevealReady: restingId === id,
        onInputFocus(options?: RevealFocusedInputOptions, measure?: MeasureField) {
          enter(id, 'floating');
          askForScroll(measure);
          // Options that come without a keyboard tell how much room they need.
          if (options) placeAfter(RESTS);
        },
        onInputBlur: () => leave(id),
      };
    },
  };
}

/** What a form's fields ask of it. */
export type FormScroll = Pick<
  ReturnType<typeof useFormScroll>,
  'textField' | 'searchField' | 'floatingField' | 'show' | 'abort'
>;
