/*
 * Keeps a drawer in the overlay portal and slides it in and out over a dimmed backdrop. A change
 * of visible starts both animations on shared values. The active state follows visible, but
 * unevenly: it turns on in the same render as an opening and off only when the closing slide has
 * run to its end. The component itself returns null and hands its newest drawing to the portal
 * after rendering, which is how changed children reach the screen.
 */
import { type ReactNode, useDeferredValue, useEffect, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { screenMovement } from '#/utils/runAfterStableLayout';
import { Pressable } from '../Pressable';
import { usePortal } from '../portal/OverlayPortal';
import { createPortalId } from '../portal/portalId';
import { normalColors } from '../theme';
import { useBackButton } from '../useBackButton';

const ENTRANCE = { duration: 420, easing: Easing.bezier(0.32, 0.72, 0, 1) };
const EXIT = { duration: 280, easing: Easing.bezier(0.4, 0, 1, 1) };
const BACKDROP_OPACITY = 0.5;

interface Props {
  visible: boolean;
  width: number;
  onClose: () => void;
  children?: ReactNode;
}

/**
 * The drawer at the right edge. Its entry stays in the portal from the first mount on, so that what opens from
 * it stands above it.
 */
export function FilterPopupDrawerHost({ visible, width, onClose, children }: Props) {
  const portal = usePortal();
  const [portalId] = useState(() => createPortalId('filter-drawer'));
  const [active, setActive] = useState(false);
  const [movement] = useState(screenMovement);
  // The fields wait until the screen itself is drawn.
  const isScreenDrawn = useDeferredValue(true, false);
  const backdrop = useSharedValue(0);
  // Starts one drawer width to the right of its place: with a width of 300 the panel slides from
  // translateX 300 to 0, and back to 300 on closing.
  const offset = useSharedValue(width);
  const backdropStyle = useAnimatedStyle(() => ({ opacity: backdrop.get() }));
  const panelStyle = useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
  // Set during render, so React renders again before it commits and the panel is opaque and
  // touchable from the start of the slide.
  if (visible && !active) setActive(true);

  useEffect(() => {
    const { begin, end } = movement;
    begin();
    cancelAnimation(backdrop);
    cancelAnimation(offset);
    if (visible) {
      backdrop.set(withTiming(BACKDROP_OPACITY, ENTRANCE));
      offset.set(
        withTiming(0, ENTRANCE, finished => {
          if (finished) scheduleOnRN(end);
        }),
      );
    } else {
      backdrop.set(withTiming(0, EXIT));
      offset.set(
        withTiming(width, EXIT, finished => {
          // A reopening cancels this slide, which then reports finished as false. Turning active
          // off in that case would hide the drawer while it comes back in.
          if (!finished) return;
          scheduleOnRN(end);
          scheduleOnRN(setActive, false);
        }),
      );
    }
    // A cancelled slide does not call end itself, so the cleanup does it before the next run
    // begins a movement, and on unmount.
    return end;
  }, [visible, width, backdrop, offset, movement]);

  useBackButton(visible, onClose);

  const drawing = (
    <View pointerEvents={active ? 'box-none' : 'none'} style={StyleSheet.absoluteFill}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, backdropStyle]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          accessible={active}
          onPress={onClose}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
      <Animated.View
        accessibilityViewIsModal={visible}
        importantForAccessibility={active ? 'auto' : 'no-hide-descendants'}
        // Its shadow would reach in from beside the screen.
        style={[styles.panel, { width, opacity: active ? 1 : 0 }, panelStyle]}
      >
        {(isScreenDrawn || visible) && children}
      </Animated.View>
    </View>
  );
  useLayoutEffect(() => portal.addPortal(portalId, drawing), [portal, portalId, drawing]);
  // Separate from the effect above: drawing is new at each render, and a removal in that effect's
  // cleanup would take the entry out of the portal each time.
  useLayoutEffect(() => () => portal.removePortal(portalId), [portal, portalId]);

  return null;
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: normalColors.ink },
  panel: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    backgroundColor: normalColors.white,
    boxShadow: '-3px 0 10px rgba(0, 0, 0, 0.2)',
    elevation: 10,
  },
});
