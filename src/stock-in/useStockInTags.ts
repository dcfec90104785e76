/*
 * Joins the tag reader to a stock-in draft. Readings pass through `takeTag` into the batch session
 * of `useOrderTags` and on to `tags.merge`. `tags` is one mutable object kept by the hook:
 * callbacks ask it for the current draft and reading mode, while the React state beside it serves
 * rendering. A scan press goes through `pressScan` either to `start` or over the supplier popup,
 * `scanFrom` and an effect that starts once reading is no longer suspended. Starting, switching
 * subtraction, taking over and confirming share one busy flag and so cannot overlap.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { AssociationProduct } from '#/import-association/associationRecords';
import { failureMessage } from '#/network/failureMessage';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import type { OrderMode, OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import type { BeforeSave } from '#/order/draft/orderSubmission';
import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import { isLockedByFunds } from '#/order/lines/OrderItem';
import { stockInProductEditPolicy } from '#/order/lines/stockInOrderSwitches';
import type { TaggedOrder } from '#/rfid/orderTagWriter';
import type { RfidBatchSession } from '#/rfid/rfidBatchSession';
import {
  playStockInRfidSound,
  preloadStockInRfidSounds,
  stopStockInRfidSounds,
} from '#/rfid/stockInRfidSound';
import { type OrderTagControls, useOrderTags } from '#/rfid/useOrderTags';
import { showToast } from '#/store/showToast';
import { useSameFunction } from '#/utils/useSameFunction';
import { expandStockInRfidBulkScanTestEpcs } from './AppRfidBulkScanTest';
import { supplierMissing } from './associationProducts';
import { countRfidExceptions } from './rfidExceptionGoods';
import { createStockInTags, rawEpcTags, type ScanSupplier } from './stockInTags';
import { useBulkScanTest } from './useBulkScanTest';
import { useSupplierChoice } from './useSupplierChoice';

export interface StockInTagControls extends OrderTagControls {
  isSubtracting: boolean;
  onSubtractionChange: (isSubtracting: boolean) => void;
  /** True: products are entered once their supplier is chosen. */
  onBeforeProductSelection: (open: (context?: ProductEntryOpenContext) => void) => boolean;
  onProductsCleared: () => void;
}

/**
 * Derived from the hook, so a change to what it returns reaches the users of this type by itself.
 */
export type StockInTagging = ReturnType<typeof useStockInTags>;

/**
 * One shared array: setting it again for a draft without exceptions leaves the state identical and
 * causes no extra render.
 */
const noExceptions: readonly StockInRfidException[] = [];
const TOAST_TIME = 1200;

/** Reads tags into the stock-in of a screen that was opened in this mode, and asks whose goods come in. */
export function useStockInTags(openedAs: OrderMode, routeParams: OrderRouteParams) {
  const isSupplierRequired = !useAppFixedConfig().boolValueForNestedKeyPath('config.product_factory', '1');
  const testSettings = useBulkScanTest();
  // The function is passed, not called, so one tags object is made and outlives the renders.
  const [tags] = useState(createStockInTags);
  const [mode, setMode] = useState<OrderMode | undefined>(openedAs);
  const [isSubtracting, setSubtracting] = useState(false);
  const [supplier, setSupplier] = useState<ScanSupplier>();
  // A start that waits: set by `scanFrom`, cleared by `startAfterChoice`.
  const [startsNext, setStartsNext] = useState(false);
  const [unlinked, setUnlinked] = useState(noExceptions);
  const [instocked, setInstocked] = useState(noExceptions);
  const [exclusively] = useState(oneAtATime);
  const supplierChoice = useSupplierChoice({ getLines: () => tags.draft()?.items ?? [], scanFrom });

  // Reading is suspended while the supplier popup is visible. Repeats are sorted out in `takeTag`,
  // through `hasSeenEpc`.
  const { reader, seen, takeIn, isSuspended, setPanelOpen, shown, screen } = useOrderTags({
    mode,
    tags,
    readsAllProducts: true,
    powerProfile: 'instock',
    dedupeWindowMs: 0,
    logTagEvents: false,
    suspended: supplierChoice.popup.visible,
    takeTag,
    resolveBatch: rawEpcTags,
    onResolved: tags.merge,
    // A failure while resolving is told as unreadable tags, one at another stage as goods that
    // could not be processed.
    onBatchError(failure, { stage }) {
      console.warn('[StockInOrderScreen] RFID batch failed:', failure);
      tell(stage === 'resolve' ? 'rfid_tag_parse_failed' : 'rfid_inbound_detail_process_failed');
    },
    onHardwareTrigger: () => pressScan(),
    onError({ code, message }) {
      console.warn('[StockInOrderScreen] RFID device failed:', code, message);
      if (code === 'already_scanning') tell('rfid_scan_already_active');
      else showToast(message || t('rfid_scan_failed'), TOAST_TIME);
    },
  });

  useEffect(() => {
    preloadStockInRfidSounds();
    // The stop function itself is the cleanup, so the sounds end with the screen.
    return stopStockInRfidSounds;
  }, []);

  function takeTag(read: string, { hasSeenEpc, enqueue }: RfidBatchSession): void {
    // Asked of `tags` and not of the state, which would still show the mode of the last render.
    const { isSubtracting: subtracts } = tags.reading();
    for (const epc of expandStockInRfidBulkScanTestEpcs(read, testSettings)) {
      // While subtracting, an EPC that `tags` does not hold has nothing to be taken from, so it is
      // passed over without a sound.
      if (hasSeenEpc(epc) || (subtracts && !tags.holds(epc))) continue;
      // The sound depends on the queue accepting the EPC, so it stands for a counted tag, not for
      // a mere reading.
      if (enqueue(epc)) playStockInRfidSound(subtracts ? 'subtract' : 'add');
    }
  }

  // Shared by the scan button and the hardware trigger. A resting reader ignores the press,
  // although `controls.isScanning` is true then.
  async function pressScan(): Promise<void> {
    const draft = tags.draft();
    // Until the order is there, nobody knows whether goods may come into it.
    if (!draft || isSuspended || reader.resting || mode === 'view') return;
    if (draft.items.some(isLockedByFunds)) tell('supplier_product_locked', 1400);
    else if (reader.scanning) await stop();
    else if (isSupplierRequired) supplierChoice.askBeforeScan();
    else await start();
  }

  function start(): Promise<void> {
    return exclusively(async () => {
      preloadStockInRfidSounds();
      try {
        if (tags.reading().isSubtracting) {
          // Queued readings are finished before the memory is wiped; otherwise one of them could
          // be read and queued a second time. The wipe is needed because a tag added earlier is
          // still known as seen, and `takeTag` would skip it when it is to be subtracted.
          await seen.flushAndWait();
          tags.forget(seen);
        } else {
          // Not before: a tag that lies there would be asked for, and sound, without end.
          tags.forgetUnknown(seen);
        }
        // A false result is told as a reader that is not ready; a rejection ends in the catch
        // below.
        if (await reader.start()) tell('rfid_scan_started', 1000);
        else tell('rfid_not_initialized');
      } catch (error) {
        console.warn('[StockInOrderScreen] start RFID scan failed:', error);
        tell('rfid_scan_start_failed');
      }
    });
  }

  // Runs outside `exclusively`, so a stop is not dropped while other work is busy.
  async function stop(): Promise<void> {
    try {
      await reader.stop();
      tell('rfid_scan_stopped', 1000);
    } catch (error) {
      console.warn('[StockInOrderScreen] stop RFID scan failed:', error);
      tell('rfid_scan_stop_failed');
    }
  }

  // As an effect event it reaches the `start` of the latest render without being a dependency. The
  // flag is cleared first, so one choice gives one start.
  const startAfterChoice = useEffectEvent(() => {
    setStartsNext(false);
    void start();
  });
  useEffect(() => {
    if (startsNext && !isSuspended) startAfterChoice();
  }, [startsNext, isSuspended]);

  // The order matters: the pause keeps new readings out, the flush settles queued ones under the
  // old mode, and only then does the mode change. Switching on forgets held tags too, so they can
  // be read again and taken off; switching off keeps them as seen, so goods still in the order are
  // not added twice.
  const switchSubtraction = (subtracts: boolean) =>
    exclusively(async () => {
      await reader.pause();
      await seen.flushAndWait();
      tags.changeReading({ isSubtracting: subtracts });
      tags.forget(seen, { keepsHeld: !subtracts });
      setSubtracting(subtracts);
      reader.resume();
    });

  async function scanFrom(chosen: ScanSupplier): Promise<void> {
    // What was read before came from the supplier before.
    await seen.flushAndWait();
    tags.changeReading({ supplier: chosen });
    setSupplier(chosen);
    setStartsNext(true);
  }

  // Takes each change of the screen's order. Without an order the mode is undefined and both
  // exception lists are empty.
  const follow = useSameFunction((opened: TaggedOrder | undefined) => {
    const order = opened && withSettledGoods(opened);
    if (tags.follow(order, seen)) setPanelOpen(false);
    const draft = order?.getDraft();
    setMode(order?.mode);
    setUnlinked(draft?.stockInRfidUnlinkedEpcs ?? noExceptions);
    setInstocked(draft?.stockInRfidInstockedEpcs ?? noExceptions);
  });

  // Unlike `confirm`, it leaves the panel as it is after success.
  const takeOver = (products: readonly AssociationProduct[]) =>
    exclusively(async () => {
      try {
        await takeIn(tags.takeOver(products, isSupplierRequired));
      } catch (error) {
        console.warn('[StockInOrderScreen] take over received goods failed:', error);
        tell('request_failed', 1400);
      }
    });

  // A missing supplier ends it before anything is taken in. The panel closes only after `takeIn`
  // has succeeded, so a failure leaves the products at hand for another try.
  const confirm = (products: readonly AssociationProduct[]) =>
    exclusively(async () => {
      if (supplierMissing(products)) {
        tell('select_supplier', 1400);
        return;
      }
      try {
        await takeIn(tags.confirm(products, routeParams));
        setPanelOpen(false);
      } catch (error) {
        console.warn('[StockInOrderScreen] confirm RFID association failed:', error);
        showToast(failureMessage(error, 'request_failed'));
      }
    });

  // The screen's own step runs first; the returned function then gets the outcome of the save. A
  // failed save leaves subtraction on, so the user goes on where they were.
  const beforeSave: BeforeSave = async () => {
    const end = await screen.beforeSave();
    return isSaved => {
      end?.(isSaved);
      if (!isSaved) return;
      // Both places must change together, or the switch would show one mode while readings follow
      // the other.
      tags.changeReading({ isSubtracting: false });
      setSubtracting(false);
    };
  };

  const controls: StockInTagControls = {
    ...shown,
    isScanning: reader.scanning || reader.resting,
    isSubtracting,
    exceptionCount: countRfidExceptions(unlinked) + countRfidExceptions(instocked),
    onScanPress: pressScan,
    onSubtractionChange: switchSubtraction,
    onOrderChange: follow,
    onBeforeProductSelection(enterProducts) {
      // When no supplier is required, false is returned and `enterProducts` is not called from
      // here.
      if (isSupplierRequired) supplierChoice.askBeforeEntry(enterProducts);
      return isSupplierRequired;
    },
    onProductsCleared() {
      // With the lines gone their tags must count as new, or the same goods could not be scanned
      // in again.
      tags.forget(seen);
      setPanelOpen(false);
    },
  };
  return {
    ...screen,
    beforeSave,
    controls,
    isSupplierRequired,
    supplier,
    supplierPopup: supplierChoice.popup,
    unlinked,
    instocked,
    takeOver,
    confirm,
  };
}

/** For tags, a stock-in whose goods are settled by their production order is only viewed, whatever else is edited. */
function withSettledGoods(order: TaggedOrder): TaggedOrder {
  // The copy with mode 'view' makes `pressScan` return early; the caller's order object keeps its
  // own mode.
  return stockInProductEditPolicy(order.getDraft()).allowProductAddition ? order : { ...order, mode: 'view' };
}

/** What is asked for meanwhile is left undone: it was a second tap. */
function oneAtATime() {
  // Kept in the closure, so all work passed to the same returned function shares it. A dropped
  // call resolves at once, just like finished work.
  let isBusy = false;
  return async (work: () => Promise<void>): Promise<void> => {
    if (isBusy) return;
    isBusy = true;
    try {
      await work();
    } finally {
      // Also after a failure, or one rejected piece of work would block all later ones.
      isBusy = false;
    }
  };
}

function tell(key: string, duration = TOAST_TIME): void {
  showToast(t(key), duration);
}
