/** A finger that has moved so far no longer taps. */
const TAP_SLOP = 10;

/**
 * A browser clicks at the end of a drag too, if it ends on the element where it began, and it clicks what lay beneath
 * when the touched layer goes at once. A phone does neither.
 */
export function dropFalseClicks(): void {
  let start = { x: 0, y: 0 };
  let touched: EventTarget[] = [];
  let hasMoved = false;
  const listen = <Name extends 'pointerdown' | 'pointermove' | 'click'>(
    name: Name,
    hear: (event: DocumentEventMap[Name]) => void,
  ) => document.addEventListener(name, hear, true);

  listen('pointerdown', event => {
    start = { x: event.clientX, y: event.clientY };
    touched = event.composedPath();
    hasMoved = false;
  });
  listen('pointermove', ({ buttons, clientX, clientY }) => {
    if (buttons > 0 && Math.hypot(clientX - start.x, clientY - start.y) > TAP_SLOP) hasMoved = true;
  });
  listen('click', event => {
    // Keys and scripts click without a pointer.
    if (event.detail > 0 && (hasMoved || !touched.includes(pressedBy(event)))) event.stopPropagation();
  });
}

/** What takes the press: its texts may be drawn anew under the finger. */
function pressedBy({ target }: MouseEvent): EventTarget {
  return (target instanceof Element && target.closest('[tabindex]')) || document;
}
