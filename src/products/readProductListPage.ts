/*
 * Reads one page of the product list in steps: the page's rows, then further details and purchase
 * prices for the ids in those rows, all merged into list items. Products that the caller already
 * lists are dropped, and if that leaves nothing the next page is read in the same call. `isWanted`
 * is asked after the page rows and again after the details, and a no ends the work with undefined
 * instead of a page.
 */
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { SqlRunner } from '#/order/lines/currencies';
import type { InventoryUserId } from '#/order/lines/productSql';
import { trimmedText } from '#/utils/textOf';
import { enrichedRows, rowToProductListItem, stockInPricesByProductId } from './productListItems';
import type { ProductSortDirection, ProductSortKey } from './productListPreferences';
import {
  buildProductListEnrichmentSql,
  buildProductListPageSql,
  buildProductListStockInPriceSql,
  type InventorySpecifications,
  type ProductListStatement,
  type ProductPriceField,
  type ProductPromotionContext,
} from './productListSql';
import type { ProductListItem } from './productTypes';

const PAGE_SIZE = 40;

export interface ProductListQuery {
  keyword: string;
  sortKey: ProductSortKey;
  sortDirection: ProductSortDirection;
  priceField: ProductPriceField;
  promotionContext: ProductPromotionContext;
  hideOutOfStockProducts: boolean;
  /** Absent for the stock of all warehouses. */
  inventoryUserId?: InventoryUserId;
  useStorageInventory: boolean;
  productBrandId?: string;
  specifications?: InventorySpecifications;
  /** Absent where purchase prices are not shown. */
  stockInCurrencyIds?: string[];
}

/**
 * `page` can lie beyond the page asked for, when that one brought nothing new. The next request
 * has to go on from this number, not from the one asked for.
 */
export interface ProductListPage {
  items: ProductListItem[];
  /** Counted from 0. */
  page: number;
  hasMore: boolean;
}

/** The products of a page that are not listed yet; nothing when the answer is no longer wanted. */
export async function readProductListPage(
  run: SqlRunner,
  query: ProductListQuery,
  page: number,
  listed: readonly ProductListItem[],
  isWanted: () => boolean,
): Promise<ProductListPage | undefined> {
  const rows = await readRows(run, query, page);
  // Spares the detail and price queries when the caller has moved on meanwhile.
  if (!isWanted()) return undefined;
  const loaded = await readItems(run, query, rows.slice(0, PAGE_SIZE), isWanted);
  if (!loaded) return undefined;
  const listedIds = new Set(listed.map(({ id }) => id));
  // Products and stock may have changed since the page before.
  const items = loaded.filter(({ id }) => !listedIds.has(id));
  // Judged by the rows read, before listed products are dropped: 41 rows mean that another page
  // follows, 40 or fewer that this is the last. The 41st row is not shown now; the next page
  // starts with it.
  const hasMore = rows.length > PAGE_SIZE;
  // A list that doesn't grow wouldn't ask for more.
  return items.length === 0 && hasMore
    ? readProductListPage(run, query, page + 1, listed, isWanted)
    : { items, page, hasMore };
}

/** One row more than a page tells whether another follows. */
function readRows(run: SqlRunner, query: ProductListQuery, page: number) {
  const statement = buildProductListPageSql(
    query.keyword,
    query.sortKey,
    query.sortDirection,
    page * PAGE_SIZE,
    PAGE_SIZE + 1,
    query.priceField,
    query.hideOutOfStockProducts,
    query.inventoryUserId,
    query.useStorageInventory,
    query.productBrandId,
    query.specifications,
  );
  return rowsOf(run, statement, 'sales-order-product-list');
}

async function readItems(
  run: SqlRunner,
  query: ProductListQuery,
  pageRows: readonly Record<string, unknown>[],
  isWanted: () => boolean,
): Promise<ProductListItem[] | undefined> {
  const { specifications, sortKey, stockInCurrencyIds: currencyIds = [] } = query;
  // A row without an id can't be looked up, so it is left out of both queries below.
  const ids = pageRows.map(row => trimmedText(row.id)).filter(id => id !== '');
  const enrichment = await rowsOf(
    run,
    buildProductListEnrichmentSql(
      ids,
      query.priceField,
      query.promotionContext,
      query.hideOutOfStockProducts,
      query.inventoryUserId,
      query.useStorageInventory,
      { specifications, reusePageInventory: specifications !== undefined && sortKey === 'inventory' },
    ),
    'sales-order-product-list-enrichment',
  );
  const priceRows = await rowsOf(
    run,
    buildProductListStockInPriceSql(ids, currencyIds),
    'stock-in-order-product-list-prices',
  );
  if (!isWanted()) return undefined;
  // Without currencies this is false, and the items are built with no purchase prices at all. With
  // currencies, a product that has no price gets an empty list instead, so the two cases can be
  // told apart.
  const prices = currencyIds.length > 0 && stockInPricesByProductId(priceRows, currencyIds);
  return enrichedRows(pageRows, enrichment).map(row =>
    rowToProductListItem(row, prices ? (prices.get(trimmedText(row.id)) ?? []) : undefined),
  );
}

async function rowsOf(run: SqlRunner, { sql, params }: ProductListStatement, scene: string) {
  // An empty statement stands for no rows and is not sent to the database.
  return sql === '' ? [] : normalizeSqlRows(await run(sql, params, { scene }));
}
