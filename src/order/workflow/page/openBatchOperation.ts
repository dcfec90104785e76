/*
 * Opens the screen for many lines with the lines as they are at that moment, and keeps that list.
 * The rows that come back are set against both the kept list and the lines of the newest draft,
 * and the outcome goes out as one draft change with the order's summary rebuilt.
 */
import type { SqlRunner } from '#/order/lines/currencies';
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import type { OrderSelectedProductsPermission } from '#/order/selected-list/selectedProductsPermission';
import type { AppNavigation } from '#/ui/ScreenProps';
import { applyBatchProducts, batchProductsOf } from './batchOperation';
import type { OrderPageEditing } from './orderPageEdits';
import type { LookUpClientTypePrices } from './useClientTypePrices';

interface Options {
  permission: OrderSelectedProductsPermission;
  warehousePermission: boolean;
  lookUpClientTypePrices: LookUpClientTypePrices;
}

/** Hands the order's lines to the screen that changes many at once, and takes them back. */
export function openBatchOperation(
  page: OrderPageEditing,
  navigation: AppNavigation,
  executeSql: SqlRunner,
  { permission, warehousePermission, lookUpClientTypePrices }: Options,
): void {
  const { orderType } = page.config;
  const { items: handedOut, document } = page.getDraft();
  // Only these two order types can ask for a price lookup; in others `prices` stays undefined and
  // `finish` has nothing to wait for.
  const comparesPrices =
    permission.showComparePrice === true && (orderType === 'sales-order' || orderType === 'return-order');

  // An abort is heeded before and after the lookup; past that the change goes through.
  async function finish(rows: readonly unknown[], signal?: AbortSignal): Promise<void> {
    if (signal?.aborted) return;
    const prices = comparesPrices ? await lookUpClientTypePrices(page.getDraft().items) : undefined;
    if (signal?.aborted) return;
    // Read again after the wait, since the order may have changed while prices were looked up.
    const draft = page.getDraft();
    const { lines, removed } = applyBatchProducts(
      rows as readonly BatchProduct[],
      handedOut,
      draft.items,
      prices,
    );
    if (removed.length > 0) page.entry.get()?.clearCartOrderItems(removed);
    // Built from the draft that still holds the removed lines.
    const extra =
      removed.length > 0
        ? page.buildDeleteSelectedItemsPatch?.(removed, draft, { reason: 'delete' })
        : undefined;
    page.onDraftChange(buildOrderSummaryPatch(page.config, lines, draft, extra));
  }

  navigation.push('BatchOperationRN', {
    getProducts: () => batchProductsOf(handedOut, orderType, executeSql),
    pricePermission: permission.price,
    discountPermission: permission.discount,
    warehousePermission,
    saleOrderId: document.meta.id,
    onFinish: finish,
  });
}
