/*
 * Checks as a table where a press on an earlier sale leads: to a route with its parameters, to a
 * word for the user, or nowhere. The configuration is a plain object read by path through the
 * app's own helpers, so the way switches are understood is tested along with the choice of page.
 */
import { isSwitchedOn, valueAtPath } from '#/config/configPaths';
import type { OrderType } from '#/order/lines/saleInfo';
import type { SaleHistoryRecord } from './saleHistory';
import { saleHistoryTarget } from './saleHistoryTarget';

/**
 * The switches are written as text, number and boolean on purpose: all three forms have to count
 * as on.
 */
const returns = { config: { sale: { color: '1', size: 1, storage_format: true }, sale_print_lang: 'it' } };
const mayView = { ...returns, purview: { ReturnSaleOrder: 'insert,view' } };
/**
 * The ids are expected as trimmed text, though the records give them as 8 or " 8 ".
 */
const sale = {
  mode: 'view',
  id: '8',
  sale_order_id: '8',
  saleOrderId: '8',
  productID: '3',
  product_id: '3',
  fromSaleHistory: true,
};

test.each<[string, SaleHistoryRecord, Record<string, unknown>, unknown, OrderType?, boolean?]>([
  ['no order', { order_type: '1' }, {}, undefined],
  ['a sale', { sale_order_id: 8 }, {}, ['SalesOrder', sale]],
  ['a sale, by its last name', { order_id: ' 8 ' }, {}, ['SalesOrder', sale], 'pre-order'],
  [
    'a sale on the older page',
    { id: '8' },
    returns,
    ['SaleDetail', { id: '8', productID: '3', printLang: 'it' }],
    'sales-order',
    true,
  ],
  [
    'a return',
    { id: '8', order_type: 2 },
    mayView,
    ['ReturnOrder', { mode: 'view', id: '8', productId: '3' }],
  ],
  ['a return without the right', { id: '8', order_type: '2' }, returns, 'no-right'],
  ['a return from elsewhere than a sale', { id: '8', order_type: '2' }, mayView, 'notice', 'return-order'],
  [
    'a return where returns have no page',
    { id: '8', order_type: '2' },
    { purview: mayView.purview },
    undefined,
  ],
])('a press on %s', (_name, record, config, expected, orderType = 'sales-order', isLegacy = false) => {
  const fixedConfig = {
    objectForNestedKeyPath: (path: string) => valueAtPath(config, path),
    boolValueForNestedKeyPath: (path: string, value?: string) =>
      isSwitchedOn(valueAtPath(config, path), value),
  };
  // The record names product "4" while "3" is shown; the expected routes hold "3", so the shown
  // product must win.
  const target = saleHistoryTarget({ ...record, product_id: '4' }, '3', {
    orderType,
    fixedConfig,
    isLegacySaleDetail: () => isLegacy,
  });
  expect(target).toEqual(expected);
});
