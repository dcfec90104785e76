/*
 * Turns order lines into rows for a batch screen and merges the returned rows into the order. On
 * the way out, rows of sales and return orders also get picture addresses, read with one query. On
 * the way back, rows are matched to the present lines by key, and pricedAnew recalculates those
 * whose price or discount differs. No state is kept between the two, so the caller must hold on to
 * the lines it handed out and pass them in again.
 */
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { orderItemDiscountPercent, updateOrderItemPriceAndDiscount } from '#/order/form/orderItemEditing';
import type { SqlRunner } from '#/order/lines/currencies';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { type BatchProduct, orderItemToBatchProduct } from '#/order/lines/orderItemConversions';
import { firstTextValue } from '#/order/lines/orderTexts';
import type { OrderType } from '#/order/lines/saleInfo';
import {
  buildOrderProductImagesSql,
  type ProductGalleryRow,
  selectBatchProductImage,
  selectSalesProductImage,
} from '#/order/selected-list/selectedProductImages';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';
import type { ClientTypePrices } from './clientTypePrices';

/** An order's lines go to the screen that changes many of them at once, and come back priced anew. */

export async function batchProductsOf(
  lines: readonly OrderItem[],
  orderType: OrderType,
  executeSql: SqlRunner,
): Promise<BatchProduct[]> {
  const rows = lines.map(orderItemToBatchProduct);
  if (orderType !== 'sales-order' && orderType !== 'return-order') return rows;
  // This is the result when no line has a product or the query fails. Empty addresses are passed
  // over like missing ones.
  const plain = rows.map(row => ({
    ...row,
    __productThumbnailFileUrl: row.product_image_file_url || row.image_url || null,
    __displayImageFileUrl: null,
  }));
  const known = lines.filter(line => trimmedText(line.productId) !== '');
  const byProduct = groupedBy(known, line => trimmedText(line.productId));
  if (byProduct.size === 0) return plain;
  try {
    const { sql, params } = buildOrderProductImagesSql([...byProduct.keys()], true);
    const answer = await executeSql(sql, params, { scene: 'order-batch-product-images' });
    const galleries = groupedBy(normalizeSqlRows(answer) as ProductGalleryRow[], image =>
      trimmedText(image.relation_id),
    );
    // Rows were mapped from the lines one to one, so the same index leads from a row back to its
    // line.
    return plain.map((row, at) => {
      const productId = trimmedText(lines[at]?.productId);
      const gallery = galleries.get(productId) ?? [];
      // The thumbnail is chosen with the colours of all lines of the product, the display picture
      // with this line's colour alone.
      const colorIds = (byProduct.get(productId) ?? []).map(line => trimmedText(line.colorId));
      const pictures = gallery.filter(image => trimmedText(image.file_url) !== '');
      return {
        ...row,
        __productThumbnailFileUrl:
          selectBatchProductImage(gallery, new Set(colorIds.filter(Boolean)))?.file_url ?? null,
        __displayImageFileUrl: selectSalesProductImage(pictures, lines[at]?.colorId)?.file_url ?? null,
      };
    });
  } catch (error) {
    // The prices can be changed without pictures.
    console.warn('[OrderPage] pictures for the batch operation', error);
    return plain;
  }
}

interface BatchResult {
  lines: OrderItem[];
  /** Handed out, and not come back. */
  removed: OrderItem[];
}

/**
 * Lays the returned rows over the lines as they are now: tags may have been read meanwhile. Only price and discount are
 * the rows' own.
 */
export function applyBatchProducts(
  rows: readonly BatchProduct[],
  handedOut: readonly OrderItem[],
  present: readonly OrderItem[],
  /** Null: they could not be read. Undefined: prices aren't compared. */
  clientTypePrices: ClientTypePrices | null | undefined,
): BatchResult {
  // The key found here must equal orderItemKey of the line, or the line counts as not returned. If
  // two rows share a key, the later one wins.
  const places = new Map(
    rows.map((row, at) => [firstTextValue(row.__lineKey, row.__orderItemId, row.id), at]),
  );
  const placeOf = (line: OrderItem) => places.get(orderItemKey(line)) ?? -1;
  const priceTextCache = new Map<string, string>();
  // Only present lines are gone through, so a row whose line has left the order meanwhile has no
  // effect. The filter also makes a new array, which keeps the sort below from reordering the
  // caller's.
  const returned = present.filter(line => placeOf(line) >= 0);
  const others = present.filter(line => placeOf(line) < 0);
  // Tells removed lines from ones added meanwhile. With A, B, C handed out, rows C, A, and A, B,
  // C, D present, the lines become C, A, D and B is removed.
  const handedOutKeys = new Set(handedOut.map(orderItemKey));
  const isRemoved = (line: OrderItem) => handedOutKeys.has(orderItemKey(line));
  return {
    lines: [
      ...returned
        .sort((one, other) => placeOf(one) - placeOf(other))
        .map(line => pricedAnew(line, rows[placeOf(line)], clientTypePrices, priceTextCache)),
      ...others.filter(line => !isRemoved(line)),
    ],
    removed: others.filter(isRemoved),
  };
}

function pricedAnew(
  line: OrderItem,
  row: BatchProduct = {},
  clientTypePrices: ClientTypePrices | null | undefined,
  priceTextCache: Map<string, string>,
): OrderItem {
  // A blank or unreadable price or discount in the row keeps what the line has.
  const price = finiteOr(row.price, Number(line.price) || 0);
  const formerPercent = orderItemDiscountPercent(line);
  const percent = finiteOr(row.discount, formerPercent);
  const isPriceChanged = price !== line.price;
  const isDiscountChanged = percent !== formerPercent;
  // Its amount stays too, to the last digit.
  if (!isPriceChanged && !isDiscountChanged) return line;

  // A change of discount alone leaves the customer type's price on the line as it is.
  const compared = isPriceChanged ? withClientTypePrice(line, clientTypePrices) : line;
  // The quantity comes from the present line; the row's may be out of date. A discount once marked
  // as set by hand stays marked.
  const changed = updateOrderItemPriceAndDiscount(compared, price, percent, line.quantity, {
    discountManuallyChanged: isDiscountChanged || line.discountManuallyChanged === true,
    priceTextCache,
  });
  // When the prices couldn't be read, the former comparison is put back over whatever the update
  // made of it.
  const { clientTypePrice, compareResult } = line;
  return clientTypePrices === null ? { ...changed, clientTypePrice, compareResult } : changed;
}

function withClientTypePrice(line: OrderItem, prices: ClientTypePrices | null | undefined): OrderItem {
  // A price already on the line is preferred to the one looked up.
  if (Number.isFinite(line.clientTypePrice)) return line;
  const clientTypePrice = prices?.get(trimmedText(line.productId));
  // What the old price compared to tells nothing about the new one.
  return { ...line, clientTypePrice, compareResult: undefined };
}

function finiteOr(value: unknown, fallback: number): number {
  // Number('') would be 0, so blank text is sorted out first: '8' gives 8, while '' and 'abc' give
  // the fallback.
  const number = trimmedText(value) === '' ? Number.NaN : Number(value);
  return Number.isFinite(number) ? number : fallback;
}
