import type { OrderDraft } from '#/order/draft/OrderDraft';
import type {
  OrderMoreDatePrecision,
  OrderMoreFormFieldConfig,
  OrderMoreFormSection,
} from '#/order/draft/orderMoreForm';

const noKeys: ReadonlySet<string> = new Set();

/**
 * The sections that have rows to show. A choice stays once it was shown (`stickyKeys`), so that the row in which the
 * user is clearing a text doesn't vanish; what a message speaks of is shown in any case (`forcedKeys`).
 */
export function resolveOrderMoreVisibleSections(
  sections: readonly OrderMoreFormSection[],
  draft: OrderDraft,
  stickyKeys: ReadonlySet<string> = noKeys,
  forcedKeys: ReadonlySet<string> = noKeys,
): OrderMoreFormSection[] {
  const isShown = (field: OrderMoreFormFieldConfig) =>
    field.visible?.(draft) !== false ||
    (field.getSelectionId !== undefined && stickyKeys.has(field.key)) ||
    forcedKeys.has(field.key);
  return sections
    .map(section => ({ ...section, fields: section.fields.filter(isShown) }))
    .filter(section => section.fields.length > 0);
}

export function orderMoreValueText(value: unknown): string {
  return value == null ? '' : String(value);
}

export function orderMoreLabel(field: OrderMoreFormFieldConfig, translate: typeof t): string {
  return (field.labelKey ? translate(field.labelKey) : field.label) ?? '';
}

export function orderMorePlaceholder(
  field: OrderMoreFormFieldConfig,
  draft: OrderDraft,
  label: string,
): string {
  return settingOf(field.inputPlaceholder, draft) ?? label;
}

/** A setting may depend on the draft. */
export function settingOf<Setting extends string>(
  setting: Setting | ((draft: OrderDraft) => Setting) | undefined,
  draft: OrderDraft,
): Setting | undefined {
  return typeof setting === 'function' ? setting(draft) : setting;
}

/** As precise as the date that stands there. */
export function orderMoreDatePrecision(valueText: string): OrderMoreDatePrecision {
  const text = valueText.trim();
  if (/\d{1,2}:\d{1,2}:\d{1,2}/.test(text)) return 'second';
  if (/\d{1,2}:\d{1,2}/.test(text)) return 'minute';
  return / \d{1,2}$/.test(text) ? 'hour' : 'day';
}

export type OrderMoreEditor = 'input' | 'autocomplete' | 'date' | 'text';

/** How the form itself edits a field just now, if at all. */
export function orderMoreEditor(
  field: OrderMoreFormFieldConfig,
  draft: OrderDraft,
  isFormEditable: boolean,
): OrderMoreEditor | undefined {
  if (!isFormEditable || !field.setValue || field.editable?.(draft) === false) return undefined;
  switch (field.type) {
    case 'text':
    case 'numberInput':
      return 'input';
    case 'autocomplete':
      return field.fetchOptions ? 'autocomplete' : 'input';
    case 'datePanel':
      return 'date';
    case 'textPanel':
    case 'numberPanel':
      return 'text';
    default:
      return undefined;
  }
}
