/*
 * Joins settings, filters and loaded rows for either kind of list. The settings are read first, as
 * their state key goes into the request of production orders and into the reading of rows. Filter
 * changes and resets reach the loading through its second argument.
 */
import { useNativeEvent } from '#/bridge/useNativeEvent';
import { useAppStore } from '#/store/useAppStore';
import { textOf } from '#/utils/textOf';
import type { ProductionListParams } from '../yarn/productionRoutes';
import { buildProductionOrderInitFilter, buildYarnInitFilter } from './productionListFilters';
import { readProductionListSettings } from './productionListSettings';
import { useListFilters } from './useListFilters';
import { useProductionList } from './useProductionList';

/** What both lists of production orders work with. */
export function useOrderList(isYarn: boolean, seeds?: ProductionListParams) {
  const settings = readProductionListSettings(useAppStore(state => state.fixConfiguration));
  const search = useListFilters(isYarn, seeds);
  const { stateKey } = settings;
  const { list, listView } = useProductionList(
    { isYarn, stateKey },
    {
      parameters: isYarn
        ? buildYarnInitFilter(search.filters)
        : buildProductionOrderInitFilter(search.filters, stateKey),
      resets: search.resets,
    },
  );
  useNativeEvent('NativeNotPrintCountFinish', notice => {
    console.log('收到原生通知：收到打印成功通知', notice);
    // Sets the count instead of adding to it, as anything above 0 means printed: a 3 becomes 1
    // here too.
    list.changeOrder(textOf(notice.orderID), order => ({ ...order, printing_times: 1 }));
  });
  return { isYarn, settings, search, list, listView };
}

export type OrderListControl = ReturnType<typeof useOrderList>;
