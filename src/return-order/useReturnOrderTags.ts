import { useState } from 'react';
import { playSound } from '#/bridge/appChannels';
import type { AssociationProduct } from '#/import-association/associationRecords';
import { failureMessage } from '#/network/failureMessage';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { createHolder } from '#/order/workflow/page/holder';
import type { TaggedOrder } from '#/rfid/orderTagWriter';
import { type OrderTagControls, useOrderTags } from '#/rfid/useOrderTags';
import { showToast } from '#/store/showToast';
import { useSameFunction } from '#/utils/useSameFunction';
import { createReturnOrderTags } from './returnOrderTags';

export interface ReturnOrderTagControls extends OrderTagControls {
  onlySold: boolean;
  onOnlySoldChange: (onlySold: boolean) => void;
  /** Brings the lines into sight; the reader's own trigger needs it, too. */
  onShowSelectedReady: (showSelected: (() => void) | null) => void;
  onProductsCleared: () => void;
}

const noExceptions: readonly SoldEpcException[] = [];

/** Reads tags into the return order of a screen that was opened in this mode. */
export function useReturnOrderTags(openedAs: OrderMode) {
  const [tags] = useState(createReturnOrderTags);
  const [order] = useState(() => createHolder<TaggedOrder>());
  const [showSelected] = useState(() => createHolder<() => void>());
  const [mode, setMode] = useState<OrderMode | undefined>(openedAs);
  const [onlySold, setOnlySold] = useState(false);
  const [exceptions, setExceptions] = useState(noExceptions);
  const [returnedCount, setReturnedCount] = useState(0);

  const { reader, seen, takeIn, setPanelOpen, shown, screen } = useOrderTags({
    mode,
    tags,
    async onResolved(read) {
      if (!order.get() || mode === 'view') return;
      for (const { epc } of read) {
        playSound('addQuantity').catch(error =>
          console.warn('[ReturnOrderScreen] RFID resolve sound failed:', epc, error),
        );
      }
      await tags.merge(read);
      setReturnedCount(tags.returnedCount());
    },
    onBatchError(failure, { stage }) {
      console.warn('[ReturnOrderScreen] RFID batch failed:', stage, failure);
      const message = `${t('rfid_tag_parse_failed')}\n${t('Please Try again')}`;
      tell(stage === 'resolve' ? message : messageOf(failure), 2000);
    },
    onHardwareTrigger: () => toggleScan(),
    onError(error) {
      console.warn('[ReturnOrderScreen] RFID device failed:', error);
      tell(error.message || t('rfid_scan_failed'));
    },
  });

  async function toggleScan(): Promise<void> {
    if (!isUsableCurrencyId(order.get()?.getDraft().currencyId)) {
      showToast(t('please_select_currency_first'));
      return;
    }
    showSelected.get()?.();
    const wasScanning = reader.scanning;
    try {
      if (wasScanning) await reader.stop();
      else if (!(await reader.start())) tell(t('rfid_not_initialized'));
    } catch (error) {
      console.warn('[ReturnOrderScreen] toggle RFID scan failed:', error);
      tell(t(wasScanning ? 'rfid_scan_stop_failed' : 'rfid_scan_start_failed'));
    }
  }

  const follow = useSameFunction((next: TaggedOrder | undefined) => {
    order.put(next ?? null);
    const isAnother = tags.follow(next, seen);
    setMode(next?.mode);
    const waiting = next?.getDraft().rfidExceptions;
    setExceptions(waiting?.length ? waiting : noExceptions);
    setReturnedCount(tags.returnedCount());
    if (!isAnother) return;
    setOnlySold(false);
    setPanelOpen(false);
  });

  async function accept(products: readonly AssociationProduct[]): Promise<void> {
    try {
      await takeIn(tags.accept(products));
    } catch (error) {
      console.warn('[ReturnOrderScreen] accept returned RFID failed:', error);
      tell(messageOf(error), 2000);
      return;
    }
    setReturnedCount(tags.returnedCount());
    if (!order.get()?.getDraft().rfidExceptions?.length) setPanelOpen(false);
  }

  function forgetTags(): void {
    tags.clear(seen);
    setExceptions(noExceptions);
    setReturnedCount(0);
    setPanelOpen(false);
    reader
      .stop()
      .catch(error => console.warn('[ReturnOrderScreen] stop RFID after clearing products failed:', error));
  }

  const controls: ReturnOrderTagControls = {
    ...shown,
    onlySold,
    exceptionCount: Math.max(returnedCount, exceptions.length),
    onScanPress: toggleScan,
    onOnlySoldChange(value) {
      tags.setOnlySold(value, seen);
      setOnlySold(value);
    },
    onShowSelectedReady: showSelected.put,
    onOrderChange: follow,
    onProductsCleared: forgetTags,
  };
  return { ...screen, controls, exceptions, accept };
}

/** Empty for a failure that says nothing. */
function messageOf(failure: unknown): string {
  return failure instanceof Error && failure.message !== '' ? failureMessage(failure, 'request_failed') : '';
}

function tell(message: string, duration = 1200): void {
  if (message !== '') showToast(message, duration);
}
