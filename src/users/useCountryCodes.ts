import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { latestOnly } from '#/utils/latestOnly';
import type { CountryCodeRow } from './userServices';

const TYPING_PAUSE = 180;

interface Settings {
  visible: boolean;
  search: string;
  fetchCountries: (term: string) => Promise<CountryCodeRow[]>;
  /** The whole list is asked for once; the popup filters it. */
  loadsOnce: boolean;
}

export function useCountryCodes({ visible, search, fetchCountries, loadsOnce }: Settings) {
  const [countries, setCountries] = useState<CountryCodeRow[]>([]);
  const [isLoading, setLoading] = useState(false);
  const [error, setError] = useState<Error>();
  const [latest] = useState(latestOnly);
  const whole = useRef<'none' | 'loading' | 'loaded'>('none');

  async function load(term: string): Promise<void> {
    const isCurrent = latest.next();
    if (loadsOnce) whole.current = 'loading';
    setLoading(true);
    setError(undefined);
    try {
      const answer = await fetchCountries(term);
      if (!isCurrent()) return;
      setCountries(answer);
      if (loadsOnce) whole.current = 'loaded';
    } catch (failure) {
      if (!isCurrent()) return;
      setError(failure instanceof Error ? failure : new Error('load failed'));
      if (loadsOnce) whole.current = 'none';
    }
    setLoading(false);
  }

  const begin = useEffectEvent(() => {
    if (!loadsOnce) void load(search);
    else if (whole.current === 'none') void load('');
  });
  useEffect(() => {
    if (!visible) return;
    if (loadsOnce || search === '') {
      begin();
      return;
    }
    const timer = setTimeout(() => begin(), TYPING_PAUSE);
    return () => clearTimeout(timer);
  }, [visible, search, loadsOnce]);
  useEffect(() => latest.cancel, [latest]);

  return { countries, isLoading, error, retry: () => void load(loadsOnce ? '' : search) };
}
