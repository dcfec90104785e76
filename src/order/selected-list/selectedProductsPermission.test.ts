/*
 * Runs the permission resolver against plain nested objects. The `resolve` helper wraps such an
 * object as a configuration snapshot whose lookups go through `valueAtPath`, so each case also
 * exercises the paths that the resolver reads.
 */
import { valueAtPath } from '#/config/configPaths';
import type { OrderType } from '#/order/lines/saleInfo';
import { resolveOrderSelectedProductsPermission } from './selectedProductsPermission';

/**
 * Without `multiStorage`, which depends on the order type and the lines even while there is no
 * configuration.
 */
const everything = { price: true, money: true, discount: true, mantissa: true, showComparePrice: true };
const items = [
  { id: '1', priceText: '', price: 1, discount: 0, quantity: 1, amount: 1, warehouseName: 'Prato' },
];

function resolve(rawData: Record<string, unknown> | undefined, orderType?: OrderType) {
  const objectForNestedKeyPath = (path: string) => valueAtPath(rawData, path);
  return resolveOrderSelectedProductsPermission({
    fixedConfig: { rawData, objectForNestedKeyPath },
    items,
    orderType,
  });
}

// The one line names a warehouse, so `multiStorage` is true unless the order is a stock-in order.
// The last call passes no lines at all and gets false.
test('everything is shown until the configuration is there', () => {
  const decimals = { moneyLength: 2, priceLength: 2 };
  expect(resolve(undefined)).toEqual({ ...everything, multiStorage: true, ...decimals });
  expect(resolve(undefined, 'stock-in-order')).toEqual({ ...everything, multiStorage: false, ...decimals });
  expect(resolveOrderSelectedProductsPermission()).toMatchObject({ ...everything, multiStorage: false });
});

// Sales-side orders need codes 1 and 2, stock-in orders 3 and 4. The first row lacks a client type
// and so loses the price, but money alone keeps the discount. As text '12' grants both codes, as
// an array entry neither. The switch ' 1' with its blank counts as off, 'TRUE' as on.
test.each([
  [{ role_price: '1,2', user_client_type: '' }, '1', 'sales-order', [false, true, true]],
  [{ role_price: ['1', 2], user_client_type: ['4'] }, 'TRUE', 'sales-order', [true, true, true]],
  [{ role_price: '12', user_client_type: '4' }, ' 1', 'pre-order', [true, true, false]],
  [{ role_price: ['12'], user_client_type: '4' }, 2, 'return-order', [false, false, false]],
  [{ role_price: '34' }, '1', 'stock-in-order', [true, true, true]],
  [{ role_price: '3' }, '2', 'stock-in-order', [true, false, false]],
] as const)(
  'user %j with the discount switch %j in a %s: price, money, discount %j',
  (user, on, orderType, shown) => {
    const { price, money, discount } = resolve(
      {
        config: {
          sale: { sale_client_count_money: on },
          instock: { instock_price_show: 1, show_discount_money: on },
        },
        login_user: user,
      },
      orderType,
    );
    expect([price, money, discount]).toEqual(shown);
  },
);

// Role '34' would grant price and money, yet `instock_price_show: 0` overrules it and takes the
// discount along. A `price_length` of 2.5 comes out as 2.
test('a stock-in order hides all prices with one switch, and single settings count under both names', () => {
  const config = {
    instock: { instock_price_show: 0, show_discount_money: 1 },
    money_length: 3,
    price_length: 2.5,
  };
  expect(resolve({ config, login_user: { role_price: '34' }, multi_storage: 1 }, 'stock-in-order')).toEqual({
    price: false,
    money: false,
    discount: false,
    mantissa: false,
    showComparePrice: false,
    multiStorage: false,
    moneyLength: 3,
    priceLength: 2,
  });
  // A 0 under `config` doesn't overrule the '1' beside it: for warehouses either place is enough.
  expect(resolve({ config: { multi_storage: 0 }, multi_storage: '1' }).multiStorage).toBe(true);
});
