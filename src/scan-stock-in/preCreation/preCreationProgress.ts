/*
 * Turns the server's event stream about one creation task into typed progress. Each message passes
 * through `progressOf`, which converts its loose fields before the handler sees them, while a
 * stream error becomes a message for the user. Progress isn't added up here: the caller keeps the
 * known failures and merges new ones with `withFailedProducts`.
 */
import { asRecord, toNumberValue, toStringValue, uncheckedRecords } from '../serverValues';
import { subscribeSse } from './sseClient';

/** How far the server is with creating an order's products. */
export interface CrossInstockPreCreateProgress {
  /** Anything but 1 says that the task has failed, and `info` why. */
  status: number;
  info: string;
  created: number;
  total: number;
  failedTask: FailedProduct[];
  /**
   * True only if the message's `state` is exactly "done"; a missing one means that the task goes
   * on.
   */
  isDone: boolean;
}

export interface FailedProduct {
  product_no: string;
  error: string;
}

interface Handlers {
  onProgress(progress: CrossInstockPreCreateProgress): void;
  onError(message: string): void;
}

/** Ends with the call that this answers with. */
export function subscribeToCrossInstockPreCreateProgress(
  taskId: string,
  { onProgress, onError }: Handlers,
): () => void {
  const { close } = subscribeSse({
    path: `/App/getCrossInstockPreCreateProgress/task_id/${encodeURIComponent(taskId)}`,
    onMessage: message => onProgress(progressOf(message)),
    onError: () => onError('创建进度连接失败，请重试'),
  });
  return close;
}

/**
 * Accepts counts sent as text, so "2" of "5" becomes 2 of 5. A failed entry without number and
 * error, such as `null` or `{}`, is dropped; one of the two is enough to keep it.
 */
function progressOf(message: unknown): CrossInstockPreCreateProgress {
  const { status, info, created, total, failedTask, state } = asRecord(message);
  return {
    status: toNumberValue(status),
    info: toStringValue(info),
    created: toNumberValue(created),
    total: toNumberValue(total),
    failedTask: uncheckedRecords(failedTask)
      .map(asRecord)
      .map(({ product_no, error }) => ({
        product_no: toStringValue(product_no),
        error: toStringValue(error),
      }))
      .filter(({ product_no, error }) => product_no !== '' || error !== ''),
    isDone: state === 'done',
  };
}

/** Messages may repeat what earlier ones told. */
export function withFailedProducts(
  known: readonly FailedProduct[],
  reported: readonly FailedProduct[],
): FailedProduct[] {
  // The key joins number and error with a character that neither should contain. Without it "S1"
  // with "2" and "S" with "12" would both be "S12" and count as one.
  const all = [...known, ...reported].map(
    product => [`${product.product_no}\0${product.error}`, product] as const,
  );
  // A map keeps a repeated key at its first place, so the list doesn't change its order. The same
  // product with another error stays a separate entry.
  return [...new Map(all).values()];
}
