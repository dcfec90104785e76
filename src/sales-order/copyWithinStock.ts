/*
 * Fits the lines of an order to the stock rows of the local database. Missing product ids are
 * filled in first, because the lines are then grouped by product. The stock of the groups is read
 * in parallel, and the lowered lines are gathered in one map. From that map the items are rebuilt,
 * lines at zero are left out, and the change in their amounts is carried into the totals. Nothing
 * here catches a failed read, so one failure rejects the whole call.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { orderItemToProduct } from '#/order/lines/cartProduct';
import type { ConfigReader } from '#/order/lines/configReading';
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderLineAmount, sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { orderPriceText } from '#/order/lines/orderTexts';
import { buildSalesOrderAmountPatch } from '#/order/lines/orderTotals';
import {
  type ProductConfig,
  resolveSaleProductConfig,
  saleProductQuantityMultiplier,
} from '#/order/lines/productConfig';
import {
  buildProductIdsByNosSql,
  buildProductSkuRowsSql,
  type InventoryUserId,
} from '#/order/lines/productSql';
import { readLocalRows } from '#/order/lines/runLocalSql';
import { clampSkuQuantitiesToRowsStockChange } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import {
  cartSkuRowsForOrderItem,
  mergeSkuRowsWithNetworkRows,
  normalizeSkuRows,
  type SkuWarehouse,
} from '#/order/lines/skuRows';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';

/**
 * Lowers the lines of a copied order to what is in stock now, and leaves out those of which nothing is. Lines of the
 * same goods share it in their order.
 */
export async function copyWithinStock(
  draft: OrderDraft,
  warehouse: SkuWarehouse,
  userId: InventoryUserId,
  read: ConfigReader,
): Promise<OrderDraft> {
  const config = resolveSaleProductConfig(read);
  const lines = await withProductIds(draft.items);
  const byProduct = [...groupedBy(lines, ({ productId }) => productId ?? '')];
  // The keys are the line objects themselves, so two lines with the same contents stay apart. A
  // lookup works only with the very objects in `lines`, not with those of `draft.items`, which
  // withProductIds may have replaced.
  const inStock = new Map<OrderItem, OrderItem>();
  await Promise.all(
    byProduct.map(async ([productId, ofProduct]) => {
      const stock = await stockRows(productId, warehouse, userId, config);
      for (const [line, next] of linesWithinStock(ofProduct, warehouse, stock, config))
        inStock.set(line, next);
    }),
  );
  // Going through `lines` instead of the map keeps the order's own sequence, as the parallel reads
  // may end in any order.
  const items = lines.map(line => inStock.get(line) ?? line).filter(({ quantity }) => quantity !== 0);
  // New amounts less the old ones. If lines of 100 and 50 become 60 and nothing, the change is 60
  // - 100 - 50 = -90, and a productAmount of 150 becomes 60.
  const change = sumOrderAmounts([...items.map(({ amount }) => amount), ...lines.map(line => -line.amount)]);
  if (change === 0) return { ...draft, items };
  const productAmount = sumOrderAmounts([draft.productAmount, change]);
  return { ...draft, ...buildSalesOrderAmountPatch(draft, { items, productAmount }) };
}

function linesWithinStock(
  lines: readonly OrderItem[],
  warehouse: SkuWarehouse,
  stock: readonly SkuRow[],
  config: ProductConfig,
): (readonly [OrderItem, OrderItem])[] {
  // Entry `at` belongs to the line at the same place, and the key of its first row stands for the
  // line from here on.
  const rowsOfLines = lines.map(line => cartSkuRowsForOrderItem(orderItemToProduct(line), line, warehouse));
  const rows = mergeSkuRowsWithNetworkRows(rowsOfLines.flat(), stock, true, config, true);
  const quantities = Object.fromEntries(lines.map((line, at) => [rowsOfLines[at]?.[0]?.key, line.quantity]));
  const clamped = clampSkuQuantitiesToRowsStockChange(quantities, rows, {
    includeOriginalQuantityInStockLimit: true,
    stockGroupConfig: config,
  }).quantities;
  const rowByKey = new Map(rows.map(row => [row.key, row]));
  return lines.map((line, at) => {
    const key = rowsOfLines[at]?.[0]?.key ?? '';
    // A line whose key has no row gets stock 0. Without a clamped figure its quantity is 0 too,
    // and copyWithinStock then leaves it out.
    const { stock: left, capability } = rowByKey.get(key) ?? { stock: 0, capability: line.capability };
    const quantity = clamped[key] ?? 0;
    // An unchanged quantity keeps the amount and price text as they were saved; only the stock
    // figure is renewed.
    if (quantity === line.quantity) return [line, { ...line, stock: left }];
    const { price, discount } = line;
    const amount = orderLineAmount(quantity, saleProductQuantityMultiplier(capability), price, discount);
    const priceText = orderPriceText(String(price), quantity, discount);
    return [line, { ...line, quantity, stock: left, amount, priceText }];
  });
}

async function stockRows(
  productId: string,
  warehouse: SkuWarehouse,
  userId: InventoryUserId,
  config: ProductConfig,
): Promise<SkuRow[]> {
  const { sql, params } = buildProductSkuRowsSql(productId, true, warehouse.id, config, userId);
  const rows = await readLocalRows(sql, params, { scene: 'sales-order-copy-stock' });
  return normalizeSkuRows({ id: productId }, rows, warehouse);
}

/** Old orders may name a product by its number alone. */
async function withProductIds(lines: readonly OrderItem[]): Promise<readonly OrderItem[]> {
  const productNos = lines.flatMap(({ productId, productNo }) => (productId ? [] : [productNo ?? '']));
  if (productNos.length === 0) return lines;
  const { sql, params } = buildProductIdsByNosSql([...new Set(productNos)]);
  const rows = await readLocalRows(sql, params, { scene: 'sales-order-copy-product-ids' });
  const ids = new Map(rows.map(row => [trimmedText(row.product_no), trimmedText(row.id)]));
  return lines.map(line => {
    if (line.productId) return line;
    const productId = ids.get(trimmedText(line.productNo));
    // A single number without an id fails the whole copy. Otherwise the line would be grouped
    // under an empty product id.
    if (!productId) throw new Error(t('Data error'));
    return { ...line, productId };
  });
}
