/*
 * Leads a mismatched order from the popup to a new stock-in and keeps what the popups show in a
 * small store. `offer` shows the choice and `start` asks the server, which either has the products
 * already or names a task. The task's stream is then followed until it is done, the phone
 * synchronises, and the stock-in screen replaces the current one. The order's turn runs through
 * all of this: steps after a wait check it or the screen, and failures of the task, cancelling and
 * a lost focus end it.
 */
import { createStore } from 'zustand/vanilla';
import type { AppBridge } from '#/bridge/useAppBridge';
import { type FactoryClassId, getInstockModeConfig } from '#/instock-lookups/instockModes';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { messageText } from '#/network/answers';
import { isNetworkRequestError } from '#/network/HttpClient';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { withLoadingToast } from '#/store/withLoadingToast';
import type { AppNavigation } from '#/ui/ScreenProps';
import { getSaleOrderByQrcodeTk } from '../scanInstock';
import type { ScanTurn } from '../scanTurns';
import { asRecord, isOne, toNumberValue, toStringValue } from '../serverValues';
import {
  type CrossInstockPreCreateProgress,
  type FailedProduct,
  subscribeToCrossInstockPreCreateProgress,
  withFailedProducts,
} from './preCreationProgress';

/** A sale order that can't be taken over, because the supplier counts its goods in another way. */
export interface MismatchedOrder {
  /**
   * May be missing at first; `chooseSupplier` fills it in.
   */
  supplier?: SupplierCandidate;
  /** Of its code. */
  token: string;
  /**
   * May be empty; the stock-in is then opened without it.
   */
  receiptNo: string;
  factoryClassId: FactoryClassId;
  /** The scanner waits as long as this is being dealt with. */
  turn: ScanTurn;
}

/**
 * Only the parts that are used, so tests can pass plain mocks.
 */
export interface PreCreationPage {
  navigation: Pick<AppNavigation, 'isFocused' | 'push' | 'replace'>;
  bridge: Pick<AppBridge, 'syncDataWithServer'>;
}

interface PreCreationState {
  order?: MismatchedOrder;
  isMismatchShown: boolean;
  isProgressShown: boolean;
  /** The products are there, and the phone fetches them. */
  isSyncing: boolean;
  created: number;
  total: number;
  failedTasks: FailedProduct[];
}

/** For the screen to settle after the scan's loading toast. */
const POPUP_DELAY = 300;
const TOAST_TIME = 1200;

/**
 * Spread into the state for a fresh start. The empty list is shared by all of them, so it must be
 * replaced and not pushed to.
 */
const noProgress = { isProgressShown: false, isSyncing: false, created: 0, total: 0, failedTasks: [] };

/** Has the server create the products of an order that can't be taken over, for a stock-in that is typed by hand. */
export function createPreCreation(firstPage: PreCreationPage) {
  // Replaced by `update`, so steps that finish late use the latest navigation and bridge.
  let page = firstPage;
  const store = createStore<PreCreationState>(() => ({ isMismatchShown: false, ...noProgress }));
  let opening: ReturnType<typeof setTimeout> | undefined;
  // Set while a request runs, so a second tap on the button doesn't send another.
  let isAsking = false;
  let isClosed = false;
  // Does nothing until `follow` puts a real stream's end here, so it can be called at any time.
  let closeStream = () => {};
  /** The user has put the progress away; only the last step shows itself again. */
  let isProgressDismissed = false;

  // The order is stored at once, the popup follows later. A newer offer cancels the older one's
  // timer, and a turn that ended during the delay leaves the popup closed.
  function offer(order: MismatchedOrder): void {
    store.setState({ order });
    clearTimeout(opening);
    opening = setTimeout(() => store.setState({ isMismatchShown: !order.turn.isOver() }), POPUP_DELAY);
  }

  async function start(): Promise<void> {
    const { order } = store.getState();
    if (isAsking || !order || !hasPreCreation(order.factoryClassId)) return;
    // An id that comes out as 0 counts as no supplier. The popup stays, so the user can choose one
    // and tap again.
    if (!toNumberValue(order.supplier?.id) && asksSupplier(useAppStore.getState().fixConfiguration)) {
      showToast(t('Please select supplier'), TOAST_TIME);
      return;
    }
    isAsking = true;
    try {
      await ask(order);
    } catch (error) {
      console.warn('[CodeScanner] pre-create products failed:', error);
      // After a cancellation nobody waits for this any more, so the error is only logged.
      if (!order.turn.isOver()) showToast(t('instock_scan_create_product_failed'), TOAST_TIME);
    } finally {
      isAsking = false;
    }
  }

  // Status 2 means that the products exist and the stock-in can open at once, after a
  // synchronisation if the server wants one. Status 1 with a task id leads to `follow`. Anything
  // else shows a toast and leaves popup and turn as they are, so the user can try again.
  async function ask(order: MismatchedOrder): Promise<void> {
    const { turn, token, supplier, factoryClassId } = order;
    const answer = await getSaleOrderByQrcodeTk(token, supplier?.id, { factoryClassId, preCreate: true });
    // The user may have cancelled during the request.
    if (turn.isOver()) return;
    // A failed request comes back as a value. Its status becomes undefined, which takes the branch
    // for refusals below.
    const status = isNetworkRequestError(answer) ? undefined : toNumberValue(answer.status);
    const info = messageText(asRecord(answer).info);
    const { need_sync, task_id } = asRecord(answer.data);
    if (status === 2) {
      if (isOne(need_sync)) await withLoadingToast(page.bridge.syncDataWithServer(), t('data_syncing'));
      // Checked again, as the synchronisation may have taken a while too.
      if (turn.isOver()) return;
      store.setState({ isMismatchShown: false });
      openStockIn(order, true);
    } else if (status !== 1) {
      showToast(info || t('instock_scan_create_product_failed'), TOAST_TIME);
    } else if (toStringValue(task_id) === '') {
      showToast(info || t('instock_scan_create_task_not_found'), TOAST_TIME);
    } else {
      follow(order, toStringValue(task_id));
    }
  }

  function follow(order: MismatchedOrder, taskId: string): void {
    // Ends an earlier stream first, so two tasks never write to the same state.
    closeStream();
    isProgressDismissed = false;
    store.setState({ isMismatchShown: false, ...noProgress });
    closeStream = subscribeToCrossInstockPreCreateProgress(taskId, {
      onProgress: progress => showProgress(order, progress),
      onError: message => fail(order, message),
    });
  }

  function showProgress(order: MismatchedOrder, progress: CrossInstockPreCreateProgress): void {
    const { status, info, created, total, failedTask, isDone } = progress;
    // The server reports a failed task in an ordinary message, not as a stream error.
    if (status !== 1) {
      fail(order, info || t('instock_scan_create_product_failed'));
      return;
    }
    // Adds to the failures known so far, as a message needn't repeat them.
    const failedTasks = withFailedProducts(store.getState().failedTasks, failedTask);
    // A message without a total keeps the earlier counts: after 2 of 5 it still says 2 of 5. The
    // popup first shows with the first total above 0, unless the user has put it away.
    store.setState({
      failedTasks,
      ...(total > 0 && { created, total, isProgressShown: !isProgressDismissed }),
    });
    if (isDone) void finish(order);
  }

  async function finish(order: MismatchedOrder): Promise<void> {
    // The stream is closed before the wait, so its end can't be taken for a failure during the
    // synchronisation.
    closeStream();
    store.setState({ isSyncing: true, isProgressShown: true });
    try {
      await page.bridge.syncDataWithServer();
    } catch (error) {
      console.warn('[CodeScanner] sync pre-created products failed:', error);
      // When the screen has gone, its user gets no toast for it.
      if (!isClosed) fail(order, t('Data synchronization failed'));
      return;
    }
    store.setState({ isSyncing: false, isProgressShown: false });
    openStockIn(order);
  }

  // Ends everything at once: stream, popup and turn. The turn has to end here, because the first
  // popup is closed by now and offers no way to cancel.
  function fail({ turn }: MismatchedOrder, message: string): void {
    closeStream();
    store.setState({ isProgressShown: false, isSyncing: false });
    turn.end();
    showToast(message, TOAST_TIME);
  }

  function openStockIn({ receiptNo, turn }: MismatchedOrder, saleProductAlreadyExists = false): void {
    // Else it would take the place of whatever screen is in front.
    if (isClosed || !page.navigation.isFocused()) {
      turn.end();
      return;
    }
    // `replace` leaves no way back to the scan. Empty values are left out of the parameters
    // instead of being passed on.
    page.navigation.replace('StockInOrder', {
      mode: 'create',
      ...(receiptNo && { receiptNo }),
      ...(saleProductAlreadyExists && { saleProductAlreadyExists }),
    });
  }

  return {
    read: store.getState,
    subscribe: store.subscribe,
    /** The screen has been drawn anew. */
    update(nextPage: PreCreationPage) {
      page = nextPage;
    },
    offer,
    start,

    cancel() {
      // A request that is still running isn't stopped; `ask` finds the turn over when its answer
      // comes.
      store.setState({ isMismatchShown: false });
      store.getState().order?.turn.end();
    },

    chooseSupplier() {
      // Two quick taps would open it twice.
      if (!page.navigation.isFocused()) return;
      page.navigation.push('SelectSupplier', {
        factoryClassId: store.getState().order?.factoryClassId,
        onSelect(supplier: SupplierCandidate) {
          // Read anew, since the choice comes much later than the tap. The order is copied, not
          // changed, so that subscribers see a new one.
          const { order } = store.getState();
          if (order) store.setState({ order: { ...order, supplier } });
        },
      });
    },

    dismissProgress() {
      // Remembered, or the next message would show the popup again. The stream goes on.
      isProgressDismissed = true;
      store.setState({ isProgressShown: false });
    },

    /** The screen lives until the call that this answers with. */
    open() {
      isClosed = false;
      // Work already under way isn't stopped, but `isClosed` keeps it from opening a screen.
      return () => {
        isClosed = true;
        clearTimeout(opening);
        closeStream();
      };
    },
  };
}

export type PreCreation = ReturnType<typeof createPreCreation>;

/** Whether products belong to suppliers. */
export function asksSupplier({ product_factory }: Record<string, unknown>): boolean {
  return isOne(product_factory);
}

/**
 * Read from the current configuration at each call. A mode without `preCreate` counts as not
 * having it, and `start` then does nothing.
 */
function hasPreCreation(factoryClassId: FactoryClassId): boolean {
  const { fixConfiguration } = useAppStore.getState();
  return getInstockModeConfig(factoryClassId, fixConfiguration).preCreate?.enabled === true;
}
