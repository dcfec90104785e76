import type { GestureResponderEvent } from 'react-native';

/** Milliseconds from one tap to the next. */
export const QUICK = 400;
/** Three stray taps take 700. Who goes on tapping means what lies there by now. */
const LONGEST = 720;
/** Points between two taps. */
const NEAR = 16;

interface TapEvent {
  nativeEvent: Partial<Pick<GestureResponderEvent['nativeEvent'], 'pageX' | 'pageY' | 'timestamp'>>;
  timeStamp?: number;
}

let latest: { owner: unknown; x: number; y: number; time: number; countedAt: number } | undefined;
/** It has pressed nothing so far. Kept without its event, which a phone uses again for the next touch. */
let touch: TapEvent['nativeEvent'] | undefined;

/**
 * Counts a tap, and tells whether it is the owner's. People tap twice where once is enough, and fingers bounce: by then a
 * popup has closed, or a page has opened, and another thing lies there. So quick taps at one place all belong to what
 * the first of them pressed.
 */
export function countTap(owner: unknown, event: TapEvent | undefined): boolean {
  touch = undefined;
  const { pageX: x, pageY: y } = event?.nativeEvent ?? {};
  // Keys and screen readers press without a place, and mean it.
  if (x === undefined || y === undefined) return true;
  const time = timeOf(event);
  const former = latest;
  const isOthers =
    former !== undefined &&
    former.owner !== owner &&
    Math.abs(time - former.time) < QUICK &&
    Math.abs(time - former.countedAt) <= LONGEST &&
    Math.hypot(x - former.x, y - former.y) <= NEAR;
  latest = isOthers ? { ...former, x, y, time } : { owner, x, y, time, countedAt: time };
  return !isOthers;
}

/** Hears of each touch as it begins. One that hits nothing, as while a page slides in, may be the second of three taps. */
export function noteTouch({ nativeEvent }: TapEvent): void {
  if (touch && countTap(touch, { nativeEvent: touch })) forgetTaps();
  touch = nativeEvent;
}

/** The next tap is free, wherever it falls. */
export function forgetTaps(): void {
  latest = undefined;
}

/** When a tap was made, however late it is handled. */
export function timeOf(event: TapEvent | undefined): number {
  const { pageX, timestamp } = event?.nativeEvent ?? {};
  if (pageX === undefined) return performance.now();
  // A browser has only the other one.
  return timestamp ?? event?.timeStamp ?? performance.now();
}
