import { AppStockInOrder } from '#/bridge/AppStockInOrder';
import { syncDataWithServer } from '#/bridge/appChannels';
import { failureText } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode, OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmissionContext, OrderSubmitArgs } from '#/order/draft/orderSubmission';
import { tellOpener } from '#/order/saved/tellOpener';
import { assertOrderSavedAsSent } from '#/order/workflow/orderSubmissionTokens';
import { assertSubmissionAccepted, savedOrderPatch } from '#/order/workflow/submissionAnswer';
import { stockInListUpdateSummary } from './stockInListUpdateSummary';
import { assertStockInItemsReadyForSubmit, buildStockInOrderSubmitPayload } from './stockInSubmitPayload';

/** What a save changes in the draft. */
type StockInSavedPatch = Pick<OrderDraft, 'document' | 'orderNo'>;

/** Large orders take the server minutes. */
const TIMEOUT = 200_000;

/** The ids of new orders of which the host hasn't heard: their first save may have ended before. */
const unheardOrders = new Set<string>();

/** Saves the order, then brings the phone and the host up to date. */
export async function saveStockInOrder({
  mode,
  draft,
  routeParams,
  submission,
  onSaved,
}: OrderSubmitArgs): Promise<StockInSavedPatch> {
  const saved = await submitStockInOrder(draft, submission, routeParams, mode);
  const { id: orderId } = saved.document.meta;

  async function syncSavedOrder(): Promise<void> {
    await syncDataWithServer();
    await AppStockInOrder.syncEpcRelation();
    if (!orderId) return;
    await AppStockInOrder.notifyChanged(
      unheardOrders.delete(orderId)
        ? { action: 'created', orderId }
        : { action: 'updated', orderId, summary: stockInListUpdateSummary(draft) },
    );
  }

  void tellOpener(routeParams.onRefresh);
  // While nobody knows the order's id, a retry has to ask for it with the same token.
  if (orderId) await onSaved(saved, syncSavedOrder);
  await syncSavedOrder();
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

/** Fails with the reason when the order can't be sent, or the server refuses it. */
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
    showLoading: true,
    timeout: TIMEOUT,
  });
  assertSubmissionAccepted(answer, refused => failureText(refused, t('request_failed')));
  return answer;
}
