/** 1 and true, also as texts. Other numbers don't set a flag: many columns say no with a 2. */
export function isFlagSet(value: unknown): boolean {
  return ['1', 'true'].includes(String(value));
}
