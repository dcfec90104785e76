/*
 * Builds an order line from one sold tag, filling missing names from the product number or the
 * ids. Quantity, capability and dozen are all 1 and there is no discount, so the amount equals the
 * price.
 */
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import type { OrderItem } from '#/order/lines/OrderItem';
import { trimmedText } from '#/utils/textOf';

/** A new line with the tag's one piece, at the price that it was sold for. */
export function lineOfSoldTag(tag: SoldEpcException, id: string, epc: string): OrderItem {
  const [productId, colorId, sizeId] = [tag.productId, tag.colorId, tag.sizeId].map(trimmedText);
  const price = soldPrice(tag);
  return {
    id,
    lineKey: id,
    productId,
    productNo: tag.productNo || productId,
    productName: tag.productName || tag.productNo || productId,
    imageFileUrl: tag.imageUrl || undefined,
    colorId,
    colorName: tag.colorName || colorId,
    sizeId,
    sizeName: tag.sizeName || sizeId,
    isPromotion: tag.isPromotion,
    is_promotion: tag.isPromotion,
    price,
    priceText: `${price}×1`,
    discount: 0,
    quantity: 1,
    capability: 1,
    dozen: 1,
    mantissa: '1',
    amount: price,
    epcTags: [epc],
  };
}

/**
 * A missing, infinite or NaN price counts as 0, and so does one given as text, since
 * `Number.isFinite` doesn't convert.
 */
export function soldPrice({ salePrice }: SoldEpcException): number {
  return Number.isFinite(salePrice) ? salePrice : 0;
}
