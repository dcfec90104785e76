import { trimmedText } from '#/utils/textOf';

/** Readers and servers write a tag's code in either case. */
export function normalizedEpc(epc: unknown): string {
  return trimmedText(epc).toUpperCase();
}
