import { type ReactNode, useLayoutEffect, useState } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { shallow } from 'zustand/shallow';
import { eachFrame } from '#/utils/eachFrame';
import type { Frame } from '../inputpanel/panelPlacement';
import { useKeyboardCover } from '../keyboard/useKeyboardCover';
import { useActualDimensions } from '../portal/ActualDimensions';
import { useOptionalPortal } from '../portal/OverlayPortal';
import { useBackButton } from '../useBackButton';
import { ownTouches } from './ownTouches';
import { PortalOrModal } from './PortalOrModal';
import { type PlaceBeside, placeInLayer } from './placeBeside';
import { UnseenLayer } from './UnseenLayer';
import { type AnchorRef, measurePlace } from './useAnchorFrame';

interface Props {
  anchorRef: AnchorRef;
  place: (anchor: Frame) => PlaceBeside;
  /** By the back button, which goes no further. */
  onRequestClose: () => void;
  /** A touch beside the panel closes it, and reaches nothing else. */
  closesOnTouch?: boolean;
  children: ReactNode;
}

const NOWHERE: Frame = { x: 0, y: 0, width: 0, height: 0 };

/**
 * Draws a field's panel above everything for as long as it is drawn itself, and lets it follow the field while a form
 * scrolls.
 */
export function FloatOver({ anchorRef, place, onRequestClose, closesOnTouch, children }: Props) {
  const anchor = useFollowedFrame(anchorRef);
  const screen = useActualDimensions();
  const coveredBelow = useKeyboardCover();
  useBackButton(true, onRequestClose);

  const layer = { ...screen, top: StatusBar.currentHeight ?? 0, coveredBelow };
  return (
    <PortalOrModal idPrefix="float-over" onRequestClose={onRequestClose}>
      {/* A window reaches beneath the navigation bar, the portal doesn't. */}
      <View pointerEvents="box-none" style={[styles.layer, { width: screen.width, height: screen.height }]}>
        {closesOnTouch && <UnseenLayer onPress={onRequestClose} />}
        <View
          {...ownTouches}
          style={[
            styles.panel,
            placeInLayer(place(anchor ?? NOWHERE), anchor ?? NOWHERE, layer),
            !anchor && styles.unseen,
          ]}
        >
          {children}
        </View>
      </View>
    </PortalOrModal>
  );
}

/** Where a view stands in the portal's layer, looked up anew with each frame. */
function useFollowedFrame(viewRef: AnchorRef): Frame | undefined {
  const portal = useOptionalPortal();
  const [frame, setFrame] = useState<Frame>();

  useLayoutEffect(() => {
    const keep = (next: Frame) => setFrame(known => (shallow(known, next) ? known : next));
    return eachFrame(() =>
      measurePlace(viewRef.current, (x, y, width, height) => {
        if (width === 0 || height === 0) return;
        const layer = portal?.getPortalRootRef().current;
        if (!layer) keep({ x, y, width, height });
        else measurePlace(layer, (left, top) => keep({ x: x - left, y: y - top, width, height }));
      }),
    );
  }, [viewRef, portal]);

  return frame;
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', top: 0, left: 0 },
  panel: { position: 'absolute' },
  unseen: { opacity: 0 },
});
