/*
 * Reads the server's answer to a submitted order. assertSubmissionAccepted throws unless the
 * answer is accepted; savedOrderPatch then takes what the server assigned and falls back on the
 * draft's own values.
 */
import { recordOf } from '#/data/serverValues';
import { isAccepted, isAnswered, isRefused } from '#/network/answers';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { OrderSubmissionRejectedError } from '#/order/draft/orderSubmissionErrors';
import { firstTextValue } from '#/order/lines/orderTexts';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { resolveNextOrderLockVersion } from './orderSubmissionTokens';

/** Fails with the message, as a refusal only where the server itself has refused. */
export function assertSubmissionAccepted(answer: unknown, messageOf: (answer: unknown) => string): void {
  // Both must hold; whatever else came back ends in an error.
  if (isAnswered(answer) && isAccepted(answer)) return;
  throw isRefused(answer)
    ? new OrderSubmissionRejectedError(messageOf(answer))
    : new Error(messageOf(answer));
}

/** Id, number and version that the server gave to the order, wherever in the answer they stand. */
export function savedOrderPatch(
  { document, orderNo }: Pick<OrderDraft, 'document' | 'orderNo'>,
  answer: unknown,
  { operation, idName, numberName }: { operation: 'insert' | 'update'; idName: string; numberName: string },
): Pick<OrderDraft, 'document' | 'orderNo'> {
  const { rs, data, body } = recordOf(answer);
  // The order is the precedence, with the whole answer last.
  const inner = [rs, recordOf(data).rs, data, recordOf(body).rs, recordOf(body).data, body];
  const places = [...inner, answer].filter(isRecord);
  // All names are tried in one place before the next place is looked at: with id 7 in rs and
  // order_id 9 in data, 7 is taken.
  const told = (...names: string[]) =>
    firstTextValue(...places.flatMap(place => names.map(name => place[name])));
  // An answer without an id leaves the order the one it had.
  const id = told(idName, 'id', 'order_id') || trimmedText(document.meta.id);
  // The operation goes along, as the next version is worked out from the old one, the told one and
  // the kind of save.
  const lockVersion = resolveNextOrderLockVersion(document.meta.lockVersion, told('lock_version'), operation);
  return {
    document: { ...document, meta: { ...document.meta, id, lockVersion } },
    orderNo: told(numberName, 'order_no') || orderNo,
  };
}
