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
    return portal ? withinPortal(anchor, portal) : anchor;
  }
}

/** A frame in the window as the portal's layer counts, whose root may have no size yet either. */
export async function withinPortal(frame: Frame, portal: Portal): Promise<Frame> {
  let root = await measureView(portal.getPortalRootRef().current);
  for (let retry = 0; retry < RETRIES && root && (root.width <= 0 || root.height <= 0); retry += 1) {
    await nextFrame();
    root = await measureView(portal.getPortalRootRef().current);
  }
  return { ...frame, x: frame.x - (root?.x ?? 0), y: frame.y - (root?.y ?? 0) };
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
