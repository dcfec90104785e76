/*
 * Works out how far a form has to scroll for a field to clear the keyboard, and asks the form to
 * do it. Focus and blur set the active source; a measuring request from that source waits a frame,
 * and for a label's field a delay first, then measures the field and the viewport and compares the
 * needed height with the visible one. A shared counter and the active source tell whether a
 * waiting request still counts. A request with a ready position skips that test.
 */
import type { RefObject } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { type Measurable, measurePlace } from '../anchored/useAnchorFrame';

/** A field's place in the app. */
export interface FieldPosition {
  x?: number;
  y: number;
  width?: number;
  height: number;
}

export type MeasureField = (callback: (x: number, y: number, width: number, height: number) => void) => void;

export interface NeedScrollOptions {
  /** The view whose visible part counts, usually the scroll view's frame. */
  viewportRef: RefObject<Measurable | null>;
  scrollTo(offset: number, animated: boolean): void;
  /** The room that a field needs below it, or null for no scrolling. */
  getExtraHeight(request: {
    position: FieldPosition;
    scrollType: string;
    dropDownHeight: number | undefined;
  }): number | null;
  /**
   * Comes before the insets: when given, its result is used as it is, without the clamp at 0.
   */
  getVisibleHeight?(viewportHeight: number, scrollType: string, viewportY: number): number;
  getViewportBottomInset?(scrollType: string): number;
  getScrollEnabled?(): boolean;
  /** Brings a field with a dropdown to the viewport's top. */
  scrollDropdownToTop?: boolean;
  excludeAndroidBottomSystemInset?: boolean;
}

export interface NeedScrollController {
  scrollTopRef: RefObject<number>;
  onScroll(event: NativeSyntheticEvent<NativeScrollEvent>): void;
  onNeedScroll(
    position: FieldPosition | null | undefined,
    scrollType?: string,
    dropDownHeight?: number,
    measure?: MeasureField,
    sourceId?: string,
  ): void;
  beginNeedScroll(sourceId: string): void;
  cancelNeedScroll(sourceId?: string): void;
  abortNeedScroll(): void;
}

/** The keyboard's height while none is known yet. */
const ASSUMED_KEYBOARD_HEIGHT = 280;
/** A label's field moves when the keyboard opens; measured earlier it would be scrolled too far. */
export const FORM_LABEL_DELAY = 80;

interface SystemInsets {
  keyboardHeight: number;
  navigationBarBottomInset: number;
}

/**
 * Scrolls a form so that the focused field and the room below it are visible. Every step that waits checks
 * that no newer focus, blur or request has come.
 */
export function createNeedScroll(
  options: () => NeedScrollOptions,
  systemInsets: () => SystemInsets,
): NeedScrollController {
  // Kept current by onScroll; if a form doesn't pass its scroll events on, targets are counted
  // from 0.
  const scrollTopRef = { current: 0 };
  let activeSource: string | undefined;
  let generation = 0;
  let formLabelTimer: ReturnType<typeof setTimeout> | undefined;

  // The new generation alone makes waiting requests stale; clearing the timer spares a needless
  // frame.
  function activate(sourceId: string | undefined) {
    generation += 1;
    activeSource = sourceId;
    clearTimeout(formLabelTimer);
  }

  const isScrollEnabled = () => options().getScrollEnabled?.() ?? true;

  function onNeedScroll(
    position: FieldPosition | null | undefined,
    scrollType = 'dropdown',
    dropDownHeight?: number,
    measure?: MeasureField,
    sourceId?: string,
  ) {
    if (!isScrollEnabled()) return;
    if (!measure) {
      if (position) {
        // The position is known already, so this request isn't tied to a source and a later blur
        // doesn't stop it.
        requestAnimationFrame(() => scrollTo(position, scrollType, dropDownHeight, () => true));
      }
      return;
    }
    // A request without a source passes while no field is active, as both are undefined.
    if (sourceId !== activeSource) return;
    // Makes an earlier request of the same field stale, so that the two don't both scroll.
    generation += 1;
    const wanted = generation;
    const isCurrent = () => generation === wanted && activeSource === sourceId;

    const measureAndScroll = () =>
      requestAnimationFrame(() => {
        if (!isCurrent()) return;
        measure((x, y, width, height) =>
          scrollTo({ x, y, width, height }, scrollType, dropDownHeight, isCurrent),
        );
      });
    if (scrollType !== 'formLabel') {
      measureAndScroll();
      return;
    }
    clearTimeout(formLabelTimer);
    formLabelTimer = setTimeout(measureAndScroll, FORM_LABEL_DELAY);
  }

  function scrollTo(
    position: FieldPosition,
    scrollType: string,
    dropDownHeight: number | undefined,
    isCurrent: () => boolean,
  ) {
    measureViewport(options().viewportRef.current, (viewportY, viewportHeight) => {
      // The viewport's measurement may answer later, so focus and the form's permission are
      // checked anew.
      if (!isCurrent() || !isScrollEnabled()) return;
      const offset = scrollTopRef.current;
      const relativeTop = position.y - viewportY;

      const hasDropdown = scrollType === 'dropdown' || scrollType === 'autoComplete';
      if (options().scrollDropdownToTop && hasDropdown) {
        // A field at 150 in a viewport at 100 that is scrolled by 70 gives 70 + 50 = 120.
        const target = Math.max(0, offset + relativeTop);
        // Fractions of a pixel are nothing to scroll.
        if (Math.abs(target - offset) >= 1) options().scrollTo(target, true);
        return;
      }

      const extra = options().getExtraHeight({ position, scrollType, dropDownHeight });
      if (extra == null) return;
      // For a field at 500 of height 40, a viewport at 100 of height 600, the assumed keyboard and
      // no extra room, 440 is needed and 320 visible, so the offset grows by 120. A field that
      // fits is left where it is.
      const needed = relativeTop + position.height + extra;
      const visible = visibleHeight(options(), systemInsets(), viewportHeight, scrollType, viewportY);
      if (needed > visible) options().scrollTo(Math.max(0, offset + needed - visible), true);
    });
  }

  return {
    scrollTopRef,
    onScroll(event) {
      scrollTopRef.current = event.nativeEvent.contentOffset.y;
    },
    onNeedScroll,
    beginNeedScroll: activate,
    // Without a source it cancels whatever is active. The blur of a field that has already given
    // way to another does nothing, so it can't stop the new field's scroll.
    cancelNeedScroll(sourceId) {
      if (sourceId == null || sourceId === activeSource) activate(undefined);
    },
    abortNeedScroll: () => activate(undefined),
  };
}

/**
 * Without a view both values are 0, so the field's own place and height are all that count.
 */
function measureViewport(viewport: Measurable | null, callback: (y: number, height: number) => void) {
  if (viewport) measurePlace(viewport, (_x, y, _width, height) => callback(y, height));
  else callback(0, 0);
}

function visibleHeight(
  options: NeedScrollOptions,
  insets: SystemInsets,
  viewportHeight: number,
  scrollType: string,
  viewportY: number,
): number {
  if (options.getVisibleHeight) return options.getVisibleHeight(viewportHeight, scrollType, viewportY);
  const bottomInset =
    options.getViewportBottomInset?.(scrollType) ??
    coveredByKeyboard(insets, options.excludeAndroidBottomSystemInset);
  return Math.max(0, viewportHeight - bottomInset);
}

function coveredByKeyboard(
  { keyboardHeight, navigationBarBottomInset }: SystemInsets,
  excludeNavigationBar = false,
): number {
  // A height of 0 is taken as not known yet rather than as closed, so room is kept before the
  // keyboard opens.
  const height = keyboardHeight > 0 ? keyboardHeight : ASSUMED_KEYBOARD_HEIGHT;
  return Math.max(0, height - (excludeNavigationBar ? navigationBarBottomInset : 0));
}
