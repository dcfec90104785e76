/*
 * Wraps a swipe row and tells the surrounding scope when it opens and closes, so that the scope
 * can shut the row that was open before. The scope is told first, then the caller's own handler
 * runs.
 */
import { useEffect, useImperativeHandle, useRef } from 'react';
import type { SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';
import { useSingleOpenSwipe, useSingleOpenSwipeEnabled } from './SingleOpenSwipe';
import { SwipeAction, type SwipeActionProps } from './SwipeAction';

/** A swipe row that shuts the open one of its scope when it begins to open. */
export function SingleOpenSwipeAction({
  ref,
  enabled = true,
  onSwipeableOpenStartDrag,
  onSwipeableWillOpen,
  onSwipeableClose,
  ...props
}: Omit<SwipeActionProps, 'enabled'> & { enabled?: boolean }) {
  const scope = useSingleOpenSwipe();
  const isScopeEnabled = useSingleOpenSwipeEnabled();
  const row = useRef<SwipeableMethods>(null);
  // No dependencies are needed, because `SwipeAction` keeps one handle while it is mounted.
  useImperativeHandle(ref, () => row.current as SwipeableMethods, []);

  useEffect(() => {
    // Read now, because the ref is already empty when an unmount cleans up, and the scope would go
    // on holding a row that is gone.
    const own = row.current;
    return () => scope.clearActive(own);
  }, [scope]);

  return (
    <SwipeAction
      {...props}
      ref={row}
      enabled={isScopeEnabled && enabled}
      onSwipeableOpenStartDrag={(direction, own) => {
        scope.closePrevious(own);
        onSwipeableOpenStartDrag?.(direction, own);
      }}
      onSwipeableWillOpen={(direction, own) => {
        // A row opened by method has no drag to report it. After a drag this is a second report,
        // which the scope ignores for the same row.
        scope.closePrevious(own);
        onSwipeableWillOpen?.(direction, own);
      }}
      onSwipeableClose={(direction, own) => {
        scope.clearActive(own);
        onSwipeableClose?.(direction, own);
      }}
    />
  );
}
