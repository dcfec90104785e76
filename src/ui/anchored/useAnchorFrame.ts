import { type RefObject, useEffect, useState } from 'react';
import type { View } from 'react-native';
import type { Frame } from '../inputpanel/panelPlacement';
import { type Portal, useOptionalPortal } from '../portal/OverlayPortal';

export type AnchorRef = RefObject<Pick<View, 'measureInWindow'> | null>;

const RETRIES = 2;

/**
 * Where an anchor stands in the portal's layer, or in the window where there is none. A view that was just
 * laid out reports no size or the origin at first, so it is asked again for two frames.
 */
export function useAnchorFrame(visible: boolean, anchorRef: AnchorRef, remeasureOn = ''): Frame | undefined {
  const portal = useOptionalPortal();
  const [frame, setFrame] = useState<Frame>();
  if (!visible && frame) setFrame(undefined);

  useEffect(() => {
    void remeasureOn;
    if (!visible) return;
    let wanted = true;
    void measureAnchor(anchorRef, portal, () => wanted).then(measured => {
      if (wanted && measured !== 'unsettled') setFrame(measured);
    });
    return () => {
      wanted = false;
    };
  }, [visible, anchorRef, portal, remeasureOn]);

  return frame;
}

/** Undefined without an anchor; "unsettled" for one that never got a size. */
async function measureAnchor(
  anchorRef: AnchorRef,
  portal: Portal | undefined,
  isWanted: () => boolean,
): Promise<Frame | 'unsettled' | undefined> {
  for (let retries = 0; ; retries += 1) {
    await nextFrame();
    if (!isWanted()) return undefined;
    const anchor = await measureView(anchorRef.current);
    if (!anchor) return undefined;
    const hasSize = anchor.width > 0 && anchor.height > 0;
    const settled = hasSize && (anchor.x !== 0 || anchor.y !== 0);
    if (!settled && retries < RETRIES) continue;
    if (!hasSize) return 'unsettled';
    if (!portal) return anchor;
    const root = await measureView(portal.getPortalRootRef().current);
    if (root && (root.width <= 0 || root.height <= 0) && retries < RETRIES) continue;
    return { ...anchor, x: anchor.x - (root?.x ?? 0), y: anchor.y - (root?.y ?? 0) };
  }
}

export function measureView(
  view: Pick<View, 'measureInWindow'> | null | undefined,
): Promise<Frame | undefined> {
  if (!view?.measureInWindow) return Promise.resolve(undefined);
  return new Promise(resolve =>
    view.measureInWindow((x, y, width, height) => resolve({ x, y, width, height })),
  );
}

function nextFrame(): Promise<unknown> {
  return new Promise(requestAnimationFrame);
}
