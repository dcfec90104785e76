/*
 * Builds the `SaleInfo` of a product from one of three sources: the server's answer, the product
 * alone, or a line that already exists. Each path takes the order type from the context, which
 * decides where promotions count, which price fields are accepted and whose discount applies. A
 * promotion normally displaces the customer's discount, and a return order knows no promotions.
 * Server values pass through the number and text helpers before they are compared, since they may
 * be texts, numbers or absent. The module keeps no state between calls.
 */
import { firstText } from '#/data/serverValues';
import { isRecord } from '#/utils/isRecord';
import type { OrderItem } from './OrderItem';
import {
  configEnabledByNonZero,
  discountPercentValue,
  firstNonZeroNumberValue,
  firstNumberValue,
  presentNumberValue,
  textValue,
} from './orderValueHelpers';

export type OrderType = 'sales-order' | 'pre-order' | 'return-order' | 'stock-in-order';

/** What the cart proposes and offers as the price of one product. */
export interface SaleInfo {
  /**
   * From a server answer this is 0 when an order other than a sales order got no usable price.
   */
  price: number;
  discountPercent: number;
  /** The price of the customer's client type, only for comparison. */
  clientTypePrice?: number;
  /** "1" when the price lies above the client type's, "2" when below. */
  compareResult?: string;
  /**
   * False for every return order, whatever the product or line says.
   */
  isPromotion: boolean;
  recentPriceOptions: RecentPriceOption[];
  priceOptions: PriceOption[];
}

export interface RecentPriceOption {
  key: 'last_client_price' | 'last_sale_price' | 'promotion_price';
  /** A translation key. */
  label: string;
  price: number;
  /** The price as the server formatted it. */
  displayPriceText: string;
  currencySymbol: string;
  isPromotion: boolean;
}

export interface PriceOption {
  key: string;
  label: string;
  price: number;
  currencySymbol: string;
  clientTypeId: string;
  /** The order's own client type. */
  original: boolean;
}

/** What of the cart's context decides about prices. */
export interface SaleContext {
  orderType?: OrderType;
  clientDiscount?: unknown;
  /**
   * Compared as text with the client types of the price list, so 3 matches "3".
   */
  clientTypeId?: unknown;
}

interface PromotedProduct {
  price: number;
  isPromotion: boolean;
}

type ServerRecord = Record<string, unknown>;

/**
 * Needs no server answer. With a customer discount of 10 a promoted product gets 0 percent in a
 * pre-order, but 10 in a return order, where the promotion doesn't count.
 */
export function defaultSaleInfo(product: PromotedProduct, context: SaleContext): SaleInfo {
  const isPromotion = countsPromotions(context) && product.isPromotion === true;
  return {
    price: product.price,
    discountPercent: isPromotion ? 0 : discountPercentValue(context.clientDiscount),
    isPromotion,
    recentPriceOptions: [],
    priceOptions: [],
  };
}

/** Fails for a sales order without a price of the server: selling at a guessed price is worse. */
export function networkProductToSaleInfo(
  product: Pick<PromotedProduct, 'isPromotion'>,
  record: ServerRecord,
  context: SaleContext,
  priceInformation: unknown,
): SaleInfo {
  // Anything but a record is read as an empty one, so the two fixed recent price options are built
  // even then.
  const priceInfo = isRecord(priceInformation) ? priceInformation : {};
  const isPromotion = countsPromotions(context) && configEnabledByNonZero(record.is_promotion);
  // In a sales order the product's own mark decides whether the discount is dropped; otherwise the
  // server record's mark does. The returned `isPromotion` comes from the record in both cases.
  const suppressesDiscount = context.orderType === 'sales-order' ? product.isPromotion === true : isPromotion;
  const salePrice = resolveNetworkSalePrice(record, context.orderType);
  // Compares with undefined because a price of 0 is a valid answer and must not fail.
  if (salePrice === undefined && (context.orderType ?? 'sales-order') === 'sales-order') {
    throw new Error(t('data_acquisition_failed_please_check_the_network'));
  }
  const clientTypePrice = presentNumberValue(record.client_type_price);
  // The record's value goes first, and an empty text there is not replaced by the one of the price
  // information; only null and undefined are.
  const compareResult = comparison(record.compare_result ?? priceInfo.compare_result);
  // The optional fields are left out rather than set to undefined, so spreading the result over
  // another object doesn't erase a value there.
  return {
    price: salePrice?.price ?? 0,
    discountPercent: suppressesDiscount ? 0 : discountPercentValue(context.clientDiscount),
    ...(clientTypePrice !== undefined && { clientTypePrice }),
    ...(compareResult !== undefined && { compareResult }),
    isPromotion,
    recentPriceOptions: normalizeRecentPriceOptions(priceInfo).filter(
      option => countsPromotions(context) || option.key !== 'promotion_price',
    ),
    priceOptions: normalizePriceOptions(record.price_extend, context.clientTypeId),
  };
}

/** What an existing line was priced at; the product's own price where the line has none. */
export function saleInfoForOrderItem(
  product: PromotedProduct,
  line: OrderItem,
  context: SaleContext,
): SaleInfo {
  const compareResult = comparison(line.compareResult);
  // The defaults must stand first, as the line's own values then replace them. A line price of 0
  // with a product price of 25 gives 25, and the promotion mark is taken from the line, not from
  // the product.
  return {
    ...defaultSaleInfo(product, context),
    price: firstNonZeroNumberValue(line.price, product.price),
    discountPercent: orderItemSaleDiscountPercent(line, context),
    ...(line.clientTypePrice !== undefined && { clientTypePrice: line.clientTypePrice }),
    ...(compareResult !== undefined && { compareResult }),
    isPromotion: countsPromotions(context) && isPromotionLine(line),
  };
}

/**
 * A stock-in has no customer whose discount could apply and offers no other prices.
 */
export function stockInPriceInfo(price: number): SaleInfo {
  return { price, discountPercent: 0, isPromotion: false, recentPriceOptions: [], priceOptions: [] };
}

/** The server's sale price and the field that it stands in; a sales order takes only the editable one. */
export function resolveNetworkSalePrice(
  record: ServerRecord,
  orderType: OrderType = 'sales-order',
): { field: string; price: number } | undefined {
  // The order of the fields is their precedence. With "abc" in the first and 50 in `sale_price`, a
  // pre-order gets 50 from `sale_price`, while a sales order gets undefined.
  const fields =
    orderType === 'sales-order' ? ['edml_sale_price'] : ['edml_sale_price', 'sale_price', 'price'];
  for (const field of fields) {
    const price = presentNumberValue(record[field]);
    if (price !== undefined) return { field, price };
  }
  return undefined;
}

export function normalizeRecentPriceOptions(priceInformation: unknown): RecentPriceOption[] {
  const priceInfo = isRecord(priceInformation) ? priceInformation : {};
  const options = [
    recentPriceOption('last_client_price', 'recent_price_client', priceInfo),
    recentPriceOption('last_sale_price', 'latest_price', priceInfo),
  ];
  // The other two options are built even when the server sent nothing for them; this one needs an
  // entry of its own.
  if (isRecord(priceInfo.promotion_price)) {
    options.push(recentPriceOption('promotion_price', 'promotion_price', priceInfo));
  }
  return options;
}

export function normalizePriceOptions(priceExtend: unknown, orderClientTypeId: unknown): PriceOption[] {
  if (!Array.isArray(priceExtend)) return [];
  // An empty client type must not match, or each entry without a type would be marked as the
  // order's own.
  const ownClientType = textValue(orderClientTypeId);
  // Entries that aren't records are dropped, but `position` still counts them. It keeps the keys
  // distinct when two entries have the same client type.
  return priceExtend.flatMap((entry: unknown, position) => {
    if (!isRecord(entry)) return [];
    const clientTypeId = firstText(entry.client_type, entry.client_type_id);
    // A space follows the name only if it ends in an ASCII letter, a digit or an underscore; an
    // empty name or one ending in a Chinese character is joined directly to the unit price label.
    const name = firstText(entry.client_type_name, entry.name, entry.type_name);
    return {
      key: `${clientTypeId || 'client-type'}-${position}`,
      label: `${name}${/\w$/.test(name) ? ' ' : ''}${t('Unit Price')}`,
      price: firstNumberValue(entry.edml_price, entry.fdml_price, entry.unit_price, entry.price),
      currencySymbol: textValue(entry.currency_symbol),
      clientTypeId,
      original: ownClientType !== '' && ownClientType === clientTypeId,
    };
  });
}

export function orderItemSaleDiscountPercent(line: OrderItem, context: SaleContext): number {
  const own = discountPercentValue(line.discount);
  // These are the cases where even a discount of 0 is final: typed by hand, in a sales order, or
  // given on a returned line. Elsewhere 0 means not set, so a pre-order line with 0 takes the
  // customer's 10 unless it is a promotion.
  const ownCounts =
    line.discountManuallyChanged ||
    context.orderType === 'sales-order' ||
    (context.orderType === 'return-order' && line.discount != null);
  if (ownCounts || own !== 0) return own;
  return isPromotionLine(line) ? 0 : discountPercentValue(context.clientDiscount);
}

/**
 * Gets two equally frequent values and returns one of them; `Math.min` and `Math.max` fit as they
 * are.
 */
export type SaleInfoChooser = (a: number, b: number) => number;

/** Between equally frequent prices and discounts the one in the company's favour counts. */
export function saleInfoChoosers(
  orderType: OrderType,
): [choosePrice: SaleInfoChooser, chooseDiscount: SaleInfoChooser] {
  // For prices 10 and 12 a return order takes 10, since it pays back, and the others take 12.
  // Discounts go the opposite way.
  return orderType === 'return-order' ? [Math.min, Math.max] : [Math.max, Math.min];
}

/** "1" above the client type's price, "2" below, empty when equal; undefined without a price to compare. */
export function cartPriceCompareResult(price: unknown, clientTypePrice: unknown): string | undefined {
  // The null test must come before the conversion, as `Number(null)` is 0 and would pass for a
  // price. The first price has to be a number already; a text such as "10" gives undefined.
  if (!Number.isFinite(price) || clientTypePrice == null) return undefined;
  const compared = Number(clientTypePrice);
  if (!Number.isFinite(compared)) return undefined;
  if (Number(price) === compared) return '';
  return Number(price) > compared ? '1' : '2';
}

/** Why the answer to a product's stock request can't be used; empty when it can. */
export function requiredProductStorageErrorMessage(answer: {
  ok: boolean;
  info?: string;
  product?: unknown;
  rows: readonly unknown[];
}): string {
  // A failed request is reported before a missing product, and the server's own message goes
  // before the general one unless it is empty.
  if (!answer.ok) return answer.info || t('data_acquisition_failed_please_check_the_network');
  if (!answer.product) return t('No information obtained');
  return answer.rows.length === 0 ? t('No stock information') : '';
}

/** A returned piece is never worth its promotion. */
function countsPromotions(context: SaleContext): boolean {
  // An absent order type counts promotions too.
  return context.orderType !== 'return-order';
}

/**
 * A line may carry the mark as a boolean or as the server's own field; either is enough.
 */
export function isPromotionLine(line: Pick<OrderItem, 'isPromotion' | 'is_promotion'>): boolean {
  return line.isPromotion === true || configEnabledByNonZero(line.is_promotion);
}

function recentPriceOption(
  key: RecentPriceOption['key'],
  label: string,
  priceInfo: ServerRecord,
): RecentPriceOption {
  const entry = priceInfo[key];
  // A missing entry is read as an empty record, which gives price 0 and an empty display text.
  const given = isRecord(entry) ? entry : {};
  return {
    key,
    label,
    price: firstNumberValue(given.edml_price, given.price),
    displayPriceText: firstText(given.fdml_price, given.dml_price, given.edml_price, given.price),
    currencySymbol: textValue(given.currency_symbol),
    isPromotion: configEnabledByNonZero(given.is_promotion),
  };
}

/**
 * Only "1" and "2" pass. The empty text that `cartPriceCompareResult` gives for equal prices
 * becomes undefined here, and the callers then leave the field out.
 */
function comparison(value: unknown): string | undefined {
  const text = textValue(value);
  return text === '1' || text === '2' ? text : undefined;
}
