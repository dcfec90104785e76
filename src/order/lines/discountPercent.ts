/*
 * Turns discounts between typed text, percent numbers, display text and the rate that multiplies a
 * price. Functions that limit decimals take their places from the config unless the caller passes
 * them. Typing is held to 0 through 100 at each keystroke, but parsing, rounding and the rate
 * check no range, so callers that need one must check it themselves.
 */
import Decimal from 'decimal.js';
import { AppFixedConfigAccessor } from '#/config/AppFixedConfigAccessor';
import { normalizePrecision } from './decimalUnits';

/** Discounts are held as percent off; the server takes the rate that remains. */

export function discountDecimalPlaces(
  read: (path: string) => unknown = AppFixedConfigAccessor.objectForNestedKeyPath,
): number {
  // Only null or undefined moves on to the flat key; a nested value that is no whole number from 0
  // up ends at 2.
  return normalizePrecision(read('config.price_length') ?? read('price_length'), 2);
}

export function discountRemainingRate(percent: number): number {
  return new Decimal(100).minus(percent).dividedBy(100).toNumber();
}

/** What an input shows after a keystroke: the new text, or the old one when that can't become a discount. */
export function formatDiscountInputValue(
  next: string,
  previous = '',
  places = discountDecimalPlaces(),
): string {
  const candidate = next.replace(',', '.');
  const fraction = places > 0 ? `(?:\\.[0-9]{0,${places}})?` : '';
  // The pattern accepts unfinished entries: with two places "" and "12." pass, while "007" and
  // "12.345" bring back the previous text.
  const isEntry = new RegExp(`^(?:(?:0|[1-9][0-9]{0,2})${fraction})?$`).test(candidate);
  return isEntry && Number(candidate) <= 100 ? candidate : previous;
}

export function formatDiscountPercent(value: number, places = discountDecimalPlaces()): string {
  const percent = new Decimal(value);
  return (
    Number.isFinite(value) ? percent.toDecimalPlaces(places, Decimal.ROUND_HALF_UP) : percent
  ).toFixed();
}

export function normalizeDiscountPercent(value: number, places?: number): number;
export function normalizeDiscountPercent<Value>(value: Value, places?: number): Value | number;
export function normalizeDiscountPercent(value: unknown, places = discountDecimalPlaces()): unknown {
  // Anything but a finite number comes back untouched, so an unset discount stays unset.
  if (typeof value !== 'number' || !Number.isFinite(value)) return value;
  return new Decimal(value).toDecimalPlaces(places, Decimal.ROUND_HALF_UP).toNumber();
}

/** No range applies. */
export function parseDiscountPercent(value: unknown): number | undefined {
  const text = value == null ? '' : String(value).trim();
  if (text === '') return undefined;
  const percent = Number(text.replace(',', '.'));
  return Number.isFinite(percent) ? percent : undefined;
}
