import { useQuery } from '@tanstack/react-query';
import type { CompleteQuery, CompleteRow } from '#/data/autoCompleteSources';
import { isRecord } from '#/utils/isRecord';

/** Answers rows, or a record that holds them. */
export type FetchCompletions = (query: CompleteQuery) => unknown;

interface Completion {
  fetchDataApi: FetchCompletions;
  formKey?: string;
  where: string;
  extra: string;
  term: string;
  open: boolean;
  cache: boolean;
}

/** The rows for a term; fetched only while the panel is open, and shared by fields of one key. */
export function useCompletionRows({ fetchDataApi, formKey, where, extra, term, open, cache }: Completion) {
  const { data, isLoading, isFetching, error } = useQuery({
    queryKey: ['autocomplete', where, formKey, term],
    queryFn: () => fetchRows(fetchDataApi, { term, where, extra }),
    enabled: open,
    staleTime: cache ? 30_000 : 0,
    gcTime: 300_000,
    retry: 1,
  });
  return { rows: data ?? [], isLoading: isLoading || isFetching, error };
}

export async function fetchRows(
  fetchDataApi: FetchCompletions,
  query: CompleteQuery,
): Promise<CompleteRow[]> {
  try {
    return rowsOf(await fetchDataApi(query));
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    // Servers answer a search without matches with a broken envelope.
    if (!/status|null/.test(message)) throw error;
    console.warn('AutoComplete API response error (treated as no data):', message);
    return [];
  }
}

export function rowsOf(answer: unknown): CompleteRow[] {
  if (Array.isArray(answer)) return answer;
  if (!isRecord(answer) && !(answer instanceof Error)) return [];
  const record = answer as Record<string, unknown>;
  return [record.data, record.list, record.results].find(Array.isArray) ?? [];
}
