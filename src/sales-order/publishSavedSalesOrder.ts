/*
 * Announces a saved sales order to the rest of the app through events. The notice about the order
 * itself comes first, and the one about the document it was made from follows once the first has
 * been awaited.
 */
import { AppEvent } from '#/bridge/AppEvent';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { trimmedText } from '#/utils/textOf';
import type { SalesOrderSavedPatch } from './submitSalesOrder';

/** Tells the other pages of a saved order, one after the other: lists read anew at each notice. */
export async function publishSavedSalesOrder(
  mode: OrderMode,
  draft: OrderDraft,
  saved: SalesOrderSavedPatch,
): Promise<void> {
  // The id from the save comes first, as the draft of a new order may have none yet. If both are
  // blank, this notice is skipped, but the source is still told.
  const id = trimmedText(saved.document.meta.id) || trimmedText(draft.document.meta.id);
  if (id !== '') {
    const action = mode === 'create' ? 'created' : 'updated';
    await AppEvent.publish({
      name: 'sales-order.changed',
      payload: { id, action, summary: summaryOf(draft, saved) },
    });
  }
  await publishSourceOfSalesOrder(draft);
}

/** The pre-order or production order that a sales order was made from has changed with it. */
export async function publishSourceOfSalesOrder({ document }: OrderDraft): Promise<void> {
  const { sourceOrderType, relationId } = document.modules.sales ?? {};
  const id = trimmedText(relationId);
  if (id === '') return;
  const payload = { id, action: 'updated' } as const;
  const type = trimmedText(sourceOrderType);
  // At most one of the two types matches; with any other, no notice goes out.
  if (type === '7') await AppEvent.publish({ name: 'pre-order.changed', payload });
  if (type === '8') await AppEvent.publish({ name: 'production-order.changed', payload });
}

function summaryOf(draft: OrderDraft, saved: SalesOrderSavedPatch): object {
  const { customerName, remark, items, unreceivedAmount, taxOwedAmount, taxAmount, currencySymbol } = draft;
  // A quantity that is not a number counts as 0, so 3, "x" and 2 make 5. A payable amount of 0 is
  // kept; productAmount steps in only for null or undefined.
  return {
    customerName,
    orderNo: trimmedText(saved.orderNo) || trimmedText(draft.orderNo),
    remark,
    quantity: sumOrderQuantities(items.map(({ quantity }) => Number(quantity) || 0)),
    amount: draft.actualPayableAmount ?? draft.productAmount,
    unreceivedAmount,
    taxOwedAmount,
    taxAmount,
    currencySymbol,
  };
}
