/*
 * Runs a modal's life from its owner's `visible` flag: it enters when the flag turns true and
 * leaves when it turns false or a close request is not refused. The component itself renders
 * nothing; its drawing is handed to the nearest portal and stays there while `active` holds, which
 * outlasts `visible` by the exit animation. A bottom panel of unknown height is first laid out
 * unseen and measured, as the height is the distance it travels. Back button, backdrop and handle
 * share one close path, and flags in a ref keep late callbacks from undoing a newer step.
 */
import {
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Dimensions, Keyboard, type StyleProp, StyleSheet, type View, type ViewStyle } from 'react-native';
import { useDismissActiveLogicalInput } from '../input/InputFocusCoordinator';
import { HasLeftContext } from '../Pressable';
import { usePortal } from '../portal/OverlayPortal';
import { createPortalId } from '../portal/portalId';
import { useBackButton } from '../useBackButton';
import { PopupLayer } from './PopupLayer';
import { type PopupAnimationType, type PopupPosition, usePopupMotion } from './popupMotion';

export interface AutoHeightCustomPopupHandle {
  /** Closes from inside the content, such as from a confirm button. */
  handleClose(): void;
}

export interface AutoHeightCustomPopupProps {
  ref?: Ref<AutoHeightCustomPopupHandle>;
  visible: boolean;
  /** The owner sets `visible` to false, or answers `false`: the popup stays. Not called when the owner closes it. */
  onClose: () => unknown;
  /** Once per opening, when the entrance has run to its end. */
  onOpenAnimationEnd?: () => void;
  dismissKeyboardOnOpen?: boolean;
  children?: ReactNode;
  position?: PopupPosition;
  width?: number;
  maxHeight?: number;
  /**
   * When false, a press on the backdrop still calls `onMaskPress` but does not close.
   */
  maskClosable?: boolean;
  onMaskPress?: () => void;
  overlayOpacity?: number;
  /** A numeric `height` fixes the height of a bottom panel, which then needs no measuring. */
  popupStyle?: StyleProp<ViewStyle>;
  openDuration?: number;
  closeDuration?: number;
  disableCloseAnimation?: boolean;
  animationType?: PopupAnimationType;
  /** A "center" panel stands in the middle; else it hangs below the header. */
  center?: boolean;
  keyboardVisible?: boolean;
  keyboardHeight?: number;
}

const screen = Dimensions.get('screen');

/** The app's modal panel: drawn above everything in the nearest portal, wherever its owner stands. */
export function AutoHeightCustomPopup(props: AutoHeightCustomPopupProps) {
  const {
    ref,
    visible,
    position = 'bottom',
    maskClosable = true,
    overlayOpacity = 0.5,
    dismissKeyboardOnOpen = true,
  } = props;
  const width = props.width ?? screen.width * (position === 'center' ? 0.85 : 0.8);
  const animationType = props.animationType ?? (position === 'center' ? 'scale' : 'slide');
  const portal = usePortal();
  const dismissLogicalInput = useDismissActiveLogicalInput();
  const [portalId] = useState(() => createPortalId('auto-popup'));
  const [active, setActive] = useState(false);
  const panel = useRef<View>(null);
  const panelHeight = useRef(0);
  // Kept in a ref so that callbacks, and the context around the content, see a change at once
  // without a render.
  const state = useRef({ wasVisible: false, closing: false, measuring: false, openEndReported: false });
  const motion = usePopupMotion({
    position,
    animationType,
    overlayOpacity,
    openDuration: props.openDuration,
    closeDuration: props.closeDuration,
  });

  const fixedHeight = fixedPanelHeight(position, props.popupStyle);

  const reportOpenEnd = useEffectEvent(() => {
    if (state.current.openEndReported) return;
    state.current.openEndReported = true;
    props.onOpenAnimationEnd?.();
  });

  // Runs a frame after `open`. If two openings queued a frame each, the first to enter clears
  // `measuring` and the other stops.
  const measureAndEnter = useEffectEvent(() => {
    if (!state.current.measuring) return;
    const enter = (measured?: number) => {
      // The exit may have begun while the height was on its way.
      if (!state.current.measuring) return;
      state.current.measuring = false;
      // A height of 0 or none keeps the last one known.
      if (measured) panelHeight.current = measured;
      motion.enter(panelHeight.current, () => reportOpenEnd());
    };
    if (panel.current?.measure) panel.current.measure((_x, _y, _width, height) => enter(height));
    else enter();
  });

  // Signed distance from the panel's place to outside: a left panel 320 wide starts at -320, a
  // right one at 320. At the center the motion ignores it.
  function edgeDistance(): number {
    if (position === 'bottom') return fixedHeight ?? panelHeight.current;
    return position === 'left' ? -width : width;
  }

  const open = useEffectEvent(() => {
    if (dismissKeyboardOnOpen) Keyboard.dismiss();
    Object.assign(state.current, { closing: false, openEndReported: false, measuring: false });
    setActive(true);
    if (position === 'bottom' && fixedHeight === undefined) {
      // This flag also lets `leave` call off an entrance whose height has not arrived.
      state.current.measuring = true;
      motion.hideForMeasuring();
      requestAnimationFrame(measureAndEnter);
    } else {
      if (fixedHeight !== undefined) panelHeight.current = fixedHeight;
      motion.enter(edgeDistance(), () => reportOpenEnd());
    }
  });

  const leave = useEffectEvent(() => {
    // An owner that sets `visible` to false within `onClose` causes a second call from the effect
    // below; this makes it do nothing.
    if (state.current.closing) return;
    Object.assign(state.current, { closing: true, measuring: false });
    Keyboard.dismiss();
    if (props.disableCloseAnimation) {
      motion.stop();
      setActive(false);
    } else {
      // A panel closed before its height was known has distance 0, so the screen's height takes
      // its place.
      motion.leave(edgeDistance() || screen.height, () => {
        // A new opening may have taken over since.
        if (state.current.closing) setActive(false);
      });
    }
  });

  const requestClose = useEffectEvent(() => {
    // Only a plain `false` refuses; undefined or a promise lets the popup leave.
    if (!state.current.closing && props.onClose() !== false) leave();
  });

  const pressMask = useEffectEvent(() => {
    props.onMaskPress?.();
    if (maskClosable) requestClose();
  });

  useImperativeHandle(ref, () => ({ handleClose: () => requestClose() }), []);

  useEffect(() => {
    const { wasVisible } = state.current;
    state.current.wasVisible = visible;
    // Acts on changes only, so mounting hidden does nothing. After a close request, the owner must
    // turn `visible` off and on again to reopen.
    if (visible && !wasVisible) open();
    else if (!visible && wasVisible) leave();
  }, [visible]);

  const mounted = useRef(false);
  useLayoutEffect(() => {
    // A popup mounted hidden leaves the active input alone; a later change of `visible`, either
    // way, dismisses it.
    if (mounted.current || visible) dismissLogicalInput?.();
    mounted.current = true;
  }, [visible, dismissLogicalInput]);

  useBackButton(active, () => requestClose());

  const drawing = (
    <HasLeftContext value={() => state.current.closing}>
      <PopupLayer
        values={motion.values}
        position={position}
        width={width}
        maxHeight={props.maxHeight}
        popupStyle={props.popupStyle}
        centered={props.center === true}
        keptFreeBelow={props.center && props.keyboardVisible ? Math.max(0, props.keyboardHeight ?? 0) : 0}
        panelRef={panel}
        onPanelHeight={height => {
          panelHeight.current = height;
        }}
        onMaskPress={() => pressMask()}
      >
        {props.children}
      </PopupLayer>
    </HasLeftContext>
  );
  // Running again whenever `drawing` changes carries new content to the portal.
  useLayoutEffect(() => {
    // While it moves out, the panel keeps what it last showed: owners may drop their content at once.
    if (active && visible) portal.addPortal(portalId, drawing);
  }, [active, visible, portal, portalId, drawing]);
  // Kept apart from the effect above: a cleanup there would remove the panel as soon as `visible`
  // turned false, before its exit.
  useLayoutEffect(() => {
    if (active) return () => portal.removePortal(portalId);
  }, [active, portal, portalId]);

  return null;
}

function fixedPanelHeight(position: PopupPosition, style: StyleProp<ViewStyle>): number | undefined {
  const height = position === 'bottom' ? StyleSheet.flatten(style)?.height : undefined;
  // A height such as "50%" or 0 counts as unknown, and the panel is measured.
  return typeof height === 'number' && height > 0 ? height : undefined;
}
