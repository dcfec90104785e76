/*
 * Flattens imported groups into the rows of one list: an order row, then each product with its
 * colours and further sizes. A product's rows are built once per product object and scope and then
 * reused, so a row stays the same object until its product is replaced. Keys are nested, each
 * holding its parent's key.
 */
import {
  associationColorKey,
  associationProductKey,
  associationSizeKey,
  importedGroupKeys,
} from './associationKeys';
import type {
  AssociationColor,
  AssociationProduct,
  AssociationSize,
  ImportedGroup,
} from './associationRecords';

/** A row of the panel's lists. A colour's row draws its first size too. */
export type AssociationListRow = {
  key: string;
  /** The last row of its product. */
  endProduct?: boolean;
  /** The last row of its group. */
  endGroup?: boolean;
} & (
  | { type: 'order'; group: ImportedGroup }
  | { type: 'product'; product: AssociationProduct }
  | { type: 'color'; product: AssociationProduct; color: AssociationColor }
  | { type: 'size'; product: AssociationProduct; color: AssociationColor; size: AssociationSize }
);

export function associationRowKey(row: AssociationListRow): string {
  return row.key;
}

export function associationRowType(row: AssociationListRow): AssociationListRow['type'] {
  return row.type;
}

export function importedGroupRows(groups: readonly ImportedGroup[]): AssociationListRow[] {
  const keys = importedGroupKeys(groups);
  return groups.flatMap((group, at) => {
    const groupKey = keys[at] ?? '';
    const rows: AssociationListRow[] = [{ key: rowKey('order', groupKey), type: 'order', group }];
    for (const product of group.products) appendProductRows(rows, product, groupKey);
    // This row may be the one kept in `rowsBefore`, so the mark goes onto a copy and not into
    // other lists. A group without products marks its order row.
    const last = rows.pop();
    return last ? [...rows, { ...last, endGroup: true }] : rows;
  });
}

/** `scope` tells the lists and groups apart in which the product is shown. */
export function appendProductRows(
  rows: AssociationListRow[],
  product: AssociationProduct,
  scope: string,
): void {
  // The rows hang on the product object itself: a product changed in place would keep its old
  // rows, so edits must make a new object.
  const scopes = rowsBefore.get(product) ?? new Map<string, AssociationListRow[]>();
  rowsBefore.set(product, scopes);
  const own = scopes.get(scope) ?? productRows(product, scope);
  scopes.set(scope, own);
  for (const row of own) rows.push(row);
}

/** The list redraws only rows that are other objects than before. */
const rowsBefore = new WeakMap<AssociationProduct, Map<string, AssociationListRow[]>>();

function productRows(product: AssociationProduct, scope: string): AssociationListRow[] {
  const key = rowKey(scope, associationProductKey(product));
  const rows: AssociationListRow[] = [{ key, type: 'product', product }];
  for (const color of product.colors) {
    const colorKey = rowKey(key, associationColorKey(color));
    rows.push({ key: colorKey, type: 'color', product, color });
    // Three sizes give the colour's row and two size rows.
    for (const size of color.sizes.slice(1)) {
      rows.push({ key: rowKey(colorKey, associationSizeKey(size)), type: 'size', product, color, size });
    }
  }
  const last = rows.at(-1);
  if (last) last.endProduct = true;
  return rows;
}

function rowKey(...parts: string[]): string {
  // JSON keeps the borders between parts: "a", "b,c" and "a,b", "c" give different keys.
  return JSON.stringify(parts);
}
