import { format, parse, sanitizeInput } from '#/order/lines/decimalUnits';
import { moneyDecimalPlaces } from '#/order/lines/orderTotals';
import { trimmedText } from '#/utils/textOf';

/** Further decimals are cut, as everywhere with entered money. */
export function formatMoney(value: number | string | null | undefined): string {
  return format(value, moneyDecimalPlaces());
}

/** What an amount's field holds while the user types; an emptied one holds 0. */
export function decimalText(text: string): string {
  return sanitizeInput(text, moneyDecimalPlaces());
}

export function numberValue(text: string | undefined): number {
  return parse(text, moneyDecimalPlaces());
}

/** As `decimalText`, for fields that may stay empty, or begin with a minus sign. */
export function optionalDecimalText(text: string, places: number, allowNegative = false): string {
  const typed = text.trim();
  if (typed === '' || (allowNegative && typed === '-')) return typed;
  const held = sanitizeInput(typed, places);
  return allowNegative ? held : held.replace(/^-/, '');
}

export function paymentAmountText(text: string, allowNegative: boolean): string {
  return optionalDecimalText(text, moneyDecimalPlaces(), allowNegative);
}

/** An order that names several currencies has none that an account could be in. */
export function singleCurrencyId(text: unknown): string {
  const ids = trimmedText(text)
    .split(',')
    .map(part => part.trim())
    .filter(part => /^\d+$/.test(part));
  return ids.length === 1 ? (ids[0] ?? '') : '';
}
