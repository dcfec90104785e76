/*
 * Follows a finger's vertical movement and shifts the filter bar and the content below it
 * together. The gesture's state sits in refs, so a move causes no drawing by itself; moveTo starts
 * the animation and sets the React state when the resolved target changes.
 */
import { useRef, useState } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { resolveCollapsiblePrimaryFieldGesture } from '#/order/workflow/collapsiblePrimaryField';

export const FILTER_BAR_HEIGHT = 55;
const THRESHOLD = 4;
const MOTION = { duration: 180 };

/** Makes room for the list: dragged up, it takes the filter bar away, dragged down, it brings it back. */
export function useFilterBarCollapse() {
  const offset = useSharedValue(0);
  const [isCollapsed, setCollapsed] = useState(false);
  const gesture = useRef({ targetOffset: 0, directionDistance: 0 });
  const touchY = useRef<number>(undefined);

  // The target is written back to the gesture too, so that a drag after open() starts from where
  // the bar really is.
  function moveTo(targetOffset: number): void {
    gesture.current = { ...gesture.current, targetOffset };
    offset.set(withTiming(targetOffset, MOTION));
    setCollapsed(targetOffset > 0);
  }

  function endTouch(): void {
    touchY.current = undefined;
    gesture.current = { ...gesture.current, directionDistance: 0 };
  }

  // At offset 0 the bar stands at 0 and the content at 55; at offset 55 they stand at -55 and 0.
  const barStyle = useAnimatedStyle(() => ({ transform: [{ translateY: -offset.get() }] }));
  const contentStyle = useAnimatedStyle(() => ({
    transform: [{ translateY: FILTER_BAR_HEIGHT - offset.get() }],
  }));

  return {
    isCollapsed,
    barStyle,
    contentStyle,
    open: () => moveTo(0),
    touches: {
      onTouchStart({ nativeEvent }: GestureResponderEvent) {
        endTouch();
        touchY.current = nativeEvent.touches[0]?.pageY;
      },
      onTouchMove({ nativeEvent }: GestureResponderEvent) {
        const present = nativeEvent.touches[0]?.pageY;
        const before = touchY.current;
        if (present === undefined || before === undefined) return;
        touchY.current = present;
        const { targetOffset } = gesture.current;
        // The distance is positive for a finger moving up: from 300 to 290 it is 10.
        gesture.current = resolveCollapsiblePrimaryFieldGesture(
          gesture.current,
          before - present,
          true,
          FILTER_BAR_HEIGHT,
          THRESHOLD,
        );
        if (gesture.current.targetOffset !== targetOffset) moveTo(gesture.current.targetOffset);
      },
      onTouchEnd: endTouch,
      onTouchCancel: endTouch,
    },
  };
}
