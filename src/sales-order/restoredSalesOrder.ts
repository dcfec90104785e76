/*
 * Adjusts a stored draft in two steps. A currency that cannot be used gives way to the default
 * one, whatever the mode. Then, except when editing, lines whose warehouse is not in the user's
 * list are dropped, and the totals and RFID codes follow. Each early return still hands back the
 * draft with its currency settled.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderWorkflowArgs, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { readFixedConfig } from '#/order/lines/configReading';
import { isUsableCurrencyId, resolveSalesOrderDefaultCurrency } from '#/order/lines/currencies';
import { orderInventoryUserId } from '#/order/lines/inventoryUser';
import type { OrderItem } from '#/order/lines/OrderItem';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import { buildWarehouseListSql } from '#/order/lines/productSql';
import { readLocalRows } from '#/order/lines/runLocalSql';
import { releaseDeletedSalesOrderRfidEpcsPatch } from '#/rfid/salesOrderRfidMerge';
import { trimmedText } from '#/utils/textOf';

/** Brings a draft that lay on the phone in line with what the user may sell today. */
export async function refreshRestoredSalesOrder(
  { mode, draft: stored }: Pick<OrderWorkflowArgs, 'mode' | 'draft'>,
  config: Pick<OrderWorkflowConfig, 'buildAmountPatch'>,
): Promise<OrderDraft> {
  const draft = withUsableCurrency(stored);
  // If no line names a warehouse, isOpen would keep them all, so the read is spared.
  if (mode === 'edit' || !draft.items.some(namesWarehouse)) return draft;
  const userId = orderInventoryUserId('sales-order', readFixedConfig);
  // null ends the check here, whereas undefined goes on and runs the query without parameters.
  if (userId === null) return draft;
  const warehouses = await readLocalRows(
    buildWarehouseListSql(userId),
    userId === undefined ? null : { inventoryUserId: userId },
    { scene: 'sales-order-restore-warehouse' },
  ).catch(() => []);
  // A database that is still being filled has none at all: that must not cost the lines.
  if (warehouses.length === 0) return draft;

  const values = (column: string) => new Set(warehouses.map(row => trimmedText(row[column])));
  const [ids, numbers, names] = [values('id'), values('w_no'), values('w_name')];
  // Each value is looked up in its own column, and a blank one passes. A line with only the id "3"
  // stays as long as "3" is among the ids.
  const isOpen = ({ warehouseId, warehouseNo, warehouseName }: OrderItem) =>
    isAmong(ids, warehouseId) && isAmong(numbers, warehouseNo) && isAmong(names, warehouseName);
  const items = draft.items.filter(isOpen);
  if (items.length === draft.items.length) return draft;
  // `filter` keeps the same objects, so `includes` finds exactly the lines that were dropped;
  // their codes are released along with the new totals.
  const dropped = draft.items.filter(line => !items.includes(line));
  const released = releaseDeletedSalesOrderRfidEpcsPatch(dropped, draft);
  return { ...draft, ...buildOrderSummaryPatch<OrderDraft>(config, items, draft, released) };
}

function withUsableCurrency(draft: OrderDraft): OrderDraft {
  if (isUsableCurrencyId(draft.currencyId)) return draft;
  const { id, symbol } = resolveSalesOrderDefaultCurrency();
  // If the default is not usable either, the draft keeps what it has.
  if (!isUsableCurrencyId(id)) return draft;
  return { ...draft, currencyId: id, currencyName: id, currencySymbol: symbol };
}

function namesWarehouse({ warehouseId, warehouseNo, warehouseName }: OrderItem): boolean {
  return [warehouseId, warehouseNo, warehouseName].some(value => trimmedText(value) !== '');
}

function isAmong(known: ReadonlySet<string>, value: unknown): boolean {
  const text = trimmedText(value);
  return text === '' || known.has(text);
}
