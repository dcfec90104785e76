/*
 * Fades one shared value up and down on mount, and the background colour follows it without
 * drawing the component again.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

/** Lies under the row that was looked for, and lights up once. */
export function SkuRowFlash() {
  const light = useSharedValue(0);
  // The shared value stays the same object, so this runs once per mount; another flash needs a new
  // mount.
  useEffect(() => {
    light.set(
      withSequence(withTiming(1, { duration: 150 }), withDelay(100, withTiming(0, { duration: 400 }))),
    );
  }, [light]);
  const color = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(light.get(), [0, 1], ['#FFF5E6', '#FFE0B2']),
  }));
  return <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, color]} />;
}
