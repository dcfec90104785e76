/*
 * Turns the goods of a server's sales order into order items. Goods sold and goods returned come
 * in through separate functions, but both pass row by row through the same mapper, which tries
 * several field names for a value and takes the first that serves. Returned lines differ by the
 * mark before their id and by a flag. The place of a row in its list is handed along, because it
 * becomes part of the id where the server gave none.
 */
import {
  firstNumber,
  firstPresentNumber,
  firstText,
  named,
  numberNamed,
  recordOf,
  recordsOf,
  type ServerFields,
  serverNumber,
  textNamed,
} from '#/data/serverValues';
import type { OrderItem } from '#/order/lines/OrderItem';
import { ExactDecimal } from '#/order/lines/orderArithmetic';
import { salesOrderDiscountReductionFromApi } from '#/order/lines/orderTotals';
import { clamp } from '#/utils/clamp';
import { isRecord } from '#/utils/isRecord';
import { textOf, trimmedText } from '#/utils/textOf';

/** Stands before the id of goods that came back. */
export const RETURN_MARK = 'return:';

/**
 * In order of preference, for the price as a number and for its text alike. The two can still
 * settle on different fields, since the number passes over a 0 and the text does not: with
 * fdml_price 0.00 and price 1,234.50 the price is 1234.5 and the text 0.00.
 */
const prices = [
  'fdml_price',
  'dml_price',
  'price',
  'edml_price',
  'fdml_sale_price',
  'dml_sale_price',
  'edml_sale_price',
];

/** The goods sold; those that came back stand apart in the answer. */
export function mapSoldLines(order: ServerFields): OrderItem[] {
  const delivered = recordsOf(recordOf(order.delivery).list);
  // The first list that has rows is taken whole. The lists are not merged, so goods that stand in
  // two of them don't become two lines.
  const rows = [delivered, soldRows(order.detail), recordsOf(order.arrayProductDetail)].find(
    list => list.length > 0,
  );
  return (rows ?? []).map((row, index) => mapDetailItem(row, index));
}

/** Some servers write keys in place of a list. They count as texts: 10 comes before 2. */
export function soldRows(detail: unknown): ServerFields[] {
  if (!isRecord(detail)) return recordsOf(detail);
  // Object.keys gives keys that are whole numbers in rising order, 1, 2, 10. The sort without a
  // comparer is what makes it 1, 10, 2.
  const keys = Object.keys(detail).sort();
  return recordsOf(keys.map(key => detail[key]));
}

/**
 * These rows are counted from 0 on their own, so ids made up from the position could meet those of
 * sold lines if the mark didn't tell them apart.
 */
export function mapReturnLines(order: ServerFields): OrderItem[] {
  return recordsOf(order.return_detail).map((row, index) => mapDetailItem(row, index, { isReturn: true }));
}

export function mapDetailItem(
  row: ServerFields,
  index: number,
  { isReturn = false }: { isReturn?: boolean } = {},
): OrderItem {
  const text = (...names: string[]) => textNamed(row, names);
  const number = (...names: string[]) => numberNamed(row, names);
  const serverLineId = text('id', 'detail_id');
  const productNo = text('product_no', 'productNo');
  const colorId = text('color_id', 'colorId');
  // A row without an id of its own gets one from its product number and position: A1 at index 2
  // becomes A1-2. A return with id 9 becomes return:9.
  const id = `${isReturn ? RETURN_MARK : ''}${serverLineId || `${productNo || 'product'}-${index}`}`;
  const quantity = number('fdml_quantity', 'quantity', 'edml_quantity', 'dml_quantity');
  const discount = discountOf(row);
  const clientTypePrice = firstPresentNumber(...named(row, 'client_type_price', 'clientTypePrice'));
  // Spreading false adds no key. A line the server has no id for therefore lacks serverLineId and
  // originalQuantity altogether, instead of having them empty.
  return {
    id,
    lineKey: id,
    ...(serverLineId !== '' && { serverLineId, originalQuantity: quantity }),
    productId: text('product_id', 'productId'),
    productNo,
    productName: text('product_name', 'productName') || productNo,
    warehouseId: text('warehouse_id', 'warehouseId'),
    warehouseNo: text('w_no', 'warehouse_no', 'warehouseNo'),
    warehouseName: text('w_name', 'warehouse_name', 'warehouseName'),
    colorId,
    colorName: text('color_name', 'colorName'),
    sizeId: text('size_id', 'sizeId'),
    sizeName: text('size_name', 'sizeName'),
    price: number(...prices),
    quantity,
    discount,
    priceText: priceTextOf(row, discount),
    // The full price stands in the next field.
    amount:
      discount === 100
        ? 0
        : firstNumber(
            exactDiscountedMoney(row),
            ...named(row, 'dml_discount_money', 'discount_money', 'fdml_money', 'dml_money', 'money'),
          ),
    stock: number('sale_storage', 'edml_sale_storage', 'storage_quantity'),
    capability: serverNumber(row.capability),
    dozen: serverNumber(row.dozen),
    mantissa: textOf(row.mantissa),
    ...(clientTypePrice !== undefined && { clientTypePrice }),
    isPromotion: text('is_promotion', 'isPromotion') === '1',
    ...filled({
      imageFileUrl:
        text('image_file_url', 'imageFileUrl', 'file_url', 'fileUrl') || pictureOf(row.pics, colorId),
      compareResult: text('compare_result', 'compareResult'),
      is_use: text('is_use', 'isUse'),
    }),
    ...(isReturn && { isReturn }),
  };
}

/** In percent off. The plain field holds the rate that remains. */
function discountOf(row: ServerFields): number {
  // A blank text is passed over, so that the next field can answer, but a written 0 ends the
  // search. Figures out of range are drawn in: 150 becomes 100.
  for (const value of named(row, 'fdml_discount', 'dml_discount', 'edml_discount')) {
    const percent = trimmedText(value) === '' ? undefined : firstPresentNumber(value);
    if (percent !== undefined) return clamp(percent, 0, 100);
  }
  // The helper gives the reduction as a fraction, whether the rate came as 0.85 or as 85: both end
  // as 15 here.
  return new ExactDecimal(salesOrderDiscountReductionFromApi(row.discount)).times(100).toNumber();
}

/**
 * What the shown amount was rounded from, for rounded lines don't add up to what the customer pays. Where the two
 * fields say different things, the shown one holds.
 */
function exactDiscountedMoney(row: ServerFields): number | undefined {
  const shown = firstPresentNumber(row.dml_discount_money);
  const exact = firstPresentNumber(row.discount_money);
  if (shown === undefined || exact === undefined) return undefined;
  // Counted in the text, because a number no longer has its trailing zeros.
  const decimals = textOf(row.dml_discount_money).split('.')[1]?.trim().length ?? 0;
  const lastDecimals = new ExactDecimal(exact)
    .minus(shown)
    .abs()
    .times(10 ** decimals);
  // Half a unit of the last shown decimal is the most that rounding can account for. 1030.9969 is
  // 0.31 hundredths from 1,031.00 and is taken; 30.99 is a whole hundredth from 31.00, so the
  // caller falls back on the shown amount.
  return lastDecimals.lte(0.5) ? exact : undefined;
}

/** Price and quantity as the server wrote them. */
function priceTextOf(row: ServerFields, discount: number): string {
  const price = textNamed(row, prices) || '0';
  const quantity = textNamed(row, ['fdml_quantity', 'dml_quantity', 'quantity', 'edml_quantity']);
  return `${price}${quantity && `×${quantity}`}${discount > 0 ? ` -${discount}%` : ''}`;
}

/** That of the line's colour, else the first. */
function pictureOf(pictures: unknown, colorId: string): string {
  const list = recordsOf(pictures);
  // Both ids are compared as texts, so a colour 3 finds the picture for '3'. With no pictures this
  // is undefined, and the result is an empty text.
  const own = list.find(picture => firstText(picture.target_id, picture.targetId) === colorId) ?? list[0];
  return firstText(own?.file_url, own?.fileUrl);
}

/**
 * Leaves out the keys whose text is empty, so the item doesn't carry them at all.
 */
function filled<Field extends string>(texts: Record<Field, string>): Partial<Record<Field, string>> {
  const entries = Object.entries(texts).filter(([, text]) => text !== '');
  return Object.fromEntries(entries) as Partial<Record<Field, string>>;
}
