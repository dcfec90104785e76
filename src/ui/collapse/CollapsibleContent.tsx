/*
 * Animates a clipping window between zero and the measured height of its content. The inner box is
 * positioned absolutely, so it keeps its natural height however small the window is, and its
 * layout event supplies the height to spring to.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';

/**
 * Damping 25 is below the critical 2 * √200 ≈ 28.3, so without the clamp the window would swing
 * past its target.
 */
const SPRING = { damping: 25, mass: 1, stiffness: 200, overshootClamping: true };

interface Props {
  active: boolean;
  children?: ReactNode;
  destroyOnClose?: boolean;
  forceRender?: boolean;
}

/** Grows to its content's own height and back to nothing. */
export function CollapsibleContent({ active, children, destroyOnClose, forceRender }: Props) {
  const [wasActive, setWasActive] = useState(active);
  const height = useSharedValue(0);
  const isOpen = useSharedValue(active);
  if (active && !wasActive) setWasActive(true);

  useEffect(() => {
    isOpen.set(active);
  }, [active, isOpen]);

  const animated = useAnimatedStyle(() => ({
    height: withSpring(isOpen.get() ? height.get() : 0, SPRING),
  }));
  // Content once opened stays mounted while closed, and so keeps its state, unless
  // `destroyOnClose` is set.
  const hasContent = forceRender || active || (wasActive && !destroyOnClose);
  return (
    <Animated.View style={[styles.window, animated]}>
      <View
        style={styles.natural}
        onLayout={event => {
          height.set(event.nativeEvent.layout.height);
        }}
      >
        {hasContent ? children : null}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  window: { width: '100%', overflow: 'hidden' },
  natural: { position: 'absolute', top: 0, left: 0, width: '100%' },
});
