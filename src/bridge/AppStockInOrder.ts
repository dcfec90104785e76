import { callAppNativeMethodWithContext } from './appChannels';
import { withTagRelations } from './tagRelations';

/** What the host's own pages show of stock-in orders. A saved order stays saved, whatever the host makes of the news. */

export interface StockInOrderChange {
  action: 'created' | 'updated' | 'deleted';
  orderId: string;
  /** Of an updated order. */
  summary?: StockInOrderSummary;
}

/** The order's row in the host's list, in texts ready to be shown. */
export interface StockInOrderSummary {
  receiptNo: string;
  orderNo: string;
  realArriveDate: string;
  /** As the user writes dates. */
  displayRealArriveDate: string;
  warehouseId: string;
  warehouseName: string;
  logisticsId: string;
  logisticsName: string;
  currencyId: string;
  currencyName: string;
  currencySymbol: string;
  remark: string;
  /** In pieces. */
  quantity: string;
  /** As entered, in cartons where those are used. */
  cartonQuantity: string;
  currencyTotals: readonly { key: string; currencySymbol: string; amount: string }[];
}

export function notifyStockInOrderChangedWithContext(
  change: StockInOrderChange,
  context?: unknown,
): Promise<unknown> {
  return callOrWarn('notifyChanged', change, '通知原生入库单变更失败', context);
}

/** The host learns anew which tags belong to which goods. */
export function syncStockInEpcRelationWithContext(context?: unknown): Promise<unknown> {
  return withTagRelations(callOrWarn('syncEpcRelation', {}, '同步 EPC 关联失败', context));
}

export const AppStockInOrder = {
  notifyChanged: (change: StockInOrderChange) => notifyStockInOrderChangedWithContext(change),
  syncEpcRelation: () => syncStockInEpcRelationWithContext(),
};

async function callOrWarn(
  method: string,
  params: object,
  failure: string,
  context: unknown,
): Promise<unknown> {
  try {
    return await callAppNativeMethodWithContext('AppStockInOrder', method, params, null, context);
  } catch (error) {
    console.warn(`[AppStockInOrder] ${failure}`, error);
    return null;
  }
}
