/*
 * Runs the SQL built for product lists against a real SQLite database and compares the rows that
 * come back. Most tests start from an empty schema with three warehouses and add just the
 * products, stock, prices or promotions they need; the helpers turn plain objects into rows and
 * options into the builder's long argument list. The last group uses a sample company instead,
 * where it compares the list with the single product and inspects the query plans.
 */
import type { Database } from 'sql.js';
import { openDatabase, queryDatabase } from '#standin/database/openDatabase';
import { schemaSql, type TableName, type TableRow } from '#standin/database/schema';
import { withSampleCompany } from '#standin/jest/host';
import type { ProductSortDirection, ProductSortKey } from './productListPreferences';
import {
  buildProductByIdSql,
  buildProductListEnrichmentSql,
  buildProductListPageSql,
  buildProductListStockInPriceSql,
  type InventorySpecifications,
  type ProductListStatement,
} from './productListSql';
import { normalizeDateForPromotionCompare } from './promotionDate';

const both: InventorySpecifications = { colorEnabled: true, sizeEnabled: true };
/**
 * The order date is the single day on which the promotions added below hold.
 */
const retailer = { clientTypeId: '2', countryId: '1', orderDate: '2026-12-23' };

let database: Database;
// Warehouses 1 and 2 are open and 3 is closed; user 7 may use only warehouse 1. The stock tests
// rest on these differences.
beforeEach(async () => {
  database = await openDatabase();
  database.run(schemaSql);
  add('warehouse', { id: 1, to_hide: 1 }, { id: 2, to_hide: 1 }, { id: 3, to_hide: 2 });
  add('user_warehouse', { user_id: 7, warehouse_id: 1 });
});

/**
 * Column names come from the keys of each row and its values are bound by the same names, so a row
 * needs only the columns that matter to its test.
 */
function add<Table extends TableName>(table: Table, ...rows: TableRow<Table>[]): void {
  for (const row of rows) {
    const columns = Object.keys(row);
    const names = columns.map(column => `:${column}`);
    queryDatabase(database, `INSERT INTO "${table}" (${columns}) VALUES (${names})`, row);
  }
}

/**
 * A statement without parameters carries null, which is replaced by an empty object for the
 * database.
 */
function read({ sql, params }: ProductListStatement): Record<string, unknown>[] {
  return queryDatabase(database, sql, params ?? {});
}

/** Products with a stock of one size in two colours, in the user's warehouse. */
function addProduct(id: number, product_no: string, ...quantities: number[]): void {
  add('product', {
    id,
    product_no,
    product_name: `Shirt ${id}`,
    retail_price: 100,
    sale_price: 50,
    to_hide: 1,
  });
  add('product_size', { product_id: id, size_id: 1 });
  // Each quantity becomes a colour of its own, numbered from 1: 5 and -5 give colour 1 a stock of
  // 5 and colour 2 one of -5.
  for (const [at, quantity] of quantities.entries()) {
    add('product_color', { product_id: id, color_id: at + 1 });
    const sku = { color_id: at + 1, size_id: 1, capability: 1, dozen: 1, mantissa: 1 };
    add('storage', { product_id: id, warehouse_id: 1, quantity, ...sku });
    add('sale_storage', { product_id: id, quantity });
  }
}

function list(
  {
    keyword = '',
    sort = 'productNo',
    direction = 'asc',
    hide = false,
    user,
    storage = false,
    brand,
    specifications,
  }: {
    keyword?: string;
    sort?: ProductSortKey;
    direction?: ProductSortDirection;
    hide?: boolean;
    /**
     * Left out, stock counts for the whole company; with an id, for that user's warehouses; with
     * null, no warehouse counts, so hiding what is out of stock leaves nothing.
     */
    user?: string | null;
    storage?: boolean;
    brand?: string;
    specifications?: InventorySpecifications;
  } = {},
  column = 'id',
) {
  // The arguments go by position, so their order has to follow the builder's. 41 is the most rows
  // a page returns.
  const statement = buildProductListPageSql(
    keyword,
    sort,
    direction,
    0,
    41,
    'retail_price',
    hide,
    user,
    storage,
    brand,
    specifications,
  );
  return read(statement).map(row => row[column]);
}

test('a keyword is found anywhere in number and name, whatever its case, and has no wildcards', () => {
  add(
    'product',
    { id: 1, product_no: 'ABC-1', to_hide: 1 },
    { id: 2, product_no: 'X2', product_name: 'The aBc shirt', to_hide: 1, product_brand_id: 7 },
    { id: 3, product_no: '100%', product_name: 'a_c', to_hide: 1 },
    { id: 4, product_no: 'ABC-4', to_hide: 2 },
  );
  // The blanks around the keyword are ignored. Product 1 matches by number and 2 by name, while 4
  // matches too but is hidden by its to_hide of 2.
  expect(list({ keyword: ' abc ' })).toEqual([1, 2]);
  expect(list({ keyword: '%' })).toEqual([3]);
  // As a wildcard the underscore would also find ABC-1 and the aBc shirt.
  expect(list({ keyword: 'a_c' })).toEqual([3]);
  expect(list({ keyword: '\\' })).toEqual([]);
  // A blank keyword filters nothing, and the order by number puts 100% before ABC-1 and X2.
  expect(list({ keyword: '  ' })).toEqual([3, 1, 2]);
  expect(list({ brand: '7' })).toEqual([2]);
  expect(list({ brand: ' ' })).toHaveLength(3);
});

test('products without a date come last in both directions, ties by number', () => {
  const dates = ['2026-01-02', null, '2026-03-04', '', '2026-01-02', '0000-00-00 00:00:00'];
  const numbers = ['b', 'd', 'x', 'E', 'A', 'c'];
  add(
    'product',
    ...dates.map((last_instock_date, at) => ({
      id: at + 1,
      last_instock_date,
      product_no: numbers[at],
      to_hide: 1,
    })),
  );
  // Product 3 has the latest date. 5 and 1 share theirs, and A stays before b even when the dates
  // run downwards.
  const [newest, tied] = [[3], [5, 1]];
  // Compared as a set, since only their place after the dated ones matters here, not their order
  // among themselves. Null, empty text and the zero date all count as no date.
  const undated = (direction: ProductSortDirection) =>
    new Set(list({ sort: 'lastInstockDate', direction }).slice(3));
  expect(list({ sort: 'lastInstockDate', direction: 'desc' }).slice(0, 3)).toEqual([...newest, ...tied]);
  expect(list({ sort: 'lastInstockDate' }).slice(0, 3)).toEqual([...tied, ...newest]);
  expect([undated('asc'), undated('desc')]).toEqual([new Set([2, 4, 6]), new Set([2, 4, 6])]);
});

// Where letters are typed, stock is read for what they find alone.
describe.each(['', 'Shirt'])('what is out of stock, searched by "%s"', keyword => {
  const hidden = { keyword, hide: true, storage: true };

  test('counts SKU by SKU for the whole company, and as a sum for a user', () => {
    addProduct(1, 'A', 5, -5);
    addProduct(2, 'B', 3, 0);
    addProduct(3, 'C', 0, 0);
    // Product 1 has 5 of one colour and -5 of the other: one SKU in stock is enough to list it.
    expect(list(hidden)).toEqual([1, 2]);
    // The negative SKU is not subtracted here, so product 1 shows 5 and not 0.
    expect(list({ ...hidden, sort: 'inventory', direction: 'desc' }, 'inventory')).toEqual([5, 3]);
    // For a user the quantities are added up first: 5 - 5 = 0 hides product 1.
    expect(list({ ...hidden, user: '7' })).toEqual([2]);
    expect(list({ ...hidden, user: null })).toEqual([]);
    expect(list({ keyword, hide: true })).toEqual([1, 2]);
  });

  test('with colours and sizes: one SKU in stock is enough, and the stock shown is the net sum', () => {
    addProduct(1, 'A', 3, -5);
    addProduct(2, 'B', 0, -1);
    addProduct(3, 'C', 2, 4);
    const asked = { ...hidden, specifications: both };
    for (const user of [undefined, '7']) {
      expect(list({ ...asked, user })).toEqual([1, 3]);
      // Being listed and the number shown follow different rules: product 1 is listed for its 3,
      // yet shows 3 - 5 = -2.
      expect(list({ ...asked, user, sort: 'inventory' }, 'inventory')).toEqual([-2, 6]);
    }
    expect(list({ ...asked, hide: false, sort: 'inventory' }, 'inventory')).toEqual([-2, -1, 6]);
    // Two rows may hold the same SKU.
    add('storage', {
      product_id: 1,
      warehouse_id: 1,
      color_id: 1,
      size_id: 1,
      quantity: -3,
      capability: 1,
      dozen: 1,
      mantissa: 1,
    });
    // Rows of one SKU are added before it is judged: 3 - 3 = 0 for colour 1 and -5 for colour 2
    // leave product 1 nothing in stock.
    expect(list(asked)).toEqual([3]);
  });

  test('colours that the product no longer has, closed warehouses and those of others hold nothing', () => {
    // Each product gets 5 and then loses it for another reason: 1 has no colours left, 2 lies in
    // the closed warehouse, and 3 in an open one that user 7 may not use.
    addProduct(1, 'A', 5);
    database.run('DELETE FROM product_color');
    addProduct(2, 'B', 5);
    database.run('UPDATE storage SET warehouse_id = 3 WHERE product_id = 2');
    addProduct(3, 'C', 5);
    database.run('UPDATE storage SET warehouse_id = 2 WHERE product_id = 3');
    const asked = { ...hidden, specifications: both };
    expect(list(asked)).toEqual([3]);
    expect(list({ ...asked, sort: 'inventory' })).toEqual([3]);
    expect(list({ ...asked, user: '7' })).toEqual([]);
    // Without colours in use the missing colour no longer matters, so the stock of product 1
    // counts again.
    expect(list({ ...asked, specifications: { colorEnabled: false, sizeEnabled: true } })).toEqual([1, 3]);
    const byStock = { ...asked, hide: false, sort: 'inventory' } as const;
    // Stock that doesn't count makes 0 and not an empty value, so 1 and 2 tie and follow in the
    // order of their numbers.
    expect(list({ ...byStock, direction: 'desc' })).toEqual([3, 1, 2]);
    expect(list(byStock, 'inventory')).toEqual([0, 0, 5]);
  });
});

describe('prices of a customer type', () => {
  // The result's sale_price holds the price that applies to the customer, whichever column it came
  // from. Here retail_price is asked for, so it starts at 100 and not at the product's own
  // sale_price of 50.
  const enrich = (context = retailer) =>
    read(buildProductListEnrichmentSql(['1'], 'retail_price', context))[0] ?? {};

  beforeEach(() => addProduct(1, 'A', 4));

  test('its first price row wins, with thousands commas; a blank one leaves the product’s own', () => {
    add(
      'product_price_extend',
      { id: 8, product_id: 1, client_type: 2, price: '70' },
      { id: 3, product_id: 1, client_type: 2, price: ' 1,234.5 ' },
      { id: 4, product_id: 1, client_type: 3, price: '  ' },
    );
    // Row 3 wins over row 8 by its lower id, although it was added later. The blanks and the comma
    // are gone from its text.
    expect(enrich()).toMatchObject({ sale_price: '1234.5', inventory: 4 });
    expect(enrich({ ...retailer, clientTypeId: '3' }).sale_price).toBe(100);
    expect(enrich({ ...retailer, clientTypeId: '0' }).sale_price).toBe(100);
    addPromotion(1, { promotion_discount: 8 });
    // The discount applies to the price of the customer type and not to the product's: 1234.5 ×
    // 0.8 = 987.6, compared loosely because of floating point.
    expect(enrich().promotion_price).toBeCloseTo(987.6);
  });

  // Start and end are the same day, so both ends must count as included. With the region -1 a
  // promotion holds whatever country the customer has, even an empty one.
  function addPromotion(id: number, offer: TableRow<'product_promotion_detail'>, country_id = -1): void {
    const days = { promotion_start_date: '2026-12-23', promotion_end_date: '2026-12-23' };
    add('product_promotion', { id, ...days, to_hide: 1 });
    add('product_promotion_detail', { promotion_id: id, product_id: 1, ...offer });
    add('product_promotion_target', { promotion_id: id, client_type: 2 });
    add('product_promotion_region', { promotion_id: id, country_id });
  }

  // A discount is the tenths that remain to be paid: 8 makes 100 to 80. straight_down is the new
  // price itself, and gives way when there is a discount too. Zeros in both are no offer.
  test.each([
    [{ promotion_discount: 8 }, 80, 1],
    [{ straight_down: 70 }, 70, 1],
    [{ promotion_discount: 9, straight_down: 70 }, 90, 1],
    [{ promotion_discount: 0, straight_down: 0 }, 100, 0],
  ])('the offer %j makes 100 to %d', (offer, promotion_price, is_promotion) => {
    addPromotion(1, offer);
    expect(enrich({ ...retailer, countryId: '' })).toMatchObject({ promotion_price, is_promotion });
  });

  test('the latest promotion that holds for type, country and day counts', () => {
    addPromotion(1, { promotion_discount: 5 });
    addPromotion(2, { promotion_discount: 9 });
    addPromotion(3, { promotion_discount: 1 }, 12);
    // Promotion 2 wins for being later, although 1 would be cheaper at 50. Number 3 is later still
    // but holds only for country 12, where it makes 100 to 10.
    expect(enrich().promotion_price).toBe(90);
    expect(enrich({ ...retailer, countryId: '12' }).promotion_price).toBe(10);
    // The date is day first with a two-digit year, and has to be brought to 2026-12-23 before it
    // can match the promotion's days.
    expect(enrich({ ...retailer, orderDate: '23/12/26 08:00' }).promotion_price).toBe(90);
    for (const other of [{ orderDate: '2026-12-24' }, { orderDate: '' }, { clientTypeId: '3' }]) {
      expect(enrich({ ...retailer, ...other })).toMatchObject({ promotion_price: 100, is_promotion: 0 });
    }
  });
});

test('of a product’s pictures the cover comes first, then a general one, the newest of each', () => {
  addProduct(1, 'A', 1);
  // A cover of 1 marks the cover picture, and a target_id of 0 a general one.
  const picture = (id: number, target_id: number, cover: number) =>
    add('gallery', { id, relation_type: 1, relation_id: 1, target_id, cover, file_url: `${id}.jpg` });
  const shown = () => read(buildProductByIdSql('1', 'sale_price', {}))[0]?.image_file_url;
  picture(1, 5, 2);
  expect(shown()).toBe('1.jpg');
  picture(2, 0, 2);
  picture(3, 5, 2);
  // Picture 3 is newer, but belongs to target 5, so the general one goes before it.
  expect(shown()).toBe('2.jpg');
  picture(4, 5, 1);
  picture(5, 0, 2);
  // Being the cover outweighs both being general and being newer, which picture 5 is.
  expect(shown()).toBe('4.jpg');
});

test('purchase prices: a row for each product and existing currency', () => {
  addProduct(1, 'A', 1);
  addProduct(2, 'B', 1);
  add('currency', { id: 3, currency_no: 'USD' });
  add(
    'product_price_extend',
    { id: 1, product_id: 1, type: 2, currency_id: 3, price: '9' },
    { id: 2, product_id: 1, type: 1, currency_id: 3, price: '1,000.50' },
  );
  // Currency 9 doesn't exist and gets no row, while product 2 gets one with an empty price. Only
  // the price row of type 1 counts, so the 9 of type 2 is passed over.
  const rows = read(buildProductListStockInPriceSql(['1', '2'], ['3', '9']));
  expect(rows.map(row => [row.product_id, row.currency_id, row.price])).toEqual([
    [1, 3, '1000.50'],
    [2, 3, null],
  ]);
  // With no currencies or no products to ask for, there is no statement to run.
  expect(buildProductListStockInPriceSql(['1'], [])).toEqual({ sql: '', params: null });
  expect(buildProductListEnrichmentSql([], 'sale_price', {})).toEqual({ sql: '', params: null });
});

// Dates with slashes are read day first, and a time is cut off. One that already begins with the
// year keeps its digits as they are, without added zeros.
test.each([
  ['5/3/24', '2024-03-05'],
  ['15/11/2023 10:00', '2023-11-15'],
  [' 2024-03-05 08:00:00', '2024-03-05'],
  ['2024-3-5', '2024-3-5'],
  [null, ''],
])('the order date %s compares as "%s"', (date, compared) => {
  expect(normalizeDateForPromotionCompare(date)).toBe(compared);
});

describe('in the sample company', () => {
  const company = withSampleCompany();

  test('page and single product tell the same stock, and a page reads no more stock than it needs', () => {
    const statement = (hide: boolean) =>
      buildProductListPageSql(
        '',
        'inventory',
        'desc',
        0,
        41,
        'retail_price',
        hide,
        '7',
        true,
        undefined,
        both,
      );
    const { sql, params } = statement(true);
    const rows = company.server.rows(sql, params ?? {});
    expect(rows).toHaveLength(41);
    // The single product is asked for with the same user, storage and specifications as the page;
    // otherwise the two would count different stock.
    for (const row of rows.slice(0, 5)) {
      const single = buildProductByIdSql(
        String(row.id),
        'retail_price',
        retailer,
        '7',
        true,
        undefined,
        both,
      );
      const [product] = company.server.rows(single.sql, single.params ?? {});
      expect(product?.inventory).toBe(row.inventory);
    }
    // Sorting by stock has to read the stock of every candidate, so the plan is checked on a page
    // sorted by number.
    const byNumber = buildProductListPageSql(
      '',
      'productNo',
      'asc',
      0,
      41,
      'retail_price',
      true,
      '7',
      true,
      undefined,
      both,
    );
    const plan = company.server.rows(`EXPLAIN QUERY PLAN ${byNumber.sql}`, byNumber.params ?? {});
    // Products are put in order before their stock is looked at.
    expect(plan[0]?.detail).toMatch(/^CO-ROUTINE/);
    // SQLite's plan names a full pass over a table SCAN, so this step would mean that a page reads
    // all stock rows.
    expect(plan.map(({ detail }) => detail)).not.toContain('SCAN st');
    const listed = buildProductListEnrichmentSql(['5', '6'], 'retail_price', retailer, true, '7', true);
    const steps = company.server.rows(`EXPLAIN QUERY PLAN ${listed.sql}`, listed.params ?? {});
    // The same holds for what is asked afterwards: two products must not cost a pass over the
    // whole storage table.
    expect(steps.map(({ detail }) => detail)).not.toContain('SCAN storage');
  });
});
