import { isRecord } from '#/utils/isRecord';
import { trimmedTexts } from '#/utils/textOf';

/**
 * Whether the user's rights (`purview` of the configuration) allow this with a kind of record: a list of verbs, a text
 * such as "update,delete", or "all". The customer screens know no "all": they ask `hasVerb`.
 */
export function hasRight(purview: unknown, object: string, verb: string): boolean {
  const granted = isRecord(purview) ? purview[object] : undefined;
  return granted === 'all' || trimmedTexts(granted).includes(verb);
}
