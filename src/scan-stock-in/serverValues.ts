/**
 * How the scan answers' loose values are read, in place of `#/data/serverValues`: absent, null, empty and 0 each mean
 * something of their own there, and a text with a comma is no number.
 */

export type ServerRecord = Record<string, unknown>;

export function toStringValue(value: unknown, fallback = ''): string {
  return value == null ? fallback : String(value);
}

/** An empty text and null are 0, what is no number is the fallback. */
export function toNumberValue(value: unknown, fallback = 0): number {
  const number = Number(value);
  return Number.isFinite(number) ? number : fallback;
}

export function asRecord(value: unknown): ServerRecord {
  return typeof value === 'object' && value !== null ? (value as ServerRecord) : {};
}

/** None for what is no list. Nobody looks at its entries yet: one that is null fails where it is read. */
export function uncheckedRecords(value: unknown): ServerRecord[] {
  return Array.isArray(value) ? value : [];
}

/** Absent when empty. */
export function optionalText(value: unknown): string | undefined {
  return toStringValue(value) || undefined;
}

/** Absent when 0. */
export function optionalNumber(value: unknown): number | undefined {
  return toNumberValue(value) || undefined;
}

export function isOne(value: unknown): boolean {
  return toNumberValue(value) === 1;
}
