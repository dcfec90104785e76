/*
 * Gives a component a store of print copies of its own and the current state of that store, with
 * the calls that change it. Refreshing and closing are bound to this order and to whether waybill
 * copies are hidden; the other calls go to the store as they are.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import {
  createSalesPrintCopies,
  type SalesPrintCopiesKey,
  type SalesPrintCopiesState,
} from './salesOrderPrintCopies';

export interface SalesOrderPrintCopies extends SalesPrintCopiesState {
  /** Waybills aren't printed here, or page by page. */
  hideWaybillCopies: boolean;
  setEditing(editing: boolean): void;
  refresh(): Promise<void>;
  /** Takes what was typed. */
  update(key: SalesPrintCopiesKey, typed: string): void;
  normalize(key: SalesPrintCopiesKey): void;
  step(key: SalesPrintCopiesKey, delta: 1 | -1): void;
  /** Ends the editing and saves what was changed. */
  close(): void;
}

export function useSalesOrderPrintCopies(orderId: string, printsWaybills: boolean): SalesOrderPrintCopies {
  const [store] = useState(createSalesPrintCopies);
  const state = useSyncExternalStore(store.subscribe, store.read);
  // Only a cleanup: dropLoad runs when another order comes and when the component goes, not at the
  // start.
  useEffect(() => store.dropLoad, [store, orderId]);
  const hideWaybillCopies = !printsWaybills || state.waybill.smallPaper;
  return {
    ...state,
    hideWaybillCopies,
    setEditing: store.setEditing,
    refresh: () => store.refresh(orderId),
    update: store.update,
    normalize: store.normalize,
    step: store.step,
    // With printsWaybills true and smallPaper false the store gets true; either one the other way
    // round gives false.
    close: () => store.close(!hideWaybillCopies),
  };
}
