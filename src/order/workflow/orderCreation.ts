/*
 * Brings the page of a new order from its first moment to readiness. A run loads the defaults,
 * then looks on the device for a draft left unsaved, and either asks the user about it or makes
 * the page ready at once. All results go out through the shared page object. A newer run or an
 * abandoned page makes the older run stale, and the checks after each longer wait keep a stale run
 * from changing the page.
 */
import { failureMessage } from '#/network/failureMessage';
import { pruneMissingOrderDraftAttachments } from '#/order/attachments/draftAttachmentFiles';
import type { OrderAttachment } from '#/order/draft/OrderAttachment';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { showToast } from '#/store/showToast';
import { latestOnly } from '#/utils/latestOnly';
import { trimmedText } from '#/utils/textOf';
import { isSameOrderDraft } from './isSameOrderDraft';
import type { LateDefaults } from './lateDefaults';
import type { OrderPageCore } from './OrderPageCore';
import { DRAFT_PLACES, type StoredOrderDraft } from './orderDraftRepository';
import { networkFailure } from './orderLoading';
import { collectRestoredIssues } from './orderValidation';

/** How a new order comes to what it begins with: its defaults, and what the user once left unsaved. */
export interface OrderCreation {
  begin(): Promise<void>;
  /** What is still to come is no longer wanted. */
  abandon(): void;
}

export function createOrderCreation(page: OrderPageCore, defaults: LateDefaults): OrderCreation {
  const cycles = latestOnly();
  let request: AbortController | undefined;
  /** The user has been asked about the stored draft; from then on it is this page's own. */
  let isStoredDraftSettled = false;

  async function begin(): Promise<void> {
    // Aborting ends the earlier run's request, while the new cycle makes its `isCurrent` false for
    // answers that still come in.
    request?.abort();
    request = new AbortController();
    const isCurrent = cycles.next();
    const late = [] as { patch: OrderDraftPatch; since: OrderDraft }[];
    page.change({
      createDraftReady: false,
      isRestored: false,
      draftRestorePrompt: undefined,
      loadStatus: { state: 'idle' },
    });
    defaults.begin();

    function makeReady(): void {
      // Once a page that uses a local draft is ready, what lies on the device is its own, so a
      // later `begin` doesn't ask about it.
      isStoredDraftSettled ||= page.usesLocalDraft;
      page.isKept = false;
      page.change({ createDraftReady: true });
      // Held patches go out in the order they came, after the page is marked ready and before the
      // defaults are resolved.
      for (const { patch, since } of late) defaults.apply(patch, since);
      defaults.resolve();
    }

    try {
      await load(isCurrent, request.signal, (patch, since) => {
        // A patch is held while the page isn't ready, which includes the time that the question is
        // on screen. If the user then restores, `makeReady` doesn't run and the held patches are
        // dropped, as are those that come after a restore.
        if (!page.state.createDraftReady) late.push({ patch, since });
        else if (!page.state.isRestored) defaults.apply(patch, since);
      });
      const stored = isCurrent() ? await findStoredDraft() : undefined;
      if (!isCurrent()) return;
      if (stored) ask(stored, isCurrent, makeReady);
      else makeReady();
    } catch (error) {
      if (isCurrent()) fail(error);
    }
  }

  async function load(
    isCurrent: () => boolean,
    signal: AbortSignal,
    onLateDefaults: (patch: OrderDraftPatch, since: OrderDraft) => void,
  ): Promise<void> {
    const { draft, config, routeParams } = page;
    let isLoaded = false;
    const early: OrderAttachment[] = [];

    async function addPictures(pictures: readonly OrderAttachment[] | Promise<readonly OrderAttachment[]>) {
      const loaded = await pictures;
      if (!isCurrent() || loaded.length === 0) return;
      // Pictures may come before the patch, whose own attachments would then replace them. They
      // wait in `early` and are added after it.
      if (isLoaded) withPictures(loaded);
      else early.push(...loaded);
    }

    function withPictures(loaded: readonly OrderAttachment[]): void {
      page.replaceDraft({ ...page.draft, attachments: [...page.draft.attachments, ...loaded] });
    }

    page.comingPictures = undefined;
    const patch = await config.loadCreateDraft?.({
      routeParams,
      draft,
      defaultDraftContext: page.input.defaultDraftContext,
      signal,
      onDefaultsLoaded(defaultsPatch) {
        if (isCurrent()) onLateDefaults(defaultsPatch, draft);
      },
      onNotice(message) {
        if (isCurrent()) page.change({ submitErrorMessage: message });
      },
      onAttachmentsLoaded(pictures) {
        // The failure is caught here, so that `comingPictures` doesn't reject because some
        // pictures failed to load.
        const added = addPictures(pictures).catch(error => console.warn('[orderCreation] pictures:', error));
        // Each call wraps the promise before it, so waiting for the newest waits for the earlier
        // ones too.
        page.comingPictures = Promise.all([page.comingPictures, added]);
      },
    });
    if (!isCurrent()) return;
    isLoaded = true;
    if (patch) page.replaceDraft({ ...page.draft, ...patch });
    if (early.length > 0) withPictures(early);
    // Taken after the patch and the early pictures, so they count as what the order began with.
    // Pictures that come later are in the draft but not in the baseline.
    page.createBaseline = page.draft;
  }

  async function findStoredDraft(): Promise<StoredOrderDraft | undefined> {
    if (!page.usesLocalDraft || isStoredDraftSettled) return undefined;
    const { repository, keeper } = page;
    const { orderType } = page.config;
    // The last free place stays the page's own if no draft is found.
    for (const place of DRAFT_PLACES) {
      if (!keeper.claim(place)) continue;
      await keeper.settle();
      const stored = await repository.getCreateDraft(orderType, place);
      if (!stored) continue;
      const whole = completed(stored.data);
      const data = await pruneMissingOrderDraftAttachments(whole);
      // Only a different object means that something was pruned. `stored` goes along as the
      // background, so its submission and given number survive the rewrite.
      if (data !== whole) await repository.saveCreateDraft(orderType, data, stored, place);
      // A draft equal to the fresh one isn't worth a question and is discarded, and the search
      // goes on. One with a submission is offered even then, because the server may have that
      // order already.
      if (stored.submission || !isSameOrderDraft(data, page.draft)) return { ...stored, data };
      await discardStored();
    }
    // Without a draft nothing needs them; a host without files has none.
    await page.removePictures().catch(() => {});
    return undefined;
  }

  /** An older version of the app knew fewer fields. */
  function completed(data: OrderDraft): OrderDraft {
    const defaults = page.config.createDefaultDraft(page.input.defaultDraftContext);
    return {
      ...defaults,
      ...data,
      document: { ...defaults.document, ...data.document },
      // Without this list, the tags of the lines count.
      rfidCurrentEpcs: data.rfidCurrentEpcs,
    };
  }

  /** Another order may have got the number since. It stays if the user typed it, or if the server may know it. */
  function withFreeNumber({ data, submission, givenOrderNo }: StoredOrderDraft): OrderDraft {
    // With a given number S7 and S9 as the new one, an untouched S7 becomes S9. A typed X1 stays,
    // and so does S7 if there is a submission or a document id, or if the new number is empty.
    const { orderNo } = page.createBaseline;
    const isGiven = data.orderNo === '' || data.orderNo === givenOrderNo;
    const isKnown = submission !== undefined || trimmedText(data.document.meta.id) !== '';
    return isGiven && !isKnown && orderNo !== '' ? { ...data, orderNo } : data;
  }

  async function discardStored(): Promise<void> {
    page.keeper.keep();
    await page.keeper.settle();
  }

  function ask(stored: StoredOrderDraft, isCurrent: () => boolean, makeReady: () => void): void {
    const answered = (act: () => unknown) => () => {
      // The prompt is taken down before the action runs, so a second tap, or one on the other
      // button, does nothing.
      if (!isCurrent() || !page.state.draftRestorePrompt) return;
      page.change({ draftRestorePrompt: undefined });
      act();
    };
    page.change({
      draftRestorePrompt: {
        onRestore: answered(() => restore(stored, isCurrent)),
        onDiscard: answered(async () => {
          await discardStored();
          if (isCurrent()) makeReady();
        }),
      },
    });
  }

  async function restore(stored: StoredOrderDraft, isCurrent: () => boolean): Promise<void> {
    const { config, routeParams } = page;
    const data = withFreeNumber(stored);
    let draft = data;
    try {
      draft = (await config.refreshRestoredDraft?.({ mode: 'create', draft: data, routeParams })) ?? data;
    } catch (error) {
      console.warn('[orderCreation] the draft stays as it was stored:', error);
    }
    if (!isCurrent()) return;
    // Set only after the check, so a restore that was overtaken leaves the question open for the
    // next run.
    isStoredDraftSettled = true;
    page.isKept = true;
    page.submission = stored.submission;
    // Still nobody has typed it: once the save is refused, the next visit may replace it.
    if (data.orderNo === stored.givenOrderNo) {
      // If S7 was swapped for S9, the numbers differ here, and the baseline has S9 already. If S7
      // had to stay, the baseline takes S7.
      page.createBaseline = { ...page.createBaseline, orderNo: data.orderNo };
    }
    const validationIssues = collectRestoredIssues(config, { mode: 'create', draft, routeParams });
    page.replaceDraft(draft, { isRestored: true, createDraftReady: true, validationIssues });
    const told = validationIssues.find(({ revealPrimaryField }) => revealPrimaryField);
    if (told) showToast(told.message);
    // The refresh took lines away that the stored copy still has, so the shorter draft is kept at
    // once.
    if (draft.items.length < data.items.length) page.keepDraft();
  }

  function fail(error: unknown): void {
    const message = failureMessage(error, 'load_failed');
    // A source such as " Convert-X" counts too. Such a page is left with the message, but a
    // failure that can be retried goes first and keeps it open.
    const leaves = trimmedText(page.routeParams.source).toLowerCase().startsWith('convert-');
    const retryable = networkFailure(page, error);
    page.change({
      createDraftReady: true,
      loadStatus: retryable ?? (leaves ? { state: 'returning' } : { state: 'failed', message }),
    });
    if (leaves && !retryable) page.leaveWithMessage(message);
  }

  return {
    begin,
    abandon() {
      cycles.cancel();
      request?.abort();
    },
  };
}
