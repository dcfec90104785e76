import { DateFormatter } from './DateFormatter';
import { decodeHtmlEntities, htmlToDisplayText } from './htmlText';
import { deleteDecimalZeroEnd, formatDecimalInput, formatNumberToEn, formatQuantity } from './numberText';
import { parseInitialDate } from './parseInitialDate';

test('a date is the same calendar day as text, wherever the phone is', () => {
  const day = new Date(2024, 0, 5);
  const forms = ['ISO', 'EUROPEAN_SLASH', 'EUROPEAN_DOT', 'US', 'CHINESE'] as const;
  const texts = forms.map(form => DateFormatter.format('2024-01-05', form));
  expect(texts).toEqual(['2024-01-05', '05/01/24', '05.01.24', '01/05/2024', '2024年01月05日']);
  for (const text of texts.slice(0, 3)) expect(DateFormatter.parse(text)).toEqual(day);
});

test('a day that does not exist counts as no date', () => {
  jest.spyOn(console, 'warn').mockImplementation();
  for (const text of ['2024-13-01', '0000-00-00', '2023-02-29', 'soon']) {
    expect(Math.abs(parseInitialDate(text).getTime() - Date.now())).toBeLessThan(1000);
  }
  expect(parseInitialDate('2024-02-29')).toEqual(new Date(2024, 1, 29));
  jest.restoreAllMocks();
});

test.each([
  [1234567.891, 2, '1,234,567.89'],
  [1.005, 2, '1.01'],
  [-1.005, 2, '-1.01'],
  ['1,234.5', 2, '1,234.50'],
  [1234.5, 0, '1,234.5'],
  [null, 2, '0.00'],
  ['abc', 2, '0.00'],
  [1e21, 0, '1,000,000,000,000,000,000,000'],
])('%j with %i decimals is written %s', (value, decimals, text) => {
  expect(formatNumberToEn(value, decimals)).toBe(text);
});

test('quantities lose their empty decimals, and a zero stays only where it is asked for', () => {
  expect([formatQuantity('12.500'), formatQuantity(0), formatQuantity('0.00')]).toEqual(['12.5', '', '']);
  expect([deleteDecimalZeroEnd('3.00'), deleteDecimalZeroEnd('0.00')]).toEqual(['3', '0']);
});

test.each([
  ['1,5', 2, '1.5'],
  ['-3.456', 2, '3.45'],
  ['1.2.3', 2, '1.23'],
  ['05', 2, '5'],
  ['12.7', 0, '12'],
])('typing %s with %i decimals leaves %s', (text, decimals, cleaned) => {
  expect(formatDecimalInput(text, decimals)).toBe(cleaned);
});

test('texts of the server read as people wrote them', () => {
  expect(decodeHtmlEntities('D&amp;amp;G &#39;26 &euro;5 &unknown;')).toBe("D&G '26 €5 &unknown;");
  expect(htmlToDisplayText('<p>Sizes<br/>S &amp; M</p><p>Wash cold</p>')).toBe('Sizes\nS & M\nWash cold');
});
