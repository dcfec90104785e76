/*
 * Puts panes of buttons under the ends of a toolkit swipe row and gives owners one lasting handle
 * to it. That handle goes out through `ref` and as the second argument of the four swipe handlers,
 * so owners can compare rows by identity. Other settings are spread after the defaults and can
 * replace them, friction and thresholds included, but the handlers come later still and stay in
 * place.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import ReanimatedSwipeable, {
  type SwipeableMethods,
  type SwipeableProps,
} from 'react-native-gesture-handler/ReanimatedSwipeable';
import { RenderActions } from './RenderActions';
import type { SwipeActionButton } from './SwipeActionButtonView';

const DRAG_OFFSET = 12;
/**
 * A drag offset further than a finger travels on a screen, which keeps that direction from
 * starting a drag.
 */
const NEVER = 9999;

export type SwipeDirection = Parameters<NonNullable<SwipeableProps['onSwipeableOpen']>>[0];
type SwipeHandler = (direction: SwipeDirection, row: SwipeableMethods) => void;
/**
 * These are taken out of the toolkit's props and put back with the row's handle as a further
 * argument.
 */
type SwipeHandlerName =
  'onSwipeableOpen' | 'onSwipeableClose' | 'onSwipeableWillOpen' | 'onSwipeableOpenStartDrag';

export interface SwipeActionProps
  extends Omit<SwipeableProps, SwipeHandlerName | 'ref' | 'children'>,
    Partial<Record<SwipeHandlerName, SwipeHandler>> {
  ref?: Ref<SwipeableMethods>;
  children?: ReactNode;
  /** Revealed by dragging the row to the right. */
  left?: SwipeActionButton[];
  right?: SwipeActionButton[];
  /**
   * On unless set to false; the row then shuts once a button's action is done.
   */
  closeOnAction?: boolean;
  /** Without effect: owners close open rows themselves. */
  closeOnTouchOutside?: boolean;
  styles?: { actionButton?: StyleProp<ViewStyle>; actionText?: StyleProp<TextStyle> };
}

/** A row with panes of buttons under one or both of its ends. */
export function SwipeAction({
  ref,
  children,
  left,
  right,
  closeOnAction = true,
  closeOnTouchOutside: _,
  styles,
  onSwipeableOpen,
  onSwipeableClose,
  onSwipeableWillOpen,
  onSwipeableOpenStartDrag,
  ...settings
}: SwipeActionProps) {
  const swipeable = useRef<SwipeableMethods>(null);
  // While the row is open both directions must start a drag: one with only `left` buttons is shut
  // by dragging it to the left, where its offset would otherwise be `-NEVER`.
  const [isOpen, setOpen] = useState(false);
  // The toolkit makes a new handle now and then; owners tell rows apart by theirs.
  const [row] = useState<SwipeableMethods>(() => ({
    // Looks up the ref at each call, so it reaches the toolkit's present handle, and does nothing
    // while there is none.
    close: () => swipeable.current?.close(),
    openLeft: () => swipeable.current?.openLeft(),
    openRight: () => swipeable.current?.openRight(),
    reset: () => swipeable.current?.reset(),
  }));
  useImperativeHandle(ref, () => row, [row]);

  // An empty list counts as no pane, so a shut row can't be dragged open on that side.
  const hasLeft = Boolean(left?.length);
  const hasRight = Boolean(right?.length);
  // Without `onDone` the buttons leave the row open after their action.
  const pane = { styles, onDone: closeOnAction ? row.close : undefined };

  return (
    <ReanimatedSwipeable
      ref={swipeable}
      friction={2}
      leftThreshold={30}
      rightThreshold={40}
      enableTrackpadTwoFingerGesture={true}
      dragOffsetFromLeft={hasLeft || isOpen ? DRAG_OFFSET : NEVER}
      dragOffsetFromRight={hasRight || isOpen ? -DRAG_OFFSET : -NEVER}
      renderLeftActions={
        hasLeft
          ? progress => <RenderActions side="left" buttons={left} progress={progress} {...pane} />
          : undefined
      }
      renderRightActions={
        hasRight
          ? progress => <RenderActions side="right" buttons={right} progress={progress} {...pane} />
          : undefined
      }
      {...settings}
      onSwipeableOpenStartDrag={direction => onSwipeableOpenStartDrag?.(direction, row)}
      onSwipeableWillOpen={direction => onSwipeableWillOpen?.(direction, row)}
      onSwipeableOpen={direction => {
        setOpen(true);
        onSwipeableOpen?.(direction, row);
      }}
      onSwipeableClose={direction => {
        // From here on, a side without buttons no longer starts a drag.
        setOpen(false);
        onSwipeableClose?.(direction, row);
      }}
    >
      {children}
    </ReanimatedSwipeable>
  );
}
