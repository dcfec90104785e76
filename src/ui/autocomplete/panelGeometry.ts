import type { PlaceBeside } from '../anchored/placeBeside';
import { getKeyboardDropdownBounds } from '../keyboard/getKeyboardDropdownBounds';

/** Where the panel of an autocomplete field stands, and how high it may be. */

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

const GAP = 5;
const USUAL_HEIGHT = 320;
const SMALLEST_WIDTH = 200;
/** Three rows; with less a panel opens on the other side of its field. */
const NEEDED_ROOM = 120;

interface CapInput {
  maxDropdownHeight: number;
  autoHeightMode: boolean;
  windowHeight: number;
  keyboardHeight: number;
  headerBand: number;
  fieldHeight: number;
}

/** The most that a panel may take, before the room at its place counts. */
export function panelCap(input: CapInput): number {
  if (input.maxDropdownHeight > 0) return input.maxDropdownHeight;
  if (input.keyboardHeight <= 0 || input.autoHeightMode) return USUAL_HEIGHT;
  return input.windowHeight - input.keyboardHeight - input.headerBand - input.fieldHeight - 30;
}

export interface AutomaticHeight {
  direction: 'up' | 'down';
  height: number;
  /** Neither side has room: the form has to scroll. */
  needsScroll: boolean;
}

/** The side with more room, downwards unless the other is clearly better. */
export function automaticHeight(
  field: Rectangle,
  windowHeight: number,
  keyboardHeight: number,
  headerBand: number,
  maxDropdownHeight: number,
): AutomaticHeight {
  const below = windowHeight - keyboardHeight - field.y - field.height - headerBand - 10;
  const above = field.y - headerBand - 10;
  const upwards = above > below + 80;
  const cap = maxDropdownHeight > 0 ? maxDropdownHeight : USUAL_HEIGHT;
  return {
    direction: upwards ? 'up' : 'down',
    height: Math.max(80, Math.min(cap, upwards ? above : below)),
    needsScroll: Math.max(above, below) < 120,
  };
}

interface PlacementInput {
  /** The field, in which the panel is placed. */
  frame: Pick<Rectangle, 'width' | 'height'>;
  /** The field in the window, once it has been measured. */
  inWindow?: Rectangle;
  toolbarTop?: number;
  headerBand: number;
  cap: number;
  autoHeightMode: boolean;
  automatic: AutomaticHeight;
}

interface PanelPlacement {
  left: number;
  width: number;
  top?: number;
  bottom?: number;
  maxHeight: number;
}

export function panelPlacement(input: PlacementInput): PanelPlacement {
  const { frame, inWindow, toolbarTop, autoHeightMode, automatic, cap } = input;
  const width = frame.width > SMALLEST_WIDTH ? frame.width : 180;
  const across = { left: 0, width };
  if (toolbarTop !== undefined) {
    if (!inWindow) return { ...across, top: GAP, maxHeight: 0 };
    const bounds = getKeyboardDropdownBounds(
      inWindow.y,
      inWindow.height,
      input.headerBand,
      toolbarTop,
      cap,
      GAP,
    );
    const side = bounds.opensAbove ? { bottom: bounds.offsetAbove } : { top: inWindow.height + GAP };
    return { ...across, ...side, maxHeight: bounds.maxHeight };
  }
  if (autoHeightMode && automatic.direction === 'up') {
    return { ...across, bottom: frame.height + GAP, maxHeight: automatic.height };
  }
  return {
    ...across,
    top: frame.height + GAP,
    maxHeight: autoHeightMode ? automatic.height : cap,
  };
}

interface PanelSettings extends Omit<CapInput, 'fieldHeight'> {
  toolbarTop?: number;
  /** The form makes the room below the field. */
  formScrolls: boolean;
  opensUpwards?: boolean;
}

/** For a field as it stands in the window at this moment. */
export function panelBeside(
  field: Rectangle,
  { formScrolls, opensUpwards, ...settings }: PanelSettings,
): PlaceBeside {
  const { windowHeight, keyboardHeight, headerBand, maxDropdownHeight } = settings;
  const placement = panelPlacement({
    ...settings,
    frame: field,
    inWindow: field,
    cap: panelCap({ ...settings, fieldHeight: field.height }),
    automatic: automaticHeight(field, windowHeight, keyboardHeight, headerBand, maxDropdownHeight),
  });
  const upwards = opensUpwards && { top: undefined, bottom: field.height + GAP };
  return { ...placement, ...upwards, neededRoom: formScrolls ? 0 : NEEDED_ROOM };
}
