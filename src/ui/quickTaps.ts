import type { GestureResponderEvent } from 'react-native';

/** Milliseconds from one tap to the next. */
export const QUICK = 400;
/** Points between two taps. */
const NEAR = 24;

interface TapEvent {
  nativeEvent: Partial<Pick<GestureResponderEvent['nativeEvent'], 'pageX' | 'pageY' | 'timestamp'>>;
  timeStamp?: number;
}

let latest: { owner: unknown; x: number; y: number; time: number } | undefined;

/**
 * Counts a tap, and tells whether it is the owner's. People tap twice where once is enough, and fingers bounce: by then a
 * popup has closed, or a page has opened, and another thing lies there. So quick taps at one place all belong to what
 * the first of them pressed.
 */
export function countTap(owner: unknown, event: TapEvent | undefined): boolean {
  const { pageX: x, pageY: y, timestamp } = event?.nativeEvent ?? {};
  // Keys and screen readers press without a place, and mean it.
  if (x === undefined || y === undefined) return true;
  // A browser has only the other one.
  const time = timestamp ?? event?.timeStamp ?? 0;
  const isQuick =
    latest !== undefined &&
    Math.abs(time - latest.time) < QUICK &&
    Math.hypot(x - latest.x, y - latest.y) <= NEAR;
  latest = { owner: isQuick ? latest?.owner : owner, x, y, time };
  return latest.owner === owner;
}
