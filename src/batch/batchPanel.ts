import { normalizeDiscountPercent } from '#/order/lines/discountPercent';
import type { BatchActionName } from './batchActions';
import type { BatchPricePermission } from './batchPermissions';

/** The action that is being prepared over the lines, with the amount typed for it. */
export interface BatchPanel {
  action?: BatchActionName;
  text: string;
}

export interface BatchPanelRules {
  /** The amount can be typed before anything is chosen. */
  opensEmpty: boolean;
  /** A discount lies between 0 and 100 and has the decimals of a price. */
  limitsDiscount: boolean;
}

export const closedPanel: BatchPanel = { text: '' };

export function offeredActions({ price, discount }: BatchPricePermission): BatchActionName[] {
  return [
    ...(discount ? (['discount'] as const) : []),
    ...(price ? (['price', 'add_price', 'sub_price'] as const) : []),
    'delete',
  ];
}

export function isPanelOpen({ action }: BatchPanel, isAnySelected: boolean, rules: BatchPanelRules): boolean {
  return action !== undefined && (isAnySelected || rules.opensEmpty || action === 'delete');
}

/** The panel after a press on an action; `asks` when the user has to choose something first. */
export function panelAfterPress(
  panel: BatchPanel,
  pressed: BatchActionName,
  isAnySelected: boolean,
  rules: BatchPanelRules,
): { panel: BatchPanel; asks: boolean } {
  const opened: BatchPanel = { action: pressed, text: '' };
  if (!isAnySelected && !rules.opensEmpty) {
    // The panel comes up with the first line that is chosen.
    return { panel: pressed === 'delete' ? closedPanel : opened, asks: true };
  }
  if (pressed === panel.action) return { panel: closedPanel, asks: false };
  if (!isAnySelected && pressed === 'delete') return { panel, asks: true };
  return { panel: opened, asks: false };
}

/** What to apply; a text to show in place of it; or neither, for an amount that can't be. */
export function confirmedValue(
  { action, text }: BatchPanel,
  digits: number,
  rules: BatchPanelRules,
): { value?: number | null; missing?: string } {
  const typed = text.trim();
  const value = typed === '' ? null : Number(typed);
  switch (action) {
    case undefined:
      return {};
    case 'discount':
      if (value === null) return { missing: 'please_fill_discount' };
      if (!rules.limitsDiscount) return { value };
      return value >= 0 && value <= 100 ? { value: normalizeDiscountPercent(value, digits) } : {};
    case 'price':
      return value === null ? { missing: 'Please enter unit price' } : { value };
    case 'delete':
      return { value: null };
    default:
      return { value };
  }
}
