import { trimmedText } from '#/utils/textOf';

/** An order's date as promotion dates are stored; European servers write the day first. */
export function normalizeDateForPromotionCompare(value: unknown): string {
  const [date = ''] = trimmedText(value).split(/\s/);
  const [, day = '', month = '', year = ''] = date.match(/^(\d{1,2})\/(\d{1,2})\/(\d{2}|\d{4})$/) ?? [];
  if (year === '') return date.slice(0, 10);
  return `${year.padStart(4, '20')}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
}
