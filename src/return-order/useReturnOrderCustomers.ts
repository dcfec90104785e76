import { useEffect, useEffectEvent, useState } from 'react';
import { createAppBridgeSql } from '#/bridge/appChannels';
import { latestOnly } from '#/utils/latestOnly';
import { type ReturnOrderCustomer, searchReturnOrderCustomers } from './searchReturnOrderCustomers';

const PAGE_SIZE = 160;
const SEARCH_PAUSE = 220;

interface Found {
  customers: readonly ReturnOrderCustomer[];
  hasMore: boolean;
  isLoading: boolean;
  hasFailed: boolean;
}

const nothingYet: Found = { customers: [], hasMore: false, isLoading: true, hasFailed: false };

/** The customers for a keyword, page by page; all of them for an empty one. */
export function useReturnOrderCustomers(keyword: string) {
  const [latest] = useState(latestOnly);
  const [found, setFound] = useState(nothingYet);

  async function read(offset: number): Promise<void> {
    const isCurrent = latest.next();
    setFound(now => (offset === 0 ? nothingYet : { ...now, isLoading: true }));
    try {
      const { executeSql } = createAppBridgeSql();
      const page = await searchReturnOrderCustomers(executeSql, keyword, { limit: PAGE_SIZE, offset });
      if (!isCurrent()) return;
      setFound(({ customers }) => {
        const known = new Set(customers.map(({ id }) => id));
        const added = page.customers.filter(({ id }) => !known.has(id));
        return {
          ...nothingYet,
          customers: [...customers, ...added],
          hasMore: page.hasMore,
          isLoading: false,
        };
      });
    } catch (error) {
      console.warn('[ReturnOrderCustomerPicker] search failed:', error);
      if (isCurrent()) setFound({ ...nothingYet, isLoading: false, hasFailed: true });
    }
  }

  const searchAnew = useEffectEvent(() => read(0));
  useEffect(() => {
    const pause = setTimeout(searchAnew, SEARCH_PAUSE);
    return () => {
      clearTimeout(pause);
      latest.cancel();
    };
  }, [keyword, latest]);

  return {
    ...found,
    loadMore() {
      if (found.hasMore && !found.isLoading) void read(found.customers.length);
    },
  };
}
