import { namedSqlList } from '#/data/namedSqlList';
import { type InventoryUserId, userWarehouseCondition } from '#/order/lines/productSql';
import { trimmedText } from '#/utils/textOf';
import type { ProductSortDirection, ProductSortKey } from './productListPreferences';
import { normalizeDateForPromotionCompare } from './promotionDate';

/** The statements behind the product list: a page of products, and what is asked for the page's ids alone. */
export interface ProductListStatement {
  /** Empty when there is nothing to ask. */
  sql: string;
  params: Record<string, unknown> | null;
}

/** The column of `product` that holds the list price. */
export type ProductPriceField = 'retail_price' | 'sale_price';

/** Where they are given, stock counts only for colours and sizes that the product still has. */
export interface InventorySpecifications {
  colorEnabled: boolean;
  sizeEnabled: boolean;
}

/** For whom and when a price is asked: it decides about promotions. */
export interface ProductPromotionContext {
  clientTypeId?: unknown;
  countryId?: unknown;
  orderDate?: unknown;
}

const nothingToAsk: ProductListStatement = { sql: '', params: null };

const COVER_PICTURE =
  '(SELECT g.file_url FROM gallery AS g WHERE g.relation_type=1 AND g.relation_id=p.id ORDER BY CASE WHEN g.cover=1 THEN 0 WHEN g.target_id=0 THEN 1 ELSE 2 END, g.id DESC LIMIT 1) AS image_file_url';

export function buildProductListPageSql(
  keyword: string,
  sortKey: ProductSortKey,
  sortDirection: ProductSortDirection,
  offset: number,
  limit: number,
  priceField: ProductPriceField,
  hideOutOfStockProducts = false,
  inventoryUserId?: InventoryUserId,
  useStorageInventory = false,
  productBrandId?: string,
  specifications?: InventorySpecifications,
): ProductListStatement {
  const { condition, params } = productFilter(keyword, productBrandId);
  const byInventory = sortKey === 'inventory';
  const readsStock = byInventory || hideOutOfStockProducts;
  const select = (inventory = '') =>
    `SELECT ${baseColumns(`p.${priceField}`)}${byInventory ? `, COALESCE(${inventory}, 0) AS inventory` : ''} FROM product AS p`;
  const products = `WHERE ${condition} ORDER BY ${sortOrder(sortKey, sortDirection)}`;
  // Stock is read for these alone. A single letter finds so many that it's quicker to read it for all.
  const found = keyword.trim().length > 1 ? `SELECT p.id FROM product AS p WHERE ${condition}` : undefined;
  let sql: string;
  if (!readsStock) {
    sql = `${select()} ${products}`;
  } else if (specifications) {
    const { ofAll, source, skuSum } = specificationStock(specifications, inventoryUserId, found);
    sql = `${select(`(SELECT SUM(st.quantity) ${ofAll} AND st.product_id=p.id)`)} ${products}`;
    if (hideOutOfStockProducts) {
      // The inner limit keeps the order before the condition: else the stock of all products is read for each page.
      sql = `SELECT p.* FROM (${sql} LIMIT -1) AS p WHERE EXISTS (SELECT 1 ${source} AND st.product_id=p.id AND st.quantity > 0 AND ${skuSum} > 0)`;
    }
  } else {
    const stock = stockSource(inventoryUserId, useStorageInventory, hideOutOfStockProducts, found);
    const sum = stockSum(inventoryUserId, hideOutOfStockProducts);
    sql = [
      `WITH inventory_data AS (SELECT ss.product_id, ${sum} AS inventory FROM ${stock} AS ss GROUP BY ss.product_id`,
      hideOutOfStockProducts ? `HAVING ${sum} > 0)` : ')',
      select('inventory_data.inventory'),
      `${hideOutOfStockProducts ? 'INNER' : 'LEFT'} JOIN inventory_data ON inventory_data.product_id=p.id`,
      products,
    ].join(' ');
  }
  return {
    sql: `${sql} LIMIT :limit OFFSET :offset`,
    params: {
      ...params,
      limit,
      offset,
      ...(readsStock && inventoryUserId !== undefined && { inventoryUserId }),
    },
  };
}

/** Price, promotion, stock and picture of the listed products. */
export function buildProductListEnrichmentSql(
  productIds: readonly string[],
  priceField: ProductPriceField,
  promotionContext: ProductPromotionContext,
  hideOutOfStockProducts = false,
  inventoryUserId?: InventoryUserId,
  useStorageInventory = false,
  {
    specifications,
    reusePageInventory = false,
  }: { specifications?: InventorySpecifications; reusePageInventory?: boolean } = {},
): ProductListStatement {
  if (productIds.length === 0) return nothingToAsk;
  const { placeholders, params } = namedSqlList('productId', productIds);
  const price = clientPrice(priceField, promotionContext);
  const promotion = promotionOf(price.expression, promotionContext, placeholders);
  const stock = specifications
    ? specificationSums(specifications, inventoryUserId, placeholders)
    : stockSource(inventoryUserId, useStorageInventory, hideOutOfStockProducts, placeholders);
  const sum = specifications ? 'ss.quantity' : stockSum(inventoryUserId, hideOutOfStockProducts);
  const columns = [
    'p.id',
    `${price.expression} AS sale_price`,
    !reusePageInventory && `COALESCE(${sum}, 0) AS inventory`,
    promotion.columns,
    COVER_PICTURE,
  ];
  return {
    sql: [
      `SELECT ${columns.filter(Boolean).join(', ')} FROM product AS p`,
      !reusePageInventory && `LEFT JOIN ${stock} AS ss ON ss.product_id=p.id`,
      price.join,
      promotion.join,
      `WHERE p.to_hide=1 AND p.id IN (${placeholders}) GROUP BY p.id`,
    ]
      .filter(Boolean)
      .join(' '),
    params: {
      ...params,
      ...price.params,
      ...promotion.params,
      ...(!reusePageInventory && inventoryUserId !== undefined && { inventoryUserId }),
    },
  };
}

/** One product with the columns of both statements above. */
export function buildProductByIdSql(
  productId: string,
  priceField: ProductPriceField,
  promotionContext: ProductPromotionContext,
  inventoryUserId?: InventoryUserId,
  useStorageInventory = false,
  productBrandId?: string,
  specifications?: InventorySpecifications,
): ProductListStatement {
  const price = clientPrice(priceField, promotionContext);
  const promotion = promotionOf(price.expression, promotionContext, ':productId');
  const brand = brandFilter(productBrandId);
  const stock = specifications
    ? specificationSums(specifications, inventoryUserId, ':productId')
    : stockSource(inventoryUserId, useStorageInventory, false, ':productId');
  return {
    sql: [
      `SELECT ${baseColumns(price.expression)}, COALESCE(SUM(ss.quantity), 0) AS inventory, ${promotion.columns}, ${COVER_PICTURE}`,
      `FROM product AS p LEFT JOIN ${stock} AS ss ON ss.product_id=p.id`,
      price.join,
      promotion.join,
      `WHERE p.to_hide=1 AND p.id=:productId${brand.condition} GROUP BY p.id LIMIT 1`,
    ]
      .filter(Boolean)
      .join(' '),
    params: {
      productId,
      ...price.params,
      ...promotion.params,
      ...brand.params,
      ...(inventoryUserId !== undefined && { inventoryUserId }),
    },
  };
}

/** What suppliers take: a row for each product and each of the currencies that exists. */
export function buildProductListStockInPriceSql(
  productIds: readonly string[],
  currencyIds: readonly string[],
): ProductListStatement {
  if (productIds.length === 0 || currencyIds.length === 0) return nothingToAsk;
  const products = namedSqlList('productId', productIds);
  const currencies = namedSqlList('currencyId', currencyIds);
  return {
    sql: [
      `SELECT product.id AS product_id, currency.id AS currency_id, ${plainPrice('ppe.price')} AS price, currency.currency_no, currency.currency_symbol`,
      'FROM product AS product CROSS JOIN currency AS currency',
      'LEFT JOIN product_price_extend AS ppe ON ppe.id=(SELECT price_row.id FROM product_price_extend AS price_row WHERE price_row.product_id=CAST(product.id AS TEXT) AND price_row.currency_id=CAST(currency.id AS TEXT) AND price_row.type=1 ORDER BY price_row.id ASC LIMIT 1)',
      `WHERE product.id IN (${products.placeholders}) AND currency.id IN (${currencies.placeholders})`,
      'ORDER BY product.id ASC, currency.id ASC',
    ].join(' '),
    params: { ...products.params, ...currencies.params },
  };
}

/** For `LIKE … ESCAPE '\\'`: what the user types has no wildcards. */
export function containing(text: string): string {
  return `%${text.replace(/[\\%_]/g, '\\$&')}%`;
}

/** The price table holds texts, some with thousands commas, which a calculation would read as 1. */
export function plainPrice(column: string): string {
  return `NULLIF(REPLACE(TRIM(${column}), ',', ''), '')`;
}

/** Takes the place of the table `storage`: what lies in the user's warehouses, of all products or of those listed. */
export function userWarehouseStorageSource(productIds?: string): string {
  // Databases of older phones read all of it first, whatever the join asks for.
  const ofProducts = productIds ? ` AND product_id IN (${productIds})` : '';
  return `(SELECT * FROM storage WHERE ${userWarehouseCondition('warehouse_id')}${ofProducts})`;
}

function baseColumns(price: string): string {
  return `p.id, p.product_no, p.product_name, ${price} AS sale_price, p.create_time, p.last_instock_date, p.last_month_sales`;
}

function productFilter(keyword: string, productBrandId?: string) {
  const brand = brandFilter(productBrandId);
  const text = keyword.trim();
  if (text === '') return { condition: `p.to_hide=1${brand.condition}`, params: brand.params };
  const like = (column: string) => `${column} COLLATE NOCASE LIKE :keywordLike ESCAPE '\\'`;
  return {
    condition: `p.to_hide=1 AND (${like('p.product_no')} OR ${like('p.product_name')})${brand.condition}`,
    params: { keywordLike: containing(text), ...brand.params },
  };
}

function brandFilter(productBrandId = ''): { condition: string; params: Record<string, unknown> } {
  return productBrandId.trim() === ''
    ? { condition: '', params: {} }
    : { condition: ' AND p.product_brand_id=:productBrandId', params: { productBrandId } };
}

function sortOrder(sortKey: ProductSortKey, sortDirection: ProductSortDirection): string {
  const direction = sortDirection === 'asc' ? 'ASC' : 'DESC';
  const ties = 'p.product_no COLLATE NOCASE ASC, p.id ASC';
  const byDate = (column: string) =>
    `CASE WHEN ${column} IS NULL OR TRIM(${column})='' OR ${column} LIKE '0000-00-00%' THEN 1 ELSE 0 END ASC, ${column} ${direction}, ${ties}`;
  switch (sortKey) {
    case 'sales':
      return `COALESCE(p.last_month_sales, 0) ${direction}, ${ties}`;
    case 'inventory':
      return `inventory ${direction}, ${ties}`;
    case 'lastInstockDate':
      return byDate('p.last_instock_date');
    case 'createTime':
      return byDate('p.create_time');
    default:
      return `p.product_no COLLATE NOCASE ${direction}, p.id ASC`;
  }
}

/** Rows of stock. They are summed for each SKU only where an oversold SKU must not hide what the others have. */
function stockSource(
  inventoryUserId: InventoryUserId,
  useStorageInventory: boolean,
  hideOutOfStockProducts = false,
  productIds?: string,
): string {
  const ofProducts = productIds ? ` WHERE product_id IN (${productIds})` : '';
  if (inventoryUserId !== undefined) return userWarehouseStorageSource(productIds);
  // The table has no index that finds a product: the limit has it read once, not once for each product.
  if (!useStorageInventory) return `(SELECT product_id, quantity FROM sale_storage${ofProducts} LIMIT -1)`;
  if (!hideOutOfStockProducts) return 'storage';
  const sku = 'product_id, color_id, size_id, capability, dozen, mantissa';
  return `(SELECT ${sku}, SUM(quantity) AS quantity FROM storage${ofProducts} GROUP BY ${sku})`;
}

function stockSum(inventoryUserId: InventoryUserId, hideOutOfStockProducts: boolean): string {
  return inventoryUserId === undefined && hideOutOfStockProducts
    ? 'SUM(CASE WHEN ss.quantity > 0 THEN ss.quantity ELSE 0 END)'
    : 'SUM(ss.quantity)';
}

/** Stock of SKUs that the products still come in, in warehouses that are in use. */
function specificationStock(
  { colorEnabled, sizeEnabled }: InventorySpecifications,
  inventoryUserId: InventoryUserId,
  productIds?: string,
) {
  const restricted = inventoryUserId !== undefined;
  const start = [
    'FROM storage AS st JOIN warehouse AS wh ON wh.id=st.warehouse_id AND wh.to_hide=1 WHERE 1=1',
    restricted && userWarehouseCondition('st.warehouse_id'),
  ];
  const stillBound = [
    colorEnabled &&
      'EXISTS (SELECT 1 FROM product_color AS pc WHERE pc.product_id=st.product_id AND pc.color_id=st.color_id)',
    sizeEnabled &&
      'EXISTS (SELECT 1 FROM product_size AS ps WHERE ps.product_id=st.product_id AND ps.size_id=st.size_id)',
  ];
  const ofProducts = productIds ? ` WHERE product_id IN (${productIds})` : '';
  const isBound = [
    colorEnabled &&
      `${idPair('st.color_id', 'st.')} IN (SELECT ${idPair('color_id')} FROM product_color${ofProducts})`,
    sizeEnabled &&
      `${idPair('st.size_id', 'st.')} IN (SELECT ${idPair('size_id')} FROM product_size${ofProducts})`,
  ];
  const skuColumns = [
    ...(restricted ? ['warehouse_id'] : []),
    ...(colorEnabled ? ['color_id'] : []),
    ...(sizeEnabled ? ['size_id'] : []),
    'capability',
    'dozen',
    'mantissa',
  ];
  const sameSku = skuColumns.map(column => `sku.${column} IS st.${column}`).join(' AND ');
  return {
    /** For some products. */
    source: [...start, ...stillBound].filter(Boolean).join(' AND '),
    /** The same for all products, or all listed ones, where it is quicker to read the bonds once. */
    ofAll: [...start, ...isBound].filter(Boolean).join(' AND '),
    /** What there is of the same SKU: several rows may hold it, and an oversold one takes from the others. */
    skuSum: `(SELECT SUM(sku.quantity) FROM storage AS sku JOIN warehouse AS sku_wh ON sku_wh.id=sku.warehouse_id AND sku_wh.to_hide=1 WHERE sku.product_id=st.product_id AND ${sameSku})`,
  };
}

/** A product's id and another in one number: databases of older phones compare no pairs. */
function idPair(column: string, alias = ''): string {
  return `(${alias}product_id << 32) + ${column}`;
}

function specificationSums(
  specifications: InventorySpecifications,
  inventoryUserId: InventoryUserId,
  productIds: string,
): string {
  const { source } = specificationStock(specifications, inventoryUserId);
  return `(SELECT st.product_id, SUM(st.quantity) AS quantity ${source} AND st.product_id IN (${productIds}) GROUP BY st.product_id)`;
}

function clientTypeText({ clientTypeId }: ProductPromotionContext): string {
  const text = trimmedText(clientTypeId);
  return text === '0' ? '' : text;
}

/** What customers of the type pay, where the product has a price of their own. */
function clientPrice(priceField: ProductPriceField, context: ProductPromotionContext) {
  const clientTypeId = clientTypeText(context);
  if (clientTypeId === '') return { expression: `p.${priceField}`, join: '', params: {} };
  return {
    expression: `COALESCE(${plainPrice('client_price.price')}, p.${priceField})`,
    join: 'LEFT JOIN product_price_extend AS client_price ON client_price.id=(SELECT price_row.id FROM product_price_extend AS price_row WHERE price_row.product_id=p.id AND price_row.client_type=:clientTypeId ORDER BY price_row.id ASC LIMIT 1)',
    params: { clientTypeId },
  };
}

/** The latest promotion that holds for the customer on the day. Its discount is in tenths: 8 leaves 80 %. */
function promotionOf(price: string, context: ProductPromotionContext, productIds: string) {
  const clientTypeId = clientTypeText(context);
  const orderDate = normalizeDateForPromotionCompare(context.orderDate);
  if (clientTypeId === '' || orderDate === '') {
    return {
      columns: `0 AS promotion_straight_down, 0 AS promotion_discount, ${price} AS promotion_price, 0 AS is_promotion`,
      join: '',
      params: {},
    };
  }
  const straightDown = 'CAST(COALESCE(promotion_price.promotion_straight_down, 0) AS REAL)';
  const discount = 'CAST(COALESCE(promotion_price.promotion_discount, 0) AS REAL)';
  const latest = [
    'SELECT ppd.product_id, MAX(pp.id) AS promotion_id FROM product_promotion AS pp',
    'JOIN product_promotion_detail AS ppd ON pp.id=ppd.promotion_id',
    `WHERE pp.to_hide=1 AND ppd.product_id IN (${productIds})`,
    'AND EXISTS (SELECT 1 FROM product_promotion_target AS ppt WHERE ppt.promotion_id=pp.id AND ppt.client_type=:clientTypeId)',
    'AND EXISTS (SELECT 1 FROM product_promotion_region AS ppr WHERE ppr.promotion_id=pp.id AND (ppr.country_id=-1 OR ppr.country_id=:countryId))',
    'AND pp.promotion_start_date <= :orderDate AND pp.promotion_end_date >= :orderDate GROUP BY ppd.product_id',
  ].join(' ');
  return {
    columns: [
      `${straightDown} AS promotion_straight_down`,
      `${discount} AS promotion_discount`,
      `CASE WHEN ${discount} > 0 THEN ${price} * (${discount} / 10.0) WHEN ${straightDown} > 0 THEN ${straightDown} ELSE ${price} END AS promotion_price`,
      `CASE WHEN ${discount} > 0 OR ${straightDown} > 0 THEN 1 ELSE 0 END AS is_promotion`,
    ].join(', '),
    join: `LEFT JOIN (SELECT detail.product_id, detail.straight_down AS promotion_straight_down, detail.promotion_discount FROM product_promotion_detail AS detail JOIN (${latest}) AS latest ON latest.product_id=detail.product_id AND latest.promotion_id=detail.promotion_id) AS promotion_price ON promotion_price.product_id=p.id`,
    params: { clientTypeId, countryId: trimmedText(context.countryId), orderDate },
  };
}
