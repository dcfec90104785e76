import { type DateFormat, DateFormatter } from '#/utils/DateFormatter';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import type { AutoCompleteValue } from '../autocomplete/AutoComplete';
import type { FetchCompletions } from '../autocomplete/useCompletionRows';
import type { DropdownAction, DropdownPlacement } from '../dropdown/CustomDropdown';

export type FilterFieldType = 'dropdown' | 'textInput' | 'complete' | 'date' | 'dateRange';

export interface FilterPopupConfig {
  type: FilterFieldType;
  /** Of the field's value in the map of values. */
  key: string;
  label?: string;
  actions?: readonly DropdownAction[];
  placement?: DropdownPlacement;
  api?: FetchCompletions;
  placeholder?: string;
  inputTextAlign?: 'left' | 'right';
  /** The keyboard of product numbers and codes. */
  autoCompleteKeyboard?: {
    keyboardType?: 'number-pad' | 'default';
    inputAccessoryViewID?: string;
    onInputFocus?: (sourceId?: string) => void;
    onInputBlur?: (sourceId?: string) => void;
  };
  /** The day counts of a range's quick buttons. */
  quickDays?: readonly number[];
  hideWhen?: (values: FilterValues) => boolean;
}

export interface FilterRange {
  /** Dates just chosen, or texts as they were given. */
  start: Date | string;
  end: Date | string;
}

export type FilterValue = string | AutoCompleteValue | FilterRange | null | undefined;
export type FilterValues = Record<string, FilterValue>;

/** Of a field with suggestions. */
export const noEntry: AutoCompleteValue = { id: '', value: '' };
export const emptyRange: FilterRange = { start: '', end: '' };

/** What the screen gets: hidden fields at their reset value, chosen dates as text. */
export function confirmedFilterValues(
  configs: readonly FilterPopupConfig[],
  values: FilterValues,
  resetValues: FilterValues,
  dateFormat: DateFormat,
): FilterValues {
  return Object.fromEntries(
    configs.map(config => {
      const value = values[config.key];
      if (config.hideWhen?.(values)) return [config.key, resetValues[config.key] || ''];
      if (config.type !== 'dateRange') return [config.key, value || ''];
      if (!isFilterRange(value)) return [config.key, value || emptyRange];
      return [config.key, { start: dateText(value.start, dateFormat), end: dateText(value.end, dateFormat) }];
    }),
  );
}

/** What stands in a field that still has the focus counts as if the field had been left. */
export function withTypedText(values: FilterValues, typed?: { key: string; text: string }): FilterValues {
  if (!typed || typed.text === completionText(values[typed.key])) return values;
  return { ...values, [typed.key]: { id: '', value: typed.text } };
}

export function completionText(value: FilterValue): string {
  return isRecord(value) && 'value' in value ? String(value.value ?? '') : '';
}

/** Chosen from the suggestions; a text that was only typed has none. */
export function chosenId(value: FilterValue): string {
  return isRecord(value) && 'id' in value ? trimmedText(value.id) : '';
}

/** Both ends of a range as the row shows them; undefined while no range is chosen. */
export function shownRange(value: FilterValue, dateFormat: DateFormat): FilterRange | undefined {
  if (!isFilterRange(value) || !value.start || !value.end) return undefined;
  return { start: dateText(value.start, dateFormat), end: dateText(value.end, dateFormat) };
}

export function isFilterRange(value: FilterValue): value is FilterRange {
  return isRecord(value) && 'start' in value && 'end' in value;
}

function dateText(end: Date | string, dateFormat: DateFormat): string {
  return end instanceof Date ? DateFormatter.format(end, dateFormat) : end || '';
}
