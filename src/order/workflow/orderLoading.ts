import { failureMessage } from '#/network/failureMessage';
import { isNetworkRequestError } from '#/network/HttpClient';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { latestOnly } from '#/utils/latestOnly';
import type { OrderLoadStatus } from './OrderPageController';
import type { OrderPageCore } from './OrderPageCore';

/** Fetches a saved order, to be viewed or to be edited. */
export interface OrderLoading {
  /** Without an id, the page's own order. */
  load(orderId?: string): Promise<void>;
  /** From the view, which stays on screen until the order has come. */
  enterEdit(): void;
  /** As the server has it now; `action` runs once that is on screen. */
  showSaved(draft: OrderDraft, action?: () => unknown): void;
  abandon(): void;
}

export function createOrderLoading(page: OrderPageCore): OrderLoading {
  const loads = latestOnly();
  /** What was viewed before the order was to be edited: there the page returns when that fails. */
  let viewed: OrderDraft | undefined;
  let afterView: (() => unknown) | undefined;
  let isToastUp = false;
  /** Of the order that is being fetched, until it has come. */
  let wantedId = '';

  function hideLoading(): void {
    if (isToastUp) useAppStore.getState().actions.hideToast();
    isToastUp = false;
  }

  async function load(orderId = wantedId || page.orderId): Promise<void> {
    wantedId = orderId;
    const isCurrent = loads.next();
    const { config, routeParams } = page;
    const { mode } = page.state;
    // Nothing else would ever remove them; a host without files has none.
    if (mode === 'edit') page.removePictures('edit').catch(() => {});
    hideLoading();
    page.change({ loadStatus: { state: 'loading' }, ...(!viewed && { originalItems: undefined }) });
    if (viewed) {
      isToastUp = true;
      useAppStore.getState().actions.showLoadingToast(t('Loading'));
    }
    try {
      const loader = mode === 'edit' ? 'loadEditDraft' : 'loadViewDraft';
      if (!config[loader]) throw new Error();
      if (orderId === '') throw new Error(t('Did not get the order id'));
      const draft = await config[loader]({ orderId, routeParams });
      if (!isCurrent()) return;
      hideLoading();
      show(draft, mode);
      if (mode === 'view') await runAfterViewAction();
    } catch (error) {
      if (isCurrent()) fail(error);
    }
  }

  function show(draft: OrderDraft, mode: OrderMode): void {
    viewed = undefined;
    wantedId = '';
    page.submission = undefined;
    page.change({
      mode,
      draft,
      itemChanges: undefined,
      originalItems: draft.items,
      loadStatus: { state: 'idle' },
      viewedDraft: undefined,
    });
  }

  async function runAfterViewAction(): Promise<void> {
    const action = afterView;
    afterView = undefined;
    try {
      await action?.();
    } catch (error) {
      console.warn('[orderLoading] after the view:', error);
    }
  }

  function fail(error: unknown): void {
    hideLoading();
    const retryable = networkFailure(page, error);
    if (retryable) {
      page.change({ loadStatus: retryable, viewedDraft: undefined });
      return;
    }
    const message = failureMessage(error, 'load_failed');
    afterView = undefined;
    if (viewed) {
      showToast(message, 2500);
      show(viewed, 'view');
    } else {
      page.change({ loadStatus: { state: 'returning' } });
      page.leaveWithMessage(message);
    }
  }

  return {
    load,

    enterEdit() {
      viewed = page.draft;
      page.isDone = false;
      page.change({
        mode: 'edit',
        viewedDraft: viewed,
        viewAction: undefined,
        loadStatus: { state: 'loading' },
      });
      void load();
    },

    showSaved(draft, action) {
      viewed = undefined;
      wantedId = '';
      afterView = action;
      page.change({
        mode: 'view',
        draft,
        itemChanges: undefined,
        originalItems: draft.items,
        loadStatus: { state: 'loading' },
      });
      void load();
    },

    abandon() {
      viewed = undefined;
      afterView = undefined;
      loads.cancel();
      hideLoading();
    },
  };
}

/** Of the orders that offer to try again once the connection is back. */
export function networkFailure(page: OrderPageCore, error: unknown): OrderLoadStatus | undefined {
  if (!page.tellsNetworkFailures || !isNetworkRequestError(error)) return undefined;
  return { state: 'failed', message: t('network_error_click_retry'), retryable: true };
}
