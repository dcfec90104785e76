/*
 * Scrolls a form so that its focused input stands in the part that the keyboard, the given offsets
 * and an overlay leave free. `reveal` makes its request the active one, measures the form, and
 * looks again after a delay; a keyboard that appears or content that changes size sets off a
 * further pass. A pass turns the measured frames into an offset through `revealedOffset`, scrolls
 * there and raises `revealVersion` through `draw`. The last offset, the keyboard's top and the
 * active request are shared in one closure, so the scroll and keyboard events must reach it, and
 * `end` must stop its timers.
 */
import { createRef, type RefObject } from 'react';
import {
  Dimensions,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollView,
  type View,
} from 'react-native';
import { type Measurable, measureSettled, measureView } from '../anchored/useAnchorFrame';
import type { Frame } from '../inputpanel/panelPlacement';

/** Android tells the keyboard's top without the strip of suggestions above it. */
export const ANDROID_KEYBOARD_TOP_GUARD = 24;

export interface RevealFocusedInputOptions {
  /**
   * `nearest` moves the form no further than it must, while `top` and `center` give the input a
   * fixed place in the visible band.
   */
  align?: 'top' | 'nearest' | 'center';
  /** Stay free at the ends of what is visible, such as under bars. */
  topOffset?: number;
  bottomOffset?: number;
  extraOffset?: number;
  animated?: boolean;
  focusRevealDelay?: number;
  keyboardRevealDelay?: number;
  /** Back to where the form stood before the first input was revealed. */
  restoreOnKeyboardHide?: boolean;
  restoreAnimated?: boolean;
  /** Of what the input opens below itself. */
  overlayHeight?: number;
}

const defaults = {
  align: 'top',
  topOffset: 0,
  bottomOffset: 0,
  extraOffset: 8,
  animated: true,
  focusRevealDelay: 80,
  keyboardRevealDelay: 80,
  restoreOnKeyboardHide: false,
  restoreAnimated: false,
  overlayHeight: 0,
} satisfies Required<RevealFocusedInputOptions>;

export type RevealTarget = { readonly current: Measurable | null };

export interface RevealState {
  keyboardHeight: number;
  overlaySpacerHeight: number;
  /** Raised whenever the form has moved under an overlay. */
  revealVersion: number;
}

export interface RevealActions {
  scrollViewRef: RefObject<ScrollView | null>;
  /** For the view around the scroll view's content, with `collapsable={false}`. */
  contentRef: RefObject<View | null>;
  onScroll(event: NativeSyntheticEvent<NativeScrollEvent>): void;
  onContentSizeChange(): void;
  /** For an input's focus handler, with or without its event. */
  reveal(target: RevealTarget, options?: unknown): void;
  clearActiveTarget(): void;
}

interface Request {
  target: RevealTarget;
  options: RevealFocusedInputOptions;
}

/** The form goes on settling for a while after it was scrolled. */
const SETTLE_TIMES = [50, 120];

/** Where the usable area above the keyboard ends. */
export function resolveKeyboardViewportTop(
  keyboardTop: number | null | undefined,
  fallback: number,
  platform = 'android',
): number {
  if (keyboardTop == null) return fallback;
  // On Android a top of 500 counts as 476, and one of 10 as 0 instead of -14.
  return platform === 'android' ? Math.max(0, keyboardTop - ANDROID_KEYBOARD_TOP_GUARD) : keyboardTop;
}

export function createRevealFocusedInput(
  latestOptions: () => RevealFocusedInputOptions,
  draw: (change: (state: RevealState) => RevealState) => void,
) {
  const scrollViewRef = createRef<ScrollView>();
  const contentRef = createRef<View>();
  let offset = 0;
  let keyboardTop: number | undefined;
  // Undefined means that there is nothing to restore; 0 is a real place to go back to.
  let restoreOffset: number | undefined;
  let active: Request | undefined;
  let passTimer: ReturnType<typeof setTimeout> | undefined;
  let versionFrame: number | undefined;
  const versionTimers = new Set<ReturnType<typeof setTimeout>>();

  // What a single request asks for wins over the shared options, which are read anew on each call.
  const optionsFor = (request?: Request) => ({ ...defaults, ...latestOptions(), ...request?.options });

  function raiseVersion() {
    // Calls within one frame share a single raise. The callback has to clear the handle, or no
    // later call could ask for a frame again.
    versionFrame ??= requestAnimationFrame(() => {
      versionFrame = undefined;
      draw(state => ({ ...state, revealVersion: state.revealVersion + 1 }));
    });
  }

  function raiseVersionAfter(delay: number) {
    const timer = setTimeout(() => {
      versionTimers.delete(timer);
      raiseVersion();
    }, delay);
    versionTimers.add(timer);
  }

  function scrollTo(y: number, animated: boolean) {
    // Noted before any scroll event arrives, so that a pass or `reveal` in between reckons with
    // the place the form is heading for.
    offset = y;
    scrollViewRef.current?.scrollTo({ y, animated });
    raiseVersion();
  }

  function passAfter(delay: number) {
    // There is one timer for all delayed passes: when the keyboard appears shortly after the
    // focus, its delay replaces the one still running. The request is looked up when the timer
    // fires, so it is the latest one that gets revealed.
    clearTimeout(passTimer);
    passTimer = setTimeout(() => active && pass(active), delay);
  }

  async function pass(request: Request) {
    const frames = await measureForm(scrollViewRef.current, contentRef.current, request.target);
    // Measuring takes time, and the focus may have moved on meanwhile. Requests are compared by
    // identity, so even a second `reveal` of the same input makes the earlier pass stale.
    if (frames === 'unsettled' || request !== active) return;
    const options = optionsFor(request);
    const next = revealedOffset(frames, offset, options, keyboardTop, windowHeight());
    // Less than a pixel isn't worth a scroll, but the version still rises, as the form may have
    // moved since the last raise.
    if (Math.abs(next - currentOffset(frames, offset)) < 1) {
      raiseVersion();
      return;
    }
    scrollTo(next, options.animated);
    SETTLE_TIMES.forEach(raiseVersionAfter);
  }

  const actions: RevealActions = {
    scrollViewRef,
    contentRef,
    reveal(target, options) {
      const request = {
        target,
        options: isFocusEvent(options) ? {} : (options as RevealFocusedInputOptions),
      };
      const { restoreOnKeyboardHide, focusRevealDelay } = optionsFor(request);
      // Only the first input sets this. Moving on to further inputs keeps the original place until
      // the keyboard hides.
      if (restoreOnKeyboardHide) restoreOffset ??= offset;
      active = request;
      const overlaySpacerHeight = Math.max(0, request.options.overlayHeight ?? 0);
      draw(state => ({ ...state, overlaySpacerHeight }));
      // The form first has to grow by the room for the overlay.
      if (overlaySpacerHeight > 0) requestAnimationFrame(() => pass(request));
      else void pass(request);
      passAfter(focusRevealDelay);
    },
    clearActiveTarget() {
      active = undefined;
      clearTimeout(passTimer);
      // Handing back the same state object tells that nothing has changed.
      draw(state => (state.overlaySpacerHeight === 0 ? state : { ...state, overlaySpacerHeight: 0 }));
    },
    onScroll(event) {
      offset = event.nativeEvent.contentOffset.y;
      if (active) raiseVersion();
    },
    onContentSizeChange() {
      // This is how the room made for an overlay leads to a new pass once the content has really
      // grown.
      if (active) passAfter(0);
    },
  };

  return {
    actions,
    keyboardShown({ screenY = 0, height = 0 }: { screenY?: number; height?: number } = {}) {
      // Without a usable `screenY` the top follows from the height: a window of 800 and a keyboard
      // of 300 give 500.
      keyboardTop = screenY > 0 ? screenY : Math.max(0, windowHeight() - height);
      draw(state => ({ ...state, keyboardHeight: Math.max(0, height) }));
      passAfter(optionsFor(active).keyboardRevealDelay);
    },
    keyboardHidden() {
      keyboardTop = undefined;
      draw(state => ({ ...state, keyboardHeight: 0 }));
      const { restoreOnKeyboardHide, restoreAnimated } = optionsFor(active);
      const y = restoreOffset;
      // Forgotten even when restoring is switched off, so that the next keyboard starts with a
      // fresh place.
      restoreOffset = undefined;
      if (y === undefined || !restoreOnKeyboardHide) return;
      scrollTo(y, restoreAnimated);
      raiseVersionAfter(50);
    },
    end() {
      // A pass that is still measuring finds its request no longer active and neither scrolls nor
      // draws.
      active = undefined;
      clearTimeout(passTimer);
      versionTimers.forEach(clearTimeout);
      versionTimers.clear();
      if (versionFrame !== undefined) cancelAnimationFrame(versionFrame);
      versionFrame = undefined;
    },
  };
}

function windowHeight(): number {
  return Dimensions.get('window').height;
}

/** An input's focus handler may be this function itself. */
function isFocusEvent(options: unknown): boolean {
  // Missing options count as an event too, and the `in` below would throw on anything that is no
  // object.
  if (typeof options !== 'object' || options === null) return true;
  return ['nativeEvent', 'persist', 'isDefaultPrevented'].some(key => key in options);
}

export interface FormFrames {
  scrollView: Frame;
  target: Frame;
  /** Unknown while the content has no size. */
  contentTop?: number;
}

function measureForm(
  scrollView: ScrollView | null,
  contentView: View | null,
  target: RevealTarget,
): Promise<FormFrames | 'unsettled'> {
  return measureSettled(async isLast => {
    const [form, content, input] = await Promise.all([
      measureView(measurableView(scrollView)),
      measureView(contentView),
      measureView(target.current),
    ]);
    if (!form || !input || form.height <= 0 || input.height <= 0) return 'unsettled';
    const hasContent = content !== undefined && content.height > 0;
    // A `y` of exactly 0, or content without a size, is taken for a layout still under way. On the
    // last try such figures are accepted, and `contentTop` then stays undefined if the content has
    // no height.
    const isSettled = input.y !== 0 && (hasContent || !content);
    if (!isSettled && !isLast) return 'unsettled';
    return { scrollView: form, target: input, contentTop: hasContent ? content.y : undefined };
  });
}

/** A scroll view measures itself, or names the native view that does. */
export function measurableView(scrollView: ScrollView | null): Measurable | undefined {
  const view = scrollView as (Partial<Measurable> & { getNativeScrollRef?(): unknown }) | null;
  return (view?.measure ? view : view?.getNativeScrollRef?.()) as Measurable | undefined;
}

function currentOffset({ scrollView, contentTop }: FormFrames, knownOffset: number): number {
  // A scroll view at 100 whose content begins at -150 is scrolled by 250, whatever the last event
  // said. Content pulled down below the top edge counts as 0.
  return contentTop === undefined ? knownOffset : Math.max(0, scrollView.y - contentTop);
}

/** The scroll offset at which the target stands in the visible band of the form. */
export function revealedOffset(
  frames: FormFrames,
  knownOffset: number,
  options: RevealFocusedInputOptions,
  keyboardTop: number | undefined,
  height: number,
): number {
  const { align, topOffset, bottomOffset, extraOffset, overlayHeight } = { ...defaults, ...options };
  const { scrollView, target, contentTop } = frames;
  const current = currentOffset(frames, knownOffset);
  const bandTop = scrollView.y + topOffset + extraOffset;
  // The lowest free line is the highest of three: in a window of 800 an overlay of 200 ends it at
  // 600, but a keyboard top of 500 ends it at 476.
  const visibleEnd = Math.min(
    scrollView.y + scrollView.height,
    resolveKeyboardViewportTop(keyboardTop, height),
    Math.max(0, height - Math.max(0, overlayHeight)),
  );
  // At least one pixel high, even if the offsets use up all the room.
  const bandBottom = Math.max(bandTop + 1, visibleEnd - bottomOffset - extraOffset);
  const targetBottom = target.y + target.height;

  // Take a band from 108 to 392, an unscrolled form with its content at 100, an `extraOffset` of 8
  // and an input from 500 to 540: `top` gives 392, `center` 270 and `nearest` 148.
  let next: number;
  if (align === 'center') next = current + target.y + target.height / 2 - (bandTop + bandBottom) / 2;
  else if (align === 'nearest') {
    // Negative for an input above the band; it then wins over the 0 and scrolls the form back up.
    const toTop = target.y - bandTop;
    // Where little is visible, the input's beginning is what counts.
    next = current + Math.min(toTop, Math.max(0, targetBottom - bandBottom));
  } else if (contentTop !== undefined) next = target.y - contentTop - topOffset - extraOffset;
  else next = current + target.y - bandTop;
  return Math.max(0, next);
}
