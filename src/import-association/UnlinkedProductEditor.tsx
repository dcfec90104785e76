/*
 * Connects the popup that edits one product to the rows of all the unlinked ones. The rows and the
 * position belong to the caller; each edit or step is an update of that state, and confirming
 * hands back all rows, not just the one in sight.
 */
import { AssociationEditPopup } from './AssociationEditPopup';
import type { AssociationRow } from './AssociationRow';
import type { StorageImportAssociationProps } from './StorageImportAssociation';
import { useAssociationEditing } from './useAssociationEditing';

export interface OpenedProduct {
  /** Of all products, which the user can go through. */
  rows: readonly AssociationRow[];
  index: number;
}

interface Props {
  opened: OpenedProduct | undefined;
  /**
   * Takes a function of the latest state, so that two edits in quick succession build on each
   * other.
   */
  change: (update: (latest: OpenedProduct | undefined) => OpenedProduct | undefined) => void;
  panel: StorageImportAssociationProps;
  onConfirm: (rows: readonly AssociationRow[]) => void;
}

const permissions = { showPurchasePrice: true, showSalePrices: false, userClientTypeIds: [] };

/** Says what the goods are here, one product at a time. */
export function UnlinkedProductEditor({ opened, change, panel, onConfirm }: Props) {
  const { supplierId = '', supplierName = '', productFactoryEnabled = false } = panel;
  const { actions } = useAssociationEditing({
    // An update that comes after closing finds undefined and leaves it so; otherwise it would open
    // the editor again.
    change: update => change(latest => latest && { ...latest, rows: update(latest.rows) }),
    supplier: { id: supplierId, comp_name: supplierName },
    productFactoryEnabled,
    spreadsChoices: false,
  });
  // Checks no bounds itself: the popup is told through `showPrev` and `showNext` where the ends
  // are. With three rows, index 2 gives 2 < 2, so there is no next.
  const step = (by: number) => change(latest => latest && { ...latest, index: latest.index + by });
  // While closed, `rows[0]` of the empty list makes `row` undefined.
  const { rows = [], index = 0 } = opened ?? {};
  return (
    <AssociationEditPopup
      {...actions}
      // New colours and sizes come with the import.
      onAddColor={undefined}
      onAddSize={undefined}
      row={rows[index]}
      showPrev={index > 0}
      showNext={index < rows.length - 1}
      permissions={permissions}
      showSupplierImageIndex={false}
      supplierId={supplierId}
      productFactoryEnabled={productFactoryEnabled}
      onClose={() => change(() => undefined)}
      onPrev={() => step(-1)}
      onNext={() => step(1)}
      onConfirm={() => onConfirm(rows)}
    />
  );
}
