/*
 * Builds cart lines and grouped product rows from the products of an order. Each product becomes a
 * line with a key, and lines with equal signatures are gathered into one row with the sum of their
 * quantities and the keys of its lines. The key names a single line while the signature describes
 * a row, so the two are made separately.
 */
import type { ConfigLookup } from '#/config/productImageUrls';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import { firstTextValue } from '#/order/lines/orderTexts';
import { configEnabledByNonZero } from '#/order/lines/orderValueHelpers';
import { groupedBy } from '#/utils/groupedBy';
import { percentEncoded } from '#/utils/percentEncoded';
import {
  type BatchCartLine,
  type BatchProductLine,
  cartKeyFromValues,
  cartLineOf,
  type OrderBatchCartLine,
} from '../BatchCartLine';
import { fieldText } from '../batchProducts';
import { pickThumbnailUrl } from './batchPictures';

const productIdFields = ['product_id', 'productId', 'id'];

/**
 * Of two spellings the first that is present counts, even when its text is empty.
 * `__isCartonSplit` has to be exactly true; a 1 is not enough.
 */
export function cartLinesFromCartProducts(products: readonly BatchProduct[]): OrderBatchCartLine[] {
  return products.map(product => ({
    ...cartLineOf(product, buildCartLineKey(product), productIdFields),
    image_file_url: fieldText(product, ['image_file_url', 'imageFileUrl']),
    image_url: fieldText(product, ['image_url', 'imageUrl']),
    product_image_file_url: fieldText(product, ['product_image_file_url', 'productImageFileUrl']),
    isPromotion: configEnabledByNonZero(product.isPromotion) || configEnabledByNonZero(product.is_promotion),
    isCartonSplit: product.__isCartonSplit === true,
    fundState: fieldText(product, ['fund_state', 'fundState']),
  }));
}

/**
 * A line with an id from the order is keyed by it, so two lines with the same values stay apart as
 * long as their ids differ: '42' gives 'order-item:42'. The others are keyed by their values and
 * warehouse.
 */
export function buildCartLineKey(product: BatchProduct): string {
  const orderLine = firstTextValue(product.__lineKey, product.__orderItemId);
  return orderLine === ''
    ? cartKeyFromValues(product, productIdFields, warehouseKey(product))
    : `order-item:${orderLine}`;
}

/**
 * Serves both the key of a line and the signature of a row, so the two agree on what is one
 * warehouse.
 */
export function warehouseKey({ w_id, warehouse_id, w_no, w_name }: BatchProduct): string {
  return firstTextValue(w_id, warehouse_id, w_no, w_name);
}

/** Lines of one product, warehouse, direction and price make one row. */
export function buildProductLines(
  lines: readonly OrderBatchCartLine[],
  getConfigValue: ConfigLookup,
): BatchProductLine[] {
  // Number and warehouse name are those of the first line, since grouping may go by ids. One
  // promoted line marks the whole row, and the thumbnail is chosen with the whole group at hand.
  return [...groupedBy(lines, rowSignature)].flatMap(([signature, group]) => {
    const [first] = group;
    if (!first) return [];
    const { product_no, w_name, price, discount } = first;
    return {
      id: productLineIdFromSignature(signature),
      product_no,
      w_name,
      price,
      discount,
      quantity: sumOrderQuantities(group.map(line => line.quantity)),
      picUrl: pickThumbnailUrl(first, getConfigValue, group),
      isReturn: first.isReturnLine,
      isPromotion: group.some(line => line.isPromotion),
      cartKeys: group.map(line => line.cartKey),
    };
  });
}

export function rowSignature(line: BatchCartLine): string {
  // The field name goes along with the value, so a product id '15' never meets a product number
  // '15'.
  const product = line.product_id ? ['product_id', line.product_id] : ['product_no', line.product_no];
  // JSON quotes and separates the values, so they can't run together whatever characters they
  // hold.
  return JSON.stringify([product, warehouseKey(line.rawValue), line.isReturnLine, line.price, line.discount]);
}

/**
 * Price and discount are part of the signature, so a row gets a new id when they change, and a
 * selection with the old id no longer names it.
 */
export function productLineIdFromSignature(signature: string): string {
  return `grp_${percentEncoded(signature)}`;
}
