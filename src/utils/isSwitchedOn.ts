/** Switches come as 1 or true, as a number, a flag or a text. */
export function isSwitchedOn(value: unknown): boolean {
  return ['1', 'true'].includes(String(value));
}
