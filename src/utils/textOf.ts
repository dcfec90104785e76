/** The host and the server send texts as numbers too, or not at all. */
export function textOf(value: unknown): string {
  return value == null ? '' : String(value);
}

export function trimmedText(value: unknown): string {
  return textOf(value).trim();
}
