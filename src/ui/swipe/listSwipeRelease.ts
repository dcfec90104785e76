const swipeOpenThreshold = 40;
const swipeCloseDistance = 20;
const swipeCloseVelocity = 200;
const swipeFlingVelocity = 500;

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
  if (wasOpen && (translationX > swipeCloseDistance || velocityX > swipeCloseVelocity)) return false;
  return translateX < -swipeOpenThreshold || velocityX < -swipeFlingVelocity;
}
