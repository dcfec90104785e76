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
  const { preferredMaxHeight, keyboardHeight } = input;
  if (keyboardHeight <= 0) return preferredMaxHeight;
  return Math.max(LIST_ROW_HEIGHT, Math.min(preferredMaxHeight, roomAboveKeyboard(input)));
}

function roomAboveKeyboard(input: MaxHeightInput): number {
  const { screenHeight, keyboardHeight, keyboardTopGuard, portalRootY } = input;
  return roomBelow(input, screenHeight - keyboardHeight - keyboardTopGuard - portalRootY);
}

function roomBelow(input: MaxHeightInput, limit = Infinity): number {
  return Math.min(layerHeight(input), limit) - input.dropdownTop - MARGIN;
}

function layerHeight({ screenHeight, portalRootY, portalRootHeight }: MaxHeightInput): number {
  return portalRootHeight > 0 ? portalRootHeight : Math.max(0, screenHeight - portalRootY);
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

/** What the list hangs from, as the portal's layer counts, and where that layer stands in the app. */
export interface ListAnchor extends Frame {
  portalRootY: number;
  portalRootHeight: number;
}

interface PlacementInput {
  anchor: ListAnchor;
  field: Pick<Frame, 'width' | 'height'>;
  screen: Pick<Frame, 'width' | 'height'>;
  keyboardHeight: number;
  /** Where the page begins, in the app. */
  headerBand: number;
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
  /** It hangs from its top, or stands on its bottom. */
  panel: { top?: number; bottom?: number; left: number; width: number; maxHeight: number };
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
  const footerHeight = input.hasFooter ? LIST_FOOTER_HEIGHT : 0;
  const leastHeight = LIST_ROW_HEIGHT + footerHeight;
  const end = anchor.y - input.offsetY;
  const roomAbove = end - (input.headerBand - anchor.portalRootY);
  // With the footer alone in reach, users would make anew what the rows behind the keyboard offer.
  const standsAbove =
    input.hasFooter &&
    keyboardHeight > 0 &&
    roomAboveKeyboard(room) < leastHeight &&
    roomAbove >= leastHeight;
  const maxHeight = standsAbove
    ? roomAbove
    : // Nobody could scroll to rows below the layer's end.
      Math.min(resolvePortalDropdownMaxHeight(room), Math.max(leastHeight, roomBelow(room)));
  const rowsMaxHeight = Math.max(LIST_ROW_HEIGHT, maxHeight - footerHeight);
  const down = { top: hasPortal ? top : field.height + GAP_WITHOUT_PORTAL };
  const up = { bottom: hasPortal ? layerHeight(room) - end : field.height + GAP_WITHOUT_PORTAL };

  const width = Math.min(wantedWidth(input), screen.width - 2 * MARGIN);
  const wantedLeft = input.align === 'right' ? anchor.width - width : 0;
  const relativeLeft = Math.max(
    MARGIN - anchor.x,
    Math.min(wantedLeft, screen.width - width - MARGIN - anchor.x),
  );
  return {
    panel: {
      ...(standsAbove ? up : down),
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
