/*
 * Asks for a supplier in a popup and hands the answer to whoever waits for it: `scanFrom` for a
 * scan, or the given callback for manual entry. The single `purpose` state both names the waiting
 * side and makes the popup visible, so clearing it closes the popup. A newer request replaces an
 * older one.
 */
import { useState } from 'react';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { isLockedByFunds, type OrderItem } from '#/order/lines/OrderItem';
import { showToast } from '#/store/showToast';
import { trimmedText } from '#/utils/textOf';
import type { ScanSupplier } from './stockInTags';

type EnterProducts = (context: ProductEntryOpenContext) => void;

interface Options {
  /** Of the order as it is now. */
  getLines: () => readonly OrderItem[];
  scanFrom: (supplier: ScanSupplier) => unknown;
}

/** Asks whose goods are to be read or entered. The owner draws the popup. */
export function useSupplierChoice({ getLines, scanFrom }: Options) {
  const [purpose, setPurpose] = useState<'scan' | { enterProducts: EnterProducts }>();

  function choose(
    { id, comp_name, currency_id }: SupplierCandidate,
    { closeWithoutAnimation = false } = {},
  ): void {
    const supplier = { id: id.trim(), name: comp_name.trim() };
    if (purpose === 'scan') {
      setPurpose(undefined);
      scanFrom(supplier);
    } else if (getLines().some(line => isLockedByFunds(line) && isOfSupplier(line, supplier))) {
      showToast(t('supplier_product_locked'));
    } else if (purpose) {
      setPurpose(undefined);
      const { id: supplierId, name: supplierName } = supplier;
      // Else the currency of the product's own supplier would take the place of the order's.
      const currencyId = isUsableCurrencyId(currency_id) ? currency_id.trim() : '';
      const context = { supplierId, supplierName, currencyId };
      // Otherwise the entry waits for a later timer turn, after the popup has been told to close.
      if (closeWithoutAnimation) purpose.enterProducts(context);
      else setTimeout(purpose.enterProducts, 0, context);
    }
  }

  return {
    askBeforeScan: () => setPurpose('scan'),
    askBeforeEntry: (enterProducts: EnterProducts) => setPurpose({ enterProducts }),
    popup: { visible: purpose !== undefined, onClose: () => setPurpose(undefined), onSelect: choose },
  };
}

/**
 * Ids decide when both sides have one: line '12' against choice '15' is no match even under equal
 * names. If either id is empty, equal names decide, and an empty name matches nothing.
 */
function isOfSupplier({ supplierId, supplierName }: OrderItem, { id, name }: ScanSupplier): boolean {
  const ownId = trimmedText(supplierId);
  if (ownId !== '' && id !== '') return ownId === id;
  return name !== '' && trimmedText(supplierName) === name;
}
