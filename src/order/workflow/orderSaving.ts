import { Alert } from 'react-native';
import { failureMessage } from '#/network/failureMessage';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderSaveConfirmation } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import {
  OrderSubmissionPartiallySavedError,
  OrderSubmissionRepeatedError,
} from '#/order/draft/orderSubmissionErrors';
import { showToast } from '#/store/showToast';
import { withLoadingToast } from '#/store/withLoadingToast';
import { trimmedText } from '#/utils/textOf';
import { isSameOrderToSend } from './isSameOrderDraft';
import type { OrderPageCore } from './OrderPageCore';
import type { OrderLoading } from './orderLoading';
import {
  createOrderSubmissionContext,
  shouldRenewOrderSubmissionAfterError,
  withSentDraft,
} from './orderSubmissionTokens';
import { collectSaveIssues, isToldByToast, listOf } from './orderValidation';
import { picturesAfterSave } from './picturesAfterSave';

const LEAVING = 1000;

/** From the press of the save button until the server holds what the page shows. */
export interface OrderSaving {
  save(): Promise<void>;
  confirm(): Promise<void>;
  cancelConfirmation(): void;
  /** The next order has nothing to do with what was saved. */
  forget(): void;
}

interface Questions {
  draft: OrderDraft;
  open: readonly OrderSaveConfirmation[];
}

/** The server has the order, but what follows a save has not been done. */
interface UnfinishedSave {
  draft: OrderDraft;
  retryAfterSave(): Promise<void>;
}

export function createOrderSaving(page: OrderPageCore, loading: OrderLoading): OrderSaving {
  let questions: Questions | undefined;
  let unfinished: UnfinishedSave | undefined;
  /** To be called when the save under way has ended. */
  let ended: ((isSaved: boolean) => void) | undefined;
  let refusedToken: string | undefined;
  let successes = 0;

  async function save(isConfirmed = false): Promise<void> {
    if (!canSave(page)) return;
    page.isSaving = true;
    let isSaved = false;
    try {
      isSaved = await checkAndStore(isConfirmed);
    } finally {
      page.isSaving = false;
      if (!questions) end(isSaved);
    }
  }

  function end(isSaved: boolean): void {
    ended?.(isSaved);
    ended = undefined;
  }

  /** False when it is not saved, or not yet. */
  async function checkAndStore(isConfirmed: boolean): Promise<boolean> {
    await page.surroundings.settleFields();
    if (!(await prepare()) || !passesChecks()) return false;
    if (page.comingPictures) {
      await withLoadingToast(page.comingPictures);
      page.comingPictures = undefined;
      if (!passesChecks()) return false;
    }
    if (!isConfirmed && asks()) return false;
    return page.config.submit ? submit() : leaveStored();
  }

  /** Once for a save, whatever is asked on its way. */
  async function prepare(): Promise<boolean> {
    const { beforeSave } = page.input;
    if (!beforeSave || ended) return true;
    try {
      ended = await withLoadingToast(beforeSave());
      return true;
    } catch (error) {
      console.warn('[orderSaving] before the save:', error);
      tell(saveFailureText(error));
      return false;
    }
  }

  function passesChecks(): boolean {
    const validationIssues = collectSaveIssues(page.config, page.args);
    page.change({ validationIssues, validationRequestId: page.state.validationRequestId + 1 });
    const told = validationIssues.find(isToldByToast);
    if (told && page.isOpen) showToast(told.message);
    return validationIssues.length === 0;
  }

  function asks(): boolean {
    const { draft } = page;
    if (unfinished && isSameOrderToSend(unfinished.draft, draft)) return false;
    const open = listOf(page.config.getSaveConfirmation?.(page.args));
    if (open.length === 0) return false;
    questions = { draft, open };
    page.change({ saveConfirmationPrompt: open[0] });
    return true;
  }

  function dropQuestions(): void {
    questions = undefined;
    page.change({ saveConfirmationPrompt: undefined });
  }

  function cancelConfirmation(): void {
    dropQuestions();
    end(false);
  }

  async function confirm(): Promise<void> {
    if (!questions) return;
    const { draft, open } = questions;
    // They were about another order.
    const isOutdated = !isSameOrderToSend(draft, page.draft);
    if (isOutdated || open.length === 1) {
      dropQuestions();
      await save(!isOutdated);
      return;
    }
    questions = { draft, open: open.slice(1) };
    page.change({ saveConfirmationPrompt: open[1] });
  }

  /** Nothing sends such orders: they stay on the device, to be taken up at the next visit. */
  async function leaveStored(): Promise<boolean> {
    page.keepDraft();
    await page.keeper.settle();
    if (!page.isOpen) return true;
    if (page.state.draftSaveStatus.state === 'failed') {
      tell(t('Save failed'));
      return false;
    }
    page.goBack();
    // A late tap must not close the page below, too.
    await new Promise(resolve => setTimeout(resolve, LEAVING));
    return true;
  }

  async function submit(): Promise<boolean> {
    page.isSubmitting = true;
    page.change({ submitErrorMessage: undefined });
    try {
      await storeShownDraft();
      unfinished = undefined;
      page.submission = undefined;
      page.keepDraft();
      page.isDone = true;
      await page.keeper.settle();
      if (page.isOpen) showOutcome();
      return true;
    } catch (error) {
      page.keepDraft();
      console.warn('[orderSaving]', error);
      tell(saveFailureText(error));
      return false;
    } finally {
      page.isSubmitting = false;
    }
  }

  /** Ends once the server holds all that the page shows, also what was changed while it was on its way. */
  async function storeShownDraft(): Promise<void> {
    for (;;) {
      const sent = page.draft;
      const former = page.submission;
      /** What the server has, as far as is known. */
      let held = sent;
      const adopt = (patch: OrderDraftPatch) => {
        held = adoptSaved(page, held, patch);
      };
      try {
        if (unfinished && isSameOrderToSend(unfinished.draft, sent)) {
          await withLoadingToast(unfinished.retryAfterSave());
        } else {
          unfinished = undefined;
          const patch = await send(sent, async (saved, retryAfterSave) => {
            adopt(saved);
            unfinished = { draft: held, retryAfterSave };
            takeAsSaved(held);
            page.keepDraft();
            await page.keeper.settle();
          });
          adopt(patch ?? {});
        }
        takeAsSaved(held);
        if (isSameOrderToSend(page.draft, held)) return;
      } catch (error) {
        if (error instanceof OrderSubmissionPartiallySavedError) adopt(error.patch);
        else if (shouldRenewOrderSubmissionAfterError(error)) takeRefusal(former);
        if (!(error instanceof OrderSubmissionRepeatedError)) throw error;
      }
      // Without the order's id the changes would go out as a second order.
      if (!isSaved(page.draft)) {
        unfinished = undefined;
        throw new Error();
      }
    }
  }

  /**
   * Only what was sent last is refused. An earlier version that got no answer may still reach the server, so its token
   * stays for one more try; not for longer, in case the server refuses the token itself.
   */
  function takeRefusal(former: OrderSubmissionContext | undefined): void {
    const staysOpen = former?.sentDraft !== undefined && former.apiToken !== refusedToken;
    refusedToken = former?.apiToken;
    page.submission = staysOpen ? former : undefined;
  }

  async function send(
    draft: OrderDraft,
    onSaved: (patch: OrderDraftPatch, retryAfterSave: () => Promise<void>) => Promise<void>,
  ) {
    const submission = page.submission ?? createOrderSubmissionContext();
    page.submission = withSentDraft(submission, draft);
    // Before the request: should the app end now, the next try still has the token.
    page.keepDraft();
    await page.keeper.settle();
    const mode = isSaved(draft) ? 'edit' : page.state.mode;
    return page.config.submit?.({ ...page.args, mode, draft, submission, onSaved });
  }

  function takeAsSaved(draft: OrderDraft): void {
    if (page.state.mode === 'create') page.createBaseline = draft;
    else page.change({ originalItems: draft.items });
  }

  function showOutcome(): void {
    const { args, draft } = page;
    if (page.config.shouldShowSaveSuccessPopup?.(args)) {
      successes += 1;
      page.change({ saveSuccessDraft: draft, saveSuccessRequestId: successes });
    } else {
      loading.showSaved(draft);
    }
  }

  function tell(message: string): void {
    // Whoever has left takes the order for saved.
    if (!page.isOpen) showToast(message);
    else if (page.config.orderType === 'pre-order') Alert.alert('', message);
    else page.change({ submitErrorMessage: message });
  }

  return {
    save: () => save(),
    confirm,
    cancelConfirmation,
    forget() {
      unfinished = undefined;
    },
  };
}

export function canSave({ state, isSaving }: OrderPageCore): boolean {
  return (
    // From the first tap on: a second one must not send a second order.
    !isSaving &&
    state.mode !== 'view' &&
    state.loadStatus.state === 'idle' &&
    state.createDraftReady &&
    !state.saveConfirmationPrompt &&
    state.saveSuccessRequestId === 0
  );
}

function isSaved(draft: OrderDraft): boolean {
  return trimmedText(draft.document.meta.id) !== '';
}

/**
 * The server has stored `held` and added the patch. Gives what it holds now, and takes the news over into the page's
 * draft, where fields that were changed meanwhile keep their newer value.
 */
function adoptSaved(page: OrderPageCore, held: OrderDraft, patch: OrderDraftPatch): OrderDraft {
  const { draft } = page;
  const isLeftAlone = (key: string) => draft[key as keyof OrderDraft] === held[key as keyof OrderDraft];
  const news: OrderDraftPatch = Object.fromEntries(Object.entries(patch).filter(([key]) => isLeftAlone(key)));
  if (patch.document && !news.document) news.document = { ...draft.document, meta: patch.document.meta };
  if (patch.attachments && !news.attachments) {
    news.attachments = picturesAfterSave(draft.attachments, held.attachments, patch.attachments);
  }
  page.replaceDraft({ ...draft, ...news });
  // From here on it is an update of a known order, and no repeat of this request.
  if (isSaved(page.draft)) page.submission = undefined;
  return { ...held, ...patch };
}

function saveFailureText(error: unknown): string {
  return failureMessage(error, 'Sorry, something went wrong.Please wait');
}
