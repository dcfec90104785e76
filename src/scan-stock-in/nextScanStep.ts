import type { AssociationRow } from '#/import-association/AssociationRow';
import type { FactoryClassId } from '#/instock-lookups/instockModes';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import type { InstockBackRoute } from './handleInstockBack';
import { fetchAssociationContext, isSaleOrderFullyAssociated } from './scanInstock';
import type { ScannedSaleOrder } from './scannedSaleOrder';

/** A supplier's scanned order, as the screens hand it on. */
export interface ScannedOrderParams {
  supplier: SupplierCandidate;
  saleOrder: ScannedSaleOrder;
  factoryClassId?: FactoryClassId;
  backRoute?: InstockBackRoute;
}

export interface MappedOrderParams extends ScannedOrderParams {
  associationRows: readonly AssociationRow[];
}

/** The screen on which a scanned order goes on: its goods are mapped first, unless all of them are known. */
export async function nextScanStep(
  order: ScannedOrderParams,
): Promise<['NewInstock', MappedOrderParams] | ['ProductAssociation', ScannedOrderParams]> {
  if (!isSaleOrderFullyAssociated(order.saleOrder)) return ['ProductAssociation', order];
  const { products } = await fetchAssociationContext(order);
  return ['NewInstock', { ...order, associationRows: products }];
}
