/*
 * Animates a popup's backdrop and panel through shared values, for an entrance and an exit.
 * `enter` stops whatever runs, puts the panel at its starting point and animates it into place;
 * `leave` starts from wherever the values stand. A movement is also announced through
 * `screenMovement`, so that work waiting for a still screen holds off. One animation of each
 * movement carries the end callback, and an interrupted one does not call it.
 */
import { useEffect, useState } from 'react';
import { Dimensions } from 'react-native';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { screenMovement } from '#/utils/runAfterStableLayout';

export type PopupPosition = 'bottom' | 'center' | 'left' | 'right';
export type PopupAnimationType = 'slide' | 'scale' | 'fade' | 'slideAndFade';

const CENTER_SCALE = 0.88;
const CENTER_RISE = 20;

const enterCurve = Easing.bezier(0.16, 1, 0.3, 1);
const exitCurve = Easing.bezier(0.42, 0, 0.58, 1);
const fadeCurve = Easing.inOut(Easing.ease);

interface MotionSettings {
  position: PopupPosition;
  animationType: PopupAnimationType;
  overlayOpacity: number;
  openDuration?: number;
  /**
   * Milliseconds; when absent, 180 at the center and 280 at an edge.
   */
  closeDuration?: number;
}

/** What the UI thread draws a popup from. */
export interface PopupMotionValues {
  backdrop: SharedValue<number>;
  /** Of a panel at an edge, away from its place: down for "bottom", sideways for "left" and "right". */
  offset: SharedValue<number>;
  panelOpacity: SharedValue<number>;
  contentOpacity: SharedValue<number>;
  contentScale: SharedValue<number>;
  contentRise: SharedValue<number>;
}

export function usePopupMotion(settings: MotionSettings) {
  const { position, animationType, overlayOpacity } = settings;
  const values: PopupMotionValues = {
    backdrop: useSharedValue(0),
    offset: useSharedValue(Dimensions.get('screen').height),
    panelOpacity: useSharedValue(1),
    contentOpacity: useSharedValue(0),
    contentScale: useSharedValue(CENTER_SCALE),
    contentRise: useSharedValue(0),
  };
  const { backdrop, offset, panelOpacity, contentOpacity, contentScale, contentRise } = values;
  const moves = animationType !== 'fade';
  const fades = animationType === 'fade' || animationType === 'slideAndFade';
  // At the center "slide" scales just as "scale" does; at an edge "scale" slides, as `moves` is
  // true for all but "fade".
  const scales = animationType === 'scale' || animationType === 'slide';

  const entrance = { duration: settings.openDuration ?? 350, easing: enterCurve };
  const entranceFade = { ...entrance, easing: fadeCurve };
  const exit = { duration: settings.closeDuration ?? (position === 'center' ? 180 : 280), easing: exitCurve };
  const exitFade = { ...exit, easing: fadeCurve };

  const [movement] = useState(screenMovement);
  // Removed while it moves, it would hold up whatever waits for a still screen.
  useEffect(() => movement.end, [movement]);

  // Cancelled animations do not run their end callback, so the movement has to be ended here.
  function stop() {
    movement.end();
    for (const value of Object.values(values)) cancelAnimation(value);
  }

  /** For the animation that ends last. */
  function moveUntilFinished(onEnd: () => void) {
    movement.begin();
    return whenFinished(() => {
      movement.end();
      onEnd();
    });
  }

  return {
    values,
    stop,

    /** Laid out off screen and unseen, until its height is known. */
    hideForMeasuring() {
      cancelAnimation(offset);
      offset.set(Dimensions.get('screen').height);
      panelOpacity.set(0);
      backdrop.set(0);
    },

    /** `distance`: how far an edge panel stands outside. `onEnd` is told only of an entrance that ran through. */
    enter(distance: number, onEnd: () => void) {
      // Also ends the movement of an exit that was cut short, before a new one begins.
      stop();
      const onFinished = moveUntilFinished(onEnd);
      backdrop.set(withTiming(overlayOpacity, entrance));
      if (position === 'center') {
        // The values keep what the last exit left, so an entrance sets its start anew. The
        // backdrop is not reset here and goes on from its present opacity.
        contentOpacity.set(0);
        contentScale.set(scales ? CENTER_SCALE : 1);
        contentRise.set(animationType === 'slideAndFade' ? CENTER_RISE : 0);
        contentOpacity.set(withTiming(1, scales ? entrance : entranceFade, onFinished));
        contentScale.set(withTiming(1, entrance));
        contentRise.set(withTiming(0, entranceFade));
        return;
      }
      // A bottom panel 300 high starts at 300 and glides to 0; "fade" starts in place.
      offset.set(moves ? distance : 0);
      panelOpacity.set(fades ? 0 : 1);
      // With "slideAndFade" both animations last equally long, so the fade alone reports the end
      // and `onEnd` runs once.
      if (moves) offset.set(withTiming(0, entrance, fades ? undefined : onFinished));
      if (fades) panelOpacity.set(withTiming(1, entranceFade, onFinished));
    },

    leave(distance: number, onEnd: () => void) {
      const onFinished = moveUntilFinished(onEnd);
      cancelAnimation(backdrop);
      backdrop.set(withTiming(0, exit));
      if (position === 'center') {
        if (scales) contentScale.set(withTiming(CENTER_SCALE, exit));
        if (animationType === 'slideAndFade') contentRise.set(withTiming(CENTER_RISE, exitFade));
        contentOpacity.set(withTiming(0, scales ? exit : exitFade, onFinished));
        return;
      }
      // Starts from the present offset, so a panel closed halfway through its entrance turns round
      // there.
      if (moves) offset.set(withTiming(distance, exit, fades ? undefined : onFinished));
      if (fades) panelOpacity.set(withTiming(0, exitFade, onFinished));
    },
  };
}

/** An interrupted animation reports nothing: what interrupted it decides. */
function whenFinished(onEnd: () => void) {
  // Called on the UI thread, hence the worklet mark; `onEnd` belongs to the JavaScript thread and
  // is scheduled there.
  return (finished?: boolean) => {
    'worklet';
    if (finished) scheduleOnRN(onEnd);
  };
}
