import { isRecord } from '#/utils/isRecord';
import { SESSION_EXPIRED, UPGRADE_REQUIRED } from './envelope';

/** The server didn't take this request, but may hold the record from an earlier one. */
const UNDECIDED = [1101, UPGRADE_REQUIRED, SESSION_EXPIRED];

/** Whether the server has done what it was asked, for all actions that tell it by the usual `status`. */
export function isAccepted<Answer>(answer: Answer): answer is NonNullable<Answer> & { status: 1 } {
  return isRecord(answer) && answer.status === 1;
}

/** Whether the server itself has said yes or no: a web page has no `status`, and an error's is that of the transfer. */
export function isAnswered(answer: unknown): answer is Record<string, unknown> {
  return isRecord(answer) && !(answer instanceof Error) && answer.status != null;
}

/**
 * Whether the server has told what it was asked for, where answers may lack the `status`: then the `member` tells it,
 * null where there is nothing. Errors and web pages don't have it.
 */
export function isAcceptedWith(member: string, answer: unknown): answer is Record<string, unknown> {
  if (isAnswered(answer)) return Number(answer.status) === 1;
  return isRecord(answer) && !(answer instanceof Error) && member in answer;
}

/** The server itself has said no: nothing was done, and each further try is another one. */
export function isRefused(answer: unknown): boolean {
  return isAnswered(answer) && Number(answer.status) !== 1 && !UNDECIDED.includes(Number(answer.status));
}

/** Something else has answered, such as the web page of a network's login. Of all other failures the client tells. */
export function isUnreadable(answer: unknown): boolean {
  return answer != null && !(answer instanceof Error) && !isAnswered(answer);
}

/** What to tell the user of a refusal, or of the error that stands for a missing answer. */
export function failureText(answer: unknown, fallback: string): string {
  const { info, message } = isRecord(answer) ? answer : {};
  return messageText(info) || messageText(message) || fallback;
}

/** Some actions answer a list of messages, empty when there is none. A record or blanks tell a person nothing. */
export function messageText(message: unknown): string {
  if (Array.isArray(message)) return message.map(messageText).filter(Boolean).join(',');
  const text = message == null || typeof message === 'object' ? '' : String(message);
  return text.trim() === '' ? '' : text;
}

/** The server has met this token before: nothing was stored again, and the answer is that of the first time. */
export function isOrderSubmissionRepeat(answer: unknown): boolean {
  const { rs, data } = isRecord(answer) ? answer : {};
  return [answer, rs, data, isRecord(data) ? data.rs : undefined].some(
    place => isRecord(place) && [true, 1, '1'].includes(place.is_request_repeat as never),
  );
}

/** For actions whose servers may write the status as a text. */
export function withNumericStatus<Answer>(answer: Answer): Answer {
  return isAnswered(answer) ? { ...answer, status: Number(answer.status) } : answer;
}
