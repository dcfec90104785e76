/*
 * Looks up currencies by id and keeps the last result, which also stays when a later lookup fails
 * or no usable id is left.
 */
import { useEffect, useState } from 'react';
import { fetchInstockCurrenciesByIds, type InstockLookupOption } from '#/instock-lookups/instockLookups';
import { isUsableCurrencyId } from '#/order/lines/currencies';

/** The currencies with these ids, as far as the phone's database knows them. */
export function useCurrencies(ids: readonly string[]): readonly InstockLookupOption[] {
  const [known, setKnown] = useState<readonly InstockLookupOption[]>([]);
  // Joined to a text, so that a new array with the same ids doesn't start the lookup again.
  const wanted = [...new Set(ids)].filter(isUsableCurrencyId).join();
  useEffect(() => {
    if (wanted === '') return;
    let isWanted = true;
    fetchInstockCurrenciesByIds(wanted.split(',')).then(
      found => isWanted && setKnown(found),
      error => console.error('[NewInstock] fetch currencies failed:', error),
    );
    return () => {
      isWanted = false;
    };
  }, [wanted]);
  return known;
}
