import { twoDigits } from './twoDigits';

export const DateFormat = {
  /** 2024-01-05 */
  ISO: 'ISO',
  /** 05/01/24 */
  EUROPEAN_SLASH: 'EUROPEAN_SLASH',
  /** 05.01.24 */
  EUROPEAN_DOT: 'EUROPEAN_DOT',
  /** 01/05/2024 */
  US: 'US',
  /** 2024年01月05日 */
  CHINESE: 'CHINESE',
} as const;
export type DateFormat = (typeof DateFormat)[keyof typeof DateFormat];

/** Calendar dates as text and back; never a time of day. */
// biome-ignore lint/complexity/noStaticOnlyClass: the system knows the formatter as a class with static operations.
export class DateFormatter {
  static format(date: Date | string, form: DateFormat = DateFormat.ISO): string {
    const read = typeof date === 'string' ? readDateTimeText(date) : date;
    if (!isValidDate(read)) throw new Error('Invalid date');
    const year = String(read.getFullYear()).padStart(4, '0');
    const shortYear = twoDigits(read.getFullYear() % 100);
    const month = twoDigits(read.getMonth() + 1);
    const day = twoDigits(read.getDate());
    switch (form) {
      case DateFormat.EUROPEAN_SLASH:
        return `${day}/${month}/${shortYear}`;
      case DateFormat.EUROPEAN_DOT:
        return `${day}.${month}.${shortYear}`;
      case DateFormat.US:
        return `${month}/${day}/${year}`;
      case DateFormat.CHINESE:
        return `${year}年${month}月${day}日`;
      default:
        return `${year}-${month}-${day}`;
    }
  }

  static toISO(date: Date | string): string {
    return DateFormatter.format(date, DateFormat.ISO);
  }

  static toEuropeanSlash(date: Date | string): string {
    return DateFormatter.format(date, DateFormat.EUROPEAN_SLASH);
  }

  static toEuropeanDot(date: Date | string): string {
    return DateFormatter.format(date, DateFormat.EUROPEAN_DOT);
  }

  static toUS(date: Date | string): string {
    return DateFormatter.format(date, DateFormat.US);
  }

  static toChinese(date: Date | string): string {
    return DateFormatter.format(date, DateFormat.CHINESE);
  }

  /** Slash and dot texts are read day first, so a text of the "US" form doesn't read back. */
  static parse(text: string): Date {
    if (typeof text !== 'string' || text === '') throw new Error('Invalid date string');
    const dayFirst = text.match(/^(\d{2})([/.])(\d{2})\2(\d{4}|\d{2})$/);
    if (dayFirst) {
      const [, day, , month, year = ''] = dayFirst;
      return new Date(fullYear(year), Number(month) - 1, Number(day));
    }
    const date = readDateTimeText(text);
    if (!isValidDate(date) && !dateOnly.test(text)) throw new Error(`Unable to parse date string: ${text}`);
    return date;
  }

  static now(form: DateFormat = DateFormat.ISO): string {
    return DateFormatter.format(new Date(), form);
  }

  static isValid(text: string): boolean {
    try {
      return isValidDate(DateFormatter.parse(text));
    } catch {
      return false;
    }
  }
}

const dateOnly = /^\d{4}-\d{2}-\d{2}$/;

/**
 * A date without a time is that day here, not in Greenwich, where it may still be the day before. Days that don't
 * exist are refused here: the phone's engine carries them over, an unset "0000-00-00 00:00:00" too.
 */
function readDateTimeText(text: string): Date {
  const parts = text.match(/^(\d{4})-(\d{2})-(\d{2})/);
  if (!parts) return new Date(text);
  const [year = 0, month = 0, day = 0] = parts.slice(1).map(Number);
  const date = new Date(2000, 0, 1);
  date.setFullYear(year, month - 1, day);
  const exists = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day;
  if (!exists) return new Date(Number.NaN);
  return dateOnly.test(text) ? date : new Date(text);
}

function fullYear(text: string): number {
  const year = Number(text);
  if (text.length === 2) return year >= 50 ? 1900 + year : 2000 + year;
  return year < 100 ? 1900 + year : year;
}

function isValidDate(date: Date): boolean {
  return date instanceof Date && !Number.isNaN(date.getTime());
}
