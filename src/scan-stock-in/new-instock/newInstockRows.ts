/*
 * Flattens products and their SKU groups into one array of list rows, and writes the price line of
 * a product. A product gives a header row, followed by its groups in the order in which
 * groupSkuLines returns them.
 */
import {
  type AssociationPricePermissions,
  shouldShowAssociationPriceField,
} from '#/import-association/associationRules';
import { deleteDecimalZeroEnd } from '#/utils/numberText';
import type { InstockDetailRow } from './instockDraft';
import { groupSkuLines, type InstockSkuGroup } from './instockGroups';
import type { SkuDisplayPermissions, StorageFormat } from './newInstockSettings';

/** A line of the list below the head of the stock-in. */
export type NewInstockRow =
  | { type: 'product_header'; key: string; product: InstockDetailRow }
  | { type: 'color_group' | 'box_group'; key: string; group: InstockSkuGroup; isLastOfProduct: boolean };

export function newInstockRows(
  products: readonly InstockDetailRow[],
  storageFormat: StorageFormat,
  permissions: SkuDisplayPermissions,
): NewInstockRow[] {
  const type: 'box_group' | 'color_group' = storageFormat === 'box' ? 'box_group' : 'color_group';
  return products.flatMap((product): NewInstockRow[] => {
    const groups = groupSkuLines(product, storageFormat, permissions);
    // The product's key goes into the key of each row, since groups of two products can have equal
    // keys of their own.
    return [
      { type: 'product_header', key: `product_header_${product.key}`, product },
      ...groups.map((group, at) => ({
        type,
        key: `${type}_${product.key}_${at}_${group.key}`,
        group,
        isLastOfProduct: at === groups.length - 1,
      })),
    ];
  });
}

/** What the product costs here from now on or, where that isn't known, what the supplier takes for it. */
export function productPriceLine(
  { priceFields, priceLabels }: InstockDetailRow,
  permissions: AssociationPricePermissions,
  purchaseLabel: string,
): string {
  const shown = priceFields.filter(field => shouldShowAssociationPriceField(field, permissions));
  if (shown.length > 0) return shown.map(({ label, value }) => `${label}(${plainPrice(value)})`).join('  ');
  // Also reached when the product has price fields but the permissions hide them all; the
  // supplier's prices then need the purchase permission.
  if (!permissions.showPurchasePrice || priceLabels.length === 0) return '';
  // With the prices "5.00" and "6.50" this gives the label followed by "(5、6.5)".
  return `${purchaseLabel}(${priceLabels.map(plainPrice).join('、')})`;
}

function plainPrice(price: string): string {
  // A price that comes out empty is shown as 0, so the brackets always hold a figure.
  return deleteDecimalZeroEnd(price) || '0';
}
