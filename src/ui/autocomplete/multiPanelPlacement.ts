import type { Rectangle } from './panelGeometry';

const HEADER = 44;
const EDGE = 10;
const LEAST_ROOM = 120;
const LEAST_HEIGHT = 80;
/** Upwards only where that gains much: people look for the choices below a field. */
const WORTH_TURNING = 80;

interface Surroundings {
  windowHeight: number;
  keyboardHeight: number;
  statusBarHeight: number;
  maxHeight: number;
}

export interface MultiPanelPlacement {
  direction: 'up' | 'down';
  height: number;
  /** Neither side has room: the owner should scroll the field. */
  isCramped: boolean;
}

export function multiPanelPlacement(
  field: Rectangle,
  { windowHeight, keyboardHeight, statusBarHeight, maxHeight }: Surroundings,
): MultiPanelPlacement {
  const below = windowHeight - keyboardHeight - field.y - field.height - HEADER - statusBarHeight - EDGE;
  const above = field.y - HEADER - EDGE;
  const direction = above > below + WORTH_TURNING ? 'up' : 'down';
  const room = direction === 'up' ? above : below;
  return {
    direction,
    height: Math.max(LEAST_HEIGHT, Math.min(room, maxHeight)),
    isCramped: Math.max(above, below) < LEAST_ROOM,
  };
}
