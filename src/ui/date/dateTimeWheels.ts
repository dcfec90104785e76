import { twoDigits } from '#/utils/twoDigits';

/** How fine a moment is chosen; "second" has no wheel of its own and ends in ":00". */
export type DateTimePrecision = 'day' | 'hour' | 'minute' | 'second';
export type WheelKind = 'year' | 'month' | 'day' | 'hour' | 'minute';

export interface WheelRow {
  label: string;
  value: string;
  weekday?: string;
}

export interface Wheel {
  kind: WheelKind;
  rows: WheelRow[];
}

export const DEFAULT_MINIMUM_DATE = new Date(1990, 0, 1);

const wheelKinds: Record<DateTimePrecision, WheelKind[]> = {
  day: ['year', 'month', 'day'],
  hour: ['year', 'month', 'day', 'hour'],
  minute: ['year', 'month', 'day', 'hour', 'minute'],
  second: ['year', 'month', 'day', 'hour', 'minute'],
};

/** The last year that can be chosen: next year can always be reached. */
export function latestYear(now = new Date()): number {
  return Math.max(2030, now.getFullYear() + 1);
}

export function defaultMaximumDate(now?: Date): Date {
  return new Date(latestYear(now), 11, 31, 23, 59, 59);
}

/** Reads a date, or a text with the year or the day first and an optional time; now when there is none. */
export function parseInitialDateTime(value: Date | string | null | undefined): Date {
  if (!value) return new Date();
  if (value instanceof Date) return validOrNow(value);
  const text = String(value).trim().replace('T', ' ');
  // The server's way to say that no date is set.
  if (text.startsWith('0000-00-00')) return new Date();
  return parseDateTimeParts(text) ?? validOrNow(new Date(text));
}

function parseDateTimeParts(text: string): Date | undefined {
  const time = String.raw`(?:\s+(\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?`;
  const yearFirst = text.match(new RegExp(String.raw`^(\d{4})-(\d{1,2})-(\d{1,2})${time}$`));
  const dayFirst = text.match(new RegExp(String.raw`^(\d{1,2})/(\d{1,2})/(\d{4}|\d{2})${time}$`));
  const parts = (yearFirst ?? dayFirst)?.slice(1).map(part => Number(part ?? 0));
  if (!parts) return undefined;
  const [first = 0, month = 0, third = 0, hour = 0, minute = 0, second = 0] = parts;
  const [year, day] = yearFirst ? [first, third] : [third, first];
  return new Date(fullYear(year), month - 1, day, hour, minute, second);
}

function fullYear(year: number): number {
  if (year >= 100) return year;
  return year >= 50 ? 1900 + year : 2000 + year;
}

function validOrNow(date: Date): Date {
  return Number.isNaN(date.getTime()) ? new Date() : date;
}

/** What each wheel shows as chosen. */
export function dateTimePickerValue(date: Date, precision: DateTimePrecision): string[] {
  return wheelKinds[precision].map(kind => partText(date, kind));
}

/** The rows of each wheel, within the bounds as far as the value lies at them. */
export function dateTimeWheels(
  value: Date,
  precision: DateTimePrecision,
  minimum: Date,
  maximum: Date,
  weekdays: readonly string[],
): Wheel[] {
  return wheelKinds[precision].map(kind => {
    const [from, to] = wheelRange(kind, value, minimum, maximum);
    const rows: WheelRow[] = [];
    for (let part = from; part <= to; part += 1) {
      const text = kind === 'year' ? String(part) : twoDigits(part);
      rows.push({ label: text, value: text });
    }
    if (kind === 'day') {
      const firstWeekday = new Date(value.getFullYear(), value.getMonth(), from, 12).getDay();
      rows.forEach((row, at) => {
        row.weekday = weekdays[(firstWeekday + at) % 7];
      });
    }
    return { kind, rows };
  });
}

/** The moment after one wheel has turned; undefined when nothing changes. */
export function turnWheel(
  value: Date,
  kind: WheelKind,
  text: string,
  minimum: Date,
  maximum: Date,
): Date | undefined {
  if (text === partText(value, kind)) return undefined;
  const part = Number(text);
  const next = new Date(value);
  if (kind === 'year' || kind === 'month') {
    const year = kind === 'year' ? part : value.getFullYear();
    const month = kind === 'month' ? part - 1 : value.getMonth();
    // Set together: 31 March and a new month alone would roll over into the month after.
    next.setFullYear(year, month, Math.min(value.getDate(), daysInMonth(year, month)));
  } else if (kind === 'day') next.setDate(part);
  else if (kind === 'hour') next.setHours(part);
  else next.setMinutes(part);
  return withinBounds(next, minimum, maximum);
}

export function withinBounds(date: Date, minimum: Date, maximum: Date): Date {
  if (date < minimum) return new Date(minimum);
  return date > maximum ? new Date(maximum) : date;
}

function wheelRange(kind: WheelKind, value: Date, minimum: Date, maximum: Date): [number, number] {
  const sameAs = (bound: Date) => {
    const coarser = wheelKinds.minute.slice(0, wheelKinds.minute.indexOf(kind));
    return coarser.every(part => partOf(bound, part) === partOf(value, part));
  };
  const [first, last] = fullRange(kind, value);
  return [sameAs(minimum) ? partOf(minimum, kind) : first, sameAs(maximum) ? partOf(maximum, kind) : last];
}

function fullRange(kind: WheelKind, value: Date): [number, number] {
  if (kind === 'month') return [1, 12];
  if (kind === 'day') return [1, daysInMonth(value.getFullYear(), value.getMonth())];
  return kind === 'hour' ? [0, 23] : [0, 59];
}

function partOf(date: Date, kind: WheelKind): number {
  if (kind === 'year') return date.getFullYear();
  if (kind === 'month') return date.getMonth() + 1;
  if (kind === 'day') return date.getDate();
  return kind === 'hour' ? date.getHours() : date.getMinutes();
}

function partText(date: Date, kind: WheelKind): string {
  return kind === 'year' ? String(date.getFullYear()) : twoDigits(partOf(date, kind));
}

function daysInMonth(year: number, month: number): number {
  return new Date(year, month + 1, 0).getDate();
}
