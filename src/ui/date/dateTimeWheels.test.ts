/*
 * Checks the date helpers of the pickers: reading an initial text, building and turning wheels,
 * bounds, ranges, and the text that is confirmed or displayed. Most expected dates are built from
 * local parts, so the results do not hang on the time zone. The bounds shared by the wheel tests
 * are fixed once below.
 */
import { orderedRange, quickRange } from './DateRangePicker';
import { confirmedText } from './DateTimePickerPopup';
import {
  DEFAULT_MINIMUM_DATE,
  dateTimeWheels,
  defaultMaximumDate,
  latestYear,
  parseInitialDateTime,
  turnWheel,
} from './dateTimeWheels';
import { computeDaysToTimestamp, formatTime } from './timeFormat';

const minimum = DEFAULT_MINIMUM_DATE;
/**
 * Pinned to 2026, which gives the last second of 2030 whatever the current year is.
 */
const maximum = defaultMaximumDate(new Date(2026, 0, 1));
const weekdays = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

// Two-digit years split at 50: 49 becomes 2049 and 50 becomes 1950.
test.each([
  ['2024-5-6 9:5', new Date(2024, 4, 6, 9, 5)],
  ['2024-05-06T10:20', new Date(2024, 4, 6, 10, 20)],
  ['06/05/24', new Date(2024, 4, 6)],
  ['06/05/49', new Date(2049, 4, 6)],
  ['06/05/50', new Date(1950, 4, 6)],
])('the text %s opens the picker there', (text, date) => {
  expect(parseInitialDateTime(text)).toEqual(date);
});

test.each(['', 'soon', '0000-00-00 00:00:00', null])('%j opens the picker at now', text => {
  // The clock moves between the two readings, so a second of difference is allowed.
  expect(Math.abs(parseInitialDateTime(text).getTime() - Date.now())).toBeLessThan(1000);
});

// A day that the new month lacks becomes its last day, 29 or 28 February. The last case lands on 1
// February 1989 and is held to the minimum.
test.each([
  [new Date(2024, 2, 31), 'month', '02', new Date(2024, 1, 29)],
  [new Date(2023, 2, 31), 'month', '02', new Date(2023, 1, 28)],
  [new Date(2024, 1, 29), 'year', '2025', new Date(2025, 1, 28)],
  [new Date(2029, 11, 31), 'year', '2030', new Date(2030, 11, 31)],
  [new Date(1990, 1, 1), 'year', '1989', minimum],
] as const)('%s with the %s wheel at %s', (value, kind, row, next) => {
  expect(turnWheel(value, kind, row, minimum, maximum)).toEqual(next);
});

test('wheels end at the bounds and name the weekdays', () => {
  const first = new Date(1990, 0, 1, 8);
  const [years, months, days] = dateTimeWheels(first, 'day', new Date(1990, 0, 1), maximum, weekdays);
  expect(years?.rows[0]?.value).toBe('1990');
  expect(months?.rows[0]?.value).toBe('01');
  expect(days?.rows.slice(0, 2)).toMatchObject([{ weekday: 'Mon' }, { weekday: 'Tue' }]);
  // The value, 30 June, lies past the maximum of 12 June, yet the wheels still end at month 6 and
  // day 12, because a bound applies where the coarser parts agree.
  const last = dateTimeWheels(new Date(2030, 5, 30), 'day', minimum, new Date(2030, 5, 12), weekdays);
  expect(last[1]?.rows).toHaveLength(6);
  expect(last[2]?.rows).toHaveLength(12);
});

test('next year can always be chosen', () => {
  expect(latestYear(new Date(2026, 0, 1))).toBe(2030);
  // In 2031 the fixed 2030 is already past, so the following year, 2032, wins.
  expect(latestYear(new Date(2031, 0, 1))).toBe(2032);
});

test('a quick range counts its last day, and the ends come in order', () => {
  const end = new Date(2024, 4, 10, 15, 30);
  // Seven days ending on 10 May begin on the 4th, and the time 15:30 is dropped.
  expect(quickRange(end, 7)).toEqual({ startDate: new Date(2024, 4, 4), endDate: new Date(2024, 4, 10) });
  const [early, late] = [new Date(2024, 4, 1), new Date(2024, 4, 10)];
  expect(orderedRange({ start: late, end: early })).toEqual({ startDate: early, endDate: late });
});

test.each([
  ['minute', 'ISO', '2024-05-06 09:05'],
  ['minute', 'EUROPEAN_SLASH', '06/05/24 09:05'],
  ['second', 'ISO', '2024-05-06 09:05:00'],
  ['hour', 'ISO', '2024-05-06 09'],
  ['day', 'ISO', '2024-05-06'],
] as const)('to the %s in %s: %s', (precision, format, text) => {
  expect(confirmedText(new Date(2024, 4, 6, 9, 5), precision, format)).toBe(text);
});

test.each([
  [new Date(2024, 4, 6, 9, 5, 3), undefined, 'zh', '2024-05-06 09:05:03'],
  [new Date(2024, 4, 6, 9, 5, 3), undefined, 'en', '06/05/2024 09.05.03'],
  ['2024-05-06T10:20:30.123', undefined, 'zh', '2024-05-06 10:20:30'],
  [new Date(2024, 4, 6).getTime() / 1000, '{y}-{m}-{d}', 'zh', '2024-05-06'],
  [new Date(2024, 4, 6), '{a}', 'zh', '一'],
  [new Date(2024, 4, 6), '{a}', 'en', 'Mon'],
  ['', undefined, 'zh', undefined],
])('%j through %j in %s reads %j', (input, template, language, text) => {
  expect(formatTime(input, template, language)).toBe(text);
});

test('a text is read by an engine that knows no slashes', () => {
  // Kept before the spy is set, because the mock needs the real constructor to build its dates.
  const EngineDate = Date;
  const engine = jest
    .spyOn(globalThis, 'Date')
    .mockImplementation((...parts) =>
      String(parts[0]).includes('/') ? new EngineDate(Number.NaN) : new EngineDate(...parts),
    );
  const inputs = ['2024-05-06T10:20:30.123', '2024/5/6', '0000-00-00 00:00:00'];
  const texts = inputs.map(input => formatTime(input));
  // Restored before the expectation, so a failure does not leave the mock in place for later
  // tests.
  engine.mockRestore();
  expect(texts).toEqual(['2024-05-06 10:20:30', '2024-05-06 00:00:00', undefined]);
});

test('days are calendar days', () => {
  expect(new Date(computeDaysToTimestamp(new Date(2024, 0, 31, 8), 1))).toEqual(new Date(2024, 1, 1, 8));
  expect(() => computeDaysToTimestamp(new Date(), 'many')).toThrow('Invalid days parameter');
});
