/*
 * Works out what a customer pays for chosen products and puts priced copies of them into the
 * caller's map; the items themselves stay unchanged. Each batch is one SQL query that gives a base
 * price and, where the customer has a type, that type's own price, which goes first. The answer is
 * then turned into a number, rounded if it is a base price, and lowered by the item's promotion.
 */
import { namedSqlList } from '#/data/namedSqlList';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { serverNumber } from '#/data/serverValues';
import type { SqlRunner } from '#/order/lines/currencies';
import { ExactDecimal, roundOrderAmount } from '#/order/lines/orderArithmetic';
import { numberValue } from '#/order/lines/orderValueHelpers';
import { trimmedText } from '#/utils/textOf';
import { plainPrice } from './productListSql';
import type { ProductListItem } from './productTypes';

const BATCH = 400;

export interface SelectionPriceRules {
  /** The order is in the company's own currency; in others only customers' own prices count. */
  standardCurrency: boolean;
  multiClient: boolean;
  clientId: string;
  clientTypeId: string;
  priceLength: number;
}

/** Priced copies of the items; what an earlier run has priced is not asked again. */
export type PricedItems = WeakMap<ProductListItem, ProductListItem>;

/** Fills `priced` in batches; ends early when the prices are no longer wanted. */
export async function priceItems(
  run: SqlRunner,
  items: readonly ProductListItem[],
  rules: SelectionPriceRules,
  priced: PricedItems,
  isWanted: () => boolean,
): Promise<void> {
  // The map goes by object, not by id, so an item that was loaded anew is priced anew. It doesn't
  // record the rules either: under other rules a caller needs a fresh map.
  const missing = items.filter(item => !priced.has(item));
  for (let start = 0; start < missing.length; start += BATCH) {
    const batch = missing.slice(start, start + BATCH);
    const { sql, params } = buildSelectionPriceSql(
      batch.map(({ id }) => id),
      rules,
    );
    const answer = await run(sql, params, { scene: 'sales-order-product-selection-price' });
    if (!isWanted()) return;
    const rows = new Map(normalizeSqlRows(answer).map(row => [trimmedText(row.id), row]));
    for (const item of batch) {
      const row = rows.get(item.id);
      // What was priced before this item stays in the map, so another run asks only for the rest.
      if (!row) throw new Error(t('data_acquisition_failed_please_check_the_network'));
      priced.set(item, withPrice(item, row, rules.priceLength));
    }
  }
}

function withPrice(
  item: ProductListItem,
  row: Record<string, unknown>,
  priceLength: number,
): ProductListItem {
  const { promotionDiscount = 0, promotionStraightDown = 0 } = item;
  // Some databases hold prices as texts with thousands commas.
  const read = serverNumber(row.price);
  const isOwnPrice = numberValue(row.uses_extension_price) !== 0;
  // A price of the customer's type is taken as stored; only the base price is rounded.
  const price = isOwnPrice ? read : roundOrderAmount(read, priceLength);
  let promotionPrice = price;
  if (promotionDiscount > 0) {
    // The discount counts in tenths of the price: 8.5 on a price of 100 gives 100 × 8.5 / 10 = 85.
    // It goes before a straight-down price, which is the new price itself and not an amount to
    // take off.
    promotionPrice = new ExactDecimal(price).times(promotionDiscount).dividedBy(10).toNumber();
  } else if (promotionStraightDown > 0) promotionPrice = promotionStraightDown;
  return { ...item, price, promotionPrice };
}

function buildSelectionPriceSql(productIds: readonly string[], rules: SelectionPriceRules) {
  const { clientId, clientTypeId } = rules;
  const { placeholders, params } = namedSqlList('productId', productIds);
  const basePrice = basePriceSql(rules);
  // Only the CASE from `basePriceSql` names the company. The join and its `clientId` parameter
  // come and go together, so none is bound without a use.
  const readsCompany = basePrice.includes('c.');
  const ownPrice =
    clientTypeId === ''
      ? 'NULL'
      : `(SELECT ${plainPrice('pe.price')} FROM product_price_extend AS pe WHERE pe.product_id=p.id AND pe.client_type=:clientTypeId ORDER BY pe.id LIMIT 1)`;
  return {
    sql: [
      'SELECT id, COALESCE(extension_price, base_price) AS price, extension_price IS NOT NULL AS uses_extension_price',
      `FROM (SELECT p.id, ${basePrice} AS base_price, ${ownPrice} AS extension_price FROM product AS p`,
      ...(readsCompany ? ['LEFT JOIN company AS c ON c.id=:clientId'] : []),
      `WHERE p.id IN (${placeholders})) AS product_prices`,
    ].join(' '),
    params: {
      ...params,
      ...(readsCompany && { clientId }),
      ...(clientTypeId !== '' && { clientTypeId }),
    },
  };
}

function basePriceSql({
  standardCurrency,
  multiClient,
  clientId,
  clientTypeId,
}: SelectionPriceRules): string {
  if (!standardCurrency) return '0';
  if (!multiClient || clientId === '') return 'p.sale_price';
  const columns = ['p.wholesale_price', 'p.retail_price', 'p.sale_price'];
  // Type "2" takes the second column, the retail price; "7" has no column and gives 0.
  if (Number(clientTypeId) > 0) return columns[Number(clientTypeId) - 1] ?? '0';
  // Without a usable type the company's own record decides, numbered from 1 in the same order. A
  // company that isn't found falls to ELSE and gives 0.
  const byType = columns.map((column, at) => `WHEN ${at + 1} THEN ${column}`);
  return `CASE CAST(c.detail_type AS INTEGER) ${byType.join(' ')} ELSE 0 END`;
}
