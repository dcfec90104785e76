export interface KeyboardDropdownBounds {
  opensAbove: boolean;
  maxHeight: number;
  /** From the field's bottom up to where a dropdown that opens above ends. */
  offsetAbove: number;
}

/**
 * Where a field's dropdown opens while a keyboard toolbar is showing. All in window coordinates; `upperLimit`
 * is the highest place that it may reach. A field hidden behind the toolbar opens its dropdown above that.
 */
export function getKeyboardDropdownBounds(
  fieldTop: number,
  fieldHeight: number,
  upperLimit: number,
  toolbarTop: number,
  wantedHeight: number,
  gap: number,
): KeyboardDropdownBounds {
  const fieldBottom = fieldTop + fieldHeight;
  const upperEdge = Math.min(fieldTop - gap, toolbarTop);
  const roomBelow = toolbarTop - fieldBottom - gap;
  const roomAbove = upperEdge - upperLimit;
  const opensAbove = roomBelow < wantedHeight && roomAbove > roomBelow;
  const room = opensAbove ? roomAbove : roomBelow;
  return {
    opensAbove,
    maxHeight: Math.max(0, Math.min(wantedHeight, room)),
    offsetAbove: fieldBottom - upperEdge,
  };
}
