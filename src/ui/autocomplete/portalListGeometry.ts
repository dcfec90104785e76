import type { Frame } from '../inputpanel/panelPlacement';
import { ANDROID_KEYBOARD_TOP_GUARD } from '../keyboard/revealFocusedInput';

/** Where the list of a `PortalFastAutoComplete` stands, and how high it may be. */

export const LIST_ROW_HEIGHT = 38;
export const LIST_FOOTER_HEIGHT = 42;
const MARGIN = 8;
/** Narrower fields get a list of the least width. */
const WIDE_FIELD = 200;
const GAP_WITHOUT_PORTAL = 5;

interface MaxHeightInput {
  preferredMaxHeight: number;
  keyboardHeight: number;
  keyboardTopGuard: number;
  screenHeight: number;
  portalRootY: number;
  portalRootHeight: number;
  /** In the portal's layer, like what is answered. */
  dropdownTop: number;
}

export function resolvePortalDropdownMaxHeight(input: MaxHeightInput): number {
  const { preferredMaxHeight, keyboardHeight, screenHeight, portalRootY } = input;
  if (keyboardHeight <= 0) return preferredMaxHeight;
  const keyboardTop = screenHeight - keyboardHeight - input.keyboardTopGuard - portalRootY;
  return Math.max(LIST_ROW_HEIGHT, Math.min(preferredMaxHeight, roomBelow(input, keyboardTop)));
}

function roomBelow(
  { screenHeight, portalRootY, portalRootHeight, dropdownTop }: MaxHeightInput,
  limit = Infinity,
): number {
  const layerEnd = portalRootHeight > 0 ? portalRootHeight : Math.max(0, screenHeight - portalRootY);
  return Math.min(layerEnd, limit) - dropdownTop - MARGIN;
}

interface VisibilityInput {
  optionCount: number;
  isLoading: boolean;
  isFetching: boolean;
  hasResolvedOptions: boolean;
  hasError: boolean;
}

/** Only an answer without options hides the list. */
export function resolvePortalDropdownVisibility(input: VisibilityInput): boolean {
  const isWaiting = input.isLoading || input.isFetching || !input.hasResolvedOptions;
  return isWaiting || input.optionCount > 0 || input.hasError;
}

/** What the list hangs from, as the portal's layer counts, and where that layer stands in the window. */
export interface ListAnchor extends Frame {
  portalRootY: number;
  portalRootHeight: number;
}

interface PlacementInput {
  anchor: ListAnchor;
  field: Pick<Frame, 'width' | 'height'>;
  screen: Pick<Frame, 'width' | 'height'>;
  keyboardHeight: number;
  preferredMaxHeight: number;
  optionCount: number;
  hasFooter: boolean;
  minWidth: number;
  matchAnchorWidth: boolean;
  align: 'left' | 'right';
  offsetY: number;
  hasPortal: boolean;
}

export interface ListPlacement {
  panel: { top: number; left: number; width: number; maxHeight: number };
  rowsHeight: number;
}

export function portalListPlacement(input: PlacementInput): ListPlacement {
  const { anchor, field, screen, keyboardHeight, preferredMaxHeight, hasPortal } = input;
  const top = anchor.y + anchor.height + input.offsetY;
  const room = {
    preferredMaxHeight,
    keyboardHeight,
    keyboardTopGuard: ANDROID_KEYBOARD_TOP_GUARD,
    screenHeight: screen.height,
    portalRootY: anchor.portalRootY,
    portalRootHeight: anchor.portalRootHeight,
    dropdownTop: top,
  };
  // Nobody could scroll to rows below the layer's end.
  const maxHeight = Math.min(
    resolvePortalDropdownMaxHeight(room),
    Math.max(LIST_ROW_HEIGHT + (input.hasFooter ? LIST_FOOTER_HEIGHT : 0), roomBelow(room)),
  );
  const rowsMaxHeight = Math.max(LIST_ROW_HEIGHT, maxHeight - (input.hasFooter ? LIST_FOOTER_HEIGHT : 0));

  const width = Math.min(wantedWidth(input), screen.width - 2 * MARGIN);
  const wantedLeft = input.align === 'right' ? anchor.width - width : 0;
  const relativeLeft = Math.max(
    MARGIN - anchor.x,
    Math.min(wantedLeft, screen.width - width - MARGIN - anchor.x),
  );
  return {
    panel: {
      top: hasPortal ? top : field.height + GAP_WITHOUT_PORTAL,
      left: hasPortal ? anchor.x + relativeLeft : relativeLeft,
      width,
      maxHeight,
    },
    rowsHeight: Math.min(rowsMaxHeight, Math.max(1, input.optionCount) * LIST_ROW_HEIGHT),
  };
}

function wantedWidth({ anchor, field, minWidth, matchAnchorWidth }: PlacementInput): number {
  if (matchAnchorWidth && anchor.width > 0) return anchor.width;
  return field.width > WIDE_FIELD ? field.width : minWidth;
}
