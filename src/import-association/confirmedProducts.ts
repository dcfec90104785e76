import type { AssociationProduct } from './associationRecords';
import { type DocumentSupplier, isLinked, supplierOf } from './importSuppliers';

/** What `onConfirmImport` gets: the products of `editedProducts` with the suppliers and prices that the panel showed. */
export function confirmedProducts(
  products: readonly AssociationProduct[],
  document: DocumentSupplier & { purchaseUnitPrice?: string | number },
): AssociationProduct[] {
  return products.map(product => {
    const { hasEditedSupplier: _, ...rest } = product;
    const documentPrice = isLinked(product) ? document.purchaseUnitPrice : undefined;
    return {
      ...rest,
      ...supplierOf(product, document),
      purchaseUnitPrice: product.purchaseUnitPrice ?? documentPrice,
    };
  });
}
