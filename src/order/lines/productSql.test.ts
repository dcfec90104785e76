/*
 * Runs the built statements against a sample company's database, so that joins, grouping and bound
 * parameters are tested by their results and not by their text. Expected stock comes from a plain
 * sum over the storage table, which serves as an independent measure for the more complex queries.
 * The later tests cover whose warehouses limit an order, how currencies are chosen and how a
 * customer's address is loaded. The test configuration is set again before each test.
 */
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import {
  fetchSalesOrderCurrenciesByIds,
  resolveSalesOrderDefaultCurrencyId,
  type SqlRunner,
} from './currencies';
import { inventoryUserIdFromConfig, orderInventoryUserId } from './inventoryUser';
import {
  buildProductByIdSql,
  buildProductByNoSql,
  buildProductIdsByNosSql,
  buildProductMasterByIdsSql,
  buildProductSkuRowsSql,
  buildProductWarehouseStockSql,
  buildWarehouseListSql,
  type SqlStatement,
} from './productSql';
import { loadSalesOrderCustomerShippingAddress, salesOrderShippingAddressLines } from './shippingAddress';
import { normalizeSkuRows } from './skuRows';
import { rowToWarehouse } from './warehouseOption';

const company = withSampleCompany();
beforeEach(() => setTestConfig());

const run = ({ sql, params }: SqlStatement) => company.server.rows(sql, params);
/**
 * SUM over no rows is NULL, hence the fallback to 0. The condition is appended as it stands and
 * has to begin with AND.
 */
const stockOf = (productId: number, condition = '') =>
  Number(
    company.server.rows(
      `SELECT SUM(quantity) AS sum FROM storage WHERE product_id=${productId} ${condition}`,
    )[0]?.sum ?? 0,
  );

test('a product is found by id and by number, with its stock', () => {
  // The last argument turns several warehouses off, so warehouse '1' is ignored and the stock of
  // all of them is expected.
  const [byId] = run(buildProductByIdSql('5', 'sale_price', '1', undefined, false));
  expect(byId).toMatchObject({ id: 5, inventory: stockOf(5) });
  expect(run(buildProductByNoSql(String(byId?.product_no), 'sale_price', '', undefined, false))).toEqual([
    byId,
  ]);
  // The same call with several warehouses on counts warehouse 1 alone.
  const [inWarehouse] = run(buildProductByIdSql('5', 'sale_price', '1', undefined, true));
  expect(inWarehouse?.inventory).toBe(stockOf(5, 'AND warehouse_id=1'));
  expect(run(buildProductIdsByNosSql([String(byId?.product_no)]))).toMatchObject([{ id: 5 }]);
  // Trimming comes before removing duplicates, so ' 12 ' and '12' bind a single parameter and the
  // empty id none.
  expect(buildProductMasterByIdsSql([' 12 ', '12', '']).params).toEqual({ productId0: '12' });
  expect(buildProductMasterByIdsSql([' ']).sql).toBe('');
});

test('an order of thousands of products binds no more parameters than older phones take', () => {
  const products = company.server.rows('SELECT id, product_no, product_name FROM product WHERE to_hide=1');
  // The apostrophe would end a quoted SQL text if it were inserted unescaped, so these values also
  // test how a long list is written.
  const missing = Array.from({ length: 3000 }, (_, at) => `it's ${at}`);
  const masters = buildProductMasterByIdsSql([...missing, ...products.map(({ id }) => String(id))]);
  const numbers = buildProductIdsByNosSql([...missing, ...products.map(row => String(row.product_no))]);
  expect(run(masters)).toEqual(products);
  expect(run(numbers)).toHaveLength(products.length);
  // Older SQLite builds allow 999 bound parameters by default, far fewer than the 3000 values
  // asked for here.
  for (const { params } of [masters, numbers]) expect(Object.keys(params).length).toBeLessThan(1000);
});

test.each([
  [true, true],
  [true, false],
  [false, true],
  [false, false],
])('SKU rows with colours %s and sizes %s hold the whole stock', (colorEnabled, sizeEnabled) => {
  const switches = { colorEnabled, sizeEnabled };
  // Whatever the switches, the rows must add up to the same total: a specification that is off
  // merges rows and must not lose or repeat stock.
  const rows = normalizeSkuRows({ id: '5' }, run(buildProductSkuRowsSql('5', false, '1', switches)));
  expect(rows.reduce((sum, row) => sum + row.stock, 0)).toBe(stockOf(5));
  // Two rows with one key could not be told apart, so there must be as many distinct keys as rows.
  expect(new Set(rows.map(row => row.key)).size).toBe(rows.length);
  const inWarehouse = run(buildProductSkuRowsSql('5', true, '1', switches));
  expect(inWarehouse.reduce((sum, row) => sum + Number(row.sale_storage), 0)).toBe(
    stockOf(5, 'AND warehouse_id=1'),
  );
});

test.each([
  [true, 12],
  [false, 1],
])(
  'a product that was never in stock, sold by the carton: %s, comes in units of %i',
  (capabilityEnabled, unit) => {
    company.server.rows(
      "INSERT INTO product (id, product_no, capability, to_hide) VALUES (990001, 'NEW', 12, 1)",
    );
    const switches = { colorEnabled: false, sizeEnabled: false, capabilityEnabled };
    // Without storage rows the joined capability is NULL. The product's own 12 then applies,
    // unless goods are counted in pieces, which gives 1.
    expect(run(buildProductSkuRowsSql('990001', false, '1', switches))).toMatchObject([{ capability: unit }]);
    company.server.rows('DELETE FROM product WHERE id=990001');
  },
);

test('a user sees the stock of their own warehouses only, and one without an id sees none', () => {
  const switches = { colorEnabled: true, sizeEnabled: true };
  expect(run(buildProductWarehouseStockSql('5', switches)).length).toBeGreaterThan(0);
  // Null is not the same as leaving the argument out: it is bound, and comparing user_id with NULL
  // is never true in SQL, so no warehouse matches.
  expect(run(buildProductWarehouseStockSql('5', switches, null))).toEqual([]);
  expect(run(buildProductSkuRowsSql('5', true, '1', switches, null))).toEqual([]);
  // Here the product itself is still found and only its stock becomes 0, because the restriction
  // sits in the join and not in WHERE.
  expect(run(buildProductByIdSql('5', 'sale_price', '', null, true))[0]?.inventory).toBe(0);
  const warehouses = (inventoryUserId?: number | null) =>
    run({ sql: buildWarehouseListSql(inventoryUserId), params: { inventoryUserId } }).length;
  expect([warehouses(), warehouses(7), warehouses(null)]).toEqual([4, 3, 0]);
  const [first] = run({ sql: buildWarehouseListSql(), params: {} }).map(rowToWarehouse);
  expect(first).toMatchObject({ id: '1', isDefault: true });
  expect(rowToWarehouse({})).toMatchObject({ id: '', warehouseName: '默认仓库', isDefault: false });
});

test('whose warehouses limit an order', () => {
  const reader = (settings: Record<string, unknown>) => (path: string) => settings[path];
  const several = { 'config.multi_storage': '1', 'login_user.user_id': 12 };
  expect(orderInventoryUserId('sales-order', reader(several))).toBe('12');
  expect(orderInventoryUserId('pre-order', reader(several))).toBeUndefined();
  // The value under 'config.' decides even when it is 0; the bare key with 1 does not turn several
  // warehouses on again.
  const one = { ...several, 'config.multi_storage': 0, multi_storage: 1 };
  expect(orderInventoryUserId('sales-order', reader(one))).toBeUndefined();
  // Only a positive whole number without leading zeros is accepted, after trimming. An unusable
  // value gives null and does not fall through to the 9 under the second path.
  const ids = [' 7 ', '0', '012', '-3', 1.5, true, ''];
  expect(
    ids.map(id =>
      inventoryUserIdFromConfig(reader({ 'config.login_user.user_id': id, 'login_user.user_id': 9 })),
    ),
  ).toEqual(['7', null, null, null, null, null, null]);
});

test('currencies and the customer’s address come from the phone’s database', async () => {
  // Wraps the synchronous sample database in the promise and result shape that a runner has to
  // deliver.
  const query: SqlRunner = async (sql, params) => ({
    success: true,
    rows: run({ sql, params: params ?? {} }),
  });
  // The ids are asked for as 3, 2 but come back as 2, 3, so callers cannot rely on the order of
  // their request.
  expect(await fetchSalesOrderCurrenciesByIds(query, ['3', '2'])).toMatchObject([
    { id: '2', value: 'EUR', symbol: '€' },
    { id: '3', value: 'USD', symbol: '$' },
  ]);
  // The customer is taken from the sample data, so the expected name holds for whichever default
  // address is found first.
  const [owner] = company.server.rows(
    'SELECT client_id, contact FROM client_delivery_address WHERE is_default = 1',
  );
  const address = await loadSalesOrderCustomerShippingAddress(owner?.client_id);
  expect(address?.receiverName).toBe(owner?.contact);
  expect(address && salesOrderShippingAddressLines(address)[0]).toBe(owner?.contact);
  expect(await loadSalesOrderCustomerShippingAddress('0')).toBeUndefined();
});

// With several currencies and no count, the standard one is used if the company sells in it, else
// the first. A count of 1 picks the first even when the standard is in the list, and an empty list
// leaves the standard.
test.each([
  ['2', '', '1', '2'],
  ['1,2', '', '2', '2'],
  ['1,2', '', '3', '1'],
  ['1,2', '1', '2', '1'],
  ['1,2', '2', '', '1'],
  ['', '1', '1', '1'],
  ['', '', '', ''],
])(
  'a company that sells in %j (count %j) with standard currency %j starts orders in %j',
  (ids, count, standard, expected) => {
    // Splitting an empty string gives one empty entry; without the filter the company would seem
    // to have a currency.
    const clientCurrencyIds = ids.split(',').filter(Boolean);
    const settings = { clientCurrencyIds, clientCurrencyCount: count, standardCurrencyId: standard };
    expect(resolveSalesOrderDefaultCurrencyId(settings)).toBe(expected);
  },
);
