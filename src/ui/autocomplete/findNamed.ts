import type { CompleteRow } from '#/data/autoCompleteSources';
import { optionNamed } from './fieldRules';
import { type FetchCompletions, normalizeCompleteResult } from './useCompletionRows';

/** The option whose full name was typed in place of picking it, maybe before the list was there. */
export async function findNamed(
  name: string,
  fetchDataApi: FetchCompletions,
): Promise<CompleteRow | undefined> {
  const options = normalizeCompleteResult(await fetchDataApi({ term: name }));
  // Two may differ by their capitals alone.
  return optionNamed(name, options) ?? optionNamed(name, options, true);
}
