import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { useSameFunction } from '#/utils/useSameFunction';
import { createPages, type PagesSettings } from './createPages';

interface Settings<Query, Row, Summary> extends PagesSettings<Query, Row, Summary> {
  /** What the rows depend on. Once its content is another, the list is searched anew. */
  query: Query;
  /** Milliseconds before a search, for what is being typed. */
  pause?: number;
}

/**
 * A list that comes page by page, for a `PagedList`:
 *
 *     const { rows, isLoading, failure, refresh, loadMore } = usePages({
 *       query: { keyword },
 *       read: ({ query, page, listRows, signal }) => readOrders(query, page, listRows, signal),
 *       keyOf: order => order.id,
 *     });
 */
export function usePages<Query, Row, Summary>({
  query,
  pause = 0,
  read,
  ...settings
}: Settings<Query, Row, Summary>) {
  const readNow = useSameFunction(read);
  const [{ current, subscribe, stop, ...actions }] = useState(() =>
    createPages(query, { ...settings, read: readNow }),
  );
  const state = useSyncExternalStore(subscribe, current);

  const search = useEffectEvent(() => void actions.search(query));
  const key = JSON.stringify(query);
  useEffect(() => {
    if (pause === 0) {
      search();
      return stop;
    }
    const waiting = setTimeout(search, pause);
    return () => {
      clearTimeout(waiting);
      stop();
    };
  }, [key, pause, stop]);

  return { ...state, ...actions, search: () => actions.search(query) };
}
