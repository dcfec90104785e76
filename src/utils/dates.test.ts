/*
 * Pins how `DateFormatter` writes and reads days, and where a picker starts when its text can't be
 * read. Expected dates are built from local parts, as the parser must give local midnight. The
 * time zone test runs in a process of its own.
 */
import { execFileSync } from 'node:child_process';
import { DateFormatter } from './DateFormatter';
import { parseInitialDate } from './parseInitialDate';

const day = new Date(2024, 0, 5);
const forms = ['ISO', 'EUROPEAN_SLASH', 'EUROPEAN_DOT', 'US', 'CHINESE'] as const;

test('a day is written in five forms, of which three read back', () => {
  const texts = forms.map(form => DateFormatter.format(day, form));
  expect(texts).toEqual(['2024-01-05', '05/01/24', '05.01.24', '01/05/2024', '2024年01月05日']);
  // The first three texts must give back the very same local midnight.
  for (const text of texts.slice(0, 3)) expect(DateFormatter.parse(text)).toEqual(day);
});

test('a date without a time is the same day in every part of the world', () => {
  // A test's own process can't change its time zone.
  const script = `
    const { DateFormatter } = require('./src/utils/DateFormatter.ts');
    for (const zone of ['Pacific/Honolulu', 'America/New_York', 'Europe/Rome', 'Asia/Shanghai', 'Pacific/Auckland']) {
      process.env.TZ = zone;
      const read = DateFormatter.parse('2024-01-05');
      console.log(zone, DateFormatter.format('2024-01-05'), DateFormatter.format(read), read.getHours());
    }`;
  const lines = execFileSync('node_modules/.bin/tsx', ['-e', script], { encoding: 'utf8' })
    .trim()
    .split('\n');
  expect(lines).toHaveLength(5);
  // The text itself, the text read and written again, then the hour. Read as midnight UTC, the day
  // would be 4 January in Honolulu.
  for (const line of lines) expect(line).toMatch(/ 2024-01-05 2024-01-05 0$/);
});

test('a day that does not exist is no date, and a picker then starts today', () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  for (const text of ['2024-13-01', '0000-00-00', '0000-00-00 00:00:00', '2023-02-29', 'soon']) {
    expect(DateFormatter.isValid(text)).toBe(false);
    expect(Math.abs(parseInitialDate(text).getTime() - Date.now())).toBeLessThan(1000);
  }
  // One warning for each text, all from `parseInitialDate`; `isValid` adds none.
  expect(warn).toHaveBeenCalledTimes(5);
  expect(parseInitialDate('2024-02-29')).toEqual(new Date(2024, 1, 29));
  warn.mockRestore();
});

// Two-digit years turn at 50. A day too many in the slash form rolls over: February 2024 has 29
// days, so the 31st is 2 March.
test.each([
  ['05/01/49', new Date(2049, 0, 5)],
  ['05/01/50', new Date(1950, 0, 5)],
  ['31/02/24', new Date(2024, 2, 2)],
  ['2024-01-05 23:30:00', new Date(2024, 0, 5, 23, 30)],
])('%s is read as %s', (text, date) => {
  expect(DateFormatter.parse(text)).toEqual(date);
});
