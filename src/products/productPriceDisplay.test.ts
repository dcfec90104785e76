/*
 * Checks how configuration becomes a price display, reading plain objects by path as the resolver
 * would. The first table covers who sees prices, for sales and for purchases; the second covers
 * the currency symbol and the number of decimals.
 */
import { valueAtPath } from '#/config/configPaths';
import type { OrderType } from '#/order/lines/saleInfo';
import { resolveProductPriceDisplayConfig } from './productPriceDisplay';

/**
 * The customer types are a list written as text: it must be split into 0 and 4, and the 4 is what
 * lets this user see sale prices.
 */
const seller = { role_price: ['1', '2'], user_client_type: '["0", "4"]' };
const both = (retail_price: unknown, sale_price: unknown) => ({
  product_show_field: { retail_price, sale_price },
});

test.each<[Record<string, unknown>, boolean, boolean, OrderType]>([
  [{ login_user: seller }, true, true, 'sales-order'],
  [{ login_user: { ...seller, user_client_type: '0' } }, true, false, 'sales-order'],
  [{ login_user: { ...seller, role_price: '2 3' } }, true, false, 'sales-order'],
  [{ login_user: seller, config: both('1', '0') }, true, true, 'sales-order'],
  [{ login_user: seller, config: both('1', '0') }, false, false, 'sales-order'],
  [{ login_user: seller, ...both(0, 'TRUE') }, false, true, 'sales-order'],
  [{ login_user: seller }, true, false, 'stock-in-order'],
  [{ instock: { instock_price_show: 1 } }, true, true, 'stock-in-order'],
  [{ instock_price_show: '1', login_user: { role_price: ['1', '3'] } }, true, true, 'stock-in-order'],
  [{ instock_price_show: '1', login_user: { role_price: ['1', '2'] } }, true, false, 'stock-in-order'],
])('who sees prices: %j, several kinds of customers %s', (config, multiClient, visible, orderType) => {
  const read = (path: string) => valueAtPath(config, path);
  expect(resolveProductPriceDisplayConfig(read, multiClient, orderType).visible).toBe(visible);
});

test.each([
  [undefined, undefined, '', 2],
  ['eur', '3.9', '€', 3],
  [' zł ', -1, 'zł', 0],
  [3, 25, '$', 20],
])('currency %s and decimals %s', (out, price_length, currencySymbol, priceLength) => {
  // No user is given here, so prices are hidden; only the symbol and the decimals are compared.
  const read = (path: string) => valueAtPath({ config: { product_cur: { out }, price_length } }, path);
  expect(resolveProductPriceDisplayConfig(read, true)).toMatchObject({ currencySymbol, priceLength });
});
