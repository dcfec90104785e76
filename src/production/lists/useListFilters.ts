import { useState } from 'react';
import { useDebounce } from '#/utils/useDebounce';
import type { ProductionListParams } from '../yarn/productionRoutes';
import {
  clearedFilters,
  createProductionListInitialFilters,
  type ProductionListFilters,
} from './productionListFilters';

const TYPING_PAUSE = 300;

/** What the list is asked for: search box, drawer, urgent orders and reminders. */
export function useListFilters(isYarn: boolean, seeds?: ProductionListParams) {
  const [filters, setFilters] = useState(() => createProductionListInitialFilters(isYarn, seeds));
  const [searchText, setSearchText] = useState('');
  const [resets, setResets] = useState(0);

  const change = (changes: ProductionListFilters) => setFilters(current => ({ ...current, ...changes }));
  const searchLater = useDebounce((key_value: string) => change({ key_value }), TYPING_PAUSE);
  const search = (text: string) => {
    setSearchText(text);
    searchLater(text);
  };

  return {
    filters,
    searchText,
    /** Each reset loads anew, also when nothing was filtered. */
    resets,
    change,
    search,
    confirm(values: ProductionListFilters) {
      // Also overtakes a text that is still waiting for its pause.
      search('');
      change({ ...values, key_value: '' });
    },
    reset() {
      search('');
      setFilters(clearedFilters(isYarn));
      setResets(resets + 1);
    },
  };
}
