/*
 * Turns setting options, paper names and the host's printers into picker rows of one shape, and a
 * setting's current value into words. Labels go through optionLabel and loosely typed values
 * through textOf, so that they can be compared and used as keys. Paper names become rows as they
 * come; the other builders end with hasKey, which drops rows that have no key.
 */
import type { t } from '#/bridge/platform';
import { textOf } from '#/utils/textOf';
import { type LocalPrintConfig, type LocalPrintConfigKey, salePrinterName } from './localPrintConfig';
import type { HostPrinter } from './printSettingHost';
import {
  hasOwnValue,
  itemValue,
  type PrintSettingItem,
  type PrintSettingOption,
  type PrintSettingValues,
  resolveItemOptionConfig,
} from './printSettingSchema';

type Translate = typeof t;

/** A row of the picker's sheet. */
export interface PrintPickerOption {
  /** The value that choosing it gives. */
  key: string;
  label: string;
  /** Of a printer, as the host tells it. */
  index?: unknown;
}

export function optionLabel({ label, labelKey }: PrintSettingOption, translate: Translate): string {
  return label || translate(labelKey);
}

/** What the item is set to, in words. */
export function itemSummary(
  item: PrintSettingItem,
  local: LocalPrintConfig,
  values: PrintSettingValues,
  translate: Translate,
): string {
  // A multiple choice is summed up by its ticked options, such as "A, B"; with none ticked the
  // summary is empty.
  if (!hasOwnValue(item)) {
    return tickedOptions(item, values)
      .map(option => optionLabel(option, translate))
      .join(', ');
  }
  const value = itemValue(item, local, values);
  const { options } = resolveItemOptionConfig(item, local, values);
  // A loose server may send the number 2 where the stored value is the text "2".
  const chosen = options.find(option => textOf(option.value) === value);
  // A value that no option offers is shown as it is.
  return chosen ? optionLabel(chosen, translate) : value;
}

/** Of a multiple choice. */
export function tickedOptions({ options }: PrintSettingItem, values: PrintSettingValues) {
  return options.filter(({ configKey }) => configKey && values[configKey] === '1');
}

export function schemaValueOptionsToPickerOptions(
  options: readonly PrintSettingOption[],
  translate: Translate,
): PrintPickerOption[] {
  return options
    .map(option => {
      const key = textOf(option.value);
      return { key, label: optionLabel(option, translate) || key };
    })
    .filter(hasKey);
}

export function tickOptionsToPickerOptions(
  options: readonly PrintSettingOption[],
  translate: Translate,
): PrintPickerOption[] {
  // The configKey comes first because a tick is stored under it.
  return options
    .map(option => ({ key: option.configKey || textOf(option.value), label: optionLabel(option, translate) }))
    .filter(hasKey);
}

export function paperSizesToPickerOptions(names: readonly string[]): PrintPickerOption[] {
  return names.map(name => ({ key: name, label: name }));
}

/** What doesn't say which printer it is can't be chosen. */
export function nativeOptionsToPickerOptions(printers: readonly HostPrinter[]): PrintPickerOption[] {
  return printers
    .map(({ value, name, id, index }) => {
      // The first of the three that isn't empty is the key, so {id: 7} gives "7".
      const key = textOf(value) || textOf(name) || textOf(id);
      // Compared with null because 0 is an index, too.
      return { key, label: textOf(name) || key, ...(index != null && { index }) };
    })
    .filter(hasKey);
}

function hasKey({ key }: PrintPickerOption): boolean {
  return key !== '';
}

/** The printer whose paper is asked for. */
export function getPaperPrinterName(
  localKey: LocalPrintConfigKey | undefined,
  local: LocalPrintConfig,
): string {
  return localKey === 'sale_paper_size' ? salePrinterName(local) : local.select_printer_name;
}
