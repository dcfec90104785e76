/*
 * Measures the field, the optional views that stand in for it and the portal's layer together,
 * then turns the window frames into an anchor counted from the layer's corner. Measuring is
 * repeated through `measureSettled` until the numbers look real or the last try takes what there
 * is.
 */
import type { View } from 'react-native';
import { type AnchorRef, hasSize, measureSettled, measureView } from '../anchored/useAnchorFrame';
import type { Frame } from '../inputpanel/panelPlacement';
import type { Portal } from '../portal/OverlayPortal';
import type { ListAnchor } from './portalListGeometry';

interface Views {
  field: View | null;
  /** Give the list's left edge and width, and its top, in place of the field. */
  horizontal?: AnchorRef;
  vertical?: AnchorRef;
  insetRight: number;
  portal?: Portal;
  screenHeight: number;
}

/** The field in the window, and what its list hangs from; undefined while the field has no size. */
export async function measureListAnchor(
  views: Views,
): Promise<{ field: Frame; anchor: ListAnchor } | undefined> {
  const frames = await measureSettled(async isLast => {
    const [field, horizontal, vertical, layer] = await Promise.all([
      measureView(views.field),
      measureView(views.horizontal?.current),
      measureView(views.vertical?.current),
      measureView(views.portal?.getPortalRootRef().current),
    ]);
    if (!field || !hasSize(field)) return 'unsettled';
    const isSettled =
      (field.x !== 0 || field.y !== 0) &&
      horizontal?.width !== 0 &&
      vertical?.height !== 0 &&
      (!layer || hasSize(layer));
    return isSettled || isLast ? { field, horizontal, vertical, layer } : 'unsettled';
  });
  if (frames === 'unsettled') return undefined;

  // Without a layer the window itself serves, so nothing is subtracted below.
  const { field, layer = { x: 0, y: 0, height: views.screenHeight } } = frames;
  const vertical = frames.vertical?.height ? frames.vertical : field;
  const horizontal = frames.horizontal?.width ? frames.horizontal : field;
  const inset = frames.horizontal ? views.insetRight : 0;
  // With an inset of 40, a width of 300 becomes 260, while one of 30 stays 30 and never turns
  // negative.
  return {
    field,
    anchor: {
      x: horizontal.x - layer.x,
      y: vertical.y - layer.y,
      width: horizontal.width > inset ? horizontal.width - inset : horizontal.width,
      height: vertical.height,
      portalRootY: layer.y,
      portalRootHeight: layer.height,
    },
  };
}
