import { createAppBridgeSql } from '#/bridge/appChannels';
import { usePages } from '#/data/usePages';
import { searchReturnOrderCustomers } from './searchReturnOrderCustomers';

const SEARCH_PAUSE = 220;

/** The customers for a keyword, page by page; all of them for an empty one. */
export function useReturnOrderCustomers(keyword: string) {
  return usePages({
    query: keyword,
    pause: SEARCH_PAUSE,
    pageSize: 160,
    async read({ query, page, listRows }) {
      const { executeSql } = createAppBridgeSql();
      const part = { limit: listRows, offset: (page - 1) * listRows };
      const { customers, hasMore } = await searchReturnOrderCustomers(executeSql, query, part);
      return { rows: customers, hasMore };
    },
    keyOf: ({ id }) => id,
  });
}
