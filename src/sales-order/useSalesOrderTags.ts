import { useState } from 'react';
import type { AssociationProduct } from '#/import-association/associationRecords';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import type { TaggedOrder } from '#/rfid/orderTagWriter';
import { type OrderTagControls, useOrderTags } from '#/rfid/useOrderTags';
import { useAppStore } from '#/store/useAppStore';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { useSameFunction } from '#/utils/useSameFunction';
import { createSalesOrderTags } from './salesOrderTags';

export interface SalesOrderTagControls extends OrderTagControls {
  isDeducting: boolean;
  onDeductionChange: (isDeducting: boolean) => void;
}

const noExceptions: readonly SoldEpcException[] = [];

/** Reads tags into the sales order of a screen that was opened in this mode. */
export function useSalesOrderTags(openedAs: OrderMode) {
  const [tags] = useState(createSalesOrderTags);
  const [mode, setMode] = useState<OrderMode | undefined>(openedAs);
  const [isDeducting, setDeducting] = useState(false);
  const [exceptions, setExceptions] = useState(noExceptions);
  const [isAccepting, setAccepting] = useState(false);

  const { reader, seen, setPanelOpen, shown, screen } = useOrderTags({
    mode,
    tags,
    suspended: isAccepting,
    onResolved: tags.merge,
    onBatchError(failure, { stage }) {
      console.warn('[SalesOrderScreen] RFID batch failed:', stage, failure);
      tell(stage === 'resolve' ? 'RFID标签解析失败' : 'RFID销售明细处理失败');
    },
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
        setAccepting(true);
        setPanelOpen(false);
        return new Promise(runAfterStableLayout);
      });
    } catch (error) {
      console.warn('[SalesOrderScreen] accept sold EPC failed:', error);
      tell('RFID已售标签加入失败');
    }
    setAccepting(false);
  }

  const controls: SalesOrderTagControls = {
    ...shown,
    isDeducting,
    exceptionCount: exceptions.length,
    onScanPress: toggleScan,
    onDeductionChange: value => tags.switchDeduction(value, seen),
    onOrderChange: follow,
  };
  return { ...screen, controls, exceptions, accept };
}

function tell(message: string): void {
  useAppStore.getState().actions.showToast({ message, duration: 1200 });
}
