import { isRecord } from '#/utils/isRecord';

/**
 * Whether the user's rights (`purview` of the configuration) allow this with a kind of record; "all" grants every
 * verb. The customer screens know no "all": they ask `hasVerb`.
 */
export function hasRight(purview: unknown, object: string, verb: string): boolean {
  const verbs = isRecord(purview) ? purview[object] : undefined;
  return verbs === 'all' || (Array.isArray(verbs) && verbs.includes(verb));
}
