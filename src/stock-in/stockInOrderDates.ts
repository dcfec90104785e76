import { type ConfigReader, firstConfigText, readFixedConfig } from '#/order/lines/configReading';
import { trimmedText } from '#/utils/textOf';

const dateAtStart = /^(?:\d{4}-\d{1,2}-\d{1,2}|\d{1,2}\/\d{1,2}\/\d{2,4})(?=[T\s]|$)/;

/** Without the time of day; a text that begins with no date stays whole. */
export function stockInOrderDateOnly(value: unknown): string {
  const text = trimmedText(value);
  return text.match(dateAtStart)?.[0] ?? text;
}

/** As the user writes dates. Days and months that don't exist are shown as they are. */
export function stockInOrderDisplayDate(value: unknown, read: ConfigReader = readFixedConfig): string {
  const text = stockInOrderDateOnly(value);
  const date =
    text.match(/^(?<year>\d{4})-(?<month>\d{1,2})-(?<day>\d{1,2})$/) ??
    text.match(/^(?<day>\d{1,2})\/(?<month>\d{1,2})\/(?<year>\d{4}|\d{2})$/);
  if (!date?.groups) return text;
  const { year: written = '', month = '', day = '' } = date.groups;
  const century = written.length === 4 ? '' : Number(written) >= 50 ? '19' : '20';
  const year = century + written;
  const digitalFormat = firstConfigText(read, [
    'login_user.digital_format',
    'config.login_user.digital_format',
    'config.digital_format',
    'digital_format',
  ]);
  return digitalFormat === 'eur'
    ? [day.padStart(2, '0'), month.padStart(2, '0'), year.slice(-2)].join('/')
    : [year, month.padStart(2, '0'), day.padStart(2, '0')].join('-');
}
