import { isAcceptedWith, isAnswered } from '#/network/answers';
import type { ApiEnvelope } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';

/** What a save sends of a record. */
export type RecordContent = Record<string, unknown>;

export interface HeldRecord {
  id: string;
  lockVersion: unknown;
}

export interface StoredRecord extends HeldRecord {
  content: RecordContent;
}

/** What a form knows of its record on the server. */
export interface SaveProgress {
  /** Missing while the record is new. */
  held?: HeldRecord;
  /** Sent without an answer: the server may have stored it. */
  unanswered?: RecordContent;
  /** As someone else has left it meanwhile. The next save is refused; once the user knows, it is theirs to change. */
  changedByOthers?: HeldRecord;
  /** Those that were there before a new record was sent. */
  namesakes?: readonly string[];
}

export interface RecordRequests {
  insert(content: RecordContent): Promise<ApiEnvelope>;
  update(record: RecordContent): Promise<ApiEnvelope>;
  /** This and `namesakes` fail with a `FailedReadError`. */
  read(id: string): Promise<StoredRecord>;
  /** The ids of all records of this one's name. Left out where the server itself refuses a second one. */
  namesakes?(content: RecordContent): Promise<string[]>;
  /** What tells whether two contents are the same; else all of it. */
  compared?(content: RecordContent): RecordContent;
}

export class FailedReadError extends Error {
  override name = 'FailedReadError';
  /** A refusal, an error of the connection or something that can't be read. */
  constructor(readonly answer: ApiEnvelope) {
    super();
  }
}

/** The answer to a reading, which has this `member`. */
export function accepted(member: string, answer: ApiEnvelope): ApiEnvelope {
  if (!isAcceptedWith(member, answer)) throw new FailedReadError(answer);
  return answer;
}

/**
 * Saves what a form holds. After a save without an answer it first looks what the server has made of that: sent once
 * more, a new record would be stored twice, and a changed one refused as changed by someone else.
 */
export async function saveRecord(
  progress: SaveProgress,
  content: RecordContent,
  requests: RecordRequests,
): Promise<ApiEnvelope> {
  try {
    return (await findSaved(progress, content, requests)) ?? (await send(progress, content, requests));
  } catch (failure) {
    if (failure instanceof FailedReadError) return failure.answer;
    throw failure;
  }
}

async function findSaved(
  progress: SaveProgress,
  content: RecordContent,
  requests: RecordRequests,
): Promise<ApiEnvelope | undefined> {
  const { unanswered } = progress;
  if (!unanswered) return undefined;
  progress.changedByOthers = undefined;
  const stored = await findStored(progress, unanswered, requests);
  progress.unanswered = undefined;
  // What was typed since then changes the stored record.
  if (stored) progress.held = stored;
  const isSaved = stored && isSame(stored.content, content, requests);
  return isSaved ? { status: 1, rs: { id: stored.id } } : undefined;
}

/** The record as it is now, if it is what was sent. */
async function findStored(
  progress: SaveProgress,
  sent: RecordContent,
  requests: RecordRequests,
): Promise<StoredRecord | undefined> {
  const { held, namesakes = [] } = progress;
  if (held) {
    const current = await requests.read(held.id);
    if (isSame(current.content, sent, requests)) return current;
    progress.changedByOthers = current;
    return undefined;
  }
  const listed = (await requests.namesakes?.(sent)) ?? [];
  const added = listed.find(id => !namesakes.includes(id));
  return added === undefined ? undefined : requests.read(added);
}

async function send(
  progress: SaveProgress,
  content: RecordContent,
  requests: RecordRequests,
): Promise<ApiEnvelope> {
  const { held } = progress;
  if (!held) progress.namesakes = await requests.namesakes?.(content);
  const answer = held
    ? await requests.update({ ...content, id: held.id, lock_version: held.lockVersion })
    : await requests.insert(content);
  if (!isAnswered(answer)) progress.unanswered = content;
  else if (progress.changedByOthers) progress.held = progress.changedByOthers;
  return answer;
}

function isSame(
  one: RecordContent,
  other: RecordContent,
  { compared = content => content }: RecordRequests,
): boolean {
  return written(compared(one)) === written(compared(other));
}

/** However the server writes it: numbers count as texts; the order of a list doesn't count, nor does what is empty. */
function written(value: unknown): string {
  if (Array.isArray(value)) return value.map(written).filter(Boolean).sort().join('\n');
  if (!isRecord(value)) return trimmedText(value);
  const members = Object.keys(value).map(name => [name, written(value[name])]);
  const filled = members.filter(([, text]) => text !== '').sort();
  return filled.length > 0 ? JSON.stringify(filled) : '';
}
