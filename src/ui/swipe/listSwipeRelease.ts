const OPEN_THRESHOLD = 40;
const CLOSE_DISTANCE = 20;
const CLOSE_VELOCITY = 200;
const FLING_VELOCITY = 500;

export interface SwipeRelease {
  /** Where the row's content stood when the drag began: below 0 for an open row. */
  startTranslateX: number;
  translateX: number;
  /** How far the finger went since it touched down. */
  translationX: number;
  velocityX: number;
}

/** Whether a released row comes to rest open. */
export function opensOnRelease({
  startTranslateX,
  translateX,
  translationX,
  velocityX,
}: SwipeRelease): boolean {
  'worklet';
  const wasOpen = startTranslateX < 0;
  if (wasOpen && (translationX > CLOSE_DISTANCE || velocityX > CLOSE_VELOCITY)) return false;
  return translateX < -OPEN_THRESHOLD || velocityX < -FLING_VELOCITY;
}
