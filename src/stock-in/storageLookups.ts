/*
 * Builds the statements behind the stock-in lookups and turns product, colour and size rows into
 * records of texts. Product functions compose their SQL with buildQuerySql and run it through
 * executeSqlWithProcessor. Where a product id is given, it passes through leadingNumber first, and
 * one without leading digits ends in an empty result with no query. Colours and sizes share
 * productOptions; the product list and the colours take their pictures from the subquery of
 * bestPicture, while the picture for a single colour is ranked by a statement of its own.
 */
import { completion } from '#/data/autoCompleteSources';
import { executeSqlWithProcessor, rowsOfAnswer, type SqlRow } from '#/data/executeSqlWithProcessor';
import { firstText } from '#/data/serverValues';
import { buildQuerySql, escapeSqlString } from '#/data/sqlBuilders';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { textOf } from '#/utils/textOf';

/** What the stock-in screens read from the phone's copy of the business database. */

const IN_USE = 'to_hide = 1';

export const getStorageFactoryComplete = completion({
  table: 'company',
  searchField: 'comp_name',
  fixedConditions: ['comp_type = 2', IN_USE],
});
export const getStorageLogisticsComplete = completion({
  table: 'company',
  searchField: 'comp_name',
  fixedConditions: ['comp_type = 3', IN_USE],
});
export const getStorageCurrencyComplete = completion({
  table: 'currency',
  searchField: 'currency_no',
  selectFields: ['id', 'currency_no AS value', 'currency_name'],
  fixedConditions: [IN_USE],
});
/** All warehouses, not the user's alone. */
export const getStorageWarehouseComplete = completion({
  table: 'warehouse',
  searchField: 'w_name',
  fixedConditions: [IN_USE],
});

/** All as texts, numbers too. */
export interface StorageProductRow {
  id: string;
  product_no: string;
  retail_price: string;
  instock_price: string;
  /** Pieces in stock, and those in opened cartons. */
  quantity: string;
  minQuantity: string;
  sum_mantissa: string;
  max_mantissa: string;
  sum_mantissa_quantity: string;
  /** A file name; empty without a picture. */
  mainImage: string;
}

/** A colour or size of a product. */
export interface StorageOptionRow {
  id: string;
  value: string;
  no: string;
  picUrl: string;
}

export interface StorageProductQuery {
  keyword?: string;
  /** The first is 0. */
  page?: number;
  pageSize?: number;
  sortType?: number;
}

/**
 * The position in this list is the sortType of a query, so entries can't be moved without changing
 * what callers get. The alias in front matters too: getStorageAddProducts treats an order that
 * starts with "p." as one that needs no joined table.
 */
const productOrders = [
  'p.product_no COLLATE NOCASE ASC',
  'p.product_no COLLATE NOCASE DESC',
  'CAST(s.last_month_sales AS int) ASC',
  'CAST(s.last_month_sales AS int) DESC',
  'sumQuantity ASC',
  'sumQuantity DESC',
  's.last_instock_date ASC',
  's.last_instock_date DESC',
  'p.create_time ASC',
  'p.create_time DESC',
] as const;

/** Without the products' classes: joined, they would count a product's stock once for each of its classes. */
export function getStorageAddProducts({
  keyword = '',
  page = 0,
  pageSize = 20,
  sortType = 0,
}: StorageProductQuery = {}): Promise<StorageProductRow[]> {
  // The keyword goes into the statement as text, so its quotes have to be escaped. An empty one
  // leaves '%%', which matches every product that has a number or a name.
  const term = escapeSqlString(keyword.trim());
  // At least one row, as the offset is counted in pages of this size: page 2 of 20 rows starts at
  // offset 40.
  const rows = Math.max(1, pageSize);
  // A sortType outside the list falls back to the first order.
  const order = productOrders[sortType] ?? productOrders[0];
  const product = { table: 'product', tableAlias: 'p' };
  // The id as second order settles ties; without it, products with equal sales or stock could
  // appear on two pages or on none.
  const found = {
    whereConditions: [`(p.product_no LIKE '%${term}%' OR p.product_name LIKE '%${term}%')`, 'p.to_hide = 1'],
    orderBy: [order, 'p.id ASC'],
    limit: rows,
    offset: Math.max(0, page) * rows,
  };
  const sales = { type: 'LEFT', table: 'product_sales', alias: 's', on: 'p.id = s.product_id' };
  // One product can have several storage rows, hence the sums and the grouping by p.id below. LEFT
  // keeps products without stock in the list.
  const stock = { type: 'LEFT', table: 'storage', alias: 'ss', on: 'p.id = ss.product_id' };
  // A page that the products alone put in order is chosen before stock and pictures are read.
  const shown = order.startsWith('p.')
    ? {
        joins: [stock],
        whereConditions: [`p.id IN (${buildQuerySql({ selectFields: ['p.id'], ...product, ...found })})`],
        orderBy: found.orderBy,
      }
    : { joins: [sales, stock], ...found };
  // A missing mantissa counts as 1. This holds also for the empty row that the LEFT join gives a
  // product without stock: its sum_mantissa is 1, while its quantities are 0.
  const isWhole = 'IFNULL(ss.mantissa, 1) = 1';
  const sql = buildQuerySql({
    selectFields: [
      'p.id',
      'p.product_no',
      'p.retail_price',
      'IFNULL(SUM(ss.quantity), 0) AS sumQuantity',
      'p.instock_price',
      'IFNULL(MIN(ss.quantity), 0) AS minQuantity',
      `IFNULL(SUM(CASE WHEN ${isWhole} THEN 1 ELSE 0 END), 0) AS sum_mantissa`,
      'IFNULL(MAX(ss.mantissa), 0) AS max_mantissa',
      `IFNULL(SUM(CASE WHEN ${isWhole} THEN ss.quantity ELSE 0 END), 0) AS sum_mantissa_quantity`,
      `(${bestPicture('p.id')}) AS mainImage`,
    ],
    ...product,
    groupBy: ['p.id'],
    ...shown,
  });
  return executeSqlWithProcessor(sql, answer => rowsOfAnswer(answer).map(storageProductRow));
}

/** With the picture of each colour. */
export function getStorageProductColors(productId: number | string): Promise<StorageOptionRow[]> {
  // The subquery refers to the outer row's product and colour, so a colour without a picture of
  // its own gets an empty picUrl and not the product's cover.
  return productOptions(productId, 'color', [
    `(${bestPicture('o.product_id', 'g.target_id = o.color_id')}) AS picUrl`,
  ]);
}

export function getStorageProductSizes(productId: number | string): Promise<StorageOptionRow[]> {
  return productOptions(productId, 'size', []);
}

/** The supplier that a product belongs to, if any. */
export async function getStorageProductSupplier(
  productId: number | string,
): Promise<SupplierCandidate | undefined> {
  const product = leadingNumber(productId);
  if (product === undefined) return undefined;
  const sql = buildQuerySql({
    selectFields: ['c.id', 'c.comp_name', 'c.currency_id'],
    table: 'product',
    tableAlias: 'p',
    joins: [{ type: 'INNER', table: 'company', alias: 'c', on: 'p.factory_id = c.id' }],
    whereConditions: [`p.id = ${product}`],
  });
  const [row] = await executeSqlWithProcessor(sql, rowsOfAnswer);
  return (
    row && { id: textOf(row.id), comp_name: textOf(row.comp_name), currency_id: textOf(row.currency_id) }
  );
}

/** The best picture of a product for a colour, in a list of one; an empty colour takes what shows the product. */
export async function getStorageProductColorPic(
  productId: number | string,
  colorId: number | string,
): Promise<SqlRow[]> {
  const product = leadingNumber(productId);
  if (product === undefined) return [];
  // A colour without digits becomes 0, the target that the ranking below also accepts for other
  // colours when there is no cover.
  const color = leadingNumber(colorId) ?? 0;
  // Ranks the product's pictures: the colour's cover, another of the colour, any cover, one with
  // target 0, then the rest; the highest id wins a tie. For colour 901 with a plain picture of its
  // own, that picture (1) goes before the cover of another colour (2).
  const sql = buildQuerySql({
    selectFields: ['file_url', 'relation_type', 'target_id', 'cover'],
    table: 'gallery',
    whereConditions: ['relation_type = 1', `relation_id = ${product}`],
    orderBy: [
      `CASE WHEN target_id = ${color} AND cover = 1 THEN 0 WHEN target_id = ${color} THEN 1 ` +
        'WHEN cover = 1 THEN 2 WHEN target_id = 0 THEN 3 ELSE 4 END',
      'id DESC',
    ],
    limit: 1,
  });
  return executeSqlWithProcessor(sql, rowsOfAnswer);
}

/**
 * The kind becomes part of table and column names, so it has to stay one of these fixed words:
 * 'size' reads product_size and joins size on size_id. The further fields may use the alias o for
 * the product's option and n for its name.
 */
async function productOptions(
  productId: number | string,
  kind: 'color' | 'size',
  further: string[],
): Promise<StorageOptionRow[]> {
  const product = leadingNumber(productId);
  if (product === undefined) return [];
  // Grouping gives an option that is linked twice only one row. The LEFT join keeps an option
  // whose entry in the name table is missing; its value and number then have nothing to show.
  const sql = buildQuerySql({
    selectFields: [`o.${kind}_id AS id`, `n.${kind}_name AS value`, `n.${kind}_no AS no`, ...further],
    table: `product_${kind}`,
    tableAlias: 'o',
    joins: [{ type: 'LEFT', table: kind, alias: 'n', on: `o.${kind}_id = n.id` }],
    whereConditions: [`o.product_id = ${product}`],
    groupBy: [`o.${kind}_id`],
    orderBy: `o.${kind}_id ASC`,
  });
  return executeSqlWithProcessor(sql, answer => rowsOfAnswer(answer).map(storageOptionRow));
}

/** Covers first, then the newest. */
function bestPicture(productId: string, ...conditions: string[]): string {
  // Meant to be set in brackets as a field of another statement: productId is a column of that
  // statement, such as p.id, and not a value. The limit of 1 keeps it to a single file name.
  return buildQuerySql({
    selectFields: ['g.file_url'],
    table: 'gallery',
    tableAlias: 'g',
    whereConditions: ['g.relation_type = 1', `g.relation_id = ${productId}`, ...conditions],
    orderBy: ['CASE WHEN g.cover = 1 THEN 0 ELSE 1 END', 'g.id DESC'],
    limit: 1,
  });
}

function storageProductRow(row: SqlRow): StorageProductRow {
  return {
    id: idText(row.id),
    product_no: textOf(row.product_no),
    retail_price: textOf(row.retail_price),
    instock_price: textOf(row.instock_price),
    quantity: textOf(row.sumQuantity ?? 0),
    minQuantity: textOf(row.minQuantity ?? 0),
    sum_mantissa: textOf(row.sum_mantissa ?? 0),
    max_mantissa: textOf(row.max_mantissa ?? 0),
    sum_mantissa_quantity: textOf(row.sum_mantissa_quantity ?? 0),
    mainImage: textOf(row.mainImage),
  };
}

/**
 * An option without a name shows its number instead.
 */
function storageOptionRow(row: SqlRow): StorageOptionRow {
  return {
    id: idText(row.id),
    value: firstText(row.value, row.no),
    no: textOf(row.no),
    picUrl: textOf(row.picUrl),
  };
}

/**
 * The number 0 stands for no id and becomes an empty text.
 */
function idText(id: unknown): string {
  return id === 0 ? '' : textOf(id);
}

/** An id stands in a statement as it is, so only its digits do. */
function leadingNumber(id: number | string): string | undefined {
  // '12abc' gives '12'; 'x', '-5' and an empty text give undefined, and callers must handle that
  // before they build a statement.
  return String(id).trim().match(/^\d+/)?.[0];
}
