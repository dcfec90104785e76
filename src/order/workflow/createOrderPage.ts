/*
 * Joins the parts that create, load and save an order around one shared page core and offers the
 * result as a controller that a screen can read and subscribe to. A change of the draft is
 * compared with the former one, recorded against the lines last drawn, checked for issues,
 * published through `page.change` and then either stored or taken into the baseline of the new
 * order. `open` starts creation or loading depending on the mode, and `close` abandons both. The
 * operations are made once per page, while `read` wraps them in a fresh controller whenever the
 * state object has been replaced.
 */
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import type { OrderViewAction } from '#/order/draft/OrderWorkflowContext';
import type { BeforeSave } from '#/order/draft/orderSubmission';
import {
  collectOrderItemChanges,
  mergeOrderItemChanges,
  type OrderItemChangeSet,
} from '#/order/lines/orderItemChanges';
import { trimmedText } from '#/utils/textOf';
import { isSameOrderDraft } from './isSameOrderDraft';
import { createLateDefaults } from './lateDefaults';
import type { OrderPageController, OrderPageInput, OrderPageOperations } from './OrderPageController';
import { OrderPageCore, type OrderPageSurroundings } from './OrderPageCore';
import { createOrderCreation } from './orderCreation';
import { createOrderLoading } from './orderLoading';
import { resolveOrderId } from './orderRoute';
import { canSave, createOrderSaving } from './orderSaving';
import { issuesAfterChange } from './orderValidation';

/** The life of an order on a screen, without the screen. */
export interface OrderPageLife {
  read(): OrderPageController;
  /** Each change gives `read` a new answer. */
  subscribe(listener: () => void): () => void;
  /** Begins with what the page was opened for. */
  open(): void;
  close(): void;
  /** The screen has other properties now. */
  update(input: OrderPageInput): void;
  /** These lines are on screen: the next changes count from them. */
  linesDrawn(items: OrderDraft['items']): void;
  /** The app may be ended at any time from now on. */
  settle(): Promise<void>;
}

export function createOrderPage(opened: OrderPageInput, surroundings: OrderPageSurroundings): OrderPageLife {
  const page = new OrderPageCore(opened, surroundings);
  const defaults = createLateDefaults(page);
  const loading = createOrderLoading(page);
  const creation = createOrderCreation(page, defaults);
  const saving = createOrderSaving(page, loading);
  /** The changes of lines since they were last drawn. */
  let undrawnChanges: OrderItemChangeSet | undefined;
  // Counts up per request, so that pressing the same button twice gives the view two different
  // ids, 1 and then 2.
  let viewRequests = 0;

  const handleDraftChange: ChangeDraft = (patch, { source, itemChanges } = {}) => {
    // Taken before `page.change` below: the later comparisons of lines and mode need the values
    // from before this change.
    const { draft, state, config } = page;
    const next = { ...draft, ...patch };
    // Empty and missing values count as the same, so a patch that turns an undefined remark into
    // '' ends here: nothing is marked as touched, published or stored.
    if (isSameOrderDraft(draft, next)) return;
    const isByApp = source === 'system';
    // Late defaults skip touched fields. A patch may also carry fields with their old values, and
    // those stay open to defaults, so just the ones that differ are reported.
    if (state.mode === 'create' && !isByApp) {
      defaults.touch(
        Object.keys(patch).filter(key => draft[key as keyof OrderDraft] !== next[key as keyof OrderDraft]),
      );
    }
    if (next.items !== draft.items) {
      // The caller's account of the changes is used if it leads from exactly this list to exactly
      // the next one, by identity. Otherwise both lists are compared.
      const isKnown = itemChanges?.before === draft.items && itemChanges.after === next.items;
      const changes = isKnown ? itemChanges : collectOrderItemChanges(draft.items, next.items);
      undrawnChanges = mergeOrderItemChanges(undrawnChanges, changes);
    }
    // The lines' changes are left out of the patch when the list is the same object. A change of
    // the remark alone therefore carries no news about lines.
    page.change({
      draft: next,
      ...(next.items !== draft.items && { itemChanges: undrawnChanges }),
      validationIssues: issuesAfterChange(state.validationIssues, config, draft, next),
    });
    // What the app fills into a new order that isn't kept yet moves the baseline along with the
    // draft. Without that, `isOvertaken` would take the app's own values for the user's work.
    if (!isByApp) page.keepDraft();
    else if (state.mode === 'create' && !page.isKept) page.createBaseline = next;
  };

  function begin(): void {
    if (page.state.mode === 'create') void creation.begin();
    else void loading.load();
  }

  // Does nothing until loading is idle. An action marked `handledByView` becomes a request in the
  // state, one with `onPress` gets the current draft, and one with neither opens the editor.
  // Calling `onPress` inside a promise turns a synchronous throw into a rejection, so both kinds
  // of failure end in the same warning.
  function answerViewAction(action: OrderViewAction): void {
    if (page.state.loadStatus.state !== 'idle') return;
    if (action.handledByView) {
      viewRequests += 1;
      page.change({ viewAction: { action, requestId: viewRequests } });
    } else if (action.onPress) {
      // What failed has been told where it was done.
      new Promise(resolve => resolve(action.onPress?.(page.draft))).catch(error =>
        console.warn('[orderPage]', error),
      );
    } else enterEdit();
  }

  function enterEdit(): void {
    const { mode, loadStatus } = page.state;
    if (mode === 'view' && loadStatus.state === 'idle') loading.enterEdit();
  }

  // A request id of 0 stands for no success on display; dismissing and copying both test for it.
  function forgetSaveSuccess(): void {
    creation.abandon();
    page.change({ saveSuccessRequestId: 0, saveSuccessDraft: undefined });
  }

  /** A new order that is still empty, though its day is over. */
  function isOvertaken(): boolean {
    const { draft, createBaseline, config, input } = page;
    // One typed customer name is enough to make the draft differ from its baseline, and then the
    // order stays as it is. If the baseline still has Monday as delivery date and a fresh default
    // draft has Tuesday, the answer is true.
    if (!page.usesLocalDraft || !canSave(page) || page.submission || page.orderId !== '') return false;
    if (!isSameOrderDraft(draft, createBaseline)) return false;
    return config.createDefaultDraft(input.defaultDraftContext).deliveryDate !== createBaseline.deliveryDate;
  }

  const operations: OrderPageOperations = {
    getDraft: () => page.draft,
    handleDraftChange,
    handleBack: page.goBack,
    // Defaults that arrive during a save are held back. They are offered to the draft again once
    // the save has ended, whether it succeeded or failed.
    handleSave: () => void saving.save().finally(defaults.saveEnded),
    handleConfirmSave: () => void saving.confirm().finally(defaults.saveEnded),
    handleCancelSaveConfirmation: saving.cancelConfirmation,
    dismissSubmitError: () => page.change({ submitErrorMessage: undefined }),

    retryLoad() {
      const { loadStatus } = page.state;
      if (loadStatus.state === 'failed' && loadStatus.retryable) begin();
    },

    handleBarcodeScannerVisibleChange: visible => page.change({ barcodeScannerVisible: visible }),
    handleViewAction: answerViewAction,
    dismissViewAction: () => page.change({ viewAction: undefined }),
    handleEnterEdit: enterEdit,

    dismissSaveSuccess(afterViewLoad) {
      // Both values are read before `forgetSaveSuccess` clears them; read afterwards, the id would
      // be 0 and the saved draft gone.
      const { saveSuccessRequestId, saveSuccessDraft = page.draft } = page.state;
      if (saveSuccessRequestId === 0) return;
      forgetSaveSuccess();
      loading.showSaved(saveSuccessDraft, afterViewLoad);
    },

    handleCopySavedOrder() {
      const { saveSuccessRequestId, saveSuccessDraft = page.draft } = page.state;
      const sourceId = trimmedText(saveSuccessDraft.document.meta.id);
      const { navigation, config } = page.input;
      // A copy needs a success on display, the id of the saved order and a configuration that can
      // load a draft for a new order.
      if (saveSuccessRequestId === 0 || sourceId === '' || !config.loadCreateDraft) return;
      navigation?.replace?.('SalesOrder', {
        mode: 'create',
        source: 'copy-sale-order',
        sourceId,
        sys_id: page.routeParams.sys_id as string | undefined,
        order_type: '9',
        copy_sale_order: '1',
      });
    },

    handleStartNewOrder() {
      // Refused during a save, because the steps below replace the draft and forget the submission
      // that the save works with.
      if (page.isSaving) return;
      forgetSaveSuccess();
      loading.abandon();
      saving.forget();
      const { config, defaultDraftContext } = page.input;
      const draft = config.createDefaultDraft(defaultDraftContext);
      page.newOrders += 1;
      // Baseline and draft are one object here, so the new order counts as untouched. These fields
      // are reset before the change is published, so that whoever reacts to it doesn't find the
      // former order's submission beside the new draft. Late defaults are refused while
      // `createDraftReady` is false.
      page.createBaseline = draft;
      page.submission = undefined;
      page.isKept = false;
      page.isDone = false;
      page.change({
        mode: 'create',
        draft,
        createDraftReady: false,
        itemChanges: undefined,
        originalItems: undefined,
      });
      void creation.begin();
    },

    async handleRest(signal) {
      if (!isOvertaken()) return;
      let end: Awaited<ReturnType<BeforeSave>>;
      try {
        // What was read or typed last may still be on its way into the order.
        end = await page.input.beforeSave?.();
      } catch {
        // If the preparation fails, the order on screen stays untouched.
        return;
      }
      await page.surroundings.settleFields();
      // Asked a second time because both waits above leave room for typing, scanning or the start
      // of a save. Whatever arrived meanwhile makes the draft differ from its baseline and keeps
      // it from being replaced.
      if (!signal.aborted && isOvertaken()) {
        const { config, defaultDraftContext } = page.input;
        const { document, orderNo, salesOrderTypeId, salesOrderTypeName } = page.draft;
        page.replaceDraft({
          ...config.createDefaultDraft(defaultDraftContext),
          // A phone often wakes up before its network does: where the server can't be asked, its former answers stay.
          document,
          orderNo,
          salesOrderTypeId,
          salesOrderTypeName,
        });
        await creation.begin();
      }
      // Tags that were read before would belong to no order.
      end?.(false);
    },
  };

  let known: { state: unknown; controller: OrderPageController } | undefined;

  return {
    read() {
      const { state } = page;
      // The same state object gives the same controller object, so a subscriber that compares by
      // identity sees a change just when there is one.
      if (known?.state !== state) {
        // While `viewedDraft` is set, the controller shows that draft in view mode, whatever the
        // state itself holds. Its spread has to follow that of `drawn`, or the state's own mode
        // and draft would win.
        const { viewedDraft, isRestored, ...drawn } = state;
        const controller = {
          ...operations,
          ...drawn,
          ...(viewedDraft && { mode: 'view' as const, draft: viewedDraft }),
          preserveViewDuringEditLoad: viewedDraft !== undefined,
          preserveDraftValues:
            isRestored &&
            state.mode === 'create' &&
            ['sales-order', 'return-order'].includes(page.config.orderType),
          validationIssue: state.validationIssues[0],
        };
        known = { state, controller };
      }
      return known.controller;
    },

    subscribe: listener => page.memory.subscribe(listener),

    open() {
      page.open();
      begin();
    },

    close() {
      creation.abandon();
      loading.abandon();
      page.close();
    },

    update(input) {
      // The former route parameters must be taken before the input is replaced, as
      // `page.routeParams` is read again below for the new ones.
      const { routeParams, input: former } = page;
      page.input = input;
      const read = input.defaultDraftContext?.objectForNestedKeyPath;
      // The reader's identity stands for the configuration: another function means that defaults
      // may have changed.
      if (read !== former.defaultDraftContext?.objectForNestedKeyPath) defaults.resolve();
      // A new order isn't loaded again when its route changes, which would cost the user's work.
      // Otherwise, going from order 5 to order 7 passes '7' to the loading, while a change of some
      // other parameter passes undefined.
      if (page.state.mode === 'create' || haveSameEntries(routeParams, page.routeParams)) return;
      const orderId = resolveOrderId(page.routeParams);
      void loading.load(orderId === resolveOrderId(routeParams) ? undefined : orderId);
    },

    // Just the drawing of the latest list clears the record. If the lines went from A to B to C
    // and the screen reports B, the changes stay until C is drawn.
    linesDrawn(items) {
      if (undrawnChanges?.after === items) undrawnChanges = undefined;
    },

    settle: () => page.keeper.settle(),
  };
}

/** Screens hand over copies of their parameters, and what the user has changed must outlive those. */
function haveSameEntries(a: OrderRouteParams, b: OrderRouteParams): boolean {
  // Keys of both sides are compared, so an added or a removed parameter counts as a difference,
  // while a missing one equals one that is undefined.
  const keys = Object.keys({ ...a, ...b });
  return keys.every(key => Object.is(a[key], b[key]));
}
