/*
 * Turns the sizes of panel and layer and the anchor's frame into a position, then into an SVG path
 * for the bubble. The side is chosen first; it decides the top edge and the arrow's direction, and
 * the path later leaves room for that arrow. Positions count from the layer's corner, while the
 * arrow counts from the panel's left edge.
 */
import { clamp } from '#/utils/clamp';

/** Where a floating panel stands beside what it edits, and the outline of its bubble. */

export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Size {
  width: number;
  height: number;
}

export type CustomInputPanelPlacement = 'auto' | 'below-anchor' | 'above-anchor' | 'screen-bottom';
/** "up": the panel stands below what it points at. */
export type ArrowDirection = 'up' | 'down';

export interface PlacedPanel {
  left: number;
  top: number;
  /**
   * Here left is the near corner of the arrow's base; the tip lies HALF_ARROW further right.
   */
  arrow?: { direction: ArrowDirection; left: number };
}

const EDGE = 4;
const GAP_WITH_ARROW = 10;
const GAP_WITHOUT_ARROW = 4;
export const ARROW_HEIGHT = 10;
const HALF_ARROW = 10;

/**
 * In a 400 by 800 layer, a 200 by 300 panel under an anchor at x 20, y 100, 60 wide and 40 high
 * has its centre at 50. Left would be -50 and becomes 4, top is 150, and the arrow's left is 36,
 * which puts its tip back at 50.
 */
export function placePanel(
  panel: Size,
  overlay: Size,
  anchor: Frame | undefined,
  placement: CustomInputPanelPlacement,
  showArrow: boolean,
): PlacedPanel {
  const center = anchor ? anchor.x + anchor.width / 2 : overlay.width / 2;
  const left = clamp(center - panel.width / 2, EDGE, overlay.width - panel.width - EDGE);
  const side = anchor && sideOf(panel, overlay, anchor, placement, showArrow);
  // Without an anchor or a side there is nothing to point at, so no arrow is returned.
  if (!anchor || !side) return { left, top: overlay.height - panel.height - EDGE };

  const gap = showArrow ? GAP_WITH_ARROW : GAP_WITHOUT_ARROW;
  const top = side === 'below-anchor' ? anchor.y + anchor.height + gap : anchor.y - gap - panel.height;
  return {
    left,
    top: clamp(top, EDGE, overlay.height - panel.height - EDGE),
    ...(showArrow && {
      arrow: {
        direction: side === 'below-anchor' ? ('up' as const) : ('down' as const),
        left: clamp(center - left - HALF_ARROW, HALF_ARROW, panel.width - 3 * HALF_ARROW),
      },
    }),
  };
}

/** Undefined: at the bottom of the screen. */
function sideOf(
  panel: Size,
  overlay: Size,
  anchor: Frame,
  placement: CustomInputPanelPlacement,
  showArrow: boolean,
): 'below-anchor' | 'above-anchor' | undefined {
  // A side asked for by name is kept even when the panel doesn't fit there; the clamped top may
  // then cover the anchor.
  if (placement === 'below-anchor' || placement === 'above-anchor') return placement;
  if (placement !== 'auto') return undefined;
  const reserved = (showArrow ? GAP_WITH_ARROW : GAP_WITHOUT_ARROW) + EDGE;
  // Below wins when both sides have room.
  if (overlay.height - anchor.y - anchor.height - reserved >= panel.height) return 'below-anchor';
  return anchor.y - reserved >= panel.height ? 'above-anchor' : undefined;
}

/** A rounded rectangle, drawn on half units so that its line is sharp. */
export function getRoundedRectPath(panel: Size, radius: number, top = 0): string {
  return bubblePath(panel, radius, top);
}

export function getBubblePath(panel: Size, radius: number, arrow: PlacedPanel['arrow']): string {
  return bubblePath(panel, radius, arrow?.direction === 'up' ? ARROW_HEIGHT : 0, arrow);
}

function bubblePath(
  { width, height }: Size,
  radius: number,
  offset: number,
  arrow?: PlacedPanel['arrow'],
): string {
  const left = 0.5;
  const top = offset + 0.5;
  const right = width - 0.5;
  const bottom = offset + height - 0.5;
  // A larger radius would make opposite corners overlap.
  const r = Math.min(radius, (width - 1) / 2, (height - 1) / 2);
  // Keeps the arrow's base on the straight part of the edge, clear of the rounded corners.
  const tip =
    arrow && Math.max(left + r + HALF_ARROW, Math.min(arrow.left + HALF_ARROW, right - r - HALF_ARROW));
  const up =
    arrow?.direction === 'up' && tip !== undefined
      ? `L${tip - HALF_ARROW} ${top}L${tip} ${top - ARROW_HEIGHT}L${tip + HALF_ARROW} ${top}`
      : '';
  // Runs from right to left, because the outline goes clockwise.
  const down =
    arrow?.direction === 'down' && tip !== undefined
      ? `L${tip + HALF_ARROW} ${bottom}L${tip} ${bottom + ARROW_HEIGHT}L${tip - HALF_ARROW} ${bottom}`
      : '';
  return [
    `M${left + r} ${top}${up}L${right - r} ${top}Q${right} ${top} ${right} ${top + r}`,
    `L${right} ${bottom - r}Q${right} ${bottom} ${right - r} ${bottom}`,
    `${down}L${left + r} ${bottom}Q${left} ${bottom} ${left} ${bottom - r}`,
    `L${left} ${top + r}Q${left} ${top} ${left + r} ${top}Z`,
  ].join('');
}
