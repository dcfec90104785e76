import type { BatchProduct } from '#/order/lines/orderItemConversions';
import { isRecord } from '#/utils/isRecord';
import { fieldText, leadingNumber } from './batchProducts';

/** An entry of a line's pictures, in the server's field names or the app's. */
export type BatchPicture = Record<string, unknown>;

/** One line of the order, as the views and the actions of a batch screen read it. */
export interface BatchCartLine {
  /** What selections and actions name the line by. Lines that agree in it are chosen and changed together. */
  cartKey: string;
  id: string;
  product_id: string;
  product_no: string;
  color_id: string;
  color_name: string;
  size_id: string;
  size_name: string;
  price: string;
  discount: string;
  quantity: number;
  capability: string;
  mantissa: string;
  w_name: string;
  sort: string;
  pics: BatchPicture[];
  isReturnLine: boolean;
  isPromotion?: boolean;
  /** A carton that was opened to sell a part of it. */
  isCartonSplit?: boolean;
  rawValue: BatchProduct;
}

/** A line of an order page's draft. */
export interface OrderBatchCartLine extends BatchCartLine {
  image_file_url: string;
  image_url: string;
  product_image_file_url: string;
  /** "1": paid for already, nobody may change the line. */
  fundState: string;
}

/** One row of the tab "by product". */
export interface BatchProductLine {
  id: string;
  product_no: string;
  w_name?: string;
  price: string;
  discount: string;
  quantity: number;
  picUrl: string | null;
  isReturn?: boolean;
  isPromotion?: boolean;
  cartKeys: string[];
}

export function cartLineOf(
  product: BatchProduct,
  cartKey: string,
  productIdFields: readonly string[],
): BatchCartLine {
  const { pics } = product;
  const quantity = leadingNumber(product.quantity);
  return {
    cartKey,
    id: cartKey,
    product_id: fieldText(product, productIdFields),
    product_no: fieldText(product, ['product_no', 'product_name']),
    color_id: fieldText(product, ['color_id']),
    color_name: fieldText(product, ['color_name'], '-'),
    size_id: fieldText(product, ['size_id']),
    size_name: fieldText(product, ['size_name'], '-'),
    price: fieldText(product, ['price']),
    discount: fieldText(product, ['discount']),
    quantity,
    capability: fieldText(product, ['capability']),
    mantissa: fieldText(product, ['mantissa']),
    w_name: fieldText(product, ['w_name']),
    sort: fieldText(product, ['sort', 'size_no']),
    pics: (Array.isArray(pics) ? pics : [pics]).filter(isRecord),
    isReturnLine: quantity < 0,
    rawValue: product,
  };
}

/** The line's own values, for a line that nobody named; `warehouse` ends it. */
export function cartKeyFromValues(
  product: BatchProduct,
  productIdFields: readonly string[],
  warehouse: string,
): string {
  return [
    fieldText(product, productIdFields),
    fieldText(product, ['color_id', 'colorId'], '0'),
    fieldText(product, ['size_id', 'sizeId'], '0'),
    fieldText(product, ['capability', 'dml_capability'], '1'),
    fieldText(product, ['dozen', 'dml_dozen'], '1'),
    fieldText(product, ['mantissa', 'dml_mantissa'], '1'),
    fieldText(product, ['price']),
    fieldText(product, ['discount']),
    leadingNumber(product.quantity) >= 0 ? 'positive' : 'negative',
    warehouse,
  ].join('-');
}
