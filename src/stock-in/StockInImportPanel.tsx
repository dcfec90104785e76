/*
 * Feeds the shared import panel with the tags that matched no line of this stock-in. It keeps its
 * own copy of the two tag lists, renewed only while the panel is open, and derives the counts,
 * products and groups from that copy. What the user confirms or takes over goes straight back to
 * the tagging object.
 */
import { useState } from 'react';
import { StorageImportAssociation } from '#/import-association/StorageImportAssociation';
import {
  fetchStockInRfidAssociationPurchasePrice,
  fetchStockInRfidAssociationPurchasePriceList,
} from '#/rfid/stockInRfidPurchasePrices';
import { fetchStockInAssociationProductSupplier } from './associationProducts';
import {
  countRfidExceptions,
  rfidExceptionProducts,
  rfidExceptionsToImportedGroups,
} from './rfidExceptionGoods';
import type { StockInTagging } from './useStockInTags';

/** Goods whose tags found no line: unknown ones, and those that came in with other stock-ins. */
export function StockInImportPanel({ tags }: { tags: StockInTagging }) {
  const { isPanelOpen, unlinked, instocked, supplier, isSupplierRequired } = tags;
  // While it is closed the lists stay as they were: the panel keeps what the user said of them.
  const [shown, setShown] = useState({ unlinked: [] as typeof unlinked, instocked: [] as typeof instocked });
  // Setting state while rendering makes React render again at once, before the panel is drawn with
  // old lists. The comparison is by identity: after the update both sides are the same arrays and
  // the loop ends, so the lists must keep their identity while their content is unchanged.
  if (isPanelOpen && (shown.unlinked !== unlinked || shown.instocked !== instocked)) {
    setShown({ unlinked, instocked });
  }
  // The supplier is passed live, unlike the lists.
  return (
    <StorageImportAssociation
      visible={isPanelOpen}
      onClose={tags.closePanel}
      unlinkedCount={countRfidExceptions(shown.unlinked)}
      unlinkedProducts={rfidExceptionProducts(shown.unlinked, true)}
      importedCount={countRfidExceptions(shown.instocked)}
      importedGroups={rfidExceptionsToImportedGroups(shown.instocked)}
      supplierId={supplier?.id}
      supplierName={supplier?.name}
      requireSupplierOnImport={true}
      manualSupplierRequired={isSupplierRequired}
      requireSupplierForImportedAdd={isSupplierRequired}
      productFactoryEnabled={!isSupplierRequired}
      useFactoryPicForAssociation={true}
      includeAssociatedProductsInEditor={true}
      showOnlyOrderProductImageForImported={true}
      purchaseUnitPrice=""
      onRequestProductSupplier={fetchStockInAssociationProductSupplier}
      onRequestPurchaseUnitPrice={fetchStockInRfidAssociationPurchasePrice}
      onRequestPurchaseUnitPriceList={fetchStockInRfidAssociationPurchasePriceList}
      onAddImportedProducts={tags.takeOver}
      onConfirmImport={tags.confirm}
    />
  );
}
