/*
 * Builds the record with which the host's list can show an edited stock-in. Plain fields are
 * trimmed texts of the draft, quantities are given both in pieces and in cartons, and amounts are
 * summed for each currency found in the lines. The draft's own symbol stands in for lines that
 * name no currency.
 */
import type { StockInOrderSummary } from '#/bridge/AppStockInOrder';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { firstCurrencyText } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { saleTotalQuantity, sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { firstTextValue, formatSummaryQuantity } from '#/order/lines/orderTexts';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';
import { stockInCurrencySymbol } from './stockInAmountText';
import { stockInOf } from './stockInModule';
import { stockInOrderDisplayDate } from './stockInOrderDates';

/** What the host's list shows of an edited stock-in. */
export function stockInListUpdateSummary(draft: OrderDraft): StockInOrderSummary {
  const { items, currencySymbol } = draft;
  const stockIn = stockInOf(draft);
  const symbolOf = (item: OrderItem) => firstTextValue(stockInCurrencySymbol(item), currencySymbol);
  // Lines belong together by currency id, else by name, else by symbol, so lines without id or
  // name still find their group.
  const currencyKeyOf = (item: OrderItem) =>
    firstCurrencyText(item.currencyId, item.currencyName, symbolOf(item));
  // A total takes the symbol of the last line in its group, and its amount goes out as text.
  return {
    receiptNo: trimmedText(stockIn.receiptNo),
    orderNo: trimmedText(draft.orderNo),
    realArriveDate: trimmedText(draft.saleDate),
    displayRealArriveDate: stockInOrderDisplayDate(draft.saleDate),
    warehouseId: trimmedText(stockIn.warehouseId),
    warehouseName: trimmedText(stockIn.warehouseName),
    logisticsId: trimmedText(draft.logisticsId),
    logisticsName: trimmedText(draft.logisticsName),
    currencyId: trimmedText(draft.currencyId),
    currencyName: trimmedText(draft.currencyName),
    currencySymbol: trimmedText(currencySymbol),
    remark: trimmedText(draft.remark),
    quantity: formatSummaryQuantity(items, piecesOf),
    cartonQuantity: formatSummaryQuantity(items),
    currencyTotals: [...groupedBy(items, currencyKeyOf)].map(([key, lines]) => ({
      key,
      currencySymbol: lines.map(symbolOf).at(-1) ?? '',
      amount: String(sumOrderAmounts(lines.map(({ amount }) => amount))),
    })),
  };
}

function piecesOf({ quantity, capability }: OrderItem): number {
  // A capability of 12 is used as it is; one that is blank, zero, negative or no number counts as
  // 1, so the line keeps its own quantity.
  return saleTotalQuantity(quantity, Math.max(1, Number(capability) || 1));
}
