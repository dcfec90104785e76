/** A thumbnail and the gap after it. */
export const IMAGE_SLOT = 76;

/** Where a thumbnail lands that was dragged this far from its place. */
export function dragTarget(from: number, offset: number, count: number): number {
  'worklet';
  return Math.min(Math.max(Math.round(from + offset / IMAGE_SLOT), 0), count - 1);
}

/** How far a thumbnail makes room while another one is on its way from `from` to `to`. */
export function roomMade(index: number, from: number, to: number): number {
  'worklet';
  if (from < index && index <= to) return -IMAGE_SLOT;
  if (to <= index && index < from) return IMAGE_SLOT;
  return 0;
}
