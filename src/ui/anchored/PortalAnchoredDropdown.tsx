/*
 * Shows a panel beside an anchor view, normally over a backdrop that catches touches outside.
 * While it is visible, the anchor's measured frame and the free part of the screen go to
 * `dropdownLayout`, whose result places the panel. The owner holds the open state, and the back
 * button or a touch outside only asks it to close. A centred panel as wide as its content needs
 * two passes, the first one unseen to learn its width.
 */
import { type ReactNode, useState } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useActualDimensions } from '../portal/ActualDimensions';
import { normalColors } from '../theme';
import { useBackButton } from '../useBackButton';
import { type DropdownLayoutOptions, dropdownLayout, visiblePart } from './dropdownLayout';
import { ownTouches } from './ownTouches';
import { PortalOrModal } from './PortalOrModal';
import { PortalTouchThroughBackdrop } from './PortalTouchThroughBackdrop';
import { type AnchorRef, useAnchorFrame } from './useAnchorFrame';

interface Props extends Partial<DropdownLayoutOptions> {
  visible: boolean;
  anchorRef: AnchorRef;
  /** Wraps the content in a scroll view. */
  useScrollView?: boolean;
  /**
   * The computed layout comes after this style and wins wherever both set the same property.
   */
  style?: StyleProp<ViewStyle>;
  scrollViewStyle?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  backdropStyle?: StyleProp<ViewStyle>;
  /** The anchor, such as a text field, goes on getting touches. */
  passTouchesToAnchor?: boolean;
  /** Touches beside the panel act on the screen, and nothing closes it but its owner. */
  passTouchesToUnderlying?: boolean;
  /** Stays visible below content of any length. */
  footer?: ReactNode;
  /** How much of the screen's bottom the panel leaves free, as for a keyboard. */
  bottomInset?: number;
  children?: ReactNode;
  onRequestClose?: () => void;
}

/**
 * An empty area given to the backdrop as its anchor, for when touches on the real anchor are not
 * to pass.
 */
const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };

/** A panel attached to a view and drawn above everything, so that nothing cuts it off. */
export function PortalAnchoredDropdown(props: Props) {
  const { visible, anchorRef, children, footer, onRequestClose } = props;
  // Defaults are filled in with `??`, so a caller may pass on its own optional props: `undefined`
  // gets the default as well. `width` alone has none and stays undefined.
  const options: DropdownLayoutOptions = {
    align: props.align ?? 'left',
    placement: props.placement ?? 'bottom',
    width: props.width,
    minWidth: props.minWidth ?? 120,
    maxHeight: props.maxHeight ?? 320,
    offsetY: props.offsetY ?? 5,
    matchAnchorWidth: props.matchAnchorWidth ?? true,
  };
  const screen = useActualDimensions();
  // On a screen 800 high, a `bottomInset` of 300 leaves 500 for the layout. The backdrop below
  // still reckons with the whole screen, as the anchor may lie in the inset.
  const free = { ...screen, height: screen.height - (props.bottomInset ?? 0) };
  const anchor = useAnchorFrame(visible, anchorRef);
  const [contentWidth, setContentWidth] = useState<number>();
  // The back button is claimed only while the panel is open and there is somebody to ask;
  // otherwise it keeps its usual effect.
  useBackButton(visible && onRequestClose !== undefined, () => onRequestClose?.());
  // Forgets the width on hiding, so that the next opening isn't centred by the width of earlier
  // content.
  if (!visible && contentWidth !== undefined) setContentWidth(undefined);

  /** Centred only once the content has told its width; until then unseen. */
  const followsContent = options.width === 'auto' && options.align === 'center';
  // Every other layout is placed at once. A panel still waiting is transparent and also takes no
  // touches, or a tap could hit a row nobody sees.
  const isPlaced = !followsContent || contentWidth !== undefined;

  return (
    <PortalOrModal idPrefix="portal-anchored-dropdown" onRequestClose={onRequestClose}>
      {visible && anchor && (
        <View pointerEvents="box-none" style={StyleSheet.absoluteFill}>
          {!props.passTouchesToUnderlying && (
            <PortalTouchThroughBackdrop
              anchor={props.passTouchesToAnchor ? visiblePart(anchor, screen) : NOWHERE}
              style={props.backdropStyle}
              onPressOutside={onRequestClose}
            />
          )}
          <View
            pointerEvents={isPlaced ? 'auto' : 'none'}
            onLayout={followsContent ? event => setContentWidth(event.nativeEvent.layout.width) : undefined}
            {...ownTouches}
            style={[
              styles.panel,
              props.style,
              dropdownLayout(anchor, free, options, contentWidth),
              !isPlaced && styles.unseen,
            ]}
          >
            {props.useScrollView === false ? (
              children
            ) : (
              <ScrollView
                keyboardShouldPersistTaps="always"
                keyboardDismissMode="none"
                nestedScrollEnabled={true}
                bounces={false}
                showsVerticalScrollIndicator={true}
                style={[styles.scroll, props.scrollViewStyle]}
                contentContainerStyle={props.contentContainerStyle}
              >
                {children}
              </ScrollView>
            )}
            {footer}
          </View>
        </View>
      )}
    </PortalOrModal>
  );
}

/**
 * The scroll view may shrink but not grow: a short list leaves the panel small, and a long one
 * gives way so that the footer keeps its room. Clipping keeps rows within the rounded corners.
 */
const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    zIndex: 1000,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: '#e5e7eb',
    borderRadius: 6,
    backgroundColor: normalColors.white,
    boxShadow: '0 4px 12px rgba(0, 0, 0, 0.15)',
    elevation: 8,
  },
  unseen: { opacity: 0 },
  scroll: { flexGrow: 0, flexShrink: 1 },
});
