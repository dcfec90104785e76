import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

/**
 * How the server writes records: numbers also as texts, with commas between thousands, and one value under
 * several names, depending on the action and on the server's age.
 */
export type ServerFields = Record<string, unknown>;

/** Blanks and "0" count. */
export function firstText(...values: unknown[]): string {
  return values.map(textOf).find(text => text !== '') ?? '';
}

/** 0 for what is no number. Each comma counts as one between thousands: "1,5" is 15. */
export function serverNumber(value: unknown): number {
  return readServerNumber(value) ?? 0;
}

/** The first that is not 0. */
export function firstNumber(...values: unknown[]): number {
  return values.map(serverNumber).find(number => number !== 0) ?? 0;
}

/** The first that is there, 0 too. */
export function firstPresentNumber(...values: unknown[]): number | undefined {
  return values.map(readServerNumber).find(number => number !== undefined);
}

export function recordsOf(list: unknown): ServerFields[] {
  return Array.isArray(list) ? list.filter(isRecord) : [];
}

export function recordOf(value: unknown): ServerFields {
  return isRecord(value) ? value : {};
}

/** The values of these names, for the functions above. */
export function named(record: ServerFields, ...names: string[]): unknown[] {
  return names.map(name => record[name]);
}

function readServerNumber(value: unknown): number | undefined {
  if (value == null || value === '') return undefined;
  const number = typeof value === 'number' ? value : Number(String(value).replace(/,/g, ''));
  return Number.isFinite(number) ? number : undefined;
}
