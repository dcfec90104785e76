/*
 * Works out where a dropdown stands beside its anchor, in plain numbers and without measuring
 * anything. The width comes first, since the horizontal place depends on it; the vertical side and
 * height follow from the room above and below. `visiblePart` is a separate step that cuts an
 * anchor's frame down to the screen.
 */
import { clamp } from '#/utils/clamp';
import type { Frame, Size } from '../inputpanel/panelPlacement';

export interface DropdownLayoutOptions {
  align: 'left' | 'center' | 'right';
  placement: 'bottom' | 'top' | 'auto';
  /** "auto": from the content. Without a width it comes from the anchor. */
  width?: number | 'auto';
  minWidth: number;
  maxHeight: number;
  offsetY: number;
  matchAnchorWidth: boolean;
}

export interface DropdownLayout {
  top: number;
  left?: number;
  right?: number;
  width?: number;
  minWidth?: number;
  maxWidth?: number;
  maxHeight: number;
}

const MARGIN = 8;
const SMALLEST_HEIGHT = 40;
/** With less room than this below, "auto" looks above. */
const ENOUGH_BELOW = 120;

export function dropdownLayout(
  anchor: Frame,
  screen: Size,
  options: DropdownLayoutOptions,
  contentWidth?: number,
): DropdownLayout {
  const { align, placement, width, minWidth, maxHeight, offsetY, matchAnchorWidth } = options;
  const maxWidth = Math.min(wantedWidth(anchor, screen, options), screen.width - 2 * MARGIN);
  const isAuto = width === 'auto';
  // Until the content's width is known, an "auto" panel is placed as if it took the full
  // `maxWidth`.
  const panelWidth = isAuto && contentWidth !== undefined ? Math.min(contentWidth, maxWidth) : maxWidth;

  // An anchor at y 560, 40 high, with offset 5 on a 640 screen leaves 640 - 605 - 8 = 27 below and
  // 547 above, so "auto" opens upwards.
  const below = screen.height - (anchor.y + anchor.height + offsetY) - MARGIN;
  const above = anchor.y - offsetY - MARGIN;
  const upwards =
    placement === 'top' ||
    (placement === 'auto' && below < Math.min(maxHeight, ENOUGH_BELOW) && above > below);
  // With less room than the smallest height the panel keeps that height and may run past the
  // margin.
  const height = Math.max(SMALLEST_HEIGHT, Math.min(maxHeight, upwards ? above : below));
  const vertical = {
    top: upwards ? Math.max(MARGIN, anchor.y - offsetY - height) : anchor.y + anchor.height + offsetY,
    maxHeight: height,
  };

  const size = isAuto
    ? { minWidth: Math.min(matchAnchorWidth ? anchor.width : minWidth, maxWidth), maxWidth }
    : { width: maxWidth };
  if (isAuto && align === 'right') {
    // The content may still change its width: its right edge is what stays.
    const rightEdge = clamp(anchor.x + anchor.width, MARGIN, screen.width - MARGIN);
    return { ...vertical, ...size, right: screen.width - rightEdge };
  }
  // Negative when the panel is wider than the anchor: 100 - 150 = -50, so centring moves it 25 to
  // the left.
  const room = anchor.width - panelWidth;
  const shift = align === 'right' ? room : align === 'center' ? room / 2 : 0;
  return { ...vertical, ...size, left: clamp(anchor.x + shift, MARGIN, screen.width - panelWidth - MARGIN) };
}

function wantedWidth(
  anchor: Frame,
  screen: Size,
  { align, width, minWidth, matchAnchorWidth }: DropdownLayoutOptions,
): number {
  if (typeof width === 'number') return width;
  if (width === undefined) return matchAnchorWidth ? anchor.width : Math.max(minWidth, anchor.width);
  const center = anchor.x + anchor.width / 2;
  if (align === 'right') return Math.max(0, anchor.x + anchor.width - MARGIN);
  // A centred panel grows both ways, so the nearer edge limits it: centre 250 on a 360 screen
  // gives 2 * 102 = 204.
  if (align === 'center') return Math.max(0, 2 * Math.min(center - MARGIN, screen.width - center - MARGIN));
  return Math.max(0, screen.width - anchor.x - MARGIN);
}

/** The part of the anchor that is on the screen. */
export function visiblePart(anchor: Frame, screen: Size): Frame {
  // Both corners are clamped and the size is their difference, so a frame wholly off the screen
  // gets size 0.
  const x = clamp(anchor.x, 0, screen.width);
  const y = clamp(anchor.y, 0, screen.height);
  return {
    x,
    y,
    width: clamp(anchor.x + anchor.width, 0, screen.width) - x,
    height: clamp(anchor.y + anchor.height, 0, screen.height) - y,
  };
}
