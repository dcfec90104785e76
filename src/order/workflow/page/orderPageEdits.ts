import type { OrderProductEntryControls } from '#/order/cart-views/OrderProductEntryController';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { collectOrderItemChanges } from '#/order/lines/orderItemChanges';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import { orderItemCartRowIdentity } from '#/order/lines/skuRows';
import type { ReturnAvailability } from '#/order/selected-list/selectedProductsModel';
import type { OrderPageSettings } from '../OrderPageSettings';
import type { Holder } from './holder';

/** What the page's parts change an order with. The same object from edit to edit. */
export interface OrderPageEditing {
  config: OrderWorkflowConfig;
  /** The newest draft, also before it is drawn. */
  getDraft(): OrderDraft;
  onDraftChange: ChangeDraft;
  buildDeleteSelectedItemsPatch: OrderPageSettings['buildDeleteSelectedItemsPatch'];
  /** Empty while the product entry isn't there. */
  entry: Holder<OrderProductEntryControls>;
}

/** Lines that stay the same objects count as unchanged; without any change nothing is sent. */
export function changeOrderLines(page: OrderPageEditing, lines: readonly OrderItem[]): void {
  const draft = page.getDraft();
  const itemChanges = collectOrderItemChanges(draft.items, lines);
  if (itemChanges.changed.size === 0) return;
  page.onDraftChange(buildOrderSummaryPatch(page.config, lines, draft), { itemChanges });
}

export function deleteOrderLines(page: OrderPageEditing, pressed: readonly OrderItem[]): void {
  const draft = page.getDraft();
  const keys = new Set(pressed.map(orderItemKey));
  // As they are now: tags may have been read since the press.
  const deleted = draft.items.filter(line => keys.has(orderItemKey(line)));
  if (deleted.length === 0) return;
  const remaining = draft.items.filter(line => !keys.has(orderItemKey(line)));
  page.entry.get()?.clearCartOrderItems(deleted);
  const extra = page.buildDeleteSelectedItemsPatch?.(deleted, draft, { reason: 'delete' });
  page.onDraftChange(buildOrderSummaryPatch(page.config, remaining, draft, extra));
}

export function clearOrderLines(page: OrderPageEditing): void {
  const draft = page.getDraft();
  page.entry.get()?.clearCart();
  const extra = page.buildDeleteSelectedItemsPatch?.(draft.items, draft, { reason: 'clear' });
  page.onDraftChange(buildOrderSummaryPatch(page.config, [], draft, { discountAmount: 0, ...extra }));
}

/** What the product cart changes: the order type has its say where lines leave. */
export function changeFromProductEntry(page: OrderPageEditing): ChangeDraft {
  return (patch, options) => {
    const { items } = patch;
    const draft = page.getDraft();
    const kept = new Set(items?.map(orderItemCartRowIdentity));
    const removed = items ? draft.items.filter(line => !kept.has(orderItemCartRowIdentity(line))) : [];
    const extra =
      removed.length > 0 && page.buildDeleteSelectedItemsPatch?.(removed, draft, { reason: 'delete' });
    page.onDraftChange({ ...patch, ...extra }, options);
  };
}

/** Whether returned goods may be sold again. In orders that aren't returns only their returned lines say so. */
export function setReturnAvailability(
  page: OrderPageEditing,
  pressed: readonly OrderItem[],
  availability: ReturnAvailability,
): void {
  const draft = page.getDraft();
  const isReturnOrder = page.config.orderType === 'return-order';
  const keys = new Set(pressed.map(orderItemKey));
  const lines = draft.items.map(line => {
    if (!keys.has(orderItemKey(line)) || (!isReturnOrder && line.quantity >= 0)) return line;
    const { isUse: _former, ...rest } = line;
    return { ...rest, is_use: availability };
  });
  page.onDraftChange(buildOrderSummaryPatch(page.config, lines, draft));
}
