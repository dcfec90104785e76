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

/** `mode` is "edit" once the draft has an id, whatever the page's own. */
export interface OrderSubmitArgs extends OrderWorkflowArgs {
  submission: OrderSubmissionContext;
  /** To be awaited as soon as the server has the order; `retryAfterSave` repeats only what comes after. */
  onSaved(patch: OrderDraftPatch, retryAfterSave: () => Promise<void>): Promise<void>;
}
