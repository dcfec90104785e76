import { AppFixedConfigAccessor } from '#/config/AppFixedConfigAccessor';
import { trimmedText, trimmedTexts } from '#/utils/textOf';

/** Reads the value at a dotted path of the fixed configuration. */
export type ConfigReader = (path: string) => unknown;

export const readFixedConfig: ConfigReader = path => AppFixedConfigAccessor.objectForNestedKeyPath(path);

/** The first value that is there and no empty text. */
export function firstSetValue(read: ConfigReader, paths: readonly string[]): unknown {
  for (const path of paths) {
    const value = read(path);
    if (value != null && value !== '') return value;
  }
  return undefined;
}

/** The first text that is not blank, else an empty one. */
export function firstConfigText(read: ConfigReader, paths: readonly string[]): string {
  for (const path of paths) {
    const text = trimmedText(read(path));
    if (text !== '') return text;
  }
  return '';
}

/** The entries of the first list that has any; a list may be written as a text with commas. */
export function firstConfigList(read: ConfigReader, paths: readonly string[]): string[] {
  for (const path of paths) {
    const entries = trimmedTexts(read(path));
    if (entries.length > 0) return entries;
  }
  return [];
}

/** On for true, the number 1 and the text "1". */
export function isOneSwitch(value: unknown): boolean {
  return value === true || trimmedText(value) === '1';
}

/** A setting of an order type is a value, or worked out from the draft and the configuration. */
export function resolveOrderConfigValue<Value, Draft>(
  setting: Value | ((draft: Draft, read: ConfigReader) => Value) | null | undefined,
  draft: Draft,
  fallback: Value,
  read: ConfigReader = readFixedConfig,
): Value {
  if (typeof setting === 'function') {
    return (setting as (draft: Draft, read: ConfigReader) => Value)(draft, read);
  }
  return setting ?? fallback;
}
