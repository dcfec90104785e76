/*
 * Joins the reading of tags to a sales order and gives a screen what it shows and calls. The
 * order's draft is the source: the screen reports it through onOrderChange, and follow passes it
 * to the tags and copies mode, deduction and exceptions into state. Sold tags that the user
 * accepts after all come in through accept, which can suspend the reading meanwhile.
 */
import { useState } from 'react';
import type { AssociationProduct } from '#/import-association/associationRecords';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import type { TaggedOrder } from '#/rfid/orderTagWriter';
import { type OrderTagControls, useOrderTags } from '#/rfid/useOrderTags';
import { showToast } from '#/store/showToast';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { useSameFunction } from '#/utils/useSameFunction';
import { createSalesOrderTags } from './salesOrderTags';

export interface SalesOrderTagControls extends OrderTagControls {
  isDeducting: boolean;
  onDeductionChange: (isDeducting: boolean) => void;
}

/**
 * One array for good: setting it again is no change to React, while a new empty one would draw the
 * screen anew.
 */
const noExceptions: readonly SoldEpcException[] = [];
const TOAST_TIME = 1200;

/** Reads tags into the sales order of a screen that was opened in this mode. */
export function useSalesOrderTags(openedAs: OrderMode) {
  const [tags] = useState(createSalesOrderTags);
  // What the screen was opened as counts until the first order is reported.
  const [mode, setMode] = useState<OrderMode | undefined>(openedAs);
  const [isDeducting, setDeducting] = useState(false);
  const [exceptions, setExceptions] = useState(noExceptions);
  const [isAccepting, setAccepting] = useState(false);

  const { reader, seen, takeIn, setPanelOpen, shown, screen } = useOrderTags({
    mode,
    tags,
    suspended: isAccepting,
    onResolved: tags.merge,
    onBatchError(failure, { stage }) {
      console.warn('[SalesOrderScreen] RFID batch failed:', stage, failure);
      showToast(stage === 'resolve' ? 'RFID标签解析失败' : 'RFID销售明细处理失败', TOAST_TIME);
    },
    onError(error) {
      console.warn('[SalesOrderScreen] RFID reader failed:', error);
      showToast(error.message || 'RFID扫描失败', TOAST_TIME);
    },
  });

  // Without an order the mode becomes undefined, deduction goes off, the exceptions are emptied
  // and the panel is closed.
  const follow = useSameFunction((order: TaggedOrder | undefined) => {
    tags.follow(order, seen);
    const draft = order?.getDraft();
    setMode(order?.mode);
    setDeducting(draft?.rfidDeductionEnabled ?? false);
    setExceptions(draft?.rfidExceptions?.length ? draft.rfidExceptions : noExceptions);
    if (!draft?.rfidExceptions?.length) setPanelOpen(false);
  });

  // Failures end here in a toast, so a press needn't wait for the promise or catch anything.
  async function toggleScan(): Promise<void> {
    try {
      if (reader.scanning) await reader.stop();
      else if (!(await reader.start())) showToast('RFID未初始化', TOAST_TIME);
    } catch (error) {
      console.warn('[SalesOrderScreen] RFID scan failed:', error);
      showToast('RFID扫描操作失败', TOAST_TIME);
    }
  }

  async function accept(products: readonly AssociationProduct[]): Promise<void> {
    try {
      await takeIn(
        tags.accept(products, () => {
          // Runs when tags.accept calls for it, not before. The promise it returns resolves once
          // runAfterStableLayout calls back, so whoever awaits it goes on after the panel has been
          // told to close.
          setAccepting(true);
          setPanelOpen(false);
          return new Promise(runAfterStableLayout);
        }),
      );
    } catch (error) {
      console.warn('[SalesOrderScreen] accept sold EPC failed:', error);
      showToast('RFID已售标签加入失败', TOAST_TIME);
    }
    // Reached after a failure too, as the catch above doesn't throw again; otherwise the reading
    // would stay suspended.
    setAccepting(false);
  }

  const controls: SalesOrderTagControls = {
    ...shown,
    isDeducting,
    exceptionCount: exceptions.length,
    onScanPress: toggleScan,
    // Doesn't set isDeducting itself: that changes only when the order's draft comes back through
    // follow.
    onDeductionChange: value => tags.switchDeduction(value, seen),
    onOrderChange: follow,
  };
  return { ...screen, controls, exceptions, accept };
}
