import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { RemotePage, RemotePageRequest } from './userServices';

interface ListState<Row> {
  items: Row[];
  total: number;
  loading: boolean;
  loadingMore: boolean;
  /** A first page has come or failed once. */
  hasInitialized: boolean;
  hasMore: boolean;
  error?: Error;
}

/** A list that the server hands over page by page. Of overlapping loads the first one counts. */
export function useRemotePagedList<Row extends { id: string | number }>(
  fetchPage: (request: RemotePageRequest) => Promise<RemotePage<Row>>,
  dependencies: readonly unknown[] = [],
  listRows = 20,
) {
  const [state, setState] = useState<ListState<Row>>({
    items: [],
    total: 0,
    loading: false,
    loadingMore: false,
    hasInitialized: false,
    hasMore: true,
  });
  const progress = useRef<{
    lastPage: number;
    isLoading: boolean;
    waiting?: (() => Promise<void>) | undefined;
  }>({
    lastPage: 0,
    isLoading: false,
  });
  const change = (patch: Partial<ListState<Row>>) => setState(current => ({ ...current, ...patch }));

  async function load(nextPage: number, isFirst: boolean): Promise<void> {
    if (progress.current.isLoading) return;
    progress.current.isLoading = true;
    // After a failed first page the list goes on with that page, not with the second.
    if (isFirst) progress.current.lastPage = 0;
    change({
      error: undefined,
      ...(isFirst ? { items: [], hasMore: true, loading: true } : { loadingMore: true }),
    });
    const result = await fetchPage({ nextPage, listRows }).catch((failure: unknown) =>
      failure instanceof Error ? failure : new Error('load failed'),
    );
    progress.current.isLoading = false;
    const done = { loading: false, loadingMore: false };
    if (result instanceof Error) {
      setState(current => ({
        ...current,
        ...done,
        error: result,
        hasInitialized: current.hasInitialized || isFirst,
      }));
    } else {
      progress.current.lastPage = nextPage;
      const { list, total, hasMore } = result;
      setState(current => ({
        ...current,
        ...done,
        items: isFirst ? list : [...current.items, ...list],
        total: Number.isFinite(total) ? total : list.length,
        hasMore,
        hasInitialized: current.hasInitialized || isFirst,
      }));
    }
    const { waiting } = progress.current;
    progress.current.waiting = undefined;
    await waiting?.();
  }

  const refresh = () => load(1, true);
  const key = JSON.stringify(dependencies);
  const reload = useEffectEvent(() => {
    // What is on its way belongs to the former values, and so does the operation that asked for it.
    if (progress.current.isLoading) progress.current.waiting = refresh;
    else void refresh();
  });
  useEffect(() => reload(), [key, listRows]);

  const isSame = (id: string | number) => (row: Row) => String(row.id) === String(id);
  return {
    ...state,
    refresh,
    async loadMore(): Promise<void> {
      if (state.hasMore && !state.loading) await load(progress.current.lastPage + 1, false);
    },
    removeById(id: string | number): void {
      setState(current => ({
        ...current,
        items: current.items.filter(row => !isSame(id)(row)),
        total: Math.max(0, current.total - 1),
      }));
    },
    updateById(id: string | number, updater: (row: Row) => Row): void {
      setState(current => ({
        ...current,
        items: current.items.map(row => (isSame(id)(row) ? updater(row) : row)),
      }));
    },
  };
}

export type RemotePagedList<Row extends { id: string | number }> = ReturnType<typeof useRemotePagedList<Row>>;
