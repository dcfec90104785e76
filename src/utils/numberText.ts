const MOST_DECIMALS = 20;

/**
 * A number for display: groups of three, half rounded away from zero. With 0 decimals and `trimZeros` it keeps
 * the decimals that it has.
 */
export function formatNumberToEn(value: unknown, decimals: unknown = 2, trimZeros = true): string {
  const places = decimalPlaces(decimals, 2);
  if (value == null || value === '') return decimalText('0', places);
  const written = typeof value === 'number' ? String(value) : withoutCommas(String(value)).trim();
  const plain = plainDecimal(Number(written));
  return decimalText(plain, trimZeros && places === 0 ? ownDecimals(written, plain) : places);
}

/** The same for a list; `decimals` may be a list, whose negative or unreadable entries take `fallback`. */
export function formatNumberArrayToEn(
  values: readonly unknown[],
  decimals: unknown = 2,
  fallback: unknown = 2,
): string[] {
  return values.map((value, at) => {
    const wanted = Array.isArray(decimals) ? (decimals[at] ?? 0) : decimals;
    return formatNumberToEn(value, decimalPlaces(wanted, decimalPlaces(fallback, 2)));
  });
}

/** Nothing for nothing and for zero; else without trailing zeros after the point. */
export function formatQuantity(value: unknown): string {
  if (value == null || value === '') return '';
  if (typeof value === 'number') return Number.isNaN(value) || value === 0 ? '' : String(value);
  const text = String(value).trim();
  if (typeof value === 'string' && readNumber(text) === 0) return '';
  return withoutTrailingZeros(text);
}

/** Like `formatQuantity`, but a zero stays, and what is no text comes back unchanged. */
export function deleteDecimalZeroEnd(value: string | null | undefined): string;
export function deleteDecimalZeroEnd(value: unknown): unknown;
export function deleteDecimalZeroEnd(value: unknown): unknown {
  if (value == null || value === '') return '';
  return typeof value === 'string' ? withoutTrailingZeros(value.trim()) : value;
}

/** Of a number as it was typed: a lone comma or point is none. */
export function hasDigit(text: unknown): boolean {
  return /\d/.test(String(text ?? ''));
}

/** Cleans what is being typed: a comma is a point, no sign, no second point, decimals cut. */
export function formatDecimalInput(text: string, decimals?: unknown): string {
  if (text === '') return '';
  const unsigned = text
    .replace(/,/g, '.')
    .replace(/^[+-]/, '')
    .replace(/^0(?=[^.])/, '');
  const point = unsigned.indexOf('.');
  const cleaned =
    point < 0 ? unsigned : unsigned.slice(0, point + 1) + unsigned.slice(point + 1).replace(/\./g, '');
  if (decimals == null || decimals === '') return cleaned;
  const places = decimalPlaces(decimals, 2);
  const [whole = '', fraction] = cleaned.split('.');
  if (places === 0) return whole.replace(/\D/g, '');
  return fraction === undefined ? cleaned : `${whole}.${fraction.slice(0, places)}`;
}

/**
 * The same for a field that takes nothing but a number: keyboards have further signs, and a paste brings letters, or
 * thousands apart.
 */
export function typedDecimal(text: string, decimals?: unknown): string {
  return formatDecimalInput(withThousandsJoined(text).replace(/[^\d.,]/g, ''), decimals);
}

/** Takes out what sets thousands apart, as in "1.234,50" or "1,234.50"; a lone sign may be the decimal one. */
export function withThousandsJoined(text: string): string {
  const number = text.replace(/[^\d.,]/g, '');
  const hasThousandsApart = /^\d{1,3}(?:(?:\.\d{3})+,|(?:,\d{3})+\.)\d+$/.test(number);
  return hasThousandsApart ? text.replace(/[.,](?=.*[.,])/g, '') : text;
}

function decimalPlaces(decimals: unknown, fallback: number): number {
  const read = typeof decimals === 'number' ? decimals : Number(String(decimals ?? '').trim());
  return Number.isFinite(read) && read >= 0 ? Math.min(MOST_DECIMALS, Math.trunc(read)) : fallback;
}

function ownDecimals(written: string, plain: string): number {
  const text = hasFraction(written) ? written : plain;
  const point = text.indexOf('.');
  let end = Math.min(text.length, point + 1 + MOST_DECIMALS);
  while (text[end - 1] === '0') end -= 1;
  return point < 0 ? 0 : end - point - 1;
}

/** The shortest decimal text, without an exponent. */
function plainDecimal(amount: number): string {
  if (!Number.isFinite(amount)) return '0';
  const text = String(amount);
  if (!text.includes('e')) return text;
  const [, sign = '', whole = '', fraction = '', exponent] = text.match(/^(-?)(\d)\.?(\d*)e(.+)$/) ?? [];
  const shift = Number(exponent);
  return shift < 0
    ? `${sign}0.${'0'.repeat(-shift - 1)}${whole}${fraction}`
    : sign + whole + fraction.padEnd(shift, '0');
}

/**
 * Rounds on the digits: binary halves would send 1.005 down. Every row of a long list is written with it, so it
 * avoids patterns and lists, which take several times as long on a phone.
 */
function decimalText(plain: string, places: number): string {
  const sign = plain.startsWith('-') ? '-' : '';
  const point = plain.indexOf('.');
  const wholeEnd = point < 0 ? plain.length : point;
  const fraction = plain.slice(wholeEnd + 1);
  let digits = plain.slice(sign.length, wholeEnd) + fraction.slice(0, places).padEnd(places, '0');
  if (fraction.charAt(places) >= '5') digits = nextUp(digits);
  const whole = sign + inGroups(digits.slice(0, digits.length - places));
  return places === 0 ? whole : `${whole}.${digits.slice(-places)}`;
}

/** The digits of the number one higher. */
function nextUp(digits: string): string {
  let at = digits.length - 1;
  while (digits[at] === '9') at -= 1;
  const zeros = '0'.repeat(digits.length - 1 - at);
  return at < 0 ? `1${zeros}` : `${digits.slice(0, at)}${Number(digits[at]) + 1}${zeros}`;
}

function inGroups(digits: string): string {
  let text = digits.slice(-3);
  for (let end = digits.length - 3; end > 0; end -= 3)
    text = `${digits.slice(Math.max(0, end - 3), end)},${text}`;
  return text;
}

/** Nothing when the text isn't a number. */
function withoutTrailingZeros(text: string): string {
  if (Number.isNaN(readNumber(text))) return '';
  let end = text.length;
  if (hasFraction(text)) while (text[end - 1] === '0') end -= 1;
  return text.slice(0, text[end - 1] === '.' ? end - 1 : end);
}

/** Digits after a point; those of an exponent are none. */
function hasFraction(text: string): boolean {
  return text.includes('.') && !/e/i.test(text);
}

function readNumber(text: string): number {
  return Number(withoutCommas(text));
}

function withoutCommas(text: string): string {
  return text.includes(',') ? text.replace(/,/g, '') : text;
}
