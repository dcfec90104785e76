import { clamp } from '#/utils/clamp';
import type { Frame, Size } from '../inputpanel/panelPlacement';

/** A panel's place, told from the edges of the view that it belongs to. */
export interface PlaceBeside {
  top?: number;
  /** Opens upwards, in place of `top`. */
  bottom?: number;
  left?: number;
  /** Ends there, in place of `left`, however wide it gets. */
  right?: number;
  width?: number;
  maxHeight?: number;
  /** With less room than this it opens the other way, if there is more. */
  neededRoom?: number;
}

/** The part of the layer in which a panel can be seen. */
interface VisibleLayer extends Size {
  top: number;
  /** What the keyboard covers. */
  coveredBelow: number;
}

export interface PlaceInLayer {
  top?: number;
  bottom?: number;
  left?: number;
  right?: number;
  width?: number;
  maxWidth: number;
  maxHeight: number;
}

const MARGIN = 8;
const SMALLEST_WIDTH = 120;
const SMALLEST_HEIGHT = 80;

/** Keeps the panel clear of keyboard and screen edges. */
export function placeInLayer(place: PlaceBeside, view: Frame, layer: VisibleLayer): PlaceInLayer {
  return { ...placeDown(place, view, layer), ...placeAcross(place, view, layer) };
}

function placeDown({ top = 0, bottom, ...place }: PlaceBeside, view: Frame, layer: VisibleLayer) {
  const distance = bottom ?? top;
  const end = layer.height - layer.coveredBelow - MARGIN;
  const startBelow = view.y + distance;
  // Above a view that the keyboard covers, the panel stands above the keyboard.
  const endAbove = Math.min(view.y + view.height - distance, end);
  const rooms = { down: end - startBelow, up: endAbove - layer.top - MARGIN };

  const [asked, other] = bottom === undefined ? (['down', 'up'] as const) : (['up', 'down'] as const);
  const turns = rooms[asked] < (place.neededRoom ?? 0) && rooms[other] > rooms[asked];
  const direction = turns ? other : asked;
  return {
    ...(direction === 'down' ? { top: startBelow } : { bottom: layer.height - endAbove }),
    maxHeight: Math.max(SMALLEST_HEIGHT, Math.min(place.maxHeight ?? Infinity, rooms[direction])),
  };
}

function placeAcross({ left = 0, right, width }: PlaceBeside, view: Frame, layer: VisibleLayer) {
  const widest = layer.width - 2 * MARGIN;
  const furthest = layer.width - MARGIN - Math.min(width ?? SMALLEST_WIDTH, widest);
  if (right === undefined) {
    const start = clamp(view.x + left, MARGIN, furthest);
    return { left: start, width, maxWidth: layer.width - MARGIN - start };
  }
  const end = clamp(layer.width - view.x - view.width + right, MARGIN, furthest);
  return { right: end, width, maxWidth: layer.width - MARGIN - end };
}
