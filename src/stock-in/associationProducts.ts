/*
 * Completes panel products from the database before they become order lines. One part turns a
 * product number into the id of the product it names, another finds the supplier that a product
 * belongs to, and a plain check tells whether a supplier is lacking. Blank ids and numbers are
 * settled without a query.
 */
import { executeSqlWithProcessor, rowsOfAnswer } from '#/data/executeSqlWithProcessor';
import { escapeSqlString } from '#/data/sqlBuilders';
import type { AssociationProduct } from '#/import-association/associationRecords';
import { searchAssociationProducts } from '#/instock-lookups/associationPickers';
import { trimmedText } from '#/utils/textOf';

/** What the phone's database adds to the products of the panel. */

const SEARCHED = 8;

/**
 * One product with a blank supplier is enough; an empty list lacks none.
 */
export function supplierMissing(products: readonly AssociationProduct[]): boolean {
  return products.some(({ supplierId }) => trimmedText(supplierId) === '');
}

/** Products may be linked by their numbers alone. */
export function resolveAssociationProductIds(
  products: readonly AssociationProduct[],
): Promise<AssociationProduct[]> {
  // The answers keep the order of the products, and one failing search fails them all.
  return Promise.all(
    products.map(async product => {
      const linkedProductId = await resolveLinkedProductId(product);
      // A product whose id stays the same is returned as the same object, not as a copy.
      return linkedProductId === trimmedText(product.linkedProductId)
        ? product
        : { ...product, linkedProductId };
    }),
  );
}

/** Of a product with exactly this number: goods typed as "A1" aren't those of "A12". */
async function resolveLinkedProductId(product: AssociationProduct): Promise<string> {
  const id = trimmedText(product.linkedProductId);
  // The id field may hold a number: without a linked number, an id "P5" equal to the productNo
  // "P5" is searched as a number.
  const holdsNumber = id !== '' && id === trimmedText(product.productNo);
  const number = trimmedText(product.linkedProductNo) || (holdsNumber ? id : '');
  // An id that differs from the number is taken as a real one: "77" with number "C26003" stays
  // "77" unsearched, while "C26003" with "C26003" is looked up.
  if (number === '' || (id !== '' && id !== number)) return id;
  const found = await searchAssociationProducts(number, '', false, 1, SEARCHED);
  const isMeant = ({ value }: { value: string }) => value.trim().toLowerCase() === number.toLowerCase();
  // Without an exact match the id stays what it was, possibly empty.
  return found.find(isMeant)?.id ?? id;
}

/** Whose product it is, where products belong to suppliers. */
export async function fetchStockInAssociationProductSupplier(
  productId: string,
): Promise<{ supplierId: string; supplierName: string } | undefined> {
  const id = productId.trim();
  if (id === '') return undefined;
  const [row] = await executeSqlWithProcessor(
    `SELECT product.factory_id AS supplier_id, company.comp_name AS supplier_name
     FROM product LEFT JOIN company ON company.id = product.factory_id
     WHERE product.id = '${escapeSqlString(id)}' LIMIT 1`,
    rowsOfAnswer,
  );
  // The left join keeps a product whose company row is lacking, so an id may come back with an
  // empty name. Only when both are empty, as when no product was found, is there no supplier.
  const supplierId = trimmedText(row?.supplier_id);
  const supplierName = trimmedText(row?.supplier_name);
  return supplierId === '' && supplierName === '' ? undefined : { supplierId, supplierName };
}
