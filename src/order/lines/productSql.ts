/*
 * Builds SQL text together with the parameters it names; nothing is run here. Two ideas shape the
 * queries: stock limits belong to the join on storage, so that products without matching stock
 * still appear, and a null user id restricts like a real one. The product and SKU queries take
 * their limits from one shared helper, which returns condition and parameters as a pair so that a
 * placeholder is never left unbound. Optional pieces are written as false or empty text and
 * filtered out before joining. Values are bound, while column names and aliases become part of the
 * text.
 */
import { namedSqlList } from '#/data/namedSqlList';
import { multiWarehouseEnabled } from './orderValueHelpers';

/** The statements that read products, their SKU rows with stock, and warehouses from the local database. */
export interface SqlStatement {
  sql: string;
  /**
   * Keys are the placeholder names without their colon, so productId fills :productId.
   */
  params: Record<string, unknown>;
}

/**
 * Whose warehouses count: absent means every warehouse. Null means a user without an id, who may see none, so
 * it restricts like any other value.
 */
export type InventoryUserId = string | number | null | undefined;

/**
 * Leaving capabilityEnabled out has the same effect as true, since only an explicit false is
 * tested for.
 */
interface SpecificationSwitches {
  colorEnabled: boolean;
  sizeEnabled: boolean;
  /** False: goods are counted in pieces, whatever a carton of them holds. */
  capabilityEnabled?: boolean;
}

/**
 * An open fragment: the user adds the quantity column and closes it with END), 0). It needs a join
 * aliased wh that admits only warehouses with to_hide=1, so stock elsewhere counts as 0 and the
 * row itself remains.
 */
const STOCK_IN_USE = 'COALESCE(SUM(CASE WHEN wh.id IS NULL THEN 0 ELSE';

/**
 * The argument is SQL text, either a column or a placeholder such as :warehouseId. Whoever uses
 * the condition must bind inventoryUserId; bound as null it matches no warehouse, because a
 * comparison with NULL is never true.
 */
export function userWarehouseCondition(column: string): string {
  return `${column} IN (SELECT warehouse_id FROM user_warehouse WHERE user_id = :inventoryUserId)`;
}

/** Which stock counts, and the column of `product` that the program chose for the price. */
type ProductScope = [
  priceColumn: string,
  warehouseId?: string | null,
  inventoryUserId?: InventoryUserId,
  multiWarehouse?: boolean,
];

/**
 * The price column is an identifier, which SQL cannot bind, so it goes into the text and must name
 * a real column of product.
 */
export function buildProductByIdSql(productId: string, ...scope: ProductScope): SqlStatement {
  return oneProductSql('p.id=:productId', { productId }, scope);
}

export function buildProductByNoSql(productNo: string, ...scope: ProductScope): SqlStatement {
  return oneProductSql('p.product_no=:productNo', { productNo }, scope);
}

/**
 * The condition and its parameters must name the same placeholder. The configuration is consulted
 * only when the last entry of the scope is left out; an explicit false stands.
 */
function oneProductSql(
  condition: string,
  params: SqlStatement['params'],
  [priceColumn, warehouseId, inventoryUserId, multiWarehouse = multiWarehouseEnabled()]: ProductScope,
): SqlStatement {
  const stock = stockScope('ss', warehouseId, inventoryUserId, multiWarehouse);
  return { sql: productSql(condition, priceColumn, stock.condition), params: { ...params, ...stock.params } };
}

/**
 * Numbers without a product give no row and the order of rows is not fixed, so callers have to
 * match results by product_no.
 */
export function buildProductIdsByNosSql(productNos: readonly string[]): SqlStatement {
  const { placeholders, params } = namedSqlList('productNo', productNos);
  return {
    sql: `SELECT id, product_no FROM product WHERE to_hide=1 AND product_no IN (${placeholders})`,
    params,
  };
}

/**
 * Unlike the other product queries this one does not look at to_hide, so it gives a version for
 * any existing product.
 */
export function buildProductLockVersionSql(productId: string): SqlStatement {
  return { sql: 'SELECT lock_version FROM product WHERE id=:productId LIMIT 1', params: { productId } };
}

/** An empty statement when no id is left. */
export function buildProductMasterByIdsSql(productIds: readonly string[]): SqlStatement {
  const ids = [...new Set(productIds.map(id => id.trim()))].filter(id => id !== '');
  // Callers have to check for the empty text before they run the statement.
  if (ids.length === 0) return { sql: '', params: {} };
  const { placeholders, params } = namedSqlList('productId', ids);
  return {
    sql: `SELECT id, product_no, product_name FROM product WHERE to_hide=1 AND id IN (${placeholders})`,
    params,
  };
}

/**
 * One row per colour and size bound to the product and per carton specification in stock. With several
 * warehouses pass a warehouse id: without one, each warehouse gives rows of the same key.
 */
export function buildProductSkuRowsSql(
  productId: string,
  multiWarehouse: boolean,
  warehouseId: string | null | undefined,
  { colorEnabled, sizeEnabled, capabilityEnabled }: SpecificationSwitches,
  inventoryUserId?: InventoryUserId,
): SqlStatement {
  const stock = stockScope('sale_stg', warehouseId, inventoryUserId, multiWarehouse);
  // Taken from the bound parameters instead of being worked out again, so :warehouseId appears in
  // the text only when it has a value.
  const inWarehouse = 'warehouseId' in stock.params;
  // When colours are used alone, a product with none bound gives an empty id instead of NULL; with
  // sizes on as well, NULL can remain. The next line mirrors this for sizes.
  const colorId = sizeEnabled ? 'prod_clr.color_id' : "COALESCE(prod_clr.color_id, '')";
  const sizeId = colorEnabled ? 'prod_sz.size_id' : "COALESCE(prod_sz.size_id, '')";

  // A specification that is switched off still supplies its id, number and name as constants, so
  // readers of a row find these columns under every combination. The warehouse falls back to the
  // requested one, because a specification without stock has no storage row to take it from.
  const columns = [
    ...(colorEnabled
      ? [
          `${colorId} AS color_id`,
          'clr.color_no AS color_no',
          'clr.color_name AS color_name',
          'clr.numeric_sort AS color_numeric_sort',
          'clr.color_name AS color_sort_name',
          skuPicture(colorId),
        ]
      : ["'' AS color_id", "'' AS color_no", "'默认' AS color_name"]),
    ...(sizeEnabled
      ? [
          `${sizeId} AS size_id`,
          'sz.size_no AS size_no',
          'sz.size_name AS size_name',
          'sz.group_name AS size_group_name',
          'sz.sort AS size_sort',
        ]
      : ["'' AS size_id", "'' AS size_no", "'默认' AS size_name"]),
    inWarehouse ? 'COALESCE(sale_stg.warehouse_id, :warehouseId) AS warehouse_id' : "'' AS warehouse_id",
    ...(multiWarehouse ? ['wh.w_no AS w_no', 'wh.w_name AS w_name'] : ["'' AS w_no", "'' AS w_name"]),
    `${STOCK_IN_USE} sale_stg.quantity END), 0) AS sale_storage`,
    // A size that was never in stock would else be charged by the carton.
    `COALESCE(sale_stg.capability, ${capabilityEnabled === false ? '' : 'prod.capability, '}1) AS capability`,
    'COALESCE(sale_stg.dozen, prod.dozen, 1) AS dozen',
    'COALESCE(sale_stg.mantissa, 1) AS mantissa',
  ];

  const specifications = [colorEnabled && 'prod_clr.color_id', sizeEnabled && 'prod_sz.size_id'].filter(
    Boolean,
  );
  // Cartons of 12 and of 10 stay separate rows even for the same colour and size. A switched-off
  // specification is not grouped by, so its stock is summed; with both off, the product id takes
  // their place.
  const grouping = [
    ...(specifications.length > 0 ? specifications : ['prod.id']),
    ...(multiWarehouse ? ['sale_stg.warehouse_id'] : []),
    'sale_stg.capability, sale_stg.dozen, sale_stg.mantissa',
  ];

  // The pieces that begin with AND extend the join on storage and must follow it directly. Moved
  // to WHERE, they would remove colours and sizes that have no stock. The user check near the end
  // is in WHERE on purpose of effect: a requested warehouse that is not the user's empties the
  // whole result.
  const sql = [
    `SELECT ${columns.join(', ')} FROM product AS prod`,
    colorEnabled &&
      'LEFT JOIN product_color AS prod_clr ON prod.id = prod_clr.product_id LEFT JOIN color AS clr ON clr.id = prod_clr.color_id',
    sizeEnabled &&
      'LEFT JOIN product_size AS prod_sz ON prod.id = prod_sz.product_id LEFT JOIN size AS sz ON sz.id = prod_sz.size_id',
    'LEFT JOIN storage AS sale_stg ON sale_stg.product_id = prod.id',
    colorEnabled && 'AND sale_stg.color_id = prod_clr.color_id',
    sizeEnabled && 'AND sale_stg.size_id = prod_sz.size_id',
    stock.condition,
    'LEFT JOIN warehouse AS wh ON wh.id = sale_stg.warehouse_id AND wh.to_hide=1',
    'WHERE prod.id = :productId AND prod.to_hide = 1',
    inWarehouse && inventoryUserId !== undefined && `AND ${userWarehouseCondition(':warehouseId')}`,
    `GROUP BY ${grouping.join(', ')}`,
    `ORDER BY ${skuOrder(colorEnabled, sizeEnabled)}`,
  ];
  return { sql: sql.filter(Boolean).join(' '), params: { productId, ...stock.params } };
}

/** Each warehouse that ever held the product, and whether one of its specifications is in stock there. */
export function buildProductWarehouseStockSql(
  productId: string,
  { colorEnabled, sizeEnabled }: SpecificationSwitches,
  inventoryUserId?: InventoryUserId,
): SqlStatement {
  // Compared with undefined, not tested for truth, so that null still restricts.
  const restricted = inventoryUserId !== undefined;
  // The inner query sums each specification and the outer one looks for any positive sum. With 5
  // of one size and -5 of another the warehouse total is 0, yet has_stock is 1. The EXISTS checks
  // leave out stock of colours or sizes no longer bound to the product.
  const sql = [
    'SELECT warehouse_id, MAX(CASE WHEN sale_storage > 0 THEN 1 ELSE 0 END) AS has_stock FROM (',
    'SELECT sale_stg.warehouse_id, SUM(sale_stg.quantity) AS sale_storage FROM storage AS sale_stg',
    'JOIN product AS prod ON prod.id = sale_stg.product_id AND prod.to_hide = 1',
    'JOIN warehouse AS wh ON wh.id = sale_stg.warehouse_id AND wh.to_hide = 1',
    'WHERE sale_stg.product_id = :productId',
    restricted && `AND ${userWarehouseCondition('sale_stg.warehouse_id')}`,
    colorEnabled &&
      'AND EXISTS (SELECT 1 FROM product_color AS pc WHERE pc.product_id = prod.id AND pc.color_id = sale_stg.color_id)',
    sizeEnabled &&
      'AND EXISTS (SELECT 1 FROM product_size AS ps WHERE ps.product_id = prod.id AND ps.size_id = sale_stg.size_id)',
    'GROUP BY sale_stg.warehouse_id',
    colorEnabled && ', sale_stg.color_id',
    sizeEnabled && ', sale_stg.size_id',
    ', sale_stg.capability, sale_stg.dozen, sale_stg.mantissa',
    ') AS sku_stock GROUP BY warehouse_id',
  ];
  return {
    sql: sql.filter(Boolean).join(' '),
    params: { productId, ...(restricted && { inventoryUserId }) },
  };
}

/** The default warehouse first. Who passes a user id binds it as `inventoryUserId`. */
export function buildWarehouseListSql(inventoryUserId?: InventoryUserId): string {
  const restriction = inventoryUserId === undefined ? '' : ` AND ${userWarehouseCondition('id')}`;
  // The number is compared without regard to case, and the id settles ties, so the order is the
  // same on each run.
  return `SELECT id, w_no, w_name, is_default FROM warehouse WHERE to_hide=1${restriction} ORDER BY CASE WHEN is_default=1 THEN 0 ELSE 1 END, w_no COLLATE NOCASE ASC, id ASC`;
}

function productSql(condition: string, priceColumn: string, stockCondition: string): string {
  // The picture comes from a subquery because a join on gallery would repeat storage rows and
  // inflate the summed stock. It prefers a cover, then a picture with target_id 0, and among
  // equals the highest id.
  const columns = [
    'p.id',
    'p.product_no',
    'p.product_name',
    'p.factory_id AS supplier_id',
    'supplier.comp_name AS supplier_name',
    'supplier.currency_id AS supplier_currency_id',
    'supplier_currency.currency_no AS supplier_currency_name',
    'supplier_currency.currency_symbol AS supplier_currency_symbol',
    `p.${priceColumn} AS sale_price`,
    'p.lock_version',
    'p.create_time',
    'p.last_instock_date',
    'p.last_month_sales',
    `${STOCK_IN_USE} ss.quantity END), 0) AS inventory`,
    '(SELECT g.file_url FROM gallery AS g WHERE g.relation_type=1 AND g.relation_id=p.id ORDER BY CASE WHEN g.cover=1 THEN 0 WHEN g.target_id=0 THEN 1 ELSE 2 END, g.id DESC LIMIT 1) AS image_file_url',
  ];
  // The stock condition has to come right after the storage join, whose ON clause it continues.
  // All joins are LEFT, so a product without supplier or stock is still found, with an inventory
  // of 0.
  return [
    `SELECT ${columns.join(', ')} FROM product AS p`,
    'LEFT JOIN company AS supplier ON supplier.id=p.factory_id',
    'LEFT JOIN currency AS supplier_currency ON supplier_currency.id=supplier.currency_id',
    'LEFT JOIN storage AS ss ON ss.product_id=p.id',
    stockCondition,
    'LEFT JOIN warehouse AS wh ON wh.id=ss.warehouse_id AND wh.to_hide=1',
    `WHERE p.to_hide=1 AND ${condition} GROUP BY p.id LIMIT 1`,
  ]
    .filter(Boolean)
    .join(' ');
}

/** Which storage rows count, as the end of a join condition on the table's alias. */
function stockScope(
  storage: string,
  warehouseId: string | null | undefined,
  inventoryUserId: InventoryUserId,
  multiWarehouse: boolean,
): { condition: string; params: Record<string, unknown> } {
  // A warehouse id has an effect only with several warehouses switched on; otherwise '1' is
  // ignored and all stock counts. An empty id does not limit either.
  const inWarehouse = multiWarehouse && typeof warehouseId === 'string' && warehouseId !== '';
  const restricted = inventoryUserId !== undefined;
  return {
    condition: [
      inWarehouse && `AND ${storage}.warehouse_id=:warehouseId`,
      restricted && `AND ${userWarehouseCondition(`${storage}.warehouse_id`)}`,
    ]
      .filter(Boolean)
      .join(' '),
    params: { ...(inWarehouse && { warehouseId }), ...(restricted && { inventoryUserId }) },
  };
}

/** The colour's own picture, else the product's cover, else its general one. */
function skuPicture(colorId: string): string {
  // The order text is placed directly before g.id, so it has to be empty or end with a comma.
  const picture = (condition: string, order: string) =>
    `(SELECT g.file_url FROM gallery AS g WHERE g.relation_type=1 AND g.relation_id=prod.id AND ${condition} ORDER BY ${order}g.id DESC LIMIT 1)`;
  // The sequence is the order of preference, since COALESCE takes the first result that is not
  // NULL.
  const pictures = [
    picture(`g.target_id=${colorId}`, "CASE WHEN g.cover='1' THEN 0 ELSE 1 END, "),
    picture("g.cover='1'", ''),
    picture('g.target_id=0', ''),
  ];
  return `COALESCE(${pictures.join(', ')}) AS image_file_url`;
}

/**
 * The aliases clr and sz exist only when their tables are joined, so the order must follow the
 * same switches as the query.
 */
function skuOrder(colorEnabled: boolean, sizeEnabled: boolean): string {
  const byColor = 'clr.numeric_sort ASC, clr.color_name ASC';
  if (colorEnabled && sizeEnabled) {
    // With both specifications mantissa is sorted before capability; in the other cases it comes
    // last.
    return `${byColor}, sz.sort ASC, mantissa ASC, capability ASC, dozen ASC`;
  }
  const byCarton = 'capability ASC, dozen ASC, mantissa ASC';
  if (colorEnabled) return `${byColor}, ${byCarton}`;
  return sizeEnabled ? `sz.sort ASC, ${byCarton}` : byCarton;
}
