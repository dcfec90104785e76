import { isRecord } from './isRecord';

/** The host and the server send texts as numbers too, or not at all. */
export function textOf(value: unknown): string {
  return value == null ? '' : String(value);
}

export function trimmedText(value: unknown): string {
  return textOf(value).trim();
}

/** The entries of a list, which may be written as a text with commas, but for blank ones; a record has none. */
export function trimmedTexts(value: unknown): string[] {
  if (isRecord(value)) return [];
  return (Array.isArray(value) ? value : textOf(value).split(',')).map(trimmedText).filter(Boolean);
}
