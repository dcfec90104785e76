import { type AssociationItemCreation, getInstockModeConfig } from '#/instock-lookups/instockModes';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import type { AssociationPriceField, AssociationRow } from './AssociationRow';
import { skuMappingKey } from './skuMapping';

export interface AssociationPricePermissions {
  showPurchasePrice: boolean;
  showSalePrices: boolean;
  /** The client types whose sale prices the user may see. */
  userClientTypeIds: readonly string[];
}

/** For which row the host creates an item, under the name that was typed. */
export interface PendingCreation {
  productKey: string;
  productNo: string;
}

export interface CreatedItem extends PendingCreation {
  productId: string;
}

/** Whether nothing is left to say about the product. */
export function isProductFullyAssociated({ isRelated, local, upstream }: AssociationRow): boolean {
  if (isRelated) return true;
  if (local.localProductNo === '') return false;
  return upstream.skus.every(({ colorName, sizeName }) => {
    const mapping = local.skuMappings[skuMappingKey(colorName, sizeName)];
    if (!mapping?.localColorId || !mapping.localColorName) return false;
    return sizeName.trim() === '' || (mapping.localSizeId !== '' && mapping.localSizeName !== '');
  });
}

/** The rows that a list shows: those with something left to say, or all. */
export function visibleAssociationProductKeys(
  rows: readonly AssociationRow[],
  includeAssociated = false,
): string[] {
  return rows
    .filter(row => includeAssociated || !isProductFullyAssociated(row))
    .map(({ upstream }) => upstream.key);
}

/** The supplier's highest price, for a row whose own item was taken away; empty without any. */
export function defaultPurchaseFromUpstream({ upstream }: AssociationRow): string {
  return (
    highestPrice(upstream.saleUnitPriceLabel.split('、')) ??
    highestPrice(upstream.skus.map(({ saleUnitPrice }) => saleUnitPrice)) ??
    ''
  );
}

/** The only price of a row whose own item has none. */
export function purchaseFieldFromUpstream(row: AssociationRow): AssociationPriceField {
  return {
    key: 'purchase',
    label: t('instock_purchase'),
    value: defaultPurchaseFromUpstream(row),
    kind: 'purchase',
  };
}

export function resolveAssociationPricePermissions(loginUser: unknown): AssociationPricePermissions {
  const user = isRecord(loginUser) ? loginUser : {};
  const rights = idsOf(user.role_price);
  const userClientTypeIds = idsOf(user.user_client_type);
  return {
    showPurchasePrice: rights.includes('3'),
    showSalePrices: rights.includes('1') && userClientTypeIds.length > 0,
    userClientTypeIds,
  };
}

export function shouldShowAssociationPriceField(
  { kind, clientType }: AssociationPriceField,
  { showPurchasePrice, showSalePrices, userClientTypeIds }: AssociationPricePermissions,
): boolean {
  if (kind === 'purchase') return showPurchasePrice;
  return showSalePrices && userClientTypeIds.includes(textOf(clientType));
}

/** What the host's notice says of the item that was waited for; without `creation` it tells of a product. */
export function resolveNativeProductCreation(
  pending: PendingCreation | null | undefined,
  notice: unknown,
  creation: AssociationItemCreation = getInstockModeConfig().associationProductAutocomplete.creation,
): CreatedItem | null {
  if (!pending || !isRecord(notice)) return null;
  const firstSet = (keys: readonly string[]) =>
    textOf(keys.map(key => notice[key]).find(value => value && value !== '0'));
  const productId = firstSet(creation.resultIdKeys);
  if (productId === '') return null;
  return {
    productKey: pending.productKey,
    productId,
    productNo: firstSet(creation.resultNameKeys) || pending.productNo,
  };
}

function highestPrice(texts: readonly string[]): string | undefined {
  const prices = texts.map(text => Number.parseFloat(text)).filter(Number.isFinite);
  return prices.length > 0 ? String(Math.max(...prices)) : undefined;
}

/** Texts with commas, lists, and lists of these: a list written as text has a comma between its entries, too. */
function idsOf(value: unknown): string[] {
  return textOf(value)
    .split(',')
    .map(id => id.trim())
    .filter(id => id !== '');
}
