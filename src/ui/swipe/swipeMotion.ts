import { Animated } from 'react-native';

const FRICTION = 2;
const OPENS_BEYOND = 40;
/** Seconds for which a released row would go on at its speed. */
const TOSS = 0.05;
const DURATION = 160;

export type SwipeState = 'opening' | 'open' | 'closed';

export interface SwipeMotion {
  grab(): void;
  /** The finger has gone so far since then. */
  drag(translationX: number): void;
  release(translationX: number, velocityX: number): void;
  /** The finger was taken away from the row: it goes back to where it was. */
  drop(): void;
  close(): void;
  /** The row shows something else from now on. */
  reset(): void;
  /** The buttons are measured only when they are first drawn, which a quick finger doesn't wait for. */
  setWidth(measured: number): void;
}

/**
 * Moves the content of a row that uncovers buttons at its right end. `show` is told how far it stands to the left:
 * nothing while it rests and no button is under it.
 */
export function createSwipeMotion(
  show: (offset: number | undefined) => void,
  tell: (row: SwipeMotion, state: SwipeState) => void,
): SwipeMotion {
  let width = 0;
  let offset = 0;
  let start = 0;
  let isOpen = false;
  let animation: Animated.CompositeAnimation | undefined;

  function place(next: number) {
    offset = Math.min(width, Math.max(0, next));
    show(offset);
  }

  function settle() {
    const target = isOpen ? width : 0;
    const value = new Animated.Value(offset);
    value.addListener(({ value: next }) => place(next));
    animation?.stop();
    animation = Animated.timing(value, { toValue: target, duration: DURATION, useNativeDriver: false });
    animation.start(({ finished }) => {
      if (!finished) return;
      animation = undefined;
      if (isOpen) tell(row, 'open');
      else rest();
    });
  }

  function rest() {
    animation?.stop();
    animation = undefined;
    offset = 0;
    isOpen = false;
    show(undefined);
    tell(row, 'closed');
  }

  const row: SwipeMotion = {
    grab() {
      animation?.stop();
      animation = undefined;
      start = offset;
      if (!isOpen) tell(row, 'opening');
      show(offset);
    },
    drag(translationX) {
      place(start - translationX / FRICTION);
    },
    release(translationX, velocityX) {
      const opened = -(translationX + TOSS * velocityX) / FRICTION;
      isOpen = isOpen ? opened > -OPENS_BEYOND : opened > OPENS_BEYOND;
      settle();
    },
    drop: settle,
    close() {
      if (!isOpen) return;
      isOpen = false;
      settle();
    },
    reset() {
      if (isOpen || offset > 0 || animation) rest();
    },
    setWidth(measured) {
      if (measured === width) return;
      width = measured;
      if (isOpen) settle();
    },
  };
  return row;
}
