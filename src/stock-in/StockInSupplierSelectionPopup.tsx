import type { SupplierCandidate } from '#/import-association/supplierCandidates';

export interface StockInSupplierSelectionPopupProps {
  visible: boolean;
  onClose: () => void;
  /** The owner closes the popup: without its movement where the supplier comes from a host page. */
  onSelect: (supplier: SupplierCandidate, options?: { closeWithoutAnimation: true }) => void;
}

/** The supplier whose goods are entered next, where products belong to none. */
export function StockInSupplierSelectionPopup(_: StockInSupplierSelectionPopupProps) {
  return null;
}
