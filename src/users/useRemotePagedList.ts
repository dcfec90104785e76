import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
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

interface Progress {
  lastPage: number;
  /** Ends with everything that was asked for so far. */
  underWay?: Promise<void> | undefined;
  waitingRefresh?: Promise<void> | undefined;
  isFurtherPageAsked: boolean;
}

/** A list that the server hands over page by page, one request at a time. */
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
  const progress = useRef<Progress>({ lastPage: 0, isFurtherPageAsked: false });
  // A load that had to wait asks for the values of its own time.
  const latestFetch = useRef(fetchPage);
  useLayoutEffect(() => {
    latestFetch.current = fetchPage;
  });
  const change = (patch: Partial<ListState<Row>>) => setState(current => ({ ...current, ...patch }));

  const request = (nextPage: number) => pageOrFailure(latestFetch.current({ nextPage, listRows }));
  /** A first page that was refused is an empty list; a further one would end a list that goes on. */
  const requestFurther = async (nextPage: number) => {
    const page = await request(nextPage);
    return !(page instanceof Error) && page.isMissing ? new Error('load failed') : page;
  };

  /** Begins at once, or after what is under way. */
  function inTurn(load: () => Promise<void>): Promise<void> {
    const { underWay } = progress.current;
    const turn = underWay ? underWay.then(load) : load();
    progress.current.underWay = turn;
    void turn.then(() => {
      if (progress.current.underWay === turn) progress.current.underWay = undefined;
    });
    return turn;
  }

  async function loadFirst(): Promise<void> {
    // After a failed first page the list goes on with that page, not with the second.
    progress.current.lastPage = 0;
    change({ error: undefined, items: [], hasMore: true, loading: true });
    const page = await request(1);
    const done = { loading: false, hasInitialized: true };
    if (page instanceof Error) {
      change({ ...done, error: page });
      return;
    }
    progress.current.lastPage = 1;
    change({ ...done, items: page.list, total: totalOf(page), hasMore: page.hasMore });
  }

  async function loadNext(): Promise<void> {
    const nextPage = progress.current.lastPage + 1;
    change({ error: undefined, loadingMore: true });
    const page = await requestFurther(nextPage);
    if (page instanceof Error) {
      change({ loadingMore: false, error: page });
      return;
    }
    progress.current.lastPage = nextPage;
    setState(current => ({ ...withPage(current, page), loadingMore: false }));
  }

  /** The server's rows have moved up over the ends of the pages since `firstPage`. */
  async function readAgain(firstPage: number): Promise<void> {
    for (let number = Math.max(1, firstPage); number <= progress.current.lastPage; number += 1) {
      const page = await requestFurther(number);
      if (page instanceof Error) {
        // The list goes on from there.
        progress.current.lastPage = number - 1;
        return;
      }
      setState(current => ({
        ...withPage(current, page),
        total: Number.isFinite(page.total) ? page.total : current.total,
      }));
    }
  }

  function refresh(): Promise<void> {
    const { current } = progress;
    if (!current.underWay) return inTurn(loadFirst);
    if (!current.waitingRefresh) {
      current.waitingRefresh = inTurn(() => {
        current.waitingRefresh = undefined;
        return loadFirst();
      });
    }
    return current.waitingRefresh;
  }

  const key = JSON.stringify(dependencies);
  const reload = useEffectEvent(() => void refresh());
  useEffect(() => reload(), [key, listRows]);

  const isSame = (id: string | number) => (row: Row) => String(row.id) === String(id);
  return {
    ...state,
    refresh,
    async loadMore(): Promise<void> {
      if (!state.hasMore || state.loading || progress.current.isFurtherPageAsked) return;
      progress.current.isFurtherPageAsked = true;
      await inTurn(loadNext);
      progress.current.isFurtherPageAsked = false;
    },
    /** For a row that the server has deleted. */
    removeById(id: string | number): void {
      const withoutRow = (rows: Row[]) => rows.filter(row => !isSame(id)(row));
      setState(current => ({
        ...current,
        items: withoutRow(current.items),
        total: Math.max(0, current.total - 1),
      }));
      const { lastPage } = progress.current;
      void inTurn(() => {
        // A page that was under way may have brought it back.
        setState(current => ({ ...current, items: withoutRow(current.items) }));
        return readAgain(lastPage);
      });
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

async function pageOrFailure<Row>(answer: Promise<RemotePage<Row>>): Promise<RemotePage<Row> | Error> {
  try {
    return await answer;
  } catch (failure) {
    return failure instanceof Error ? failure : new Error('load failed');
  }
}

function totalOf({ total, list }: RemotePage<unknown>): number {
  return Number.isFinite(total) ? total : list.length;
}

function withPage<Row extends { id: string | number }>(
  state: ListState<Row>,
  page: RemotePage<Row>,
): ListState<Row> {
  const listed = new Set(state.items.map(({ id }) => String(id)));
  return {
    ...state,
    items: [...state.items, ...page.list.filter(({ id }) => !listed.has(String(id)))],
    total: totalOf(page),
    hasMore: page.hasMore,
  };
}
