/** A finger that has moved so far no longer taps. */
const TAP_SLOP = 10;

/** A browser clicks at the end of a drag too, if it ends on the element where it began; a phone doesn't. */
export function dropClicksAfterDrags(): void {
  let start = { x: 0, y: 0 };
  let hasMoved = false;
  const listen = <Name extends 'pointerdown' | 'pointermove' | 'click'>(
    name: Name,
    hear: (event: DocumentEventMap[Name]) => void,
  ) => document.addEventListener(name, hear, true);

  listen('pointerdown', ({ clientX: x, clientY: y }) => {
    start = { x, y };
    hasMoved = false;
  });
  listen('pointermove', ({ buttons, clientX, clientY }) => {
    if (buttons > 0 && Math.hypot(clientX - start.x, clientY - start.y) > TAP_SLOP) hasMoved = true;
  });
  listen('click', event => {
    // Keys and scripts click without a pointer.
    if (hasMoved && event.detail > 0) event.stopPropagation();
  });
}
