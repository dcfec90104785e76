const MOST_DECIMALS = 20;

/**
 * A number for display: groups of three, half rounded away from zero. With 0 decimals and `trimZeros` it keeps
 * the decimals that it has.
 */
export function formatNumberToEn(value: unknown, decimals: unknown = 2, trimZeros = true): string {
  const places = decimalPlaces(decimals, 2);
  if (value == null || value === '') return decimalText('0', places);
  const written = typeof value === 'number' ? String(value) : String(value).replace(/,/g, '').trim();
  const amount = Number(written);
  const plain = plainDecimal(Number.isFinite(amount) ? amount : 0);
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
  if (typeof value !== 'string') return withoutTrailingZeros(text);
  const amount = Number(text.replace(/,/g, ''));
  return Number.isNaN(amount) || amount === 0 ? '' : withoutTrailingZeros(text);
}

/** Like `formatQuantity`, but a zero stays, and what is no text comes back unchanged. */
export function deleteDecimalZeroEnd(value: unknown): unknown {
  if (value == null || value === '') return '';
  if (typeof value !== 'string') return value;
  const text = value.trim();
  return Number.isNaN(Number(text.replace(/,/g, ''))) ? '' : withoutTrailingZeros(text);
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

function decimalPlaces(decimals: unknown, fallback: number): number {
  const read = typeof decimals === 'number' ? decimals : Number(String(decimals ?? '').trim());
  return Number.isFinite(read) && read >= 0 ? Math.min(MOST_DECIMALS, Math.trunc(read)) : fallback;
}

function ownDecimals(written: string, plain: string): number {
  const fraction = (written.includes('.') ? written : plain).split('.')[1] ?? '';
  const digits = fraction.match(/^\d*/)?.[0] ?? '';
  return Math.min(MOST_DECIMALS, digits.replace(/0+$/, '').length);
}

/** The shortest decimal text without an exponent. */
function plainDecimal(amount: number): string {
  const text = String(amount);
  if (!text.includes('e')) return text;
  return Math.abs(amount) >= 1 ? BigInt(amount).toString() : amount.toFixed(MOST_DECIMALS);
}

/** Works on the digits: binary halves would send 1.005 down. */
function decimalText(plain: string, places: number): string {
  const negative = plain.startsWith('-');
  const [whole = '0', fraction = ''] = (negative ? plain.slice(1) : plain).split('.');
  let digits = whole + fraction.slice(0, places).padEnd(places, '0');
  if ((fraction[places] ?? '0') >= '5')
    digits = (BigInt(digits) + 1n).toString().padStart(digits.length, '0');
  const pointAt = digits.length - places;
  const grouped = digits.slice(0, pointAt).replace(/\B(?=(\d{3})+$)/g, ',');
  const text = places === 0 ? grouped : `${grouped}.${digits.slice(pointAt)}`;
  return negative ? `-${text}` : text;
}

function withoutTrailingZeros(text: string): string {
  return text.replace(/(\.\d*?)0+$/, '$1').replace(/\.$/, '');
}
