import { PixelRatio } from 'react-native';

/** The field below the header that holds an order's main party, such as the customer. */
export const primaryFieldHeight = 55;
/** In whole pixels, so that the moved field shows no gap. */
export const primaryFieldMotionHeight = PixelRatio.roundToNearestPixel(primaryFieldHeight);

export interface PrimaryFieldGesture {
  /** Where the field goes once the finger lifts. */
  targetOffset: number;
  /** Since the finger last turned; upwards is positive. */
  directionDistance: number;
}

/** Far enough in one direction, a movement decides whether the field is to be seen. */
export function resolveCollapsiblePrimaryFieldGesture(
  state: PrimaryFieldGesture,
  movement: number,
  enabled: boolean,
  collapsedOffset: number,
  threshold: number,
): PrimaryFieldGesture {
  if (!enabled || !Number.isFinite(movement) || movement === 0) return state;
  const goesOn = Math.sign(state.directionDistance) === Math.sign(movement);
  const directionDistance = goesOn ? state.directionDistance + movement : movement;
  if (directionDistance >= threshold) return { targetOffset: collapsedOffset, directionDistance };
  if (directionDistance <= -threshold) return { targetOffset: 0, directionDistance };
  return { targetOffset: state.targetOffset, directionDistance };
}
