import { QueryClient } from '@tanstack/react-query';
import { useAppStore } from '#/store/useAppStore';

/** Lists fetched from the server, shared by every root of the process. */
export const serverDataCache = new QueryClient({
  defaultOptions: { queries: { retry: 1, staleTime: 30_000, gcTime: 300_000 } },
});

// What one session has fetched must not be seen by the next: another account has other rights.
useAppStore.subscribe((state, previous) => {
  if (state.settings.baseQuery?.session_id === previous.settings.baseQuery?.session_id) return;
  serverDataCache.getMutationCache().clear();
  void serverDataCache.resetQueries();
});
