import { DateFormatter } from './DateFormatter';

/** Where a picker starts: the given date, or now when there is none that can be read. */
export function parseInitialDate(value: unknown): Date {
  if (!value) return new Date();
  if (typeof value === 'string') {
    try {
      const date = DateFormatter.parse(value);
      if (Number.isNaN(date.getTime())) throw new Error(`No such day: ${value}`);
      return date;
    } catch (error) {
      console.warn('parseInitialDate: 无法解析日期字符串，使用当前日期', value, error);
      return new Date();
    }
  }
  if (!(value instanceof Date)) return new Date();
  if (!Number.isNaN(value.getTime())) return value;
  console.warn('parseInitialDate: initialDate 是无效的 Date 对象，使用当前日期');
  return new Date();
}
