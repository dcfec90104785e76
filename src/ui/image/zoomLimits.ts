export const MAX_PINCH_SCALE = 6;
export const DOUBLE_TAP_SCALE = 2;

/** How far a picture of this scale may move along an axis of this length before its edge shows. */
export function panLimit(length: number, scale: number): number {
  'worklet';
  return (length * (scale - 1)) / 2;
}

export function clamp(offset: number, limit: number): number {
  'worklet';
  return Math.min(limit, Math.max(-limit, offset));
}

/** The offset that keeps a tapped point in its place while the picture grows about its centre. */
export function doubleTapOffset(tap: number, length: number): number {
  'worklet';
  return clamp((length / 2 - tap) * (DOUBLE_TAP_SCALE - 1), panLimit(length, DOUBLE_TAP_SCALE));
}
