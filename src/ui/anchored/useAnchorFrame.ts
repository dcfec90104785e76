import { type RefObject, useEffect, useState } from 'react';
import type { View } from 'react-native';
import type { Frame } from '../inputpanel/panelPlacement';
import { type Portal, useOptionalPortal } from '../portal/OverlayPortal';

export type Measurable = Pick<View, 'measure'>;
export type AnchorRef = RefObject<Measurable | null>;

const RETRIES = 2;
const NOWHERE: Frame = { x: 0, y: 0, width: 0, height: 0 };

/** Where an anchor stands in the portal's layer, or in the app where there is none. */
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
  await nextFrame();
  const anchor = await measureSettled(async isLast => {
    const frame = isWanted() ? await measureView(anchorRef.current) : undefined;
    if (!frame) return undefined;
    const isSettled = hasSize(frame) && (isLast || frame.x !== 0 || frame.y !== 0);
    return isSettled ? frame : 'unsettled';
  });
  return portal && anchor && anchor !== 'unsettled' ? withinPortal(anchor, portal) : anchor;
}

/** A frame in the app as the portal's layer counts, whose root may have no size yet either. */
export async function withinPortal(frame: Frame, portal: Portal): Promise<Frame> {
  const root = await measureSettled<Frame>(async isLast => {
    const measured = (await measureView(portal.getPortalRootRef().current)) ?? NOWHERE;
    return isLast || measured === NOWHERE || hasSize(measured) ? measured : 'unsettled';
  });
  return root === 'unsettled' ? frame : { ...frame, x: frame.x - root.x, y: frame.y - root.y };
}

/** Asks again for two frames, since a view that was just laid out reports no size or the origin at first. */
export async function measureSettled<Measured>(
  measure: (isLast: boolean) => Promise<Measured | 'unsettled'>,
): Promise<Measured | 'unsettled'> {
  for (let retry = 0; retry < RETRIES; retry += 1) {
    const measured = await measure(false);
    if (measured !== 'unsettled') return measured;
    await nextFrame();
  }
  return measure(true);
}

export function hasSize({ width, height }: Frame): boolean {
  return width > 0 && height > 0;
}

export function measureView(view: Measurable | null | undefined): Promise<Frame | undefined> {
  if (!view?.measure) return Promise.resolve(undefined);
  return new Promise(resolve =>
    measurePlace(view, (x, y, width, height) => resolve({ x, y, width, height })),
  );
}

/**
 * Counts from the app's top, as the keyboard's top and touches do. On Android `measureInWindow` begins below the status
 * bar.
 */
export function measurePlace(
  view: Measurable | null | undefined,
  tell: (x: number, y: number, width: number, height: number) => void,
): void {
  view?.measure((_x, _y, width, height, pageX, pageY) => tell(pageX, pageY, width, height));
}

function nextFrame(): Promise<unknown> {
  return new Promise(requestAnimationFrame);
}
