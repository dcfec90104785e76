/**
 * Supplies unit labels for date pickers, each pairing a translation key with the Chinese text used
 * in its absence.
 */
const units = {
  year: ['Year', '年'],
  month: ['Month', '月'],
  day: ['Day2', '日'],
  hour: ['hour', '时'],
  minute: ['minute', '分'],
  second: ['second', '秒'],
  am: ['AM', '上午'],
  pm: ['PM', '下午'],
} as const;

export type DatePickerUnits = Record<keyof typeof units, string>;

/** The unit labels of date pickers, Chinese where the language has none. */
export function datePickerViewLocale(): DatePickerUnits {
  return Object.fromEntries(
    Object.entries(units).map(([unit, [key, fallback]]) => [unit, translated(key, fallback)]),
  ) as DatePickerUnits;
}

/**
 * typeof keeps a missing global t from throwing; an echoed key, such as "Day2", counts as
 * untranslated.
 */
function translated(key: string, fallback: string): string {
  const text = typeof t === 'function' ? t(key, fallback) : '';
  return text === '' || text === key ? fallback : text;
}
