import { useState } from 'react';
import { usePages } from '#/data/usePages';
import type { RemotePage, RemotePageRequest } from './userServices';

/** A list with its count, which the server hands over page by page. It is empty while it loads anew. */
export function useRemotePagedList<Row extends { id: string | number }>(
  fetchPage: (request: RemotePageRequest) => Promise<RemotePage<Row>>,
  dependencies: readonly unknown[] = [],
  pageSize = 20,
) {
  const { rows, summary, isLoading, failure, hasMore, search, loadMore, remove, change } = usePages({
    query: dependencies,
    async read({ page, listRows }) {
      const { list, total, isMissing, ...answer } = await fetchPage({ nextPage: page, listRows });
      // A first page that was refused is an empty list; a further one would end a list that goes on.
      if (isMissing && page > 1) throw new Error('load failed');
      return { rows: list, hasMore: answer.hasMore, summary: Number.isFinite(total) ? total : list.length };
    },
    keyOf: ({ id }: Row) => String(id),
    pageSize,
  });
  const [hasInitialized, setInitialized] = useState(false);
  if (!isLoading && !hasInitialized) setInitialized(true);

  const isSame = (id: string | number) => (row: Row) => String(row.id) === String(id);
  return {
    items: rows,
    total: summary ?? 0,
    loading: isLoading && rows.length === 0,
    loadingMore: isLoading && rows.length > 0,
    /** A first page has come or failed once. */
    hasInitialized,
    hasMore,
    error: failure,
    refresh: search,
    loadMore,
    /** For a row that the server has deleted. */
    removeById: (id: string | number) => remove(isSame(id), (total = 0) => Math.max(0, total - 1)),
    updateById: (id: string | number, updater: (row: Row) => Row) =>
      change(row => (isSame(id)(row) ? updater(row) : row)),
  };
}

export type RemotePagedList<Row extends { id: string | number }> = ReturnType<typeof useRemotePagedList<Row>>;
