/*
 * Asks the server what a scanned code stands for and reads its answer for the cart. A lookup
 * cleans the code, tries the caller's cache and only then posts, with different data for stock-in
 * orders than for all others. The record in the answer's rs then goes through separate functions
 * that give the list item, the quantity with colour and size, and the price; colour and size in
 * turn decide the barcode target. These hold no state: the only thing kept between scans is the
 * cache that the caller passes in.
 */
import type { ApiEnvelope } from '#/network/envelope';
import { httpClient } from '#/network/HttpClient';
import { type ConfigReader, firstConfigText } from '#/order/lines/configReading';
import { configEnabledByNonZero, numberValue, textValue } from '#/order/lines/orderValueHelpers';
import type { OrderType } from '#/order/lines/saleInfo';
import type { ProductListItem } from '#/products/productTypes';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import type { CartAddProductOptions } from './OrderProductCart';
import { filled } from './orderSaleHistoryApi';

/** What a scanned code stands for, by the server. */

export interface BarcodeLookupContext {
  /**
   * Only 'stock-in-order' is told apart in the lookup; every other type is asked for as a sale.
   */
  orderType: OrderType;
  /** Stock-in orders: whose products are being entered. */
  supplierId?: string;
  /**
   * This and the next three fields are left out of the request for stock-in orders.
   */
  clientId?: string;
  currencyId?: string;
  countryId?: string;
  orderDate?: string;
  getConfigValue: ConfigReader;
  /** Answers to keep for the next scan of the code. */
  cache?: Map<string, ApiEnvelope>;
}

export type BarcodeCartOptions = Required<Pick<CartAddProductOptions, 'quantity' | 'colorId' | 'sizeId'>>;

export type BarcodeTarget = NonNullable<CartAddProductOptions['barcodeTarget']>;

type Row = Record<string, unknown>;

export function normalizeProductBarcode(text: string): string {
  // The slash is decoded before the code is used for the cache key or the request, so 'A&#47;5'
  // and 'A/5' are one code.
  return text.replaceAll('&#47;', '/').trim();
}

/** The answer as it came, a refusal or a failed transfer too; undefined for an empty code. */
export async function getOrderProductInfoByBarcode(
  text: string,
  context: BarcodeLookupContext,
): Promise<ApiEnvelope | undefined> {
  const barcode = normalizeProductBarcode(text);
  if (barcode === '') return undefined;
  const { cache, supplierId, clientId, currencyId, countryId, orderDate } = context;
  const isStockIn = context.orderType === 'stock-in-order';
  // A stock-in answer belongs to one supplier, so the supplier is part of the key: 'instock:7:A5',
  // or 'instock::A5' without one.
  const key = isStockIn ? `instock:${trimmedText(supplierId)}:${barcode}` : `sales:${barcode}`;
  const known = cache?.get(key);
  if (known) return known;

  const takesAnySupplier =
    firstConfigText(context.getConfigValue, ['config.product_factory', 'product_factory']) === '1';
  // Unless the configuration value is '1', factory_id is sent even when it is empty.
  const body = isStockIn
    ? { barcode, flow: 'instock', ...(!takesAnySupplier && { factory_id: trimmedText(supplierId) }) }
    : { barcode };
  const params = isStockIn
    ? undefined
    : filled({
        client_id: clientId,
        currency_id: currencyId,
        country_id: countryId,
        order_date: orderDate,
      });
  const answer = await httpClient.post('/App/getInfoByBarcode', body, {
    params,
    showLoading: true,
    showToast: false,
  });
  // Refusals and answers without a record are returned but not kept, so the next scan of the code
  // asks again.
  if (Number(answer.status) === 1 && isRecord(answer.rs)) cache?.set(key, answer);
  return answer;
}

/** Undefined when the record names no product. */
export function productInfoToProductListItem(
  info: Row,
  orderType: OrderType = 'sales-order',
): ProductListItem | undefined {
  // The ?? goes on to the next name only for null or undefined; an empty product_id ends the
  // search, and the product number then serves as the id.
  const productId = trimmedText(info.product_id ?? info.productId ?? info.id);
  const productNo = trimmedText(info.product_no ?? info.productNo);
  if (productId === '' && productNo === '') return undefined;
  const supplierId = trimmedText(info.factory_id ?? info.factoryId);
  const supplierCurrencyId = trimmedText(info.currency_id ?? info.currencyId);
  // An unknown price becomes 0 here, so callers that must tell the two apart need
  // productInfoPriceForOrder. A supplier of '0' counts as none and is left out.
  return {
    id: productId || productNo,
    productNo,
    productName: textValue(info.product_name ?? info.productName),
    inventory: numberValue(info.inventory ?? info.sale_storage ?? info.quantity),
    sales: numberValue(info.last_month_sales),
    lastInstockDate: textValue(info.last_instock_date),
    createTime: textValue(info.create_time),
    price: productInfoPriceForOrder(info, orderType) ?? 0,
    imageFileUrl: textValue(info.image_file_url ?? info.file_url ?? info.fileUrl),
    promotionDiscount: numberValue(info.promotion_discount),
    promotionStraightDown: numberValue(info.promotion_straight_down),
    promotionPrice: numberValue(info.promotion_price),
    isPromotion: configEnabledByNonZero(info.is_promotion ?? info.isPromotion),
    ...(supplierId !== '' && supplierId !== '0' && { supplierId }),
    ...(supplierCurrencyId !== '' && { supplierCurrencyId }),
  };
}

/**
 * The order is the precedence: the first field with a quantity above zero wins, so the general
 * names come last.
 */
const quantityFields = [
  'scan_quantity',
  'scanQuantity',
  'barcode_quantity',
  'barcodeQuantity',
  'buy_quantity',
  'buyQuantity',
  'purchase_quantity',
  'purchaseQuantity',
  'quantity',
  'num',
  'number',
];

/** What one scan adds. */
export function productInfoToBarcodeCartOptions(info: Row): BarcodeCartOptions {
  // With scan_quantity '0' and quantity '3' the result is 3; with nothing above zero, one piece is
  // added.
  return {
    quantity: quantityFields.map(field => numberValue(info[field])).find(quantity => quantity > 0) ?? 1,
    colorId: textValue(info.color_id ?? info.colorId),
    sizeId: textValue(info.size_id ?? info.sizeId),
  };
}

export function productInfoPriceForOrder(info: Row, orderType: OrderType): number | undefined {
  const value = orderType === 'stock-in-order' ? info.instock_price : info.sale_price;
  // Null and '' are caught first because Number turns both into 0, which would pass for a real
  // price. So '' gives undefined, '0' gives 0 and '-1' gives undefined.
  const price = value == null || value === '' ? Number.NaN : Number(value);
  return Number.isFinite(price) && price >= 0 ? price : undefined;
}

/** Undefined for a size without a colour: no label says that. */
export function resolveProductBarcodeTarget({
  colorId,
  sizeId,
}: Pick<BarcodeCartOptions, 'colorId' | 'sizeId'>): BarcodeTarget | undefined {
  // An id of '0' means that none is given, just as an empty one does.
  const isGiven = (id: string) => id !== '' && id !== '0';
  if (isGiven(colorId)) return isGiven(sizeId) ? 'sku' : 'color';
  return isGiven(sizeId) ? undefined : 'product';
}

export function shouldCheckSaleStorageForBarcodeScan(orderType: OrderType): boolean {
  return orderType === 'sales-order';
}
