/*
 * Works out the keypad's place from the field's frame: centred above or below it, or beside it,
 * then clamped to the window with a margin. Width or height includes the caret, whichever way it
 * points, so that it fits in too.
 */
import { clamp } from '#/utils/clamp';
import type { Frame, Size } from '../inputpanel/panelPlacement';

/**
 * Another string than the four sides puts the keypad above, without a caret.
 */
export type KeypadPlacement = 'top' | 'bottom' | 'left' | 'right' | (string & {});

export interface PlacedKeypad {
  left: number;
  top: number;
  width: number;
  /** The side of the keypad on which its caret points at the field. */
  caret?: 'top' | 'bottom' | 'left' | 'right';
}

const WIDEST = 360;
const MARGIN = 8;
const GAP = 8;
export const CARET = 12;

export function placeKeypad(
  field: Frame,
  keypadHeight: number,
  window: Size,
  placement: KeypadPlacement,
): PlacedKeypad {
  const keypadWidth = Math.min(WIDEST, window.width - 2 * MARGIN);
  const beside = placement === 'left' || placement === 'right';
  const hasCaretAcross = placement === 'top' || placement === 'bottom';
  const width = keypadWidth + (beside ? CARET : 0);
  const height = keypadHeight + (hasCaretAcross ? CARET : 0);

  // A field at x 10, 100 wide, gives 10 + 50 - 180 = -120 for a 360 wide keypad; the clamp
  // corrects that.
  let left = field.x + field.width / 2 - keypadWidth / 2;
  let top = field.y - GAP - height;
  if (placement === 'bottom') top = field.y + field.height + GAP;
  if (beside) {
    left = placement === 'left' ? field.x - GAP - width : field.x + field.width + GAP;
    top = field.y + field.height / 2 - keypadHeight / 2;
  }
  const carets = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const;
  return {
    left: clamp(left, MARGIN, window.width - width - MARGIN),
    top: clamp(top, MARGIN, window.height - height - MARGIN),
    width,
    caret: carets[placement as keyof typeof carets],
  };
}
