import { startOfDay } from '#/utils/startOfDay';
import { twoDigits } from '#/utils/twoDigits';

const DEFAULT_TEMPLATE = '{y}-{m}-{d} {h}:{i}:{s}';
const weekdays = {
  zh: ['日', '一', '二', '三', '四', '五', '六'],
  other: ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'],
};

type TimeInput = Date | string | number | null | undefined;

/** A date through a template of {y} {m} {d} {h} {i} {s} and {a}, the weekday; undefined for no valid date. */
export function formatTime(
  input: TimeInput,
  template = DEFAULT_TEMPLATE,
  language = 'zh',
): string | undefined {
  if (!input) return undefined;
  const date = readTime(input);
  if (Number.isNaN(date.getTime())) return undefined;
  const chinese = language === 'zh';
  return localTemplate(template, chinese).replace(/\{[ymdhisa]+\}/g, placeholder => {
    const field = placeholder.at(-2);
    if (field === 'y') return String(date.getFullYear());
    if (field === 'm') return twoDigits(date.getMonth() + 1);
    if (field === 'd') return twoDigits(date.getDate());
    if (field === 'h') return twoDigits(date.getHours());
    if (field === 'i') return twoDigits(date.getMinutes());
    if (field === 's') return twoDigits(date.getSeconds());
    return weekdays[chinese ? 'zh' : 'other'][date.getDay()] ?? '';
  });
}

export function getCurrentTime(template = DEFAULT_TEMPLATE): string {
  return formatTime(new Date(), template) ?? '';
}

/** Milliseconds since the epoch of the date moved by whole calendar days. */
export function computeDaysToTimestamp(
  date: Date | string | number,
  days: number | string,
  direction = '+',
): number {
  const moved = new Date(date);
  if (Number.isNaN(moved.getTime())) throw new Error('Invalid date');
  const count = typeof days === 'string' ? Number.parseInt(days, 10) : days;
  if (Number.isNaN(count)) throw new Error('Invalid days parameter');
  moved.setDate(moved.getDate() + (direction === '+' ? count : -count));
  return moved.getTime();
}

/** Milliseconds since the epoch of the local midnight that starts the date's day. */
export function getYMDTimestamp(date = new Date()): number {
  return startOfDay(date).getTime();
}

function localTemplate(template: string, chinese: boolean): string {
  const dayFirst = '{d}/{m}/{y}';
  const localDate = chinese ? '{y}-{m}-{d}' : dayFirst;
  const dated = template.replace(/\{y\}[-/]\{m\}[-/]\{d\}/, localDate).replace(dayFirst, localDate);
  return chinese ? dated : dated.replace('{h}:{i}:{s}', '{h}.{i}.{s}');
}

function readTime(input: Date | string | number): Date {
  if (input instanceof Date) return input;
  if (typeof input === 'string' && !/^\d+$/.test(input)) {
    const text = input
      .replace(/-/g, '/')
      .replace('T', ' ')
      .replace(/\.\d{3}/g, '');
    return readYearFirst(text) ?? new Date(text);
  }
  const time = Number(input);
  // Ten digits are seconds.
  return new Date(String(time).length === 10 ? time * 1000 : time);
}

/** By its numbers: the phone's engine reads no date with slashes. */
function readYearFirst(text: string): Date | undefined {
  const parts = text.match(/^(\d{4})\/(\d{1,2})\/(\d{1,2})(?: (\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?$/);
  if (!parts) return undefined;
  const [year = 0, month = 0, day, hour, minute, second] = parts.slice(1).map(part => Number(part ?? 0));
  const date = new Date(year, month - 1, day, hour, minute, second);
  // An unset "0000-00-00" would be a day of 1899.
  return date.getMonth() === month - 1 ? date : new Date(Number.NaN);
}
