/*
 * Shows the open panel in two passes: the content is first drawn invisibly to learn its size, then
 * drawn again inside a bubble placed from that size, the layer's own size and the anchor. A size
 * given in the request replaces the measured one, yet the layer still has to report its layout
 * before the bubble appears. The content mounts anew when it moves into the bubble, so state it
 * gathered in the invisible pass is not carried over. A press on the backdrop goes to the handle's
 * cancel.
 */
import { useEffect, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { UnseenLayer } from '../anchored/UnseenLayer';
import { Text } from '../Text';
import { normalColors } from '../theme';
import type {
  CustomInputPanelHandle,
  CustomInputPanelRequest,
  OpenedPanel,
} from './CustomInputPanelProvider';
import {
  ARROW_HEIGHT,
  getBubblePath,
  getRoundedRectPath,
  type PlacedPanel,
  placePanel,
  type Size,
} from './panelPlacement';

const FADE_IN = { duration: 180 };

interface Props {
  panel: OpenedPanel;
  hud: string | null;
  handle: CustomInputPanelHandle;
}

/** Backdrop, panel and message over the whole layer. */
export function InputPanelOverlay({ panel, hud, handle }: Props) {
  const { request, anchor } = panel;
  const [overlaySize, setOverlaySize] = useState<Size>();
  // Set by the invisible pass and, without a given size, again by the content in the bubble, so
  // that a panel whose height changes is placed anew.
  const [measured, setMeasured] = useState<Size>();
  const size = request.panelSize ?? measured;
  // Undefined until both sizes are known, which keeps the invisible branch drawn rather than a
  // bubble in a wrong place.
  const placed =
    size &&
    overlaySize &&
    placePanel(size, overlaySize, anchor, request.placement ?? 'auto', request.showArrow !== false);

  return (
    <View onLayout={event => setOverlaySize(wholeSize(event))} style={StyleSheet.absoluteFill}>
      <UnseenLayer
        accessible={true}
        accessibilityRole="button"
        accessibilityLabel="custom-input-panel-backdrop"
        android_disableSound={request.disableAndroidTouchSound}
        onPress={handle.cancel}
      />
      {placed ? (
        <Bubble
          contentId={panel.id}
          request={request}
          size={size}
          placed={placed}
          handle={handle}
          onContentLayout={request.panelSize ? undefined : event => setMeasured(wholeSize(event))}
        />
      ) : (
        <View pointerEvents="none" style={styles.measured} onLayout={event => setMeasured(wholeSize(event))}>
          {request.renderPanel(handle)}
        </View>
      )}
      {hud !== null && (
        <View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.hudLayer]}>
          <Text accessibilityLiveRegion="polite" style={styles.hud}>
            {hud}
          </Text>
        </View>
      )}
    </View>
  );
}

interface BubbleProps {
  contentId: string;
  request: CustomInputPanelRequest;
  size: Size;
  placed: PlacedPanel;
  handle: CustomInputPanelHandle;
  onContentLayout?: (event: LayoutChangeEvent) => void;
}

/**
 * The fade runs once per mount: a new value or place redraws the bubble without fading again. The
 * contentId keys the content alone, so another opening resets it even where the bubble stays
 * mounted.
 */
function Bubble({ contentId, request, size, placed, handle, onContentLayout }: BubbleProps) {
  const opacity = useSharedValue(0);
  const fadeStyle = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  useEffect(() => {
    opacity.set(withTiming(1, FADE_IN));
  }, [opacity]);

  const { left, top, arrow } = placed;
  const backgroundColor = request.panelBackgroundColor || '#eeeeee';
  const radius = request.panelBorderRadius ?? 4;
  // Where this differs from the background, a plain rectangle is painted over the outline, and
  // only the arrow keeps its own colour.
  const arrowColor = (arrow && request.panelArrowBackgroundColors?.[arrow.direction]) || backgroundColor;
  const outline = getBubblePath(size, radius, arrow);
  // Shared by the fill beneath the content and the border above it. For a panel 200 high with an
  // arrow up, the drawing is 210 high and starts at -10, so that its rectangle falls exactly on
  // the panel.
  const drawing = {
    width: size.width,
    height: size.height + (arrow ? ARROW_HEIGHT : 0),
    pointerEvents: 'none' as const,
    style: { position: 'absolute' as const, left: 0, top: arrow?.direction === 'up' ? -ARROW_HEIGHT : 0 },
  };

  return (
    <Animated.View
      accessibilityViewIsModal={true}
      style={[styles.bubble, { left, top, ...size, backgroundColor, borderRadius: radius }, fadeStyle]}
    >
      <Svg {...drawing} aria-hidden={true} accessibilityLabel={arrow && 'custom-input-panel-arrow'}>
        <Path d={outline} fill={arrowColor} />
        {arrowColor !== backgroundColor && (
          <Path
            d={getRoundedRectPath(size, radius, arrow?.direction === 'up' ? ARROW_HEIGHT : 0)}
            fill={backgroundColor}
          />
        )}
      </Svg>
      <View style={[styles.content, { borderRadius: radius }]}>
        <View key={contentId} onLayout={onContentLayout}>
          {request.renderPanel({ ...handle, arrowDirection: arrow?.direction })}
        </View>
      </View>
      <Svg {...drawing} aria-hidden={true}>
        <Path d={outline} fill="none" stroke={request.panelBorderColor || '#d4d4d9'} strokeWidth={1} />
      </Svg>
    </Animated.View>
  );
}

/**
 * Rounds up, so that the bubble is never smaller than its content: 120.3 becomes 121.
 */
function wholeSize(event: LayoutChangeEvent): Size {
  const { width, height } = event.nativeEvent.layout;
  return { width: Math.ceil(width), height: Math.ceil(height) };
}

const styles = StyleSheet.create({
  measured: { position: 'absolute', opacity: 0 },
  bubble: { position: 'absolute', elevation: 10, boxShadow: '0 2px 10px rgba(0, 0, 0, 0.18)' },
  content: { flex: 1, overflow: 'hidden' },
  hudLayer: { zIndex: 20, elevation: 20, alignItems: 'center', justifyContent: 'center' },
  hud: {
    maxWidth: '70%',
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 15,
    textAlign: 'center',
    color: normalColors.white,
    backgroundColor: '#000000bf',
  },
});
