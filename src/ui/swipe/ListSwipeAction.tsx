/*
 * Recognises sideways drags over a whole list and moves one row at a time through shared values,
 * which the rows read from the context. A sideways move first raises `swipeTouchEpoch`, and the
 * mounted rows answer by writing their bounds to `visibleSwipeRows`. A later move of the same
 * touch takes the row under the finger; from activation on, `swipeTranslateX` follows the finger
 * until the release settles it open or shut. The offset is 0 when shut and negative when open.
 */
import { type ReactNode, type Ref, useImperativeHandle, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import { cancelAnimation, useSharedValue, withTiming } from 'react-native-reanimated';
import { ListSwipeActionContext, type VisibleSwipeRow } from './ListSwipeActionContext';
import { opensOnRelease } from './listSwipeRelease';

/**
 * Must stay below the 12 at which the pan activates, so that there is time to measure and take a
 * row first: a move at 5 asks for the bounds, one at 8 can take the row.
 */
const swipeActivationDistance = 4;
const swipeAnimationConfig = { duration: 160 };

export interface ListSwipeActionHandle {
  /** Shuts the open row at once. */
  close(): void;
}

interface Props {
  ref?: Ref<ListSwipeActionHandle>;
  children: ReactNode;
  enabled?: boolean;
}

/** One drag recogniser for a whole list, so that scrolling costs nothing for each row. */
export function ListSwipeAction({ ref, children, enabled = true }: Props) {
  const activeSwipeIdValue = useSharedValue('');
  const activeSwipeActionsWidth = useSharedValue(0);
  const swipeTranslateX = useSharedValue(0);
  const swipeStartTranslateX = useSharedValue(0);
  const swipeTouchStartX = useSharedValue(0);
  const swipeTouchStartY = useSharedValue(0);
  const swipeActivationX = useSharedValue(0);
  // Set once this touch has taken a row; the release and a cancellation depend on it.
  const swipeActivationQueued = useSharedValue(false);
  const swipeRowsMeasurementRequested = useSharedValue(false);
  const swipeTouchEpoch = useSharedValue(0);
  const visibleSwipeRows = useSharedValue<Record<string, VisibleSwipeRow>>({});

  // Setting the offset outright also ends a timing that is still running. Its callback then gets
  // `finished` as false and doesn't come back here.
  function close() {
    'worklet';
    activeSwipeIdValue.set('');
    activeSwipeActionsWidth.set(0);
    swipeStartTranslateX.set(0);
    swipeTranslateX.set(0);
  }

  function takeRowAt(screenY: number) {
    'worklet';
    const rows = visibleSwipeRows.get();
    const id = Object.keys(rows).find(key => {
      const row = rows[key];
      return row && row.top <= screenY && screenY <= row.bottom;
    });
    // Either the finger is on no row or the bounds haven't arrived yet. The touch stays without a
    // row, so the next move tries again.
    if (id === undefined) return;
    if (id === activeSwipeIdValue.get()) {
      // Else a row that is just closing would let go of the finger when it has closed.
      cancelAnimation(swipeTranslateX);
    } else {
      // A new row starts from 0, else it would jump to the offset of the one before, which falls
      // shut as it loses the id.
      swipeStartTranslateX.set(0);
      swipeTranslateX.set(0);
      activeSwipeActionsWidth.set(rows[id]?.actionsWidth ?? 0);
      activeSwipeIdValue.set(id);
    }
    swipeActivationQueued.set(true);
  }

  const pan = usePanGesture({
    enabled,
    activeOffsetX: [-12, 12],
    failOffsetY: [-8, 8],
    onTouchesDown: event => {
      'worklet';
      const finger = event.allTouches[0];
      // A second finger goes on with the touch of the first.
      if (!finger || event.allTouches.length > 1) return;
      // Only the marks of the touch are reset. The active id stays, so that an open row can be
      // taken up again where it is.
      swipeActivationQueued.set(false);
      swipeRowsMeasurementRequested.set(false);
      swipeTouchStartX.set(finger.x);
      swipeTouchStartY.set(finger.y);
    },
    onTouchesMove: event => {
      'worklet';
      const finger = event.allTouches[0];
      if (!finger) return;
      const dx = Math.abs(finger.x - swipeTouchStartX.get());
      const dy = Math.abs(finger.y - swipeTouchStartY.get());
      // Only a move that is more sideways than vertical counts: 5 across and 3 down does, 5 and 5
      // doesn't.
      if (dx <= dy || dx < swipeActivationDistance) return;
      if (!swipeRowsMeasurementRequested.get()) {
        // Bounds from an earlier touch may be out of date after scrolling. The rows fill the
        // record in their own reactions, so taking one has to wait for a later move.
        visibleSwipeRows.set({});
        swipeTouchEpoch.set(swipeTouchEpoch.get() + 1);
        swipeRowsMeasurementRequested.set(true);
      } else if (!swipeActivationQueued.get()) {
        // The rows give their bounds in screen coordinates, hence `absoluteY` and not `y`.
        takeRowAt(finger.absoluteY);
      }
    },
    onActivate: event => {
      'worklet';
      // The row may be open or halfway shut when it is caught, so the drag goes on from its
      // present offset.
      swipeStartTranslateX.set(swipeTranslateX.get());
      // The recogniser itself counts only from here.
      swipeActivationX.set(event.x - swipeTouchStartX.get());
    },
    onUpdate: event => {
      'worklet';
      // The whole way since the touch: activated at -12 and dragged on by -30 gives -42.
      const translationX = swipeActivationX.get() + event.translationX;
      // Held at 0 on the right: a row open at -90 and dragged by 120 would come to 30. To the left
      // there is no bound here.
      swipeTranslateX.set(Math.min(0, swipeStartTranslateX.get() + translationX));
    },
    onDeactivate: event => {
      'worklet';
      // The drag ended before a row was taken, so there is nothing to settle, and a row left open
      // earlier is shut.
      if (!swipeActivationQueued.get()) {
        close();
        return;
      }
      const opens = opensOnRelease({
        startTranslateX: swipeStartTranslateX.get(),
        translateX: swipeTranslateX.get(),
        translationX: swipeActivationX.get() + event.translationX,
        velocityX: event.velocityX,
      });
      if (opens) {
        // Two buttons of 90 settle at -180. The id stays set, which keeps this row the open one.
        swipeTranslateX.set(withTiming(-activeSwipeActionsWidth.get(), swipeAnimationConfig));
      } else {
        swipeTranslateX.set(
          withTiming(0, swipeAnimationConfig, finished => {
            'worklet';
            // Not finished means that a finger caught the row or another row took over; clearing
            // the values would then disturb the new drag.
            if (finished) close();
          }),
        );
      }
    },
    onFinalize: event => {
      'worklet';
      // A cancelled touch leaves the row it had taken shut, not halfway out.
      if (event.canceled && swipeActivationQueued.get()) close();
    },
  });

  useImperativeHandle(ref, () => ({ close }));
  // The same for good: rows redraw only for what they show.
  const [context] = useState(() => ({
    activeSwipeIdValue,
    swipeTranslateX,
    swipeTouchEpoch,
    visibleSwipeRows,
    close,
  }));

  return (
    <ListSwipeActionContext value={context}>
      <GestureDetector gesture={pan} touchAction="pan-y">
        <View style={styles.list}>{children}</View>
      </GestureDetector>
    </ListSwipeActionContext>
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
