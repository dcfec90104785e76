/*
 * Gives lines begun by tags a warehouse, a price and a discount taken from the order's earlier
 * lines. Both exported functions compare the list before with the list after and touch only lines
 * whose id wasn't there before. Warehouses have to be assigned first: with several warehouses,
 * pricing compares only lines of the same one.
 */
import { getCurrentAppBridgeContext } from '#/bridge/AppBridgeContext';
import { createAppBridgeSql } from '#/bridge/appChannels';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { readFixedConfig } from '#/order/lines/configReading';
import { frequentValue } from '#/order/lines/frequentValue';
import { orderInventoryUserId } from '#/order/lines/inventoryUser';
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderLineAmount } from '#/order/lines/orderArithmetic';
import { multiWarehouseEnabled } from '#/order/lines/orderValueHelpers';
import { saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import { buildWarehouseListSql } from '#/order/lines/productSql';
import { type OrderType, orderItemSaleDiscountPercent, saleInfoChoosers } from '#/order/lines/saleInfo';
import { rowToWarehouse } from '#/order/lines/warehouseOption';
import { trimmedText } from '#/utils/textOf';

/** What lines that tags have begun take over from the order's other lines. */

type Warehouse = Pick<OrderItem, 'warehouseId' | 'warehouseNo' | 'warehouseName'>;

/** That of the product's other lines, else the user's first. Fails with the text to show when there is none. */
export async function assignNewRfidItemWarehouses(
  previous: readonly OrderItem[],
  next: readonly OrderItem[],
  orderType: OrderType,
): Promise<readonly OrderItem[]> {
  if (!multiWarehouseEnabled()) return next;
  const isNew = isNotAmong(previous);
  if (!next.some(isNew)) return next;
  // The first earlier line of a product that has a warehouse decides; lines without one are passed
  // over.
  const warehouses = new Map<string, Warehouse>();
  for (const { productId, warehouseId, warehouseNo, warehouseName } of previous) {
    const product = trimmedText(productId);
    if (trimmedText(warehouseId) === '' || warehouses.has(product)) continue;
    warehouses.set(product, { warehouseId, warehouseNo, warehouseName });
  }
  // The database is asked only if some new line's product has no warehouse on the order yet, and
  // then once for all such lines.
  const isSettled = (line: OrderItem) => !isNew(line) || warehouses.has(trimmedText(line.productId));
  const first = next.every(isSettled) ? undefined : await firstWarehouse(orderType);
  return next.map(line =>
    isNew(line) ? { ...line, ...(warehouses.get(trimmedText(line.productId)) ?? first) } : line,
  );
}

async function firstWarehouse(orderType: OrderType): Promise<Warehouse> {
  const inventoryUserId = orderInventoryUserId(orderType, readFixedConfig);
  const answer = await createAppBridgeSql(getCurrentAppBridgeContext()).executeSql(
    {
      sql: buildWarehouseListSql(inventoryUserId),
      bindings: inventoryUserId === undefined ? null : { inventoryUserId },
    },
    { scene: `${orderType}-rfid-warehouse` },
  );
  const warehouse = normalizeSqlRows(answer)
    .map(rowToWarehouse)
    .find(({ id }) => id !== '');
  // Thrown rather than returned as undefined, so that no new line goes on without a warehouse.
  if (!warehouse) throw new Error(t('Data error'));
  const { id, warehouseNo, warehouseName } = warehouse;
  return { warehouseId: id, warehouseNo, warehouseName };
}

/** What the product mostly costs on this order; of equally frequent values the one that is better for the company. */
export function applyNewRfidProductPricing(
  previous: readonly OrderItem[],
  next: readonly OrderItem[],
  context: { orderType: OrderType; clientDiscount: unknown },
): OrderItem[] {
  const isNew = isNotAmong(previous);
  const byWarehouse = multiWarehouseEnabled();
  const [choosePrice, chooseDiscount] = saleInfoChoosers(context.orderType);
  return next.map(line => {
    const productId = trimmedText(line.productId);
    if (productId === '' || !isNew(line)) return line;
    // Lines with quantity 0 have no say in the price. New lines don't either, as the peers come
    // from `previous` alone: two new lines of one product don't affect each other.
    const peers = previous.filter(
      peer =>
        trimmedText(peer.productId) === productId &&
        (!byWarehouse || peer.warehouseId === line.warehouseId) &&
        Number(peer.quantity) !== 0,
    );
    const prices = peers.map(peer => peer.price).filter(Number.isFinite);
    const price = frequentValue(prices, choosePrice);
    // Without a usable price among the peers the line keeps its own price and discount.
    if (price === undefined) return line;
    const discounts = peers.map(peer => orderItemSaleDiscountPercent(peer, context));
    const discount = frequentValue(discounts, chooseDiscount) ?? 0;
    // The amount must be worked out anew from the pieces per unit, the new price and the discount,
    // or it would still show the old price.
    const capability = saleProductQuantityMultiplier(line.capability);
    return {
      ...line,
      price,
      discount,
      priceText: `${price}×${line.quantity}`,
      amount: orderLineAmount(line.quantity, capability, price, discount),
    };
  });
}

/**
 * Goes by id and not by object, so an earlier line that was copied to add a tag keeps its price
 * and warehouse.
 */
function isNotAmong(lines: readonly OrderItem[]): (line: OrderItem) => boolean {
  const ids = new Set(lines.map(({ id }) => id));
  return line => !ids.has(line.id);
}
