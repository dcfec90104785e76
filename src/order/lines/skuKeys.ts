/**
 * Names one orderable specification of one product everywhere in the cart: product, warehouse, colour, size,
 * capability, dozen and mantissa joined by "-", with further parts for rows bound to an order line and for the
 * halves of a split carton.
 */
export type SkuKey = string;

export const ORDER_ITEM_MARK = '::order-item::';
const SPLIT_MARK = '::carton-split::';
const CHILD_MARK = '::child::';

type KeyPart = string | number | null | undefined;

export function buildSkuKey(
  productId: KeyPart,
  warehouseId: KeyPart,
  colorId: KeyPart,
  sizeId: KeyPart,
  capability: KeyPart,
  dozen: KeyPart,
  mantissa: KeyPart,
): SkuKey {
  return [
    productId || 0,
    warehouseId || 0,
    colorId || 0,
    sizeId || 0,
    Number(capability) || 1,
    Number(dozen) || 1,
    mantissa || 1,
  ].join('-');
}

/** The same for both halves, whichever capability is named first. */
export function buildCartonSplitGroupKey(
  parentSkuKey: SkuKey,
  capability: number,
  siblingCapability: number,
  parentOrderItemKey?: string | null,
): SkuKey {
  const line = parentOrderItemKey == null ? '' : `${ORDER_ITEM_MARK}${parentOrderItemKey}`;
  const smaller = capabilityText(Math.min(capability, siblingCapability));
  const larger = capabilityText(Math.max(capability, siblingCapability));
  return `${parentSkuKey}${line}${SPLIT_MARK}${smaller}+${larger}`;
}

export function buildCartonSplitSkuKey(groupKey: SkuKey, capability: number): SkuKey {
  return `${groupKey}${CHILD_MARK}${capabilityText(capability)}`;
}

/** A third of a carton has the same key however it was computed. */
function capabilityText(capability: number): string {
  return capability.toFixed(8).replace(/\.?0+$/, '');
}
