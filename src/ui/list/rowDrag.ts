/** Pixels from the list's ends in which a carried row makes it scroll, and how fast at most: pixels a millisecond. */
const EDGE = 56;
const SPEED = 0.6;
const LONGEST_FRAME = 64;

/** The row over which most of the carried one lies. `top` counts from the first row's upper edge. */
export function dropIndex(top: number, rowHeight: number, count: number): number {
  'worklet';
  return Math.min(count - 1, Math.max(0, Math.floor((top + rowHeight / 2) / rowHeight)));
}

/** How far the list moves on while the finger is near one of its ends. */
export function dragScroll(finger: number, listHeight: number, elapsed: number): number {
  'worklet';
  const above = Math.min(0, Math.max(-EDGE, finger - EDGE));
  const below = Math.max(0, Math.min(EDGE, finger - (listHeight - EDGE)));
  return ((above + below) / EDGE) * SPEED * Math.min(LONGEST_FRAME, elapsed);
}

/** By how many places a row steps aside for the carried one. */
export function roomFor(place: number, from: number, to: number): number {
  'worklet';
  if (place > from && place <= to) return -1;
  return place < from && place >= to ? 1 : 0;
}
