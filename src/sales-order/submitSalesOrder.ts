/*
 * Sends a draft to the server as an insert or update, then brings its pictures there, and returns
 * what the save changed in the draft. The answer to the post is checked first, since a refusal
 * ends everything; from then on the order counts as stored, and a failure with the pictures is
 * thrown together with the order's id so that the next attempt updates it. onSaved is told only
 * after the pictures are through and only if the id is known.
 */
import { copySavedOrder } from '#/data/copySavedOrder';
import { failureText, isOrderSubmissionRepeat } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import type { OrderAttachment } from '#/order/draft/OrderAttachment';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { OrderSubmissionPartiallySavedError } from '#/order/draft/orderSubmissionErrors';
import { salesOrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import { assertOrderSavedAsSent } from '#/order/workflow/orderSubmissionTokens';
import { assertSubmissionAccepted, savedOrderPatch } from '#/order/workflow/submissionAnswer';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { trimmedText } from '#/utils/textOf';
import { SalesOrderAttachmentSyncError, syncSalesOrderAttachmentsAfterSave } from './attachmentSync';
import { withPicturesOnServer } from './picturesOnServer';
import { buildSalesOrderSubmitCommand, savedEpcs } from './salesOrderSubmitCommand';

/** What a save changes in the draft. */
export type SalesOrderSavedPatch = Pick<
  OrderDraft,
  'document' | 'orderNo' | 'attachments' | 'rfidOriginalEpcs' | 'rfidCurrentEpcs'
>;

/** Told as soon as the server has the order with its pictures; the function does what is left to do. */
type OnSaved = (patch: SalesOrderSavedPatch, syncSavedOrder: () => Promise<void>) => Promise<void>;

export async function submitSalesOrder(
  draft: OrderDraft,
  submission: OrderSubmissionContext,
  onSaved?: OnSaved,
): Promise<SalesOrderSavedPatch> {
  // Built before the loading toast appears, so a failure here leaves no toast behind.
  const command = buildSalesOrderSubmitCommand(draft, {
    apiToken: submission.apiToken,
    documentNumberPolicy: salesOrderDocumentNumberPolicy(),
  });
  const { showLoadingToast, hideToast } = useAppStore.getState().actions;
  showLoadingToast(t('Loading'));
  let isLoadingShown = true;
  // Hides the toast once at most. Otherwise the call in finally would also take down the message
  // that the order was added.
  const hideLoading = () => {
    if (isLoadingShown) hideToast();
    isLoadingShown = false;
  };
  try {
    const answer: unknown = await httpClient.post(`/SaleOrder/${command.operation}`, command.body, {
      usePostHeader: true,
      showToast: false,
    });
    assertSubmissionAccepted(answer, refused => failureText(refused, t('request_failed')));
    const saved = savedPatch(draft, answer, command.operation);
    const patch = await withPictures(draft, submission, answer, saved);

    const syncSavedOrder = async () => {
      await copySavedOrder();
      if (!isOrderSubmissionRepeat(answer)) return;
      hideLoading();
      showToast(t('order_added'));
    };
    // While nobody knows the order's id, a retry has to ask for it with the same token.
    if (patch.document.meta.id) await onSaved?.(patch, syncSavedOrder);
    await syncSavedOrder();
    return patch;
  } finally {
    hideLoading();
  }
}

function savedPatch(
  draft: OrderDraft,
  answer: unknown,
  operation: 'insert' | 'update',
): SalesOrderSavedPatch {
  // Both lists get the same tags: after a save the current ones are the original ones.
  const epcs = savedEpcs(draft);
  return {
    ...savedOrderPatch(draft, answer, { operation, idName: 'sale_order_id', numberName: 'sale_order_no' }),
    attachments: draft.attachments,
    rfidOriginalEpcs: epcs,
    rfidCurrentEpcs: epcs,
  };
}

/** The order is on the server by now: a failure from here on must not lead to a second one. */
async function withPictures(
  draft: OrderDraft,
  submission: OrderSubmissionContext,
  answer: unknown,
  saved: SalesOrderSavedPatch,
): Promise<SalesOrderSavedPatch> {
  const id = saved.document.meta.id ?? '';
  // A repeated answer means an earlier attempt may have left pictures on the server, so even a
  // draft without an id has to be compared with what is there.
  const isNew = trimmedText(draft.document.meta.id) === '' && !isOrderSubmissionRepeat(answer);
  try {
    const pictures =
      isNew || id === '' ? draft.attachments : await withPicturesOnServer(id, draft.attachments);
    // Comes before the upload, so that a draft changed since it was first sent with this token
    // fails without sending its pictures.
    assertOrderSavedAsSent(submission, draft, answer, { ...saved, attachments: pictures });
    const attachments = await syncSalesOrderAttachmentsAfterSave(id, pictures, submission.apiToken);
    return { ...saved, attachments };
  } catch (error) {
    const message = error instanceof Error ? error.message : t('Image upload failed');
    // Without an id there is no order to update, so the error carries no patch and the retry needs
    // the same token.
    if (id === '') throw new Error(message);
    if (error instanceof OrderSubmissionPartiallySavedError) throw error;
    // The sync error knows which pictures got through; keeping its list spares them a second
    // upload.
    const attachments: readonly OrderAttachment[] =
      error instanceof SalesOrderAttachmentSyncError ? error.attachments : saved.attachments;
    throw new OrderSubmissionPartiallySavedError(message, { ...saved, attachments });
  }
}
