/*
 * Sends a return order to the server and gives back what the save changes in the draft. The
 * payload is built first, the answer is then checked for a refusal, and only an accepted one is
 * turned into the patch. The last check compares that patch with what was sent before the caller
 * gets it. The helpers below turn a refusal into readable text.
 */
import { httpClient } from '#/network/HttpClient';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { assertOrderSavedAsSent } from '#/order/workflow/orderSubmissionTokens';
import { assertSubmissionAccepted, savedOrderPatch } from '#/order/workflow/submissionAnswer';
import { htmlToDisplayText } from '#/utils/htmlText';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { buildReturnOrderSubmitPayload, returnOrderTags } from './returnOrderSubmitPayload';

/** What a save changes in the draft. */
export type ReturnOrderSavedPatch = Pick<
  OrderDraft,
  'document' | 'orderNo' | 'rfidOriginalEpcs' | 'rfidCurrentEpcs'
>;

export async function submitReturnOrder(
  draft: OrderDraft,
  submission: OrderSubmissionContext,
  mode: OrderMode,
): Promise<ReturnOrderSavedPatch> {
  const operation = mode === 'edit' ? 'update' : 'insert';
  // Throws for an order without products, before any request goes out.
  const payload = buildReturnOrderSubmitPayload(draft, submission, mode);
  const answer: unknown = await httpClient.post(`/ReturnSaleOrder/${operation}`, payload, {
    usePostHeader: true,
    showToast: false,
    showLoading: true,
    loadingMessage: t('Loading'),
  });
  assertSubmissionAccepted(answer, refusalText);
  const tags = returnOrderTags(draft);
  // The tags that were sent become both the original and the current ones, so the draft shows no
  // tag changes right after a save.
  const saved = {
    ...savedOrderPatch(draft, answer, {
      operation,
      idName: 'return_sale_order_id',
      numberName: 'return_sale_order_no',
    }),
    rfidOriginalEpcs: tags,
    rfidCurrentEpcs: tags,
  };
  // Comes last because it needs the finished patch; if it throws, the caller gets no patch.
  assertOrderSavedAsSent(submission, draft, answer, saved);
  return saved;
}

/** The server may refuse several things at once, each with what it is about; some texts are pieces of a web page. */
function refusalText(answer: unknown): string {
  // An answer that isn't a record has neither field and ends at the general text.
  const { info, message } = isRecord(answer) ? answer : {};
  return displayText(info) || displayText(message) || t('request_failed');
}

/**
 * A single text is decoded and trimmed, and a bare record gives nothing. In a list, a record with
 * the name "Price" and the value "&lt;5" becomes "Price:<5", and each entry that yields text gets
 * its own line.
 */
function displayText(text: unknown): string {
  if (!Array.isArray(text)) return isRecord(text) ? '' : htmlToDisplayText(textOf(text)).trim();
  return text
    .map(entry => {
      if (typeof entry === 'string') return displayText(entry);
      return isRecord(entry) ? `${displayText(entry.name)}:${displayText(entry.value)}` : '';
    })
    .filter(line => line !== '')
    .join('\n');
}
