/*
 * Holds the text helpers to worked examples: numbers for display and while typing, server texts
 * with markup, Base64 and the order of names. Each table row gives an input and the exact text
 * expected.
 */
import { collators } from './collators';
import { encodeBase64 } from './encodeBase64';
import { decodeHtmlEntities, htmlToDisplayText, noteText } from './htmlText';
import {
  deleteDecimalZeroEnd,
  formatDecimalInput,
  formatNumberToEn,
  formatQuantity,
  typedDecimal,
} from './numberText';

// 1.005 is a little less in binary, so rounding works on its decimal digits. 999.995 carries
// through every nine and gains a digit. With 0 decimals a number keeps its own, as 1234.5 does.
test.each([
  [1234567.891, 2, '1,234,567.89'],
  [1.005, 2, '1.01'],
  [-1.005, 2, '-1.01'],
  ['1,234.5', 2, '1,234.50'],
  [1234.5, 0, '1,234.5'],
  [null, 2, '0.00'],
  ['abc', 2, '0.00'],
  [999.995, 2, '1,000.00'],
  [1e21, 0, '1,000,000,000,000,000,000,000'],
  [1.5e-7, 0, '0.00000015'],
])('%j with %i decimals is written %s', (value, decimals, text) => {
  expect(formatNumberToEn(value, decimals)).toBe(text);
});

test('quantities lose their empty decimals, and a zero stays only where it is asked for', () => {
  expect(['12.500', '1,000.00', '100', 0, '0.00', 'none'].map(formatQuantity)).toEqual([
    '12.5',
    '1,000',
    '100',
    '',
    '',
    '',
  ]);
  expect(['3.00', '0.00', 5].map(deleteDecimalZeroEnd)).toEqual(['3', '0', 5]);
});

// Decimals are cut, not rounded: 3.456 leaves 3.45, and 12.7 leaves 12.
test.each([
  ['1,5', 2, '1.5'],
  ['-3.456', 2, '3.45'],
  ['1.2.3', 2, '1.23'],
  ['05', 2, '5'],
  ['12.7', 0, '12'],
])('typing %s with %i decimals leaves %s', (text, decimals, cleaned) => {
  expect(formatDecimalInput(text, decimals)).toBe(cleaned);
});

// In "1.234,50" the point sets thousands apart and goes. In "1.234," no digit follows the comma
// yet, so the point stays as the decimal one and the comma is dropped.
test.each([
  ['30-', '30'],
  ['-', ''],
  ['12.', '12.'],
  ['1 234,50 €', '1234.50'],
  ['1.234,50', '1234.50'],
  ['1,234,567.5', '1234567.5'],
  ['1.234,', '1.234'],
])('a number field takes %j as %j', (text, number) => {
  expect(typedDecimal(text)).toBe(number);
});

test('texts of the server read as people wrote them', () => {
  // "&amp;amp;" takes two passes; an unknown entity stays as it is.
  expect(decodeHtmlEntities('D&amp;amp;G &#39;26 &euro;5 &unknown;')).toBe("D&G '26 €5 &unknown;");
  expect(htmlToDisplayText('<p>Sizes<br/>S &amp; M</p><p>Wash cold</p>')).toBe('Sizes\nS & M\nWash cold');
  expect(noteText('Ring first&lt;br/&gt;mail &lt;a@b.de&gt;<br />1 < 2')).toBe(
    'Ring first\nmail <a@b.de>\n1 < 2',
  );
});

test('Base64 holds any language', () => {
  // `atob` gives one character per byte, so the comparison is with the UTF-8 bytes read as
  // Latin-1.
  expect(atob(encodeBase64('尺码 é ✓'))).toBe(Buffer.from('尺码 é ✓').toString('latin1'));
});

test('names stand as the language orders them, whichever way they are written', () => {
  const names =
    '白色 蓝 黑色 Azul azul Álamo Zebra zebra 10 9 100 S-10 S-9 XL xl 重庆 长沙 ÇA _ # 红12 红2'.split(' ');
  // Sorts a copy, as `sort` changes the list in place and each comparison needs the same start.
  const sorted = (compare: (a: string, b: string) => number) => [...names].sort(compare);
  const { plain, numeric, chinese } = collators;
  expect(sorted(plain.compare)).toEqual(sorted((a, b) => a.localeCompare(b)));
  expect(sorted(numeric.compare)).toEqual(sorted((a, b) => a.localeCompare(b, undefined, { numeric: true })));
  expect(sorted(chinese.compare)).toEqual(sorted((a, b) => a.localeCompare(b, 'zh-Hans-CN')));
  // "10" stands before "9" because this collator compares digit by digit. The Chinese names follow
  // bai, hong, lan, and Latin letters come after them.
  expect(['红', '白', '10', '蓝', '9', 'B'].sort(chinese.compare)).toEqual([
    '10',
    '9',
    '白',
    '红',
    '蓝',
    'B',
  ]);
});
