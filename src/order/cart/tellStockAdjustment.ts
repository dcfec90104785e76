/*
 * Shows a pending stock notice as a toast for two seconds and clears it, so that a later call
 * finds none and stays silent.
 */
import { showToast } from '#/store/showToast';
import type { OrderProductCart } from './OrderProductCart';

/** Told once, by whoever shows the quantities that were cut. */
export function tellStockAdjustment({
  stockAdjustmentNotice: notice,
  clearStockAdjustmentNotice,
}: Pick<OrderProductCart, 'stockAdjustmentNotice' | 'clearStockAdjustmentNotice'>): void {
  if (!notice) return;
  const key = notice.isManySizeInfo ? 'auto_fill_size_storage' : 'automatically_adjusted_to_maximum_stock';
  showToast(t(key), 2000);
  clearStockAdjustmentNotice();
}
