/*
 * Shows imported goods and hands the line whose button is pressed to the owner, one request at a
 * time. Each row is drawn by ImportedRow, which narrows the product to the pressed colour or size
 * before it calls add. Where a supplier is required, a field above the rows supplies it, and add
 * refuses to run until one is chosen.
 */
import { useRef, useState } from 'react';
import { showToast } from '#/store/showToast';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { useSameFunction } from '#/utils/useSameFunction';
import type { AssociationListRow } from './associationListRows';
import type { AssociationProduct, ImportedGroup } from './associationRecords';
import { GoodsList } from './GoodsList';
import { ImportedRow } from './ImportedRow';
import { SupplierField } from './SupplierField';

interface Props {
  rows: readonly AssociationListRow[];
  showImportedAdd?: boolean;
  compactImportedProducts?: boolean;
  showOnlyOrderProductImageForImported?: boolean;
  /** The goods are taken over under a supplier that the user chooses for them. */
  requireSupplierForImportedAdd?: boolean;
  onAddImportedProducts?: (products: readonly AssociationProduct[]) => unknown;
  onImportedOrderPress?: (group: ImportedGroup) => void;
}

/** The goods by document, product, colour and size, each with a button that takes it into the order. */
export function ImportedProductList({
  rows,
  showImportedAdd = true,
  compactImportedProducts = false,
  showOnlyOrderProductImageForImported = false,
  requireSupplierForImportedAdd = false,
  onAddImportedProducts,
  onImportedOrderPress,
}: Props) {
  // A ref and not state, so a second press sees it at once, before anything is drawn again. The
  // whole list shares it: while one line is being added, presses on the others are dropped.
  const isAdding = useRef(false);
  const bottomInset = usePortalBottomInset();
  const [supplier, setSupplier] = useState({ id: '', value: '' });

  const add = useSameFunction(async (product: AssociationProduct) => {
    if (!onAddImportedProducts || isAdding.current) return;
    // Stands before the flag is set, so a refused press leaves the list ready for the next one. An
    // id of blanks counts as none.
    if (requireSupplierForImportedAdd && supplier.id.trim() === '') {
      showToast('请选择供应商');
      return;
    }
    // False when no supplier is required, and spreading false adds nothing. Otherwise these fields
    // come last in the spread and replace the supplier the product brought along.
    const ofSupplier = requireSupplierForImportedAdd && {
      supplierId: supplier.id,
      supplierName: supplier.value,
      supplierSelectedForImport: true,
    };
    isAdding.current = true;
    // Since the catch swallows the failure, the line that clears the flag is reached either way.
    try {
      await onAddImportedProducts([{ ...product, ...ofSupplier }]);
    } catch (error) {
      // The owner has told the user; the goods stay to be taken again.
      console.error('[StorageImportAssociation] add imported products failed:', error);
    }
    isAdding.current = false;
  });
  const pressOrder = useSameFunction((group: ImportedGroup) => onImportedOrderPress?.(group));
  // Stays undefined without a handler, which lets the header switch its press off.
  const orderPress = onImportedOrderPress && pressOrder;

  return (
    <GoodsList
      rows={rows}
      header={
        requireSupplierForImportedAdd ? (
          <SupplierField
            id="storage-import-imported-supplier"
            value={supplier.value}
            onChange={setSupplier}
          />
        ) : null
      }
      bottomInset={bottomInset}
      renderRow={row => (
        <ImportedRow
          row={row}
          isCompact={compactImportedProducts}
          showsOrderPicture={showOnlyOrderProductImageForImported}
          onAdd={showImportedAdd ? add : undefined}
          onOrderPress={orderPress}
        />
      )}
    />
  );
}
