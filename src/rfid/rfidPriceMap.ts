import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { trimmedText } from '#/utils/textOf';
import type { ResolvedRfidTag } from './ResolvedRfidTag';

/** What the caller knows of a tag or its goods. */
export interface RfidPriceInfo extends Partial<Supplier & UpstreamGoods> {
  productId?: string;
  colorId?: string;
  sizeId?: string;
  /** Under which the line keeps the tag, where that isn't the one that was read. */
  epc?: string;
  salePrice?: number;
  discount?: number;
  isPromotion?: boolean;
  productImageUrl?: string;
}

/** By tag in upper case, by `rfidSkuKey`, and by product id. */
export type RfidPriceMap = ReadonlyMap<string, RfidPriceInfo>;

export interface Supplier {
  supplierId: string;
  supplierName: string;
}

/** The goods in the terms of the supplier's document. */
export interface UpstreamGoods {
  orderProductId: string;
  orderProductNo: string;
  orderColorId: string;
  orderColorName: string;
  orderSizeId: string;
  orderSizeName: string;
}

/** Those of which the goods are known, under the codes that lines keep them by. */
export function resolvedTagsFromPriceMap<Tag extends ResolvedRfidTag>(
  tags: readonly Tag[],
  prices: RfidPriceMap,
): Tag[] {
  return tags.flatMap(tag => {
    const epc = normalizedEpc(tag.epc);
    const known = prices.get(epc);
    const skuIds = {
      product_id: trimmedText(tag.skuIds.product_id || known?.productId),
      color_id: trimmedText(tag.skuIds.color_id || known?.colorId),
      size_id: trimmedText(tag.skuIds.size_id || known?.sizeId),
    };
    if (epc === '' || Object.values(skuIds).includes('')) return [];
    return { ...tag, epc: known?.epc || epc, skuIds };
  });
}
