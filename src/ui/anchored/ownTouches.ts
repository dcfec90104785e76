function stopEvent(event: { stopPropagation(): void }): void {
  event.stopPropagation();
}

/** For a panel that stands above the screen: what is touched in it must not reach the views around it. */
export const ownTouches = { onTouchStart: stopEvent, onTouchMove: stopEvent, onTouchEnd: stopEvent };
