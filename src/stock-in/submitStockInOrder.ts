import { AppStockInOrder } from '#/bridge/AppStockInOrder';
import { copySavedOrder } from '#/data/copySavedOrder';
import { failureText } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode, OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmissionContext, OrderSubmitArgs } from '#/order/draft/orderSubmission';
import { tellOpener } from '#/order/saved/tellOpener';
import { assertOrderSavedAsSent } from '#/order/workflow/orderSubmissionTokens';
import { assertSubmissionAccepted, savedOrderPatch } from '#/order/workflow/submissionAnswer';
import { withLoadingToast } from '#/store/withLoadingToast';
import { endsWithin } from '#/utils/endsWithin';
import { stockInListUpdateSummary } from './stockInListUpdateSummary';
import { assertStockInItemsReadyForSubmit, buildStockInOrderSubmitPayload } from './stockInSubmitPayload';

/** What a save changes in the draft. */
type StockInSavedPatch = Pick<OrderDraft, 'document' | 'orderNo'>;

/** Large orders take the server minutes. */
const TIMEOUT = 200_000;

/** For each piece of news that the host gets of a saved order. */
const NEWS_PATIENCE = 3000;

/** The ids of new orders of which the host hasn't heard: their first save may have ended before. */
const unheardOrders = new Set<string>();

/**
 * Saves the order, then brings the phone and the host up to date. Until both is done nothing can be touched: goods in an
 * open cart would be lost when the page shows the saved order.
 */
export function saveStockInOrder(order: OrderSubmitArgs): Promise<StockInSavedPatch> {
  return withLoadingToast(saveAndSync(order));
}

async function saveAndSync({
  mode,
  draft,
  routeParams,
  submission,
  onSaved,
}: OrderSubmitArgs): Promise<StockInSavedPatch> {
  const saved = await submitStockInOrder(draft, submission, routeParams, mode);
  const { id: orderId } = saved.document.meta;

  async function syncSavedOrder(): Promise<void> {
    await copySavedOrder();
    await endsWithin(NEWS_PATIENCE, AppStockInOrder.syncEpcRelation());
    if (!orderId) return;
    const told = AppStockInOrder.notifyChanged(
      unheardOrders.delete(orderId)
        ? { action: 'created', orderId }
        : { action: 'updated', orderId, summary: stockInListUpdateSummary(draft) },
    );
    await endsWithin(NEWS_PATIENCE, told);
  }

  try {
    // While nobody knows the order's id, a retry has to ask for it with the same token.
    if (orderId) await onSaved(saved, syncSavedOrder);
    await syncSavedOrder();
  } finally {
    // Not before: a list that can't be read takes "Loading" away.
    void tellOpener(routeParams.onRefresh);
  }
  return saved;
}

export async function submitStockInOrder(
  draft: OrderDraft,
  submission: OrderSubmissionContext,
  routeParams: OrderRouteParams = {},
  mode: OrderMode = 'create',
): Promise<StockInSavedPatch> {
  const operation = mode === 'edit' ? 'update' : 'insert';
  const answer = await postStockIn(`/Instock/${operation}`, draft, submission, routeParams, mode);
  const saved = savedOrderPatch(draft, answer, {
    operation,
    idName: 'instock_id',
    numberName: 'instock_no',
  });
  const { id } = saved.document.meta;
  if (id && operation === 'insert') unheardOrders.add(id);
  assertOrderSavedAsSent(submission, draft, answer, saved);
  return saved;
}

/** Fails with the reason when the order can't be sent, or the server refuses it. Shows no progress by itself. */
export async function postStockIn(
  path: string,
  draft: OrderDraft,
  submission: OrderSubmissionContext,
  routeParams: OrderRouteParams,
  mode: OrderMode,
): Promise<unknown> {
  if (draft.items.length === 0) throw new Error(t('Please add product first'));
  assertStockInItemsReadyForSubmit(draft.items);
  const payload = buildStockInOrderSubmitPayload(draft, submission, routeParams, mode);
  const answer: unknown = await httpClient.post(path, payload, {
    useJson: true,
    showToast: false,
    timeout: TIMEOUT,
  });
  assertSubmissionAccepted(answer, refused => failureText(refused, t('request_failed')));
  return answer;
}
