/*
 * Turns pinches, drags and taps into the scale and offsets of one picture. During a gesture the
 * live shared values are computed from saved ones, which hold where the last gesture came to rest
 * and are brought up to date when it ends. `isScaled` decides whether a drag moves the picture or
 * is left to the pager. The gesture callbacks are worklets; React hears of a change of zoom and of
 * a tap that closes.
 */
import { useEffect, useState } from 'react';
import {
  GestureStateManager,
  type GestureTouchEvent,
  usePanGesture,
  usePinchGesture,
  useSimultaneousGestures,
  useTapGesture,
} from 'react-native-gesture-handler';
import {
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { countTap } from '../quickTaps';
import { clamp, DOUBLE_TAP_SCALE, doubleTapOffset, MAX_PINCH_SCALE, panLimit } from './zoomLimits';

const TAP_MAX_DISTANCE = 8;
const DOUBLE_TAP_DELAY = 350;
/** The gesture system's own. */
const STANDARD_DELAY = 200;

/**
 * `width` and `height` are the picture's size at scale 1, from which the limits of panning are
 * reckoned.
 */
interface Options {
  width: number;
  height: number;
  isCurrent: boolean;
  tapToCloseEnabled: boolean;
  onRequestClose: () => void;
}

/** Pinch, pan and taps of one picture that fills the screen. */
export function usePageZoom({ width, height, isCurrent, tapToCloseEnabled, onRequestClose }: Options) {
  const scale = useSharedValue(1);
  // The base that a pinch multiplies: from a saved 2, fingers spread to 1.5 times their distance
  // give 3.
  const savedScale = useSharedValue(1);
  const translateX = useSharedValue(0);
  const translateY = useSharedValue(0);
  const savedTranslateX = useSharedValue(0);
  const savedTranslateY = useSharedValue(0);
  // Follows the settled scale, not the live one, so it doesn't change until a pinch ends or a
  // double tap acts.
  const isScaled = useSharedValue(false);
  const doubleTapTouchStart = useSharedValue({ x: 0, y: 0 });
  const [isZoomed, setZoomed] = useState(false);

  // The live offsets spring, while the saved ones take the target at once: a gesture that begins
  // during the spring then starts from where the picture is going.
  function center() {
    'worklet';
    translateX.set(withSpring(0));
    translateY.set(withSpring(0));
    savedTranslateX.set(0);
    savedTranslateY.set(0);
  }

  function reset() {
    'worklet';
    scale.set(withSpring(1));
    savedScale.set(1);
    isScaled.set(false);
    center();
  }

  // A smaller scale allows less offset. Going from 6 to 2 at a width of 360 lowers the limit from
  // 900 to 180, so an offset of 500 springs back to 180.
  function pullInside(offset: SharedValue<number>, saved: SharedValue<number>, limit: number) {
    'worklet';
    const inside = clamp(offset.get(), limit);
    if (inside === offset.get()) return;
    offset.set(withSpring(inside));
    saved.set(inside);
  }

  function settle(settledScale: number) {
    'worklet';
    savedScale.set(settledScale);
    isScaled.set(settledScale > 1);
    if (settledScale <= 1) {
      center();
      return;
    }
    pullInside(translateX, savedTranslateX, panLimit(width, settledScale));
    pullInside(translateY, savedTranslateY, panLimit(height, settledScale));
  }

  const pinch = usePinchGesture({
    // By itself it begins after 16 points and more, but the pager takes the touch after 8.
    onTouchesMove: event => {
      'worklet';
      if (event.allTouches.length > 1) GestureStateManager.activate(event.handlerTag);
    },
    onUpdate: event => {
      'worklet';
      // Fingers that haven't parted yet leave a picture that still springs alone.
      if (event.scale !== 1) scale.set(savedScale.get() * event.scale);
    },
    onDeactivate: event => {
      'worklet';
      // The live scale isn't clamped during the pinch, so it can overshoot: a saved 4 times 2
      // reaches 8, then springs back to 6, and 6 is what gets saved.
      const reached = savedScale.get() * event.scale;
      const settledScale = clampScale(reached);
      if (settledScale !== reached) scale.set(withSpring(settledScale));
      settle(settledScale);
    },
  });

  const pan = usePanGesture({
    // The pager gets the drag of a picture that is not zoomed.
    manualActivation: true,
    onTouchesMove: event => {
      'worklet';
      if (isScaled.get()) GestureStateManager.activate(event.handlerTag);
      else GestureStateManager.fail(event.handlerTag);
    },
    onUpdate: event => {
      'worklet';
      // A pinch runs alongside and may have settled at 1 since this drag began. Writing an offset
      // now would cut off the springs that bring the picture back to the centre.
      if (!isScaled.get()) return;
      // The live scale, because a simultaneous pinch changes how far the picture may move.
      const atScale = scale.get();
      translateX.set(clamp(savedTranslateX.get() + event.translationX, panLimit(width, atScale)));
      translateY.set(clamp(savedTranslateY.get() + event.translationY, panLimit(height, atScale)));
    },
    onDeactivate: () => {
      'worklet';
      // After a return to scale 1 the saved offsets are 0 already, and must not take a value from
      // the middle of the spring.
      if (!isScaled.get()) return;
      savedTranslateX.set(translateX.get());
      savedTranslateY.set(translateY.get());
    },
  });

  const doubleTap = useTapGesture({
    numberOfTaps: 2,
    maxDelay: tapToCloseEnabled ? DOUBLE_TAP_DELAY : STANDARD_DELAY,
    onTouchesDown: event => {
      'worklet';
      // The stricter checks serve the single tap, which waits for this gesture to fail; without
      // closing by tap nothing waits.
      if (!tapToCloseEnabled) return;
      const finger = event.allTouches[0];
      // Taken anew at each touch, so travel is measured within a tap and not between the two.
      if (finger) doubleTapTouchStart.set({ x: finger.absoluteX, y: finger.absoluteY });
      failForMoreFingers(event);
    },
    onTouchesUp: event => {
      'worklet';
      if (tapToCloseEnabled) failForMoreFingers(event);
    },
    onTouchesMove: event => {
      'worklet';
      const finger = event.allTouches[0];
      if (!tapToCloseEnabled || !finger) return;
      const start = doubleTapTouchStart.get();
      // 6 points across and 6 down make about 8.5, which is over the 8 allowed.
      const travel = Math.hypot(finger.absoluteX - start.x, finger.absoluteY - start.y);
      if (travel > TAP_MAX_DISTANCE) GestureStateManager.fail(event.handlerTag);
    },
    onActivate: event => {
      'worklet';
      // Any zoom is undone first, also one made by a pinch.
      if (savedScale.get() > 1) {
        reset();
        return;
      }
      // In a width of 360 a tap at 90 gives an offset of 90, within the limit of 180.
      const targetX = doubleTapOffset(event.x, width);
      const targetY = doubleTapOffset(event.y, height);
      scale.set(withSpring(DOUBLE_TAP_SCALE));
      translateX.set(withSpring(targetX));
      translateY.set(withSpring(targetY));
      savedScale.set(DOUBLE_TAP_SCALE);
      savedTranslateX.set(targetX);
      savedTranslateY.set(targetY);
      isScaled.set(true);
    },
  });

  function close(pageX: number, pageY: number) {
    // A second tap may come too late to zoom, and must not reach what lies beneath.
    countTap(onRequestClose, { nativeEvent: { pageX, pageY, timestamp: performance.now() } });
    onRequestClose();
  }

  // `requireToFail` holds the single tap back until no second one can follow, otherwise the first
  // half of a double tap would close the viewer.
  const singleTap = useTapGesture({
    enabled: tapToCloseEnabled,
    maxDistance: TAP_MAX_DISTANCE,
    requireToFail: [pan, doubleTap],
    onTouchesDown: failForMoreFingers,
    // Browsers don't tell of the second finger before one lifts.
    onTouchesUp: failForMoreFingers,
    onActivate: event => {
      'worklet';
      // The owner's callback lives on the React Native thread, so a worklet has to schedule it
      // there.
      scheduleOnRN(close, event.absoluteX, event.absoluteY);
    },
  });

  useEffect(() => {
    if (!isCurrent) reset();
  }, [isCurrent]);

  useAnimatedReaction(
    () => isScaled.get(),
    (isNow, before) => {
      // `before` is null on the first run, which is no change and needs no render.
      if (before !== null && isNow !== before) scheduleOnRN(setZoomed, isNow);
    },
  );

  // The offsets stand before the scale, so they count in screen points and aren't multiplied by
  // it; `panLimit` relies on that.
  const pictureStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: translateX.get() }, { translateY: translateY.get() }, { scale: scale.get() }],
  }));

  return { gesture: useSimultaneousGestures(doubleTap, singleTap, pinch, pan), pictureStyle, isZoomed };
}

function failForMoreFingers(event: GestureTouchEvent) {
  'worklet';
  if (event.allTouches.length > 1) GestureStateManager.fail(event.handlerTag);
}

/**
 * Keeps a scale between 1 and 6: 0.4 becomes 1, and 8 becomes 6.
 */
function clampScale(scale: number): number {
  'worklet';
  return Math.min(MAX_PINCH_SCALE, Math.max(1, scale));
}
