import { useEffect, useEffectEvent, useState } from 'react';
import { latestOnly } from '#/utils/latestOnly';

/** Fills a form from the server, anew once the content of `query` is another. */
export function useRecordLoad(query: readonly unknown[], fill: (isCurrent: () => boolean) => Promise<void>) {
  const [isLoading, setLoading] = useState(true);
  const [error, setError] = useState<string>();
  const [latest] = useState(latestOnly);

  const load = useEffectEvent(async () => {
    const isCurrent = latest.next();
    setLoading(true);
    setError(undefined);
    try {
      await fill(isCurrent);
    } catch (failure) {
      if (isCurrent()) setError((failure instanceof Error && failure.message) || 'load failed');
    }
    if (isCurrent()) setLoading(false);
  });
  const key = JSON.stringify(query);
  useEffect(() => {
    void load();
    return latest.cancel;
  }, [key, latest]);

  return { isLoading, error };
}
