import type { OrderDraftPatch } from './OrderDraft';

/** How a save may fail with its outcome known. After any other failure the order may be saved or not. */

export class OrderSubmissionRejectedError extends Error {
  override readonly name: string = 'OrderSubmissionRejectedError';
}

/** The order is on the server, but a later step failed. */
export class OrderSubmissionPartiallySavedError extends Error {
  override readonly name: string = 'OrderSubmissionPartiallySavedError';

  constructor(
    message: string,
    readonly patch: OrderDraftPatch,
  ) {
    super(message);
  }
}

/** The server holds the version sent before: the present one has to follow as an update. */
export class OrderSubmissionRepeatedError extends OrderSubmissionPartiallySavedError {
  override readonly name = 'OrderSubmissionRepeatedError';

  constructor(patch: OrderDraftPatch) {
    super('The server holds an earlier version of this order.', patch);
  }
}
