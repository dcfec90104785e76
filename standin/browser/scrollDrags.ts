interface ScrollingElement extends HTMLElement {
  /** The browser's React Native puts its list's component there. */
  getScrollResponder?: () => {
    scrollResponderHandleScrollBeginDrag(event: unknown): void;
    scrollResponderHandleScrollEndDrag(event: unknown): void;
  };
}

/** A list that hasn't moved for so long stands still. */
const STILL = 120;

let isTouched = false;
/** The scrolling that follows is the user's own, not the app's. */
let isByHand = false;
let dragged: ScrollingElement | undefined;
let endTimer: ReturnType<typeof setTimeout> | undefined;

/** A phone tells its lists when the user begins to drag them; the browser only that they scroll. */
export function tellScrollDrags(): void {
  document.addEventListener('wheel', scrollByHand, { capture: true, passive: true });
  document.addEventListener('touchmove', scrollByHand, { capture: true, passive: true });
  document.addEventListener('touchstart', () => setTouched(true), { capture: true, passive: true });
  document.addEventListener('touchend', () => setTouched(false), { capture: true, passive: true });
  document.addEventListener('touchcancel', () => setTouched(false), { capture: true, passive: true });
  document.addEventListener('scroll', event => followScroll(event.target as ScrollingElement), true);
}

function setTouched(next: boolean): void {
  isTouched = next;
  if (!next) endSoon();
}

function scrollByHand(): void {
  isByHand = true;
  endSoon();
}

function followScroll(list: ScrollingElement): void {
  if (!isByHand) return;
  if (!dragged && list.getScrollResponder) {
    dragged = list;
    list.getScrollResponder().scrollResponderHandleScrollBeginDrag(scrollEvent(list));
  }
  endSoon();
}

function endSoon(): void {
  clearTimeout(endTimer);
  endTimer = setTimeout(() => {
    if (isTouched) return;
    const list = dragged;
    isByHand = false;
    dragged = undefined;
    list?.getScrollResponder?.().scrollResponderHandleScrollEndDrag(scrollEvent(list));
  }, STILL);
}

function scrollEvent(list: HTMLElement) {
  return {
    nativeEvent: {
      contentOffset: { x: list.scrollLeft, y: list.scrollTop },
      contentSize: { width: list.scrollWidth, height: list.scrollHeight },
      layoutMeasurement: { width: list.offsetWidth, height: list.offsetHeight },
    },
  };
}
