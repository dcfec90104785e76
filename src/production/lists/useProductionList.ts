import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, useState } from 'react';
import { usePages } from '#/data/usePages';
import { isAccepted } from '#/network/answers';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';
import type { ProcessFlowItem } from '../yarn/processFlow';
import {
  getProductionOrderList,
  getYarnProductionDetail,
  getYarnProductionList,
} from '../yarn/productionApi';
import { readYarnProduction, type YarnProduction } from '../yarn/yarnProduction';
import { type DrawnRow, drawnIndex } from './cardParts';
import type { ListedOrders, ProductionListItem } from './productionListItem';
import { isDateHeader, type ProductionListRow, readProductionListPage, rowKey } from './productionListPage';
import { withYarnProduction } from './withYarnProduction';

const PAGE_SIZE = 10;
/** Until the list has laid its new rows out. */
const ROWS_SETTLE = 100;
/** Of the visible height, above an order that was looked for. */
const ABOVE_LOCATED = 0.1;

interface Query {
  /** What the request carries besides its page. */
  parameters: Record<string, string>;
  /** Each new one loads anew, whatever the parameters are. */
  resets: number;
}

interface Wanted {
  orderId: string;
  productId: string;
}

/** The orders page by page, and what becomes of them here and on other screens. */
export function useProductionList({ isYarn, stateKey }: ListedOrders, query: Query) {
  const listView = useRef<FlashListRef<DrawnRow>>(null);
  const request = isYarn ? getYarnProductionList : getProductionOrderList;
  const { remove, change, refresh, reload, ...list } = usePages({
    query,
    async read({ query: { parameters }, page, listRows, signal }) {
      const answer = await request({ ...parameters, nextPage: page, listRows, signal });
      // Of all other failures the client tells, also where rows stay on the screen.
      if (!isRecord(answer)) showToast(t('get_data_failed'));
      return readProductionListPage(answer, { page, listRows }, { isYarn, stateKey });
    },
    keyOf: rowKey,
    isHeading: isDateHeader,
    pageSize: PAGE_SIZE,
  });
  const { rows, isLoading, isRefreshing } = list;

  const scrollToTop = () => listView.current?.scrollToOffset({ offset: 0, animated: false });
  const searched = JSON.stringify(query);
  useEffect(() => {
    void searched;
    scrollToTop();
  }, [searched]);

  const [wanted, setWanted] = useState<Wanted>();
  const isChanging = isLoading || isRefreshing;
  useEffect(() => {
    if (!wanted || isChanging) return undefined;
    const found = rows.findIndex(row => isOrder(row, wanted.orderId, wanted.productId));
    const scrolling = setTimeout(() => {
      const height = listView.current?.getWindowSize().height ?? 0;
      if (found >= 0) {
        const index = drawnIndex(rows, found);
        void listView.current?.scrollToIndex({ index, animated: false, viewOffset: -height * ABOVE_LOCATED });
      }
      setWanted(undefined);
    }, ROWS_SETTLE);
    return () => clearTimeout(scrolling);
  }, [wanted, isChanging, rows]);

  async function reloadList(): Promise<void> {
    await refresh();
    scrollToTop();
  }

  /** Shows an order that was changed elsewhere, or one of its products, in the midst of all that was loaded. */
  function reloadAndLocate(orderId: string, productId = ''): void {
    void reload();
    setWanted({ orderId, productId });
  }

  function removeOrder(id: string, productId?: string): void {
    remove(row => isOrder(row, id, productId));
  }

  function changeOrder(
    id: string,
    update: (order: ProductionListItem) => ProductionListItem,
    productId?: string,
  ): void {
    change(row => (isOrder(row, id, productId) ? update(row) : row));
  }

  /** What other screens tell of an order that was opened from here. */
  const callbacks = {
    onDelete: (_date: string, id: string, productId?: string) => removeOrder(id, productId),
    onComplete: (id: string, process_list: ProcessFlowItem[]) =>
      changeOrder(id, order => ({ ...order, process_list, yarn_production_state: 3 })),
    onUpdateProcessList: (id: string, record: YarnProduction) => {
      const { picPath } = useAppStore.getState().settings;
      changeOrder(id, order => withYarnProduction(order, record, picPath, t));
    },
  };

  /** A yarn production order that was changed here or on another screen. */
  async function readOrderAgain(id: string): Promise<void> {
    const answer = await getYarnProductionDetail({ id }).catch(() => undefined);
    if (isAccepted(answer) && answer.rs) callbacks.onUpdateProcessList(id, readYarnProduction(answer.rs));
  }

  const changes = {
    reload,
    reloadList,
    reloadAndLocate,
    readOrderAgain,
    removeOrder,
    changeOrder,
    callbacks,
  };
  return { listView, list: { ...list, ...changes } };
}

export type ProductionListControl = ReturnType<typeof useProductionList>['list'];

/** Without a product, all of them. The host writes ids as numbers, too. */
function isOrder(row: ProductionListRow, id: unknown, productId: unknown = ''): row is ProductionListItem {
  if (isDateHeader(row) || row.id !== String(id)) return false;
  return !productId || row.product_id === String(productId);
}
