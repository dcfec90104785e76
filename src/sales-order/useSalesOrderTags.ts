import { useState } from 'react';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { AssociationProduct } from '#/import-association/associationRecords';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmitArgs } from '#/order/draft/orderSubmission';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { resolveSaleProductConfig } from '#/order/lines/productConfig';
import type { TaggedOrder } from '#/rfid/orderTagWriter';
import { submitWithTags } from '#/rfid/submitWithTags';
import { useRfidBatchSession } from '#/rfid/useRfidBatchSession';
import { useRfidDeviceSession } from '#/rfid/useRfidDeviceSession';
import { useAppStore } from '#/store/useAppStore';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { useSameFunction } from '#/utils/useSameFunction';
import { salesOrderConfig } from './salesOrderConfig';
import { createSalesOrderTags, TAGS_NOT_COUNTED } from './salesOrderTags';

/** What the order's page shows of the reader and the tags. */
export interface SalesOrderTagControls {
  isReaderShown: boolean;
  isScanning: boolean;
  isDeducting: boolean;
  exceptionCount: number;
  onScanPress: () => void;
  onDeductionChange: (isDeducting: boolean) => void;
  onExceptionPress: () => void;
  /** To be told of each change; nothing once the page has gone. */
  onOrderChange: (order: TaggedOrder | undefined) => void;
}

const noExceptions: readonly SoldEpcException[] = [];

/** Reads tags into the sales order of a screen that was opened in this mode. */
export function useSalesOrderTags(openedAs: OrderMode) {
  const { objectForNestedKeyPath } = useAppFixedConfig();
  const [tags] = useState(createSalesOrderTags);
  const [mode, setMode] = useState<OrderMode | undefined>(openedAs);
  const [isDeducting, setDeducting] = useState(false);
  const [exceptions, setExceptions] = useState(noExceptions);
  const [isPanelOpen, setPanelOpen] = useState(false);
  const [isCovered, setCovered] = useState(false);
  /** While tags are let in or the order is saved. */
  const [isBusy, setBusy] = useState(false);

  const seen = useRfidBatchSession({
    onResolved: tags.merge,
    onError(failure, { stage }) {
      console.warn('[SalesOrderScreen] RFID batch failed:', stage, failure);
      tell(stage === 'resolve' ? 'RFID标签解析失败' : TAGS_NOT_COUNTED);
    },
  });
  const isAllowed = resolveSaleProductConfig(objectForNestedKeyPath).configType === 'QUANTITY_COLOR_SIZE';
  const isEdited = mode !== undefined && mode !== 'view';
  const reader = useRfidDeviceSession({
    enabled: isAllowed && mode !== 'view',
    suspended: isCovered || isPanelOpen || isBusy,
    hardwareTriggerEnabled: true,
    onTag: ({ epc }) => seen.enqueue(epc),
    onError(error) {
      console.warn('[SalesOrderScreen] RFID reader failed:', error);
      tell(error.message || 'RFID扫描失败');
    },
  });

  const follow = useSameFunction((order: TaggedOrder | undefined) => {
    tags.follow(order, seen);
    const draft = order?.getDraft();
    setMode(order?.mode);
    setDeducting(draft?.rfidDeductionEnabled ?? false);
    setExceptions(draft?.rfidExceptions?.length ? draft.rfidExceptions : noExceptions);
    if (!draft?.rfidExceptions?.length) setPanelOpen(false);
  });

  async function toggleScan(): Promise<void> {
    try {
      if (reader.scanning) await reader.stop();
      else if (!(await reader.start())) tell('RFID未初始化');
    } catch (error) {
      console.warn('[SalesOrderScreen] RFID scan failed:', error);
      tell('RFID扫描操作失败');
    }
  }

  async function accept(products: readonly AssociationProduct[]): Promise<void> {
    try {
      await tags.accept(products, () => {
        setBusy(true);
        setPanelOpen(false);
        return new Promise(runAfterStableLayout);
      });
    } catch (error) {
      console.warn('[SalesOrderScreen] accept sold EPC failed:', error);
      tell('RFID已售标签加入失败');
    }
    setBusy(false);
  }

  const submit = useSameFunction((args: OrderSubmitArgs) => {
    setBusy(true);
    return submitWithTags(
      reader,
      () => tags.finish(seen),
      async () => salesOrderConfig.submit?.(args),
    ).finally(() => setBusy(false));
  });
  // One for the screen's life: the order is loaded anew whenever the configuration is another.
  const [config] = useState((): OrderWorkflowConfig => ({ ...salesOrderConfig, submit }));

  const controls: SalesOrderTagControls = {
    isReaderShown: isAllowed && isEdited && (reader.settingsEnabled === true || reader.ready),
    isScanning: reader.scanning,
    isDeducting,
    exceptionCount: exceptions.length,
    onScanPress: toggleScan,
    onDeductionChange: value => tags.switchDeduction(value, seen),
    onExceptionPress: () => setPanelOpen(true),
    onOrderChange: follow,
  };
  return {
    config,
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

function tell(message: string): void {
  useAppStore.getState().actions.showToast({ message, duration: 1200 });
}
