import Decimal from 'decimal.js';
import { withThousandsJoined } from '#/utils/numberText';

/** Money as whole numbers of its smallest unit. Digits beyond the precision are cut, never rounded. */

/** Below this a decimal text and its number tell each other apart. */
const MOST_EXACT_UNITS = 1e15;

type DecimalInput = number | string | null | undefined;

interface NumericParts {
  sign: 1 | -1;
  integerDigits: string;
  fractionDigits: string;
  hasPoint: boolean;
}

export function normalizePrecision(value: unknown, fallback = 0): number {
  const text = value == null ? '' : String(value).trim();
  const precision = Number(text);
  return text !== '' && Number.isInteger(precision) && precision >= 0 ? precision : fallback;
}

/** What an input field shows while the user types; a paste may set thousands apart. */
export function sanitizeInput(value: DecimalInput, precision?: unknown): string {
  const places = normalizePrecision(precision);
  const { sign, integerDigits, fractionDigits, hasPoint } = numericParts(
    typeof value === 'string' ? withThousandsJoined(value) : value,
  );
  const signText = sign < 0 ? '-' : '';
  if (places > 0 && hasPoint) return `${signText}${integerDigits}.${fractionDigits.slice(0, places)}`;
  return `${signText}${integerDigits || '0'}`;
}

export function toUnits(value: DecimalInput, precision?: unknown): number {
  const places = normalizePrecision(precision);
  if (typeof value === 'number') {
    const whole = Math.round(value * 10 ** places);
    // Nothing to cut: most amounts are numbers of at most these places.
    if (Math.abs(whole) < MOST_EXACT_UNITS && whole / 10 ** places === value) return whole || 0;
  }
  const { sign, integerDigits, fractionDigits } = numericParts(value);
  const fraction = places > 0 ? Number(fractionDigits.slice(0, places).padEnd(places, '0')) : 0;
  const units = Number(integerDigits) * 10 ** places + fraction;
  // A plain 0 for "-0" too: it is shown.
  return Number.isFinite(units) && units !== 0 ? sign * units : 0;
}

export function fromUnits(units: number, precision?: unknown): number {
  return units / 10 ** normalizePrecision(precision);
}

/** Both ways at one precision. */
export function moneyUnits(precision: number) {
  return {
    units: (amount: DecimalInput) => toUnits(amount, precision),
    money: (units: number) => fromUnits(units, precision),
  };
}

export function parse(value: DecimalInput, precision?: unknown): number {
  return fromUnits(toUnits(value, precision), precision);
}

export function sum(values: readonly DecimalInput[], precision?: unknown): number {
  return fromUnits(
    values.reduce<number>((units, value) => units + toUnits(value, precision), 0),
    precision,
  );
}

export function add(a: DecimalInput, b: DecimalInput, precision?: unknown): number {
  return sum([a, b], precision);
}

export function sub(a: DecimalInput, b: DecimalInput, precision?: unknown): number {
  return fromUnits(toUnits(a, precision) - toUnits(b, precision), precision);
}

export function format(value: DecimalInput, precision?: unknown): string {
  return new Decimal(parse(value, precision)).toFixed(normalizePrecision(precision));
}

export function formatTrim(value: DecimalInput, precision?: unknown): string {
  const text = format(value, precision);
  return text.includes('.') ? text.replace(/\.?0+$/, '') : text;
}

export const decimalUnits = {
  normalizePrecision,
  sanitizeInput,
  toUnits,
  fromUnits,
  parse,
  sum,
  add,
  sub,
  format,
  formatTrim,
};

/** Takes the digits out of whatever was typed; a comma is a point. */
function numericParts(value: DecimalInput): NumericParts {
  const text = decimalText(value).trim().replace(/,/g, '.');
  const start = text.search(/[-.\d]/);
  const relevant = start < 0 ? '' : text.slice(start);
  const point = relevant.indexOf('.');
  const digits = (part: string) => part.replace(/[^0-9]/g, '');
  return {
    sign: relevant.startsWith('-') ? -1 : 1,
    integerDigits: digits(point < 0 ? relevant : relevant.slice(0, point)),
    fractionDigits: point < 0 ? '' : digits(relevant.slice(point + 1)),
    hasPoint: point >= 0,
  };
}

function decimalText(value: DecimalInput): string {
  if (typeof value === 'string') return value;
  if (typeof value !== 'number' || !Number.isFinite(value)) return '';
  const text = String(value);
  return text.includes('e') ? new Decimal(value).toFixed() : text;
}
