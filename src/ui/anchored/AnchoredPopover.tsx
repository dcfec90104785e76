/*
 * Places a bubble beside an anchor view in two passes, because its height depends on its content.
 * Once the anchor's frame is known, the bubble is laid out transparent with an assumed height of
 * 0. The size its content then reports gives the final place and the path of the outline, and
 * makes it visible. Hiding forgets that size, so every opening measures again.
 */
import { type ReactNode, useState } from 'react';
import {
  type AccessibilityRole,
  type LayoutChangeEvent,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import Svg, { Path } from 'react-native-svg';
import type { Size } from '../inputpanel/panelPlacement';
import { Pressable } from '../Pressable';
import { useActualDimensions } from '../portal/ActualDimensions';
import { ownTouches } from './ownTouches';
import { PortalOrModal } from './PortalOrModal';
import { type PopoverPlacement, placePopover, popoverPath, popoverWidth } from './popoverPlacement';
import { UnseenLayer } from './UnseenLayer';
import { type AnchorRef, useAnchorFrame } from './useAnchorFrame';

export interface AnchoredPopoverProps {
  visible: boolean;
  anchorRef: AnchorRef;
  children?: ReactNode;
  /**
   * Only a request: the popover stays until the owner turns `visible` off.
   */
  onRequestClose?: () => void;
  placement?: PopoverPlacement;
  width?: number;
  minWidth?: number;
  maxWidth?: number;
  maxHeight?: number;
  /** Between the anchor and the arrow's tip. */
  offset?: number;
  screenEdgeInset?: number;
  /**
   * Also added to the height of the drawn outline, to make room for the arrow.
   */
  arrowSize?: number;
  backgroundColor?: string;
  borderWidth?: number;
  borderColor?: string;
  borderRadius?: number;
  contentStyle?: StyleProp<ViewStyle>;
  /**
   * Counts as on unless it is `false`; a press beside the bubble then calls `onRequestClose`.
   */
  dismissOnOutsidePress?: boolean;
  /**
   * Without it the content takes no press, but it is still measured.
   */
  onPress?: () => void;
  accessibilityLabel?: string;
  accessibilityRole?: AccessibilityRole;
  /** Of the bubble. */
  testID?: string;
}

/** A bubble whose arrow points at a view. Its owner shows and hides it. */
export function AnchoredPopover(props: AnchoredPopoverProps) {
  const { visible, anchorRef, children, onRequestClose, placement = 'auto', contentStyle, onPress } = props;
  const screen = useActualDimensions();
  const anchor = useAnchorFrame(visible, anchorRef, `${screen.width}×${screen.height}`);
  const [contentSize, setContentSize] = useState<Size>();
  // Done while rendering, so the old size is never used for a new opening. The check on
  // `contentSize` keeps this from repeating.
  if (!visible && contentSize) setContentSize(undefined);

  // Placement and outline both get this one object: if they reckoned with different arrows or
  // borders, the drawn tip would miss the anchor.
  const shape = {
    offset: props.offset ?? 4,
    screenEdgeInset: props.screenEdgeInset ?? 8,
    arrowSize: props.arrowSize ?? 10,
    borderWidth: props.borderWidth ?? 1,
    borderRadius: props.borderRadius ?? 6,
  };
  const wanted = { width: props.width ?? 200, minWidth: props.minWidth ?? 1, maxWidth: props.maxWidth };
  // The width is settled before layout, so only the height has to be learnt from the content.
  const width = popoverWidth(wanted, screen.width, shape.screenEdgeInset);

  function keepSize(event: LayoutChangeEvent) {
    // Rounded up, so that the outline is not shorter than the content: a height of 40.2 counts as
    // 41.
    const next = {
      width: Math.ceil(event.nativeEvent.layout.width),
      height: Math.ceil(event.nativeEvent.layout.height),
    };
    // An empty layout is no measurement yet, and the bubble stays unseen.
    if (next.width === 0 || next.height === 0) return;
    // Keeping the known object for equal numbers lets React skip a render that would change
    // nothing.
    setContentSize(known => (known?.width === next.width && known.height === next.height ? known : next));
  }

  // Stays empty while hidden or while the anchor has no frame, and nothing is drawn then.
  const placed =
    visible && anchor && placePopover(anchor, contentSize ?? { width, height: 0 }, screen, placement, shape);

  return (
    <PortalOrModal idPrefix="anchored-popover" onRequestClose={onRequestClose}>
      {placed && (
        <View pointerEvents="box-none" style={StyleSheet.absoluteFill}>
          {props.dismissOnOutsidePress !== false && <UnseenLayer onPress={onRequestClose} />}
          <View
            testID={props.testID}
            accessibilityLabel={props.accessibilityLabel}
            accessibilityRole={props.accessibilityRole}
            {...ownTouches}
            style={[
              styles.bubble,
              { left: placed.left, top: placed.top, width, maxHeight: props.maxHeight },
              !contentSize && styles.unseen,
            ]}
          >
            {contentSize && (
              <Svg
                width={width}
                height={contentSize.height + shape.arrowSize}
                pointerEvents="none"
                style={[styles.outline, placed.arrowDirection === 'up' && { top: -shape.arrowSize }]}
              >
                <Path
                  d={popoverPath({ width, height: contentSize.height }, shape, placed)}
                  fill={props.backgroundColor ?? '#ffffff'}
                  stroke={shape.borderWidth > 0 ? (props.borderColor ?? '#d4d4d9') : 'none'}
                  strokeWidth={shape.borderWidth}
                />
              </Svg>
            )}
            <Pressable
              accessible={false}
              disabled={!onPress}
              onPress={onPress}
              onLayout={keepSize}
              style={[styles.content, contentStyle]}
            >
              {children}
            </Pressable>
          </View>
        </View>
      )}
    </PortalOrModal>
  );
}

/**
 * The bubble must not clip, since the outline reaches past its box. With content 60 high and an
 * arrow of 10, the outline is 70 high, and starts at -10 if the arrow points up.
 */
const styles = StyleSheet.create({
  bubble: { position: 'absolute', zIndex: 1000, overflow: 'visible' },
  unseen: { opacity: 0 },
  outline: { position: 'absolute', top: 0, left: 0 },
  content: { width: '100%' },
});
