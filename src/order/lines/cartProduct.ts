/*
 * Builds the cart's form of a product from a database row or from an order line, and fills gaps in
 * a product from a line. Both builders pass their supplier fields through `productSupplierData`,
 * which leaves out those that hold nothing. Thanks to that, supplier data can be merged by
 * spreading one object over another without a blank covering a filled field. Whether two lines
 * belong to the same product is decided separately, by id or product number.
 */
import type { OrderItem } from './OrderItem';
import { configEnabledByNonZero, firstNonZeroNumberValue, numberValue, textValue } from './orderValueHelpers';
import { isPromotionLine } from './saleInfo';

/** A product as the cart holds it. */
export interface CartProduct extends ProductSupplier {
  /**
   * Holds the product number where the source has no usable id.
   */
  id: string;
  productNo: string;
  productName: string;
  /** Stock in the visible warehouses. */
  inventory: number;
  /** Last month's. */
  sales: number;
  /**
   * Empty, like `createTime`, in products made from order lines.
   */
  lastInstockDate: string;
  createTime: string;
  price: number;
  imageFileUrl?: string;
  /** Only products made from order lines carry it. */
  imageUrl?: string;
  /**
   * The three promotion amounts are filled from database rows only; a product made from an order
   * line leaves them undefined.
   */
  promotionDiscount?: number;
  promotionStraightDown?: number;
  promotionPrice?: number;
  isPromotion: boolean;
}

export interface ProductSupplier {
  supplierId?: string;
  supplierName?: string;
  supplierCurrencyId?: string;
  supplierCurrencyName?: string;
  supplierCurrencySymbol?: string;
}

/**
 * `as const` keeps the exact names, which are also the keys that `productSupplierData` accepts.
 */
const supplierFields = [
  'supplierId',
  'supplierName',
  'supplierCurrencyId',
  'supplierCurrencyName',
  'supplierCurrencySymbol',
] as const;

/** Reads a product row of the local database. */
export function rowToProduct(row: Record<string, unknown>): CartProduct {
  const productNo = textValue(row.product_no);
  const id = textValue(row.id);
  const imageFileUrl = textValue(row.image_file_url);
  // An id of "0" counts as none: a row with id "0" and number "A7" gets the id "A7".
  return {
    id: id === '' || id === '0' ? productNo : id,
    productNo,
    productName: textValue(row.product_name),
    ...productSupplierData({
      supplierId: row.supplier_id,
      supplierName: row.supplier_name,
      supplierCurrencyId: row.supplier_currency_id,
      supplierCurrencyName: row.supplier_currency_name,
      supplierCurrencySymbol: row.supplier_currency_symbol,
    }),
    inventory: numberValue(row.inventory),
    sales: numberValue(row.last_month_sales),
    lastInstockDate: textValue(row.last_instock_date),
    createTime: textValue(row.create_time),
    price: numberValue(row.sale_price),
    imageFileUrl,
    promotionDiscount: numberValue(row.promotion_discount),
    promotionStraightDown: numberValue(row.promotion_straight_down),
    promotionPrice: numberValue(row.promotion_price),
    isPromotion: configEnabledByNonZero(row.is_promotion),
  };
}

export function orderItemToProduct(line: OrderItem): CartProduct {
  // `||` passes over empty strings as well as missing values. A line with nothing but the id "x1"
  // becomes a product whose id, number and name are all "x1".
  const productNo = line.productNo || line.productId || line.id;
  return {
    id: line.productId || productNo,
    productNo,
    productName: line.productName || productNo,
    ...productSupplierData({
      supplierId: line.supplierId,
      supplierName: line.supplierName,
      supplierCurrencyId: line.currencyId,
      supplierCurrencyName: line.currencyName,
      supplierCurrencySymbol: line.currencySymbol,
    }),
    inventory: line.stock ?? 0,
    sales: 0,
    lastInstockDate: '',
    createTime: '',
    price: line.price ?? 0,
    imageFileUrl: line.imageFileUrl,
    imageUrl: line.imageUrl,
    isPromotion: isPromotionLine(line),
  };
}

/** The supplier fields that hold something; a supplier or currency "0" is none. */
export function productSupplierData(
  record: Partial<Record<(typeof supplierFields)[number], unknown>>,
): ProductSupplier {
  // Starts empty so that a field without content stays absent. As an empty string it would
  // overwrite a filled field when spread.
  const supplier: ProductSupplier = {};
  for (const field of supplierFields) {
    const text = textValue(record[field]).trim();
    // "0" means none only for the two ids; a name that reads "0" is kept.
    const isId = field === 'supplierId' || field === 'supplierCurrencyId';
    if (text !== '' && !(isId && text === '0')) supplier[field] = text;
  }
  return supplier;
}

/** `preferLineSupplier`: stock-in lines keep the supplier that they were entered for. */
export function productWithFallbackOrderItem(
  product: CartProduct,
  line: OrderItem,
  preferLineSupplier = false,
): CartProduct {
  const ofProduct = productSupplierData(product);
  const ofLine = productSupplierData(orderItemToProduct(line));
  // The later spread wins field by field. With supplier "S1" on the product and "S2" on the line,
  // the result has "S2" when `preferLineSupplier` is set and "S1" otherwise; a field that only one
  // side has is kept either way.
  return {
    ...productWithFallbackPrice(product, line.price),
    ...(preferLineSupplier ? { ...ofProduct, ...ofLine } : { ...ofLine, ...ofProduct }),
  };
}

export function productWithFallbackPrice(product: CartProduct, fallback: number): CartProduct {
  const price = firstNonZeroNumberValue(product.price, fallback);
  // An unchanged price returns the same object, a changed one a copy, so `product` itself isn't
  // altered.
  return price === product.price ? product : { ...product, price };
}

export function orderItemsHaveSameProduct(a: OrderItem, b: OrderItem): boolean {
  // When both lines have an id, the ids alone decide, even if the product numbers agree. `String`
  // lets 12 equal "12".
  if (a.productId && b.productId) return String(a.productId) === String(b.productId);
  // Reached when at least one id is missing. The numbers must match exactly as they stand, and two
  // blank ones don't count as the same product.
  return textValue(a.productNo).trim() !== '' && a.productNo === b.productNo;
}
