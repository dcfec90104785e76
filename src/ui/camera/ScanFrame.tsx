/*
 * Draws four corner brackets around an area and, behind them, a band of light that runs from top
 * to bottom while scanning is active. The band's position is a shared value, so it moves without
 * rendering the component again. The frame clips its content, which hides the band at both ends of
 * its way.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';
import { normalColors } from '../theme';

/**
 * `ScanMask` rounds its opening by the same radius, so the corners and the edge of the dimmed part
 * fit together.
 */
export const SCAN_FRAME_RADIUS = 7;
const LIGHT_HEIGHT = 60;
/**
 * Milliseconds for one pass, whatever the height: a frame of 118 moves the light by 178 in that
 * time, a taller one faster.
 */
const SWEEP_TIME = 2200;

interface FrameProps {
  width: number;
  height: number;
  /** The light sweeps while codes are read. */
  isActive: boolean;
  lineWidth?: number;
}

/** The corners between which codes are held, with the light that sweeps over them. */
export function ScanFrame({ width, height, isActive, lineWidth = 2 }: FrameProps) {
  // The light comes first, so that the corners are drawn over it. Touches pass through to what
  // lies below.
  return (
    <View pointerEvents="none" style={[styles.frame, { width, height }]}>
      <ScanLight width={width} height={height} isActive={isActive} />
      <View
        style={[styles.corner, styles.topLeft, { borderTopWidth: lineWidth, borderLeftWidth: lineWidth }]}
      />
      <View
        style={[styles.corner, styles.topRight, { borderTopWidth: lineWidth, borderRightWidth: lineWidth }]}
      />
      <View
        style={[
          styles.corner,
          styles.bottomLeft,
          { borderBottomWidth: lineWidth, borderLeftWidth: lineWidth },
        ]}
      />
      <View
        style={[
          styles.corner,
          styles.bottomRight,
          { borderBottomWidth: lineWidth, borderRightWidth: lineWidth },
        ]}
      />
    </View>
  );
}

function ScanLight({ width, height, isActive }: FrameProps) {
  // One full height above the frame, where the clipping hides the light entirely.
  const top = useSharedValue(-LIGHT_HEIGHT);
  useEffect(() => {
    // Each run begins at the top again. If the scanner is inactive, the light simply stays hidden
    // there.
    top.set(-LIGHT_HEIGHT);
    if (isActive) {
      // The -1 repeats without end, and each pass starts from the top instead of turning back. The
      // jump can't be seen, because the light has just left the frame at the bottom.
      top.set(withRepeat(withTiming(height, { duration: SWEEP_TIME, easing: Easing.linear }), -1));
    }
    // Stops the endless animation on unmounting, and before a new height or state starts another.
    return () => cancelAnimation(top);
  }, [top, isActive, height]);
  const place = useAnimatedStyle(() => ({ transform: [{ translateY: top.get() }] }));
  return (
    <Animated.View style={[styles.light, place]}>
      <Svg width={width} height={LIGHT_HEIGHT}>
        <Defs>
          <LinearGradient id="light" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor="#dff7ff" stopOpacity={0} />
            <Stop offset="0.48" stopColor={normalColors.themePrimary} stopOpacity={0.05} />
            <Stop offset="0.82" stopColor={normalColors.themePrimary} stopOpacity={0.2} />
            <Stop offset="1" stopColor={normalColors.themePrimary} stopOpacity={0.3} />
          </LinearGradient>
        </Defs>
        <Rect width={width} height={LIGHT_HEIGHT} fill="url(#light)" />
        <Rect
          y={LIGHT_HEIGHT - 1}
          width={width}
          height={1}
          fill={normalColors.themePrimary}
          fillOpacity={0.36}
        />
      </Svg>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', borderRadius: SCAN_FRAME_RADIUS },
  light: { position: 'absolute', left: 0, top: 0 },
  corner: { position: 'absolute', width: 30, height: 30, borderColor: normalColors.themePrimary },
  topLeft: { top: 0, left: 0, borderTopLeftRadius: SCAN_FRAME_RADIUS },
  topRight: { top: 0, right: 0, borderTopRightRadius: SCAN_FRAME_RADIUS },
  bottomLeft: { bottom: 0, left: 0, borderBottomLeftRadius: SCAN_FRAME_RADIUS },
  bottomRight: { bottom: 0, right: 0, borderBottomRightRadius: SCAN_FRAME_RADIUS },
});
