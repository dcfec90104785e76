/*
 * Decides whether prices are shown and turns them into text. The resolver reads configuration
 * through the given reader and yields visibility, symbol and decimals; the card function takes
 * that result and picks regular, promotion or purchase prices by order type. Visibility needs both
 * a price field that is switched on and a role that allows it, and the role rule differs between
 * purchases and sales.
 */
import { type ConfigReader, firstConfigText, firstSetValue } from '#/order/lines/configReading';
import { currencySymbolForIdOrNo } from '#/order/lines/currencies';
import type { OrderType } from '#/order/lines/saleInfo';
import { trimmedText } from '#/utils/textOf';
import type { ProductPriceDisplayConfig } from './ProductPriceDisplayConfig';
import type { ProductListItem } from './productTypes';

/** `multiClient`: the company has several kinds of customers, or its configuration hasn't come yet. */
export function resolveProductPriceDisplayConfig(
  read: ConfigReader,
  multiClient: boolean,
  orderType?: OrderType,
): ProductPriceDisplayConfig {
  const isShown = (field: string) =>
    isFieldOn(firstSetValue(read, [`config.product_show_field.${field}`, `product_show_field.${field}`]));
  // The retail price counts only with several kinds of customers; with a single kind, the sale
  // price field alone decides.
  const hasField = (multiClient && isShown('retail_price')) || isShown('sale_price');
  const mayRole = orderType === 'stock-in-order' ? maySeePurchasePrices(read) : maySeeSalePrices(read);
  return {
    visible: hasField && mayRole,
    currencySymbol: currencySymbol(firstConfigText(read, ['config.product_cur.out', 'product_cur.out'])),
    priceLength: priceDecimals(firstSetValue(read, ['config.price_length', 'price_length'])),
  };
}

/** Such as "12.50 €". */
export function formatProductPrice(
  price: number,
  { priceLength, currencySymbol }: Omit<ProductPriceDisplayConfig, 'visible'>,
): string {
  // An empty symbol is left out, so the number stands without a trailing space.
  return [price.toFixed(priceLength), currencySymbol].filter(Boolean).join(' ');
}

export interface CardPrices {
  /** Several for a product that is bought in several currencies. */
  prices: string[];
  /** The regular price beside that of a promotion. */
  original?: string;
}

/** What the product list says of a product's price. */
export function cardPrices(
  {
    price,
    promotionPrice,
    isPromotion,
    stockInPrices,
  }: Pick<ProductListItem, 'price' | 'promotionPrice' | 'isPromotion' | 'stockInPrices'>,
  display: ProductPriceDisplayConfig,
  orderType?: OrderType,
): CardPrices {
  if (!display.visible) return { prices: [] };
  const regular = formatProductPrice(price, display);
  if (orderType === 'stock-in-order') {
    const prices = stockInPrices?.map(entry =>
      formatProductPrice(entry.price, { ...display, currencySymbol: entry.currencySymbol }),
    );
    // An empty list stays empty; only a missing one falls back to the regular price.
    return { prices: prices ?? [regular] };
  }
  const reduced =
    isPromotion && promotionPrice != null ? formatProductPrice(promotionPrice, display) : regular;
  // Texts are compared, not numbers: 9.999 and 10.001 both read "10.00" with two decimals, so no
  // original price is shown beside the other.
  return reduced === regular ? { prices: [regular] } : { prices: [reduced], original: regular };
}

/** Unlike elsewhere, "CNY" and "0" are written as they stand. */
function currencySymbol(currency: string): string {
  return /^(cny|0)$/i.test(currency) ? currency : currencySymbolForIdOrNo(currency);
}

/**
 * Keeps toFixed within 0 to 20 whole places: "3.9" gives 3, -1 gives 0, 25 gives 20, and what is
 * no number gives 2.
 */
function priceDecimals(value: unknown): number {
  const places = Number(value ?? 2);
  return Number.isFinite(places) ? Math.min(20, Math.max(0, Math.trunc(places))) : 2;
}

function isFieldOn(value: unknown): boolean {
  if (typeof value === 'boolean') return value;
  if (typeof value === 'number') return value !== 0;
  // A field that isn't configured counts as on; a text is on only as "1" or "true", in any case.
  return typeof value !== 'string' || value === '1' || value.toLowerCase() === 'true';
}

/**
 * Needs role 1 and at least one customer type above 0, so a user with type "0" alone sees no sale
 * prices.
 */
function maySeeSalePrices(read: ConfigReader): boolean {
  return (
    tokensOf(read('login_user.role_price')).includes('1') &&
    tokensOf(read('login_user.user_client_type')).some(token => /^\d+$/.test(token) && Number(token) > 0)
  );
}

function maySeePurchasePrices(read: ConfigReader): boolean {
  const gate = firstSetValue(read, [
    'fixed_config.config.instock.instock_price_show',
    'config.instock.instock_price_show',
    'instock.instock_price_show',
    'config.instock_price_show',
    'instock_price_show',
  ]);
  const role = String(read('login_user.role_price') ?? '');
  // The switch must be 1, and a missing one hides prices. Unlike for sales, an empty role is
  // enough; a role list such as 1 and 3 is read as "1,3".
  return String(gate) === '1' && (role === '' || role.includes('3'));
}

/**
 * Text may be a plain list or one with brackets and quotes: '["0", "4"]' and "0 4" both give 0 and
 * 4.
 */
function tokensOf(value: unknown): string[] {
  if (Array.isArray(value)) return value.map(trimmedText);
  return trimmedText(value)
    .split(/[\s,[\]"]+/)
    .filter(token => token !== '');
}
