import { isRecord } from '#/utils/isRecord';

/**
 * Whether the user's rights (`purview` of the configuration) allow this with a kind of record: a list of verbs, a text
 * such as "update,delete", or "all". The customer screens know no "all": they ask `hasVerb`.
 */
export function hasRight(purview: unknown, object: string, verb: string): boolean {
  const granted = isRecord(purview) ? purview[object] : undefined;
  if (granted === 'all') return true;
  const verbs: unknown = typeof granted === 'string' ? granted.split(',') : granted;
  return Array.isArray(verbs) && verbs.some(entry => String(entry).trim() === verb);
}
