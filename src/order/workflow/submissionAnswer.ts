import { SESSION_EXPIRED } from '#/network/envelope';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { OrderSubmissionRejectedError } from '#/order/draft/orderSubmissionErrors';
import { firstTextValue } from '#/order/lines/orderTexts';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { resolveNextOrderLockVersion } from './orderSubmissionTokens';

/** The server didn't take this request, but may hold the order from an earlier one. */
const UNDECIDED = [1101, SESSION_EXPIRED];

/** Fails with the message, as a refusal only where the server itself has refused. */
export function assertSubmissionAccepted(answer: unknown, messageOf: (answer: unknown) => string): void {
  const status = isRecord(answer) ? answer.status : undefined;
  // An error stands for a missing answer, also where it carries a status of the transfer.
  const isAnswered = status != null && !(answer instanceof Error);
  if (isAnswered && status === 1) return;
  throw isAnswered && !UNDECIDED.includes(Number(status))
    ? new OrderSubmissionRejectedError(messageOf(answer))
    : new Error(messageOf(answer));
}

/** Id, number and version that the server gave to the order, wherever in the answer they stand. */
export function savedOrderPatch(
  { document, orderNo }: OrderDraft,
  answer: unknown,
  { operation, idName, numberName }: { operation: 'insert' | 'update'; idName: string; numberName: string },
): Pick<OrderDraft, 'document' | 'orderNo'> {
  const { rs, data } = isRecord(answer) ? answer : {};
  const places = [rs, isRecord(data) ? data.rs : undefined, data, answer].filter(isRecord);
  const told = (...names: string[]) =>
    firstTextValue(...places.flatMap(place => names.map(name => place[name])));
  const id = told(idName, 'id', 'order_id') || trimmedText(document.meta.id);
  const lockVersion = resolveNextOrderLockVersion(document.meta.lockVersion, told('lock_version'), operation);
  return {
    document: { ...document, meta: { ...document.meta, id, lockVersion } },
    orderNo: told(numberName, 'order_no') || orderNo,
  };
}
