/*
 * Hands out the language table for the current account's locale.
 */
import { languageTable } from '../languages/languageTables';
import type { HostPart, Phone } from './Phone';

export function appLanguage({ account }: Phone): HostPart {
  return { module: { getLanguage: () => languageTable(account().locale) } };
}
