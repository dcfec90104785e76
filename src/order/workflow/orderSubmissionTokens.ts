import { isOrderSubmissionRepeat } from '#/network/answers';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import {
  OrderSubmissionPartiallySavedError,
  OrderSubmissionRejectedError,
  OrderSubmissionRepeatedError,
} from '#/order/draft/orderSubmissionErrors';
import { generateApiToken } from '#/utils/randomText';
import { textOf, trimmedText } from '#/utils/textOf';
import { isSameOrderToSend } from './isSameOrderDraft';

/**
 * A save whose answer got lost is sent again with the same token, and the server then stores nothing twice. Since the
 * order may have changed in between, what went out with a token is remembered with it.
 */

export function createOrderSubmissionContext(): OrderSubmissionContext {
  return { apiToken: generateApiToken() };
}

/** What is known of the token once this draft goes out with it. */
export function withSentDraft(submission: OrderSubmissionContext, draft: OrderDraft): OrderSubmissionContext {
  const { apiToken, sentDraft, sentSeveral } = submission;
  const isAnother = sentDraft !== undefined && !isSameOrderToSend(sentDraft, draft);
  return { apiToken, sentDraft: draft, ...((sentSeveral || isAnother) && { sentSeveral: true }) };
}

/**
 * To be called as soon as the server has accepted, with the patch that the answer gives. It throws when the server
 * stored an earlier version at an earlier try.
 */
export function assertOrderSavedAsSent(
  submission: OrderSubmissionContext,
  draft: OrderDraft,
  answer: unknown,
  patch: OrderDraftPatch,
): void {
  const { sentDraft, sentSeveral } = submission;
  if (!isOrderSubmissionRepeat(answer) || !sentDraft) return;
  if (!sentSeveral && isSameOrderToSend(sentDraft, draft)) return;
  // A number that the user has changed since then is not the stored one.
  const keepsNumber = draft.orderNo !== '' && (sentSeveral || sentDraft.orderNo !== draft.orderNo);
  throw new OrderSubmissionRepeatedError({
    ...(patch.document && { document: patch.document }),
    ...(patch.attachments && { attachments: patch.attachments }),
    ...(patch.orderNo !== undefined && !keepsNumber && { orderNo: patch.orderNo }),
  });
}

export function resolveNextOrderLockVersion(
  current: unknown,
  fromServer: unknown,
  operation: 'insert' | 'update',
): string {
  const told = trimmedText(fromServer);
  if (told !== '') return told;
  const held = textOf(current);
  if (operation !== 'update') return held.trim();
  const number = Number(held);
  return Number.isFinite(number) ? String(number + 1) : held;
}

/** The outcome is known, so that the next save is another one. */
export function shouldRenewOrderSubmissionAfterError(error: unknown): boolean {
  return error instanceof OrderSubmissionRejectedError || error instanceof OrderSubmissionPartiallySavedError;
}
