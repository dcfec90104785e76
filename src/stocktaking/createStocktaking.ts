import { copyStockAnew } from '#/data/copyStockAnew';
import { isAccepted, messageText } from '#/network/answers';
import { createSubmission } from '#/network/createSubmission';
import { isNetworkRequestError } from '#/network/HttpClient';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { resolveEpcSkuIdsFromEpcs } from '#/rfid/epcSkuResolver';
import type { ResolvedRfidTag } from '#/rfid/ResolvedRfidTag';
import { createRfidBatchSession } from '#/rfid/rfidBatchSession';
import { REST_PATIENCE, type RfidDeviceSession } from '#/rfid/rfidDeviceSession';
import { playStockInRfidSound } from '#/rfid/stockInRfidSound';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { withLoadingToast } from '#/store/withLoadingToast';
import { endsWithin } from '#/utils/endsWithin';
import { createPacedState } from './createPacedState';
import { createProductLocks, tellFailure } from './productLocks';
import { type ResolvedStocktakingEpc, resolveStocktakingEpcs } from './resolveStocktakingEpcs';
import { type StocktakingProductGroup, withCountedTags, withOwners } from './StocktakingProductGroup';
import {
  isStocktakingSessionExpiredError,
  type LockAnswer,
  type ProductLockRecord,
  saveStocktakingAdjustment,
  stocktakingAdjustment,
} from './stocktakingServer';
import { expandStocktakingTestEpcs } from './stocktakingTestEpcs';

export interface StocktakingWarehouse {
  id: string;
  /** Its name. */
  value: string;
}

export interface StocktakingState {
  groups: readonly StocktakingProductGroup[];
  warehouse?: StocktakingWarehouse;
  /** Only this product's tags count. */
  filter?: { id: string; productNo: string };
  /** What the user still holds of an earlier count. */
  leftoverLocks: readonly ProductLockRecord[];
  setUnscannedSkuToZero: boolean;
  isSaving: boolean;
  isLeaving: boolean;
}

interface Surroundings {
  /** Read anew each time: a screen hands over another one with every drawing. */
  reader: () => Pick<RfidDeviceSession, 'ready' | 'scanning' | 'toggle' | 'stop' | 'release'>;
  onCleared: () => void;
}

/** While tags pour in, the list is drawn three times a second. */
const DRAWING_PAUSE = 330;

/**
 * A count: each tag is one piece of its goods. The products are locked on the server as long as they are counted, and
 * a save makes what was counted the stock.
 */
export function createStocktaking(
  { reader, onCleared }: Surroundings,
  defaultWarehouse?: StocktakingWarehouse,
) {
  const state = createPacedState<StocktakingState>(
    {
      groups: [],
      warehouse: defaultWarehouse,
      leftoverLocks: [],
      setUnscannedSkuToZero: false,
      isSaving: false,
      isLeaving: false,
    },
    DRAWING_PAUSE,
  );
  const locks = createProductLocks();
  const intake = createRfidBatchSession(() => ({
    batchSize: 200,
    flushDelayMs: 16,
    resolveBatch: epcs => resolveEpcSkuIdsFromEpcs(epcs, { passOnFailure: true }),
    onResolved: countResolvedTags,
    onError(failure, context) {
      hasBatchFailed = true;
      console.warn('[Stocktaking][RFID] batch failed', failure, context);
    },
  }));
  let userId = '';
  let hasWarehouses = false;
  /** The one that is counted. A half typed name in the field changes nothing yet. */
  let countedWarehouseId = '';
  let lockRecords: readonly ProductLockRecord[] = [];
  let isClosed = false;
  let hasBatchFailed = false;
  /** The server has refused the count: another phone of the same user may have given its locks back. */
  let mayLackLocks = false;
  let submission = createSubmission();
  /** Whether the server has taken the count; a leave waits for it. */
  let storing: Promise<boolean> | undefined;
  let leaving: Promise<void> | undefined;

  const warehouseId = () => (hasWarehouses ? countedWarehouseId : '');
  const lacksWarehouse = () => hasWarehouses && !state.now().warehouse?.id;
  const isBusy = () => state.now().isLeaving || state.now().isSaving;

  function followWarehouse(): void {
    const id = hasWarehouses ? (state.now().warehouse?.id ?? '') : '';
    if (id === '' || id === countedWarehouseId) return;
    const isFirst = countedWarehouseId === '';
    countedWarehouseId = id;
    if (!isFirst) void clearStocktaking();
  }

  /** Undefined for products that nobody else counts. */
  function ownerOf(productId: string): string | undefined {
    return lockRecords.find(({ product_id, user_id }) => product_id === productId && user_id !== userId)
      ?.add_real_name;
  }

  function receiveTag(epc: string): void {
    if (state.now().isLeaving) return;
    const taken = expandStocktakingTestEpcs(epc).filter(tag => intake.enqueue(tag));
    if (taken.length > 0) playStockInRfidSound('add');
  }

  async function countResolvedTags(
    resolved: readonly ResolvedRfidTag[],
    isWanted: () => boolean,
  ): Promise<void> {
    if (hasWarehouses && warehouseId() === '') {
      console.warn('[Stocktaking][RFID] batch skipped: warehouse not selected', resolved.length);
      intake.releaseSeenEpcs(resolved.map(({ epc }) => epc));
      return;
    }
    const { filter } = state.now();
    const tags = await skusOfTags(
      resolved.filter(({ skuIds }) => filter === undefined || skuIds.product_id === filter.id),
    );
    if (!isWanted() || tags.length === 0) return;
    const productIds = [...new Set(tags.map(({ productId }) => productId))];
    await locks.untilUnlocked(productIds);
    if (!isWanted()) return;
    void lockProducts(productIds.filter(id => ownerOf(id) === undefined && !locks.isHeld(id)));
    state.changeOften({ groups: withCountedTags(state.now().groups, tags, ownerOf) });
  }

  /** What the list knows of its goods need not be looked up again. */
  async function skusOfTags(tags: readonly ResolvedRfidTag[]): Promise<ResolvedStocktakingEpc[]> {
    const groups = new Map(state.now().groups.map(group => [group.productId, group]));
    const listedSku = ({ skuIds: { product_id, color_id, size_id } }: ResolvedRfidTag) =>
      groups.get(product_id)?.skus.find(({ colorId, sizeId }) => colorId === color_id && sizeId === size_id);
    const found = await resolveStocktakingEpcs(
      tags.filter(tag => !listedSku(tag)),
      warehouseId(),
    );
    const newTags = new Map(found.map(tag => [tag.epc, tag]));
    return tags.flatMap(tag => {
      const epc = normalizedEpc(tag.epc);
      const sku = listedSku(tag);
      return sku ? { ...sku, epc } : (newTags.get(epc) ?? []);
    });
  }

  /** False when the server couldn't be asked, of which the user is told. */
  async function lockProducts(productIds: readonly string[]): Promise<boolean> {
    if (productIds.length === 0) return true;
    return locks.lock(productIds, warehouseId(), {
      isWanted: () => !state.now().isLeaving,
      onAnswer: markLockedByOthers,
    });
  }

  function markLockedByOthers({ lockedByOthers }: LockAnswer): void {
    if (lockedByOthers.length === 0) return;
    const ids = new Set(lockedByOthers.map(({ product_id }) => product_id));
    lockRecords = [...lockRecords.filter(({ product_id }) => !ids.has(product_id)), ...lockedByOthers];
    const owners = new Map(lockedByOthers.map(record => [record.product_id, record.add_real_name]));
    state.change({ groups: withOwners(state.now().groups, productId => owners.get(productId)) });
  }

  /** Tags on the list stay counted, others can be read again. */
  function startNewCountGeneration({ keepsList }: { keepsList: boolean }): void {
    intake.reset();
    if (!keepsList) return;
    for (const { skus } of state.now().groups) for (const { epcs } of skus) intake.restoreSeenEpcs(epcs);
  }

  function changeFilter(filter: StocktakingState['filter']): void {
    if (filter?.id !== state.now().filter?.id) startNewCountGeneration({ keepsList: true });
    state.change({ filter });
  }

  /** Ends when the locks are given back, well or not. */
  async function clearStocktaking(): Promise<void> {
    // What it might still hand over is no longer taken.
    reader()
      .stop()
      .catch(() => {});
    startNewCountGeneration({ keepsList: false });
    lockRecords = [];
    submission = createSubmission();
    state.change({ groups: [] });
    onCleared();
    // Each failure was told.
    await locks.releaseAllProductLocks().catch(() => {});
  }

  function mayScan(): boolean {
    if (isBusy()) return false;
    if (!lacksWarehouse()) return true;
    showToast(t('please_select_a_warehouse'));
    return false;
  }

  async function toggleScanFromButton(): Promise<void> {
    const { scanning, toggle } = reader();
    if (isBusy() || (!scanning && !mayScan())) return;
    try {
      if (scanning) {
        await stopScan(toggle);
        return;
      }
      intake.resume();
      if (await toggle()) return;
      showToast(t(reader().ready ? 'stocktaking_rfid_start_failed' : 'stocktaking_rfid_not_ready'));
    } catch (failure) {
      console.warn('[Stocktaking][RFID] scan button failed:', failure);
      showToast(t('stocktaking_rfid_start_error'));
    }
  }

  async function stopScan(toggle: () => Promise<boolean>): Promise<void> {
    const drained = intake.stopAndDrain();
    try {
      // It may have stopped by itself before the press, which then started it.
      if (await toggle()) intake.resume();
      else await drained;
    } catch (failure) {
      intake.resume();
      throw failure;
    }
  }

  async function saveStocktaking(): Promise<void> {
    if (isBusy()) return;
    state.change({ isSaving: true });
    const { showLoadingToast, hideToast } = useAppStore.getState().actions;
    // The screen takes no touches, and locks are asked for without a sign of their own.
    showLoadingToast(t('Loading'));
    storing = storeCount().catch(failure => {
      console.warn('[Stocktaking] save failed:', failure);
      return refuse('stocktaking_save_failed');
    });
    try {
      if (!(await storing)) return;
      const synchronised = copyStockAnew('Stocktaking');
      // After the page has gone, its sign would cover the next one.
      if (!isClosed) await withLoadingToast(synchronised);
      // Their loading sign would take the message away.
      await clearStocktaking();
      showToast(t('stocktaking_save_success'));
    } finally {
      storing = undefined;
      if (useAppStore.getState().ui.toast?.type === 'loading') hideToast();
      state.change({ isSaving: false });
    }
  }

  function refuse(key: string): false {
    showToast(t(key));
    return false;
  }

  /** False when the count isn't stored, of which the user is told. */
  async function storeCount(): Promise<boolean> {
    hasBatchFailed = false;
    const isCounted = await intake.stopAndDrain();
    // No more tags are taken, whether or not it comes to rest.
    await endsWithin(REST_PATIENCE, reader().stop());
    // The user is to see what goes out.
    state.show();
    if (!isCounted || hasBatchFailed) return refuse('stocktaking_save_failed');
    if (!(await locks.untilAnswered())) return false;

    const { groups } = state.now();
    if (groups.length === 0) return refuse('stocktaking_select_product');
    if (lacksWarehouse()) return refuse('please_select_a_warehouse');
    const own = groups.filter(group => !group.isLockedByOther).map(({ productId }) => productId);
    if (own.length === 0) return refuse('stocktaking_product_inventory_in_progress');
    if (!(await lockProducts(own.filter(id => mayLackLocks || !locks.isHeld(id))))) return false;
    mayLackLocks = false;
    // A colleague's products are marked by now: the next save leaves them out.
    if (!own.every(locks.isHeld)) return refuse('stocktaking_save_failed');
    return sendCount();
  }

  async function sendCount(): Promise<boolean> {
    const { groups, setUnscannedSkuToZero } = state.now();
    const skuRows = groups.filter(group => !group.isLockedByOther).flatMap(({ skus }) => skus);
    const adjustment = stocktakingAdjustment({ skuRows, setUnscannedSkuToZero, warehouseId: warehouseId() });
    const { adjust_date: _, ...contents } = adjustment;
    const send = () => submission.send(adjustment, saveStocktakingAdjustment, contents);
    try {
      let answer = await send();
      // The server has stored an earlier count, whose answer was lost.
      if (submission.isOutdated()) answer = await send();
      if (isAccepted(answer)) return true;
      mayLackLocks = true;
      showToast(messageText(answer.info) || t('stocktaking_save_failed'));
    } catch (failure) {
      tellFailure(failure);
    }
    return false;
  }

  /** Gives everything back, then lets the screen go. */
  async function leave(letGo: () => void): Promise<void> {
    if (storing && !(await storing)) return;
    state.change({ isLeaving: true });
    startNewCountGeneration({ keepsList: true });
    try {
      await endsWithin(REST_PATIENCE, reader().stop());
      await endsWithin(REST_PATIENCE, reader().release());
      await locks.releaseAllProductLocks();
      letGo();
    } catch (failure) {
      console.warn('[Stocktaking][RFID] release before leave failed:', failure);
      state.change({ isLeaving: false });
      if (!isStocktakingSessionExpiredError(failure) && !isNetworkRequestError(failure)) tellFailure(failure);
    }
  }

  return {
    current: state.shown,
    subscribe: state.subscribe,
    /** The screen's list has come up with them, which takes a slow phone a while. */
    groupsDrawn(groups: StocktakingState['groups']) {
      if (groups === state.shown().groups) state.drawn();
    },

    /** For as long as the screen is there; answers how to end it. */
    open() {
      isClosed = false;
      return () => {
        isClosed = true;
        // What is being saved needs its locks.
        void Promise.resolve(storing).then(() => {
          intake.reset();
          // Each failure was told.
          locks.releaseAllProductLocks().catch(() => {});
        });
      };
    },
    /** What the configuration says; it may come after the first drawing. */
    setHasWarehouses(value: boolean) {
      hasWarehouses = value;
      followWarehouse();
    },
    setLockRecords(records: readonly ProductLockRecord[], ownUserId: string) {
      userId = ownUserId;
      lockRecords = records;
      state.change({ leftoverLocks: records.filter(({ user_id }) => user_id === ownUserId) });
    },
    async unlockOwnLeftoverLocks() {
      const own = (record: ProductLockRecord) => record.user_id === userId;
      // What is being counted again stays locked.
      const ids = state
        .now()
        .leftoverLocks.map(({ product_id }) => product_id)
        .filter(id => !locks.isHeld(id));
      if (ids.length > 0) await locks.unlock([...new Set(ids)]);
      lockRecords = lockRecords.filter(record => !own(record));
      state.change({ leftoverLocks: [] });
    },

    chooseWarehouse(warehouse: StocktakingWarehouse) {
      state.change({ warehouse });
      followWarehouse();
    },
    selectFilterProduct: (id: string, productNo: string) => changeFilter({ id, productNo }),
    clearFilter: () => changeFilter(undefined),
    setUnscannedSkuToZero: (value: boolean) => state.change({ setUnscannedSkuToZero: value }),

    receiveTag,
    /** Asked when the trigger would start a scan. */
    shouldHandleHardwareTrigger() {
      if (!mayScan()) return false;
      intake.resume();
      return true;
    },
    toggleScanFromButton,
    clearStocktaking,
    saveStocktaking,
    /** One at a time: further presses on the back button change nothing. */
    leave(letGo: () => void): Promise<void> {
      leaving ??= leave(letGo).finally(() => {
        leaving = undefined;
      });
      return leaving;
    },
  };
}

export type Stocktaking = ReturnType<typeof createStocktaking>;
