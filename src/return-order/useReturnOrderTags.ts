import { useState } from 'react';
import { playSound } from '#/bridge/appChannels';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { AssociationProduct } from '#/import-association/associationRecords';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmitArgs } from '#/order/draft/orderSubmission';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { resolveSaleProductConfig } from '#/order/lines/productConfig';
import { createHolder } from '#/order/workflow/page/holder';
import type { TaggedOrder } from '#/rfid/orderTagWriter';
import { submitWithTags } from '#/rfid/submitWithTags';
import { useRfidBatchSession } from '#/rfid/useRfidBatchSession';
import { useRfidDeviceSession } from '#/rfid/useRfidDeviceSession';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { useSameFunction } from '#/utils/useSameFunction';
import { returnOrderConfig } from './returnOrderConfig';
import { createReturnOrderTags } from './returnOrderTags';

/** What the order's page shows of the reader and the tags. */
export interface ReturnOrderTagControls {
  isReaderShown: boolean;
  isScanning: boolean;
  onlySold: boolean;
  exceptionCount: number;
  onScanPress: () => void;
  onOnlySoldChange: (onlySold: boolean) => void;
  onExceptionPress: () => void;
  /** Brings the lines into sight; the reader's own trigger needs it, too. */
  onShowSelectedReady: (showSelected: (() => void) | null) => void;
  /** To be told of each change; nothing once the page has gone. */
  onOrderChange: (order: TaggedOrder | undefined) => void;
  onProductsCleared: () => void;
}

const noExceptions: readonly SoldEpcException[] = [];

/** Reads tags into the return order of a screen that was opened in this mode. */
export function useReturnOrderTags(openedAs: OrderMode) {
  const { objectForNestedKeyPath } = useAppFixedConfig();
  const [tags] = useState(createReturnOrderTags);
  const [order] = useState(() => createHolder<TaggedOrder>());
  const [showSelected] = useState(() => createHolder<() => void>());
  const [mode, setMode] = useState<OrderMode | undefined>(openedAs);
  const [onlySold, setOnlySold] = useState(false);
  const [exceptions, setExceptions] = useState(noExceptions);
  const [returnedCount, setReturnedCount] = useState(0);
  const [isPanelOpen, setPanelOpen] = useState(false);
  const [isCovered, setCovered] = useState(false);
  const [isSaving, setSaving] = useState(false);

  const seen = useRfidBatchSession({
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
    onError(failure, { stage }) {
      console.warn('[ReturnOrderScreen] RFID batch failed:', stage, failure);
      const message =
        stage === 'resolve'
          ? `${t('rfid_tag_parse_failed')}\n${t('Please Try again')}`
          : failureMessage(failure);
      tags.noteFailure(message);
      tell(message, 2000);
    },
  });
  const isAllowed = resolveSaleProductConfig(objectForNestedKeyPath).configType === 'QUANTITY_COLOR_SIZE';
  const reader = useRfidDeviceSession({
    enabled: isAllowed && mode !== 'view',
    suspended: isCovered || isPanelOpen || isSaving,
    hardwareTriggerEnabled: true,
    onHardwareTrigger: () => toggleScan(),
    onTag: ({ epc }) => seen.enqueue(epc),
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
      await tags.accept(products);
    } catch (error) {
      console.warn('[ReturnOrderScreen] accept returned RFID failed:', error);
      tell(failureMessage(error), 2000);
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

  const submit = useSameFunction((args: OrderSubmitArgs) => {
    setSaving(true);
    return submitWithTags(
      reader,
      () => tags.finish(seen),
      async () => returnOrderConfig.submit?.(args),
    ).finally(() => setSaving(false));
  });

  const isEdited = mode !== undefined && mode !== 'view';
  const controls: ReturnOrderTagControls = {
    isReaderShown: isAllowed && isEdited && (reader.settingsEnabled === true || reader.ready),
    isScanning: reader.scanning,
    onlySold,
    exceptionCount: Math.max(returnedCount, exceptions.length),
    onScanPress: toggleScan,
    onOnlySoldChange(value) {
      tags.setOnlySold(value, seen);
      setOnlySold(value);
    },
    onExceptionPress: () => setPanelOpen(true),
    onShowSelectedReady: showSelected.put,
    onOrderChange: follow,
    onProductsCleared: forgetTags,
  };
  return {
    submit,
    controls,
    exceptions,
    isPanelOpen,
    closePanel: () => setPanelOpen(false),
    accept,
    onBlockingOverlayChange(isBlocked: boolean) {
      tags.setCovered(isBlocked);
      setCovered(isBlocked);
    },
  };
}

function failureMessage(failure: unknown): string {
  return failure instanceof Error ? failure.message : '';
}

function tell(message: string, duration = 1200): void {
  if (message !== '') useAppStore.getState().actions.showToast({ message, duration });
}
