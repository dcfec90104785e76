/*
 * Converts order lines between three forms: the cart's, the order's own and the batch screen's
 * rows. A cart line is copied field by field and gets its id and price text. A batch row is merged
 * over the line it came from, so that what the row leaves out survives. The row carries the line's
 * id and key under names with two leading underscores, and the way back reads them first to keep
 * the line's identity. Amounts are taken as given and worked out only when a row has no usable
 * one.
 */
import { trimmedText } from '#/utils/textOf';
import { normalizeDiscountPercent } from './discountPercent';
import type { OrderItem } from './OrderItem';
import { orderLineAmount } from './orderArithmetic';
import { firstTextValue, orderPriceText } from './orderTexts';
import { configEnabledByNonZero } from './orderValueHelpers';

/** A line as the product cart commits it; its amount is worked out already. */
export type CartLine = Omit<OrderItem, 'id' | 'priceText' | 'lineKey'> & { lineKey: string };

/** A line as the batch screen exchanges it, in the server's field names. */
export type BatchProduct = Record<string, unknown>;

/**
 * A cart field reaches the order only if it is named here or set in cartLineToOrderItem. The
 * satisfies clause rejects names that a cart line doesn't have, but doesn't report a field that
 * was forgotten.
 */
const copiedFromCart = [
  'productId',
  'productNo',
  'productName',
  'supplierId',
  'supplierName',
  'currencyId',
  'currencyName',
  'currencySymbol',
  'imageFileUrl',
  'imageUrl',
  'productImageFileUrl',
  'isPromotion',
  'is_use',
  'warehouseId',
  'warehouseNo',
  'warehouseName',
  'colorId',
  'colorName',
  'sizeId',
  'sizeName',
  'price',
  'clientTypePrice',
  'compareResult',
  'discount',
  'quantity',
  'originalQuantity',
  'stock',
  'amount',
  'capability',
  'dozen',
  'mantissa',
  'deliveryFeeDetail',
  'perSize',
  'perCapability',
  'cartonSplit',
] as const satisfies (keyof CartLine)[];

export function cartLineToOrderItem(line: CartLine): OrderItem {
  // Every listed field becomes a key of the result, with the value undefined where the cart line
  // has none.
  const copied = Object.fromEntries(copiedFromCart.map(field => [field, line[field]])) as Pick<
    CartLine,
    (typeof copiedFromCart)[number]
  >;
  // A missing price, NaN and 0 all read "0".
  const price = Number(line.price) ? String(line.price) : '0';
  // An empty server id is left out, whereas an empty remark is kept, as only null and undefined
  // drop it. The discount is rounded for the price text alone: 12.345 stays on the line while the
  // text is made from the rounded percent.
  return {
    ...copied,
    id: line.lineKey,
    lineKey: line.lineKey,
    ...(line.serverLineId && { serverLineId: line.serverLineId }),
    ...(line.productRemark != null && { productRemark: line.productRemark }),
    discountManuallyChanged: line.discountManuallyChanged === true,
    priceText: orderPriceText(price, line.quantity, normalizeDiscountPercent(line.discount)),
  };
}

export function orderItemToBatchProduct(line: OrderItem): BatchProduct {
  const discount = Number(line.discount);
  // The flag may sit in either field, so one that is on wins over one that is off.
  const isPromotion = configEnabledByNonZero(line.isPromotion) || configEnabledByNonZero(line.is_promotion);
  // The amount goes out as both money and amount, and the way back prefers money. Only a line with
  // a negative quantity carries is_use; on others the key is absent, not empty. A line without a
  // product id sends its own id instead.
  return {
    __orderItemId: line.id,
    __lineKey: line.lineKey,
    __isCartonSplit: line.cartonSplit != null,
    product_id: line.productId || line.id,
    product_no: line.productNo,
    product_name: line.productName,
    image_file_url: line.imageFileUrl,
    image_url: line.imageUrl,
    product_image_file_url: line.productImageFileUrl,
    client_type_price: line.clientTypePrice,
    compare_result: line.compareResult,
    is_promotion: isPromotion ? '1' : '',
    ...(line.quantity < 0 && { is_use: firstTextValue(line.is_use, line.isUse) }),
    color_id: line.colorId,
    color_name: line.colorName,
    size_id: line.sizeId,
    size_name: line.sizeName,
    price: line.price ?? 0,
    discount: Number.isFinite(discount) && discount > 0 ? discount : 0,
    quantity: line.quantity,
    capability: line.capability ?? 1,
    dozen: line.dozen ?? 1,
    mantissa: line.mantissa ?? '1',
    money: line.amount,
    amount: line.amount,
    w_id: line.warehouseId,
    w_no: line.warehouseNo,
    w_name: line.warehouseName,
    fund_state: line.fundState,
  };
}

/** Undefined for a row that names no product and had no line before. */
export function batchProductToOrderItem(
  row: BatchProduct,
  previous?: OrderItem,
  options: { discountManuallyChanged?: boolean } = {},
): OrderItem | undefined {
  // The row's value goes before the previous line's here and in the numbers below.
  const productNo = firstTextValue(row.product_no, previous?.productNo);
  if (productNo === '' && !previous) return undefined;

  // Row values may be text, hence the conversions. Only null and undefined fall back to the
  // previous line; an empty text is a value and becomes 0.
  const quantity = Number(row.quantity ?? previous?.quantity ?? 0);
  const price = Number(row.price ?? previous?.price ?? 0);
  const capability = Number(row.capability ?? previous?.capability ?? 1);
  const discount = Number(row.discount ?? positive(previous?.discount, 0));
  // NaN stands for "no amount given", so that a given 0 is kept and not worked out anew.
  const givenAmount = Number(row.money ?? row.amount ?? Number.NaN);
  // For the calculation a capability that isn't positive counts as 1 and such a discount as 0: 2
  // pieces at 10 with capability 0 and 10 percent off make 18. The returned line still holds the
  // capability and discount as they were read.
  const amount =
    Number.isFinite(givenAmount) && !Number.isNaN(discount)
      ? givenAmount
      : orderLineAmount(quantity, positive(capability, 1), price, positive(discount, 0));

  // Key and id stand in for each other: the id falls back to the key before it tries the product's
  // id, and a line without a key takes its id as key.
  const keyText = firstTextValue(row.__lineKey, previous?.lineKey);
  const id = firstTextValue(row.__orderItemId, previous?.id, keyText, row.product_id, row.id);
  const isPromotion =
    configEnabledByNonZero(row.isPromotion) ||
    configEnabledByNonZero(firstTextValue(row.is_promotion, previous?.is_promotion)) ||
    configEnabledByNonZero(previous?.isPromotion);

  // Client type price, currency symbol, original quantity and stock come from the previous line
  // alone, so values for them in the row have no effect. An explicit option decides whether the
  // discount counts as changed by hand; without it the previous line's mark stays.
  return {
    id,
    lineKey: keyText || id,
    ...(previous?.serverLineId && { serverLineId: previous.serverLineId }),
    productId: firstTextValue(row.product_id, previous?.productId),
    productNo,
    productName: firstTextValue(row.product_name, previous?.productName),
    ...filled({
      imageFileUrl: [row.imageFileUrl, row.image_file_url, row.file_url, previous?.imageFileUrl],
      imageUrl: [row.imageUrl, row.image_url, previous?.imageUrl],
      productImageFileUrl: [
        row.productImageFileUrl,
        row.product_image_file_url,
        previous?.productImageFileUrl,
      ],
      compareResult: [row.compare_result, row.compareResult, previous?.compareResult],
      is_use: [row.is_use, row.isUse, previous?.is_use, previous?.isUse],
      warehouseId: [row.w_id, row.warehouseId, previous?.warehouseId],
      warehouseNo: [row.w_no, row.warehouseNo, previous?.warehouseNo],
      warehouseName: [row.w_name, row.warehouseName, previous?.warehouseName],
      colorId: [row.color_id, previous?.colorId],
      sizeId: [row.size_id, previous?.sizeId],
      mantissa: [row.mantissa, previous?.mantissa],
    }),
    colorName: firstTextValue(row.color_name, previous?.colorName),
    sizeName: firstTextValue(row.size_name, previous?.sizeName),
    clientTypePrice: previous?.clientTypePrice,
    currencySymbol: previous?.currencySymbol,
    originalQuantity: previous?.originalQuantity,
    stock: previous?.stock,
    isPromotion,
    price,
    discount,
    discountManuallyChanged: options.discountManuallyChanged ?? previous?.discountManuallyChanged ?? false,
    quantity,
    amount,
    capability: Number.isFinite(capability) ? capability : previous?.capability,
    dozen: Number(row.dozen ?? previous?.dozen ?? 1),
    priceText: orderPriceText(String(price), quantity, discount),
  };
}

/**
 * Zero, negative, missing and non-finite values all give the fallback.
 */
function positive(value: number | undefined, fallback: number): number {
  const number = Number(value);
  return Number.isFinite(number) && number > 0 ? number : fallback;
}

/** Each field takes the first of its sources that says something, and is left out when none does. */
function filled<Field extends string>(sources: Record<Field, unknown[]>): Partial<Record<Field, string>> {
  // The order within each list is the precedence, so a source placed earlier overrides those after
  // it.
  const entries = Object.entries<unknown[]>(sources).map(([field, values]) => [
    field,
    firstTextValue(...values),
  ]);
  // Dropping blank texts keeps these keys off the line altogether, where an empty string would
  // look like a value to code that tests with ?? or in.
  return Object.fromEntries(entries.filter(([, text]) => trimmedText(text) !== '')) as Partial<
    Record<Field, string>
  >;
}
