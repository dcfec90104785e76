import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

/**
 * How the server writes records: numbers also as texts, with commas between thousands, and one value under
 * several names, depending on the action and on the server's age.
 */
export type ServerFields = Record<string, unknown>;

/** Blanks and "0" count. */
export function firstText(...values: unknown[]): string {
  for (const value of values) {
    const text = textOf(value);
    if (text !== '') return text;
  }
  return '';
}

/** 0 for what is no number. Each comma counts as one between thousands: "1,5" is 15. */
export function serverNumber(value: unknown): number {
  return readServerNumber(value) ?? 0;
}

/** The first that is not 0. */
export function firstNumber(...values: unknown[]): number {
  for (const value of values) {
    const number = serverNumber(value);
    if (number !== 0) return number;
  }
  return 0;
}

/** The first that is there, 0 too. */
export function firstPresentNumber(...values: unknown[]): number | undefined {
  for (const value of values) {
    const number = readServerNumber(value);
    if (number !== undefined) return number;
  }
  return undefined;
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

/** `firstText` of these fields, without a list of their values: orders have thousands of lines. */
export function textNamed(record: ServerFields, names: readonly string[]): string {
  for (const name of names) {
    const text = textOf(record[name]);
    if (text !== '') return text;
  }
  return '';
}

/** `firstNumber` of these fields, likewise. */
export function numberNamed(record: ServerFields, names: readonly string[]): number {
  for (const name of names) {
    const number = serverNumber(record[name]);
    if (number !== 0) return number;
  }
  return 0;
}

function readServerNumber(value: unknown): number | undefined {
  if (value == null || value === '') return undefined;
  const number = typeof value === 'number' ? value : Number(String(value).replace(/,/g, ''));
  return Number.isFinite(number) ? number : undefined;
}
