import type { OrderDraft, OrderDraftPatch } from './OrderDraft';
import type { OrderWorkflowArgs } from './OrderWorkflowConfig';

/** Lets the server tell a repeated save from a second order. */
export interface OrderSubmissionContext {
  readonly apiToken: string;
  /** What went out with this token before, if anything. */
  readonly sentDraft?: OrderDraft;
  /** Two different drafts went out with it: the server may hold either, so an update follows any repeat. */
  readonly sentSeveral?: boolean;
}

/**
 * What has to be in the order before it is checked and saved. Fails with the text to show. The answer is called once the
 * save has ended; a question to the user doesn't end it.
 */
export type BeforeSave = () => Promise<((isSaved: boolean) => void) | undefined>;

/** `mode` is "edit" once the draft has an id, whatever the page's own. */
export interface OrderSubmitArgs extends OrderWorkflowArgs {
  submission: OrderSubmissionContext;
  /** To be awaited as soon as the server has the order; `retryAfterSave` repeats only what comes after. */
  onSaved(patch: OrderDraftPatch, retryAfterSave: () => Promise<void>): Promise<void>;
}
