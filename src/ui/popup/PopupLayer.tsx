/*
 * Draws a popup from its motion values: a pressable backdrop over the full layer and, after it and
 * so on top, one panel. The position decides between a panel held to an edge and one in the center
 * wrapper, and each kind reads its own shared values. The animated styles read those values on the
 * UI thread, so movement needs no render. Only a bottom panel reports its height back, since that
 * is how far it has to travel.
 */
import type { ReactNode, RefObject } from 'react';
import { StatusBar, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ANDROID_HEADER_HEIGHT } from '../header/navigationHeader';
import { Pressable } from '../Pressable';
import { normalColors } from '../theme';
import type { PopupMotionValues, PopupPosition } from './popupMotion';

interface Props {
  values: PopupMotionValues;
  position: PopupPosition;
  /**
   * Not used by a bottom panel, which spans from left to right.
   */
  width: number;
  maxHeight?: number;
  popupStyle?: StyleProp<ViewStyle>;
  centered: boolean;
  /**
   * Space at the bottom, in use only when `centered` is true.
   */
  keptFreeBelow: number;
  panelRef: RefObject<View | null>;
  onPanelHeight: (height: number) => void;
  onMaskPress: () => void;
  children?: ReactNode;
}

/** What a popup draws over the whole portal layer: the backdrop and the panel at its place. */
export function PopupLayer({ values, onMaskPress, ...panel }: Props) {
  const backdropStyle = useAnimatedStyle(() => ({ opacity: values.backdrop.get() }));

  return (
    <View pointerEvents="box-none" style={StyleSheet.absoluteFill}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, backdropStyle]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          onPress={onMaskPress}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
      {panel.position === 'center' ? (
        <CenterPanel values={values} {...panel} />
      ) : (
        <EdgePanel values={values} {...panel} />
      )}
    </View>
  );
}

type PanelProps = Omit<Props, 'onMaskPress'>;

function EdgePanel({
  values,
  position,
  width,
  maxHeight,
  popupStyle,
  panelRef,
  onPanelHeight,
  children,
}: PanelProps) {
  const atBottom = position === 'bottom';
  // One axis at a time: vertical for a bottom panel, sideways for the others, where a negative
  // offset lies to the left.
  const motionStyle = useAnimatedStyle(() => ({
    opacity: values.panelOpacity.get(),
    transform: [atBottom ? { translateY: values.offset.get() } : { translateX: values.offset.get() }],
  }));

  // Later styles win: `popupStyle` may replace the size given here, but `motionStyle` comes last,
  // which keeps the animation's opacity and transform in force.
  return (
    <Animated.View
      ref={panelRef}
      accessibilityViewIsModal={true}
      onLayout={atBottom ? event => onPanelHeight(event.nativeEvent.layout.height) : undefined}
      style={[
        styles.panel,
        edgeStyles[position as keyof typeof edgeStyles],
        atBottom ? { maxHeight } : { width },
        popupStyle,
        motionStyle,
      ]}
    >
      {children}
    </Animated.View>
  );
}

function CenterPanel({
  values,
  width,
  maxHeight,
  popupStyle,
  centered,
  keptFreeBelow,
  panelRef,
  children,
}: PanelProps) {
  const insets = useSafeAreaInsets();
  const motionStyle = useAnimatedStyle(() => ({
    opacity: values.contentOpacity.get(),
    transform: [{ translateY: values.contentRise.get() }, { scale: values.contentScale.get() }],
  }));
  // The padding moves the middle: in a layer 800 high with 300 kept free, the panel centers at 250
  // instead of 400. Otherwise it hangs below header and status bar; `currentHeight` exists on
  // Android only, so the inset serves elsewhere.
  const place: ViewStyle = centered
    ? { justifyContent: 'center', paddingBottom: keptFreeBelow }
    : { paddingTop: ANDROID_HEADER_HEIGHT + (StatusBar.currentHeight ?? insets.top) };

  // With "box-none" the wrapper takes no presses itself, so one beside the panel reaches the
  // backdrop underneath.
  return (
    <View pointerEvents="box-none" style={[StyleSheet.absoluteFill, styles.centerWrapper, place]}>
      <Animated.View
        ref={panelRef}
        accessibilityViewIsModal={true}
        style={[styles.centerPanel, { width, maxHeight }, popupStyle, motionStyle]}
      >
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: normalColors.ink },
  panel: { position: 'absolute', backgroundColor: normalColors.white, elevation: 10 },
  centerWrapper: { alignItems: 'center' },
  centerPanel: { backgroundColor: normalColors.white, borderRadius: 14, elevation: 8 },
});

/**
 * Each entry pins three sides and leaves the fourth to the panel's size. There is no "center" key:
 * `PopupLayer` sends that position to `CenterPanel`, which is what makes the cast in `EdgePanel`
 * hold.
 */
const edgeStyles = StyleSheet.create({
  bottom: {
    bottom: 0,
    left: 0,
    right: 0,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    boxShadow: '0 -3px 8px rgba(0, 0, 0, 0.12)',
  },
  left: {
    top: 0,
    bottom: 0,
    left: 0,
    borderTopRightRadius: 12,
    borderBottomRightRadius: 12,
    boxShadow: '3px 0 8px rgba(0, 0, 0, 0.12)',
  },
  right: {
    top: 0,
    bottom: 0,
    right: 0,
    borderTopLeftRadius: 12,
    borderBottomLeftRadius: 12,
    boxShadow: '-3px 0 8px rgba(0, 0, 0, 0.12)',
  },
});
