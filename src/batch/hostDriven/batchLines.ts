/*
 * Builds cart lines and grouped product rows from the products of the host. Each product becomes a
 * line with a key; lines with equal signatures are then gathered into one row, which adds up their
 * quantities and keeps their keys, so that a choice of the row leads back to its lines. Where
 * cartons are counted without colours, the warehouse name separates rows too.
 */
import { pictureUrl } from '#/config/productImageUrls';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import type { PicPath } from '#/store/useAppStore';
import { groupedBy } from '#/utils/groupedBy';
import { percentEncoded } from '#/utils/percentEncoded';
import { type BatchCartLine, type BatchProductLine, cartKeyFromValues, cartLineOf } from '../BatchCartLine';
import type { BatchPermission } from '../batchPermissions';
import { fieldText } from '../batchProducts';
import { isCoverFlag, namesCover } from '../pictureRules';

/** The lines that the host hands over, by rules of their own: it takes the result back by them. */

/** No value of a line holds it. */
const SEPARATOR = '\u001F';

export function cartLinesFromCartProducts(products: readonly BatchProduct[]): BatchCartLine[] {
  return products.map(product => cartLineOf(product, buildCartLineKey(product), ['product_id', 'id']));
}

/**
 * The batch actions use this same function on raw products, so a change here affects both how
 * lines are named and how they are found again.
 */
export function buildCartLineKey(product: BatchProduct): string {
  return cartKeyFromValues(product, ['product_id', 'productId', 'id'], fieldText(product, ['w_name']));
}

/** Lines of one product at one price make one row, what is sold together with what comes back. */
export function buildProductLines(
  lines: readonly BatchCartLine[],
  baseUrl: string,
  picPath: PicPath,
  permission: BatchPermission,
): BatchProductLine[] {
  // The lines of a group agree on number, price and discount, so the first can speak for them; the
  // picture is simply that of the first.
  return [...groupedBy(lines, line => rowSignature(line, permission))].flatMap(([signature, group]) => {
    const [first] = group;
    if (!first) return [];
    const { product_no, price, discount, w_name } = first;
    // For cartons the id is made of the same four values as the signature, in another order.
    return {
      id: productLineIdFromSignature(
        countsBoxes(permission) ? `ph_${product_no}_${w_name}_${price}_${discount}` : signature,
      ),
      product_no,
      price,
      discount,
      quantity: sumOrderQuantities(group.map(line => line.quantity)),
      picUrl: pickPicUrl(first, baseUrl, picPath),
      cartKeys: group.map(line => line.cartKey),
    };
  });
}

/**
 * Without a separator 'A1' at price 25 and 'A12' at price 5 would both start with 'A125' and could
 * fall together.
 */
export function rowSignature(line: BatchCartLine, permission: BatchPermission): string {
  const values = [line.product_no, line.price, line.discount];
  return (countsBoxes(permission) ? [...values, line.w_name] : values).join(SEPARATOR);
}

/**
 * Product lines are selected by this id. It follows from the signature, so a new price or discount
 * also means a new id.
 */
export function productLineIdFromSignature(signature: string): string {
  return `grp_${percentEncoded(signature)}`;
}

export function pickPicUrl(line: BatchCartLine, baseUrl: string, picPath: PicPath): string | null {
  const { pics } = line;
  // A flagged cover goes first, then one that `namesCover` accepts, then the first in the list;
  // without pictures `picture` is undefined.
  const picture = pics.find(({ is_cover }) => isCoverFlag(is_cover)) ?? pics.find(namesCover) ?? pics[0];
  return pictureUrl(picture, baseUrl, picPath);
}

/** Whole cartons, which no colour tells apart. */
function countsBoxes({ storageFormatIsQty, color }: BatchPermission): boolean {
  return !storageFormatIsQty && !color;
}
