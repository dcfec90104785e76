/*
 * Sizes and places a popover, then draws its outline. `popoverWidth` limits the width to the
 * screen, `placePopover` picks the side and finds where the arrow points, and `popoverPath` turns
 * that arrow centre and direction into one SVG path. Placement and path must get the same content
 * size and shape, or the arrow misses the anchor.
 */
import { clamp } from '#/utils/clamp';
import type { ArrowDirection, Frame, Size } from '../inputpanel/panelPlacement';

export interface PopoverShape {
  offset: number;
  screenEdgeInset: number;
  arrowSize: number;
  borderWidth: number;
  borderRadius: number;
}

export interface PlacedPopover {
  left: number;
  /**
   * Of the body without its arrow: an upward tip lies `arrowSize` higher.
   */
  top: number;
  /** Of the arrow's tip, from the left edge. */
  arrowCenter: number;
  arrowDirection: ArrowDirection;
}

export type PopoverPlacement = 'auto' | 'bottom' | 'top';

export function popoverWidth(
  wanted: { width: number; minWidth: number; maxWidth?: number },
  screenWidth: number,
  inset: number,
): number {
  // The upper limit wins over `minWidth`, and stays at least 1 on a screen narrower than its
  // insets.
  const most = Math.min(wanted.maxWidth ?? Number.POSITIVE_INFINITY, Math.max(1, screenWidth - 2 * inset));
  return Math.min(Math.max(wanted.minWidth, wanted.width), most);
}

export function placePopover(
  anchor: Frame,
  content: Size,
  screen: Size,
  placement: PopoverPlacement,
  { offset, screenEdgeInset: inset, arrowSize, borderWidth, borderRadius }: PopoverShape,
): PlacedPopover {
  const center = anchor.x + anchor.width / 2;
  const left = clamp(center - content.width / 2, inset, screen.width - inset - content.width);
  // The arrow's foot reaches `arrowSize` to both sides of its centre, so this much keeps it off
  // the rounded corner.
  const arrowMargin = borderRadius + arrowSize + borderWidth;

  const above = anchor.y - inset;
  const below = screen.height - inset - (anchor.y + anchor.height);
  const needed = offset + arrowSize + content.height;
  // "auto" goes above when the content doesn't fit below and there is more room above; a tie stays
  // below.
  const isBelow = placement === 'bottom' || (placement === 'auto' && (below >= needed || below >= above));
  const top = isBelow
    ? clamp(anchor.y + anchor.height + offset + arrowSize, inset, screen.height - inset - content.height)
    : clamp(anchor.y - needed, inset, screen.height - inset - arrowSize - content.height);
  return {
    left,
    top,
    arrowCenter: clamp(center - left, arrowMargin, content.width - arrowMargin),
    arrowDirection: isBelow ? 'up' : 'down',
  };
}

/** Body and arrow in one line. */
export function popoverPath(
  content: Size,
  { arrowSize, borderWidth, borderRadius }: PopoverShape,
  { arrowCenter, arrowDirection }: Pick<PlacedPopover, 'arrowCenter' | 'arrowDirection'>,
): string {
  // A stroke is centred on its path, so half its width is taken off at the edges to keep it inside
  // the box.
  const k = borderWidth / 2;
  const up = arrowDirection === 'up';
  const left = k;
  const right = content.width - k;
  const top = (up ? arrowSize : 0) + k;
  const bottom = content.height + (up ? arrowSize : 0) - k;
  // Two corners share a side, so a radius over half of it would make the curves overlap.
  const r = Math.min(borderRadius, (right - left) / 2, (bottom - top) / 2);
  const c = clamp(arrowCenter, k + r + arrowSize, content.width - k - r - arrowSize);
  const upArrow = up ? `L${c - arrowSize} ${top}L${c} ${k}L${c + arrowSize} ${top}` : '';
  // The path runs clockwise, so the bottom edge, and the arrow in it, go from right to left.
  const downArrow = up
    ? ''
    : `L${c + arrowSize} ${bottom}L${c} ${content.height + arrowSize - k}L${c - arrowSize} ${bottom}`;
  return [
    `M${left + r} ${top}${upArrow}L${right - r} ${top}Q${right} ${top} ${right} ${top + r}`,
    `L${right} ${bottom - r}Q${right} ${bottom} ${right - r} ${bottom}${downArrow}`,
    `L${left + r} ${bottom}Q${left} ${bottom} ${left} ${bottom - r}`,
    `L${left} ${top + r}Q${left} ${top} ${left + r} ${top}Z`,
  ].join('');
}
