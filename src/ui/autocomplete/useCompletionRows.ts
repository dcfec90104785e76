import { useQuery, useQueryClient } from '@tanstack/react-query';
import type { CompleteQuery, CompleteRow } from '#/data/autoCompleteSources';
import { isRecord } from '#/utils/isRecord';

/** Answers rows, or a record that holds them. */
export type FetchCompletions = (query: CompleteQuery) => unknown;

interface Completion {
  /** Fields of one kind share what they fetched. */
  kind: 'AutoComplete' | 'PortalFastAutoComplete';
  fetchDataApi: FetchCompletions;
  formKey?: string;
  where: string;
  extra: string;
  term: string;
  open: boolean;
  cache: boolean;
  /** How long rows outlive their last field. */
  keptFor?: number;
}

const cacheNames = { AutoComplete: 'autocomplete', PortalFastAutoComplete: 'fast-autocomplete' };
export const KEPT_FOR = 300_000;
const FRESH_FOR = 30_000;

/** The rows for a term; fetched only while the panel is open, and shared by fields of one key. */
export function useCompletionRows(completion: Completion) {
  const { kind, fetchDataApi, formKey, where, extra, term, open, cache, keptFor = KEPT_FOR } = completion;
  const { data, isLoading, isFetching, error } = useQuery({
    queryKey: [cacheNames[kind], where, formKey, term],
    queryFn: () => fetchRows(kind, fetchDataApi, { term, where, extra }),
    enabled: open,
    // No rows for want of an answer say nothing about the next opening.
    staleTime: ({ state }) => (cache && !state.data?.hasFailed ? FRESH_FOR : 0),
    gcTime: keptFor,
    retry: 1,
  });
  return { rows: data?.rows, isLoading: isLoading || isFetching, error };
}

/** For whoever has brought new records to the phone: the next search finds them. */
export function useForgetCompletions(): () => void {
  const cache = useQueryClient();
  return () => {
    for (const name of Object.values(cacheNames)) void cache.invalidateQueries({ queryKey: [name] });
  };
}

interface FetchedRows {
  rows: CompleteRow[];
  hasFailed: boolean;
}

async function fetchRows(
  kind: Completion['kind'],
  fetchDataApi: FetchCompletions,
  query: CompleteQuery,
): Promise<FetchedRows> {
  try {
    return { rows: normalizeCompleteResult(await fetchDataApi(query)), hasFailed: false };
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    // Servers answer a search without matches with a broken envelope.
    if (!/status|null/.test(message)) throw error;
    console.warn(`${kind} API response error (treated as no data):`, message);
    return { rows: [], hasFailed: true };
  }
}

export function normalizeCompleteResult(answer: unknown): CompleteRow[] {
  if (Array.isArray(answer)) return answer;
  if (!isRecord(answer) && !(answer instanceof Error)) return [];
  const record = answer as Record<string, unknown>;
  return [record.data, record.list, record.results].find(Array.isArray) ?? [];
}
