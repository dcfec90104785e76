import type { AssociationPriceField, AssociationRow, UpstreamSku } from './AssociationRow';
import { type AssociationPricePermissions, shouldShowAssociationPriceField } from './associationRules';
import {
  getUniqueColorSkus,
  getUniqueSizeSkus,
  productColorMappingKey,
  productSizeMappingKey,
} from './skuMapping';

/** One line of a product's card: a long list draws only the lines that are in sight. */
export type AssociationListItem = {
  key: string;
  row: AssociationRow;
  /** The card ends with it. */
  isLastInProduct?: boolean;
} & (
  | { type: 'images' /** The product's place in the list, from 1. */; displayIndex?: number }
  | { type: 'productNo' }
  | { type: 'section'; section: 'color' | 'size' | 'price' }
  | { type: 'color' | 'size' /** The first of that colour or size. */; sku: UpstreamSku }
  | { type: 'price'; priceField: AssociationPriceField; isFirst: boolean }
);

export interface AssociationItemOptions {
  permissions: AssociationPricePermissions;
  showSize?: boolean;
}

export function associationRowItems(
  row: AssociationRow,
  { permissions, showSize = true }: AssociationItemOptions,
  displayIndex?: number,
): AssociationListItem[] {
  const { key, supplierProductNo, skus } = row.upstream;
  const section = (name: 'color' | 'size' | 'price') =>
    ({ type: 'section', section: name, key: `${key}:section:${name}`, row }) as const;
  const colors = getUniqueColorSkus(skus).map((sku, at): AssociationListItem => {
    const colorKey = productColorMappingKey(supplierProductNo, sku.colorName);
    return { type: 'color', key: `${key}:color:${at}:${colorKey}`, row, sku };
  });
  const sizes = (showSize ? getUniqueSizeSkus(skus) : []).map((sku, at): AssociationListItem => {
    const sizeKey = productSizeMappingKey(supplierProductNo, sku.sizeName);
    return { type: 'size', key: `${key}:size:${at}:${sizeKey}`, row, sku };
  });
  const priceFields = row.local.priceFields.filter(field =>
    shouldShowAssociationPriceField(field, permissions),
  );
  const prices = priceFields.map((priceField, at): AssociationListItem => {
    const name = priceName(priceField);
    const earlier = priceFields.slice(0, at).filter(field => priceName(field) === name).length;
    return { type: 'price', key: `${key}:price:${earlier}:${name}`, row, priceField, isFirst: at === 0 };
  });
  const items: AssociationListItem[] = [
    { type: 'images', key: `${key}:images`, row, displayIndex },
    { type: 'productNo', key: `${key}:productNo`, row },
    section('color'),
    ...colors,
    ...(sizes.length > 0 ? [section('size'), ...sizes] : []),
    ...(prices.length > 0 ? [section('price'), ...prices] : []),
  ];
  return items.map((item, at) => (at === items.length - 1 ? { ...item, isLastInProduct: true } : item));
}

/**
 * Those of a chosen item may arrive while one is typed, in other places. The purchase price then has another key, too, and
 * its field must not close.
 */
function priceName({ kind, key }: AssociationPriceField): string {
  return kind === 'purchase' ? kind : key;
}

/**
 * Makes the items of a list. Those of a row that hasn't changed stay the same objects, so that one edit among hundreds
 * of products draws one card anew.
 */
export function createAssociationItemSource() {
  let known = new WeakMap<AssociationRow, { displayIndex: number; items: AssociationListItem[] }>();
  let knownFor: AssociationItemOptions | undefined;
  return (rows: readonly AssociationRow[], shownKeys: readonly string[], options: AssociationItemOptions) => {
    if (knownFor?.permissions !== options.permissions || knownFor.showSize !== options.showSize) {
      known = new WeakMap();
      knownFor = options;
    }
    const rowsByKey = new Map(rows.map(row => [row.upstream.key, row]));
    return shownKeys
      .flatMap(key => rowsByKey.get(key) ?? [])
      .flatMap((row, at) => {
        const displayIndex = at + 1;
        const earlier = known.get(row);
        if (earlier?.displayIndex === displayIndex) return earlier.items;
        const items = associationRowItems(row, options, displayIndex);
        known.set(row, { displayIndex, items });
        return items;
      });
  };
}
