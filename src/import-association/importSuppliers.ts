import { textOf, trimmedText } from '#/utils/textOf';
import { type AssociationEdits, type ImportSupplier, withEdit } from './associationEdits';
import { associationProductKey } from './associationKeys';
import type { AssociationProduct } from './associationRecords';

/** Who supplied the goods that are to be imported, and what they cost. Products are those of `editedProducts`. */

/** The supplier of the whole document, as the panel's properties name it. */
export type DocumentSupplier = Partial<ImportSupplier>;

export interface SupplierOption {
  id: string;
  value: string;
  currencyId?: string;
}

export type PurchasePriceListRequest = (wanted: {
  productIds: readonly string[];
  supplierId: string;
  currencyId: string;
}) => Promise<{ requestSucceeded: boolean; prices: ReadonlyMap<string, number> }>;

export function isLinked({ linkedProductNo }: AssociationProduct): boolean {
  return trimmedText(linkedProductNo) !== '';
}

/** Goods that are nothing here yet say nothing of the document's supplier, either. */
export function shownSupplier(product: AssociationProduct, document: DocumentSupplier): ImportSupplier {
  return supplierOf(product, isLinked(product) ? document : {});
}

/** The product's own supplier, else the document's; never the id of one with the name of the other. */
export function supplierOf(product: AssociationProduct, document: DocumentSupplier): ImportSupplier {
  const own = { supplierId: textOf(product.supplierId), supplierName: textOf(product.supplierName) };
  const ofDocument = { supplierId: document.supplierId ?? '', supplierName: document.supplierName ?? '' };
  const isAnother =
    differs(own.supplierId, ofDocument.supplierId) || differs(own.supplierName, ofDocument.supplierName);
  if (product.hasEditedSupplier || isAnother) return own;
  return {
    supplierId: own.supplierId || ofDocument.supplierId,
    supplierName: own.supplierName || ofDocument.supplierName,
  };
}

/** Where each product belongs to a supplier, that of a linked one is no matter of choice. */
export function isSupplierSettled(product: AssociationProduct, productFactoryEnabled: boolean): boolean {
  const { supplierId, supplierName, hasEditedSupplier } = product;
  const isNamed = trimmedText(supplierId) !== '' && trimmedText(supplierName) !== '';
  return productFactoryEnabled && isLinked(product) && isNamed && !hasEditedSupplier;
}

export function lacksSupplier(product: AssociationProduct, document: DocumentSupplier): boolean {
  const { supplierId, supplierName } = shownSupplier(product, document);
  return supplierId.trim() === '' || supplierName.trim() === '';
}

/** Text that the field was left with. Another name than the one it showed stands for nobody until it is chosen. */
export function withTypedSupplier(
  edits: AssociationEdits,
  product: AssociationProduct,
  text: string,
  document: DocumentSupplier,
): AssociationEdits {
  if (text.trim() === shownSupplier(product, document).supplierName.trim()) return edits;
  const isEmptied = text.trim() === '';
  return withEdit(edits, product, {
    supplier: { supplierId: '', supplierName: isEmptied ? '' : text },
    ...(isEmptied && { purchaseUnitPrice: '' }),
  });
}

/** For one product or, with `isBatch`, also for all others that show no supplier. */
export function supplierTargets(
  products: readonly AssociationProduct[],
  chosenFor: AssociationProduct,
  isBatch: boolean,
  document: DocumentSupplier,
): AssociationProduct[] {
  const key = associationProductKey(chosenFor);
  return products.filter(product => {
    if (associationProductKey(product) === key) return true;
    const { supplierId, supplierName } = shownSupplier(product, document);
    return isBatch && supplierId === '' && supplierName === '';
  });
}

export function withChosenSupplier(
  edits: AssociationEdits,
  targets: readonly AssociationProduct[],
  { id, value }: SupplierOption,
): AssociationEdits {
  const supplier = { supplierId: id, supplierName: value };
  return targets.reduce((changed, product) => withEdit(changed, product, { supplier }), edits);
}

/**
 * What the linked ones of the targets cost with a supplier chosen for several at once. `edits` are those with the
 * supplier. The answer changes the latest ones, except where the user has gone on editing.
 */
export async function fetchBatchPurchasePrices(
  edits: AssociationEdits,
  targets: readonly AssociationProduct[],
  option: SupplierOption,
  request: PurchasePriceListRequest,
): Promise<(latest: AssociationEdits) => AssociationEdits> {
  const linked = targets.filter(product => trimmedText(product.linkedProductId) !== '');
  const productIds = [...new Set(linked.map(product => trimmedText(product.linkedProductId)))];
  if (productIds.length === 0) return latest => latest;
  try {
    const wanted = { productIds, supplierId: option.id, currencyId: option.currencyId ?? '' };
    const { requestSucceeded, prices } = await request(wanted);
    if (!requestSucceeded) return latest => latest;
    return latest =>
      linked
        .filter(product => isPriceStillWanted(edits, latest, associationProductKey(product)))
        .reduce((changed, product) => {
          const purchaseUnitPrice = prices.get(trimmedText(product.linkedProductId)) ?? '';
          return withEdit(changed, product, { purchaseUnitPrice });
        }, latest);
  } catch (error) {
    // The products keep their prices, which the user sees.
    console.error('[StorageImportAssociation] fetch batch purchase unit prices failed:', error);
    return latest => latest;
  }
}

/** The product's price or, for a linked one, that of the document. */
export function shownPurchasePrice(
  product: AssociationProduct,
  documentPrice: string | number | undefined,
): string {
  return textOf(product.purchaseUnitPrice ?? (isLinked(product) ? documentPrice : ''));
}

/** Nothing for text that is no price or has too many decimals. */
export function typedPurchasePrice(text: string, decimals: number): string | undefined {
  const price = text.replaceAll(',', '.');
  const [whole = '', fraction, ...further] = price.split('.');
  const isPrice =
    /^\d*$/.test(whole + (fraction ?? '')) &&
    further.length === 0 &&
    (fraction === undefined || (decimals > 0 && fraction.length <= decimals));
  return isPrice ? price : undefined;
}

export function withTypedPurchasePrice(
  edits: AssociationEdits,
  product: AssociationProduct,
  text: string,
  decimals: number,
): AssociationEdits {
  const purchaseUnitPrice = typedPurchasePrice(text, decimals);
  return purchaseUnitPrice === undefined ? edits : withEdit(edits, product, { purchaseUnitPrice });
}

function isPriceStillWanted(asked: AssociationEdits, latest: AssociationEdits, key: string): boolean {
  const [before, now] = [asked.get(key), latest.get(key)];
  return (
    now !== undefined &&
    now.supplier === before?.supplier &&
    now.item === before?.item &&
    now.purchaseUnitPrice === before?.purchaseUnitPrice
  );
}

function differs(own: string, ofDocument: string): boolean {
  return own !== '' && own !== ofDocument;
}
