/*
 * Turns the drags and touches of an order's list into a vertical offset that slides the primary
 * field away and lets the content rise into its place. Movements go through follow, which updates
 * a target in a ref, so a moving finger causes neither a render nor an animation; settle later
 * compares that target with the present offset and animates the difference. The shared value
 * drives both styles, while the ref remembers where the field is heading. On a new resetKey the
 * layout effects run in their written order: reset, then forced collapse, then reveal.
 */
import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { GestureResponderEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { type SharedValue, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import {
  type PrimaryFieldGesture,
  primaryFieldMotionHeight,
  resolveCollapsiblePrimaryFieldGesture,
} from './collapsiblePrimaryField';

const MOTION = { duration: 180 };
const THRESHOLD = 4;

interface Options {
  enabled: boolean;
  /** The header follows it too; 0 shows the whole field. */
  sharedCollapseOffset?: SharedValue<number>;
  forceCollapsed?: boolean;
  /** Each new number brings the field back. */
  revealRequestId?: number;
  /** With another one the field begins anew. */
  resetKey: string;
  onScrollBeginDrag?: () => void;
}

interface Motion {
  gesture: PrimaryFieldGesture;
  /** Where the field is, or is moving to. */
  offset: number;
  touchY?: number;
  scrollY: number;
  isDragging: boolean;
  isInteracting: boolean;
}

const undecided: PrimaryFieldGesture = { targetOffset: 0, directionDistance: 0 };
/**
 * Shared by every reset. It stays intact because change builds a new object instead of writing
 * into the current one.
 */
const atRest: Motion = { gesture: undecided, offset: 0, scrollY: 0, isDragging: false, isInteracting: false };

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** Makes room for an order's lines: scrolled up, they push the field away, and it moves when the finger lifts. */
export function useCollapsiblePrimaryField({
  enabled,
  sharedCollapseOffset,
  forceCollapsed = false,
  revealRequestId,
  resetKey,
  onScrollBeginDrag,
}: Options) {
  const ownOffset = useSharedValue(0);
  const offset = sharedCollapseOffset ?? ownOffset;
  const motion = useRef<Motion>(atRest);

  function change(patch: Partial<Motion>): void {
    motion.current = { ...motion.current, ...patch };
  }

  function moveTo(target: number): void {
    // The destination is recorded before the animation has run, so a settle during those 180 ms
    // compares with where the field is going and does not start the same move again.
    change({ offset: target });
    offset.set(withTiming(target, MOTION));
  }

  function settle(): void {
    const { gesture, offset: present } = motion.current;
    // A forced collapse outranks the gesture but leaves its target alone, so once the force ends
    // the field returns to what the last gesture had decided.
    const target = forceCollapsed ? primaryFieldMotionHeight : gesture.targetOffset;
    if (target !== present) moveTo(target);
  }

  function follow(movement: number): void {
    const { gesture, isInteracting } = motion.current;
    const follows = enabled && !forceCollapsed && !isInteracting;
    change({
      gesture: resolveCollapsiblePrimaryFieldGesture(
        gesture,
        movement,
        follows,
        primaryFieldMotionHeight,
        THRESHOLD,
      ),
    });
  }

  function endDirection(): void {
    // The target survives; only the distance is dropped, so that travel from one gesture is not
    // added to the next.
    change({ gesture: { ...motion.current.gesture, directionDistance: 0 } });
  }

  function reveal(): void {
    change({ touchY: undefined, isDragging: false, gesture: undecided });
    moveTo(0);
  }

  // Effect events read the props of the latest render, so the effects below need to list only the
  // values that should trigger them.
  const settleNow = useEffectEvent(settle);
  const revealNow = useEffectEvent(reveal);

  // Must stay the first of the three effects: run later, it would wipe out the forced collapse or
  // the reveal. The offset jumps to 0 here without animation.
  useLayoutEffect(() => {
    motion.current = atRest;
    offset.set(0);
  }, [offset, resetKey]);
  useLayoutEffect(() => settleNow(), [forceCollapsed, resetKey]);
  useLayoutEffect(() => {
    if (revealRequestId !== undefined) revealNow();
  }, [revealRequestId, resetKey]);

  const primaryFieldAnimatedStyle = useAnimatedStyle(() => ({
    transform: [{ translateY: -offset.get() }],
  }));
  // With offset 0 the content sits one full motion height lower, below the field; at full offset
  // it has risen to 0. When disabled it is not shifted at all.
  const contentAnimatedStyle = useAnimatedStyle(() => ({
    transform: [{ translateY: enabled ? primaryFieldMotionHeight - offset.get() : 0 }],
  }));

  return {
    primaryFieldAnimatedStyle,
    contentAnimatedStyle,

    /** The user works in the field, which then stays in sight. */
    handleInteractionChange(active: boolean) {
      change({ isInteracting: active });
      // Leaving the field clears the flag and moves nothing; the next gesture decides.
      if (!active || forceCollapsed) return;
      change({ touchY: undefined, isDragging: false, gesture: undecided });
      settle();
    },

    handleScrollBeginDrag({ nativeEvent }: ScrollEvent) {
      onScrollBeginDrag?.();
      change({ isDragging: true, scrollY: scrolled(nativeEvent) });
      endDirection();
    },

    handleScroll({ nativeEvent }: ScrollEvent) {
      const { scrollY, isDragging } = motion.current;
      const present = scrolled(nativeEvent);
      change({ scrollY: present });
      // Gliding after the finger has lifted still updates scrollY but does not move the field.
      // While dragging, going from 100 to 112 is a movement of 12.
      if (isDragging) follow(present - scrollY);
    },

    handleScrollEndDrag() {
      change({ isDragging: false });
      endDirection();
      settle();
    },

    handleTouchStart({ nativeEvent }: GestureResponderEvent) {
      change({ touchY: nativeEvent.touches[0]?.pageY });
      endDirection();
    },

    handleTouchMove({ nativeEvent }: GestureResponderEvent) {
      const present = nativeEvent.touches[0]?.pageY;
      if (!enabled || motion.current.isInteracting || present === undefined) return;
      const { touchY } = motion.current;
      change({ touchY: present });
      // Subtracted this way round to match scrolling: a finger rising from 300 to 280 gives 20. A
      // first move without a known start only records its position.
      if (touchY !== undefined) follow(touchY - present);
    },

    handleTouchEnd() {
      change({ touchY: undefined });
      // During a drag, handleScrollEndDrag does the settling.
      if (motion.current.isDragging) return;
      endDirection();
      settle();
    },

    handleTouchCancel() {
      change({ touchY: undefined });
    },
  };
}

/** Some lists can be pulled beyond their top. */
function scrolled({ contentOffset }: NativeScrollEvent): number {
  // A pull to -30 counts as 0, so springing back to the top is no movement.
  return Math.max(0, contentOffset.y);
}
