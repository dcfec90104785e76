/*
 * Turns a draft's amounts into what is shown and owed: one formatted total, or for stock-in orders
 * with goods a total per currency added up from the lines. The amount to pay is the draft's own
 * figure if it has one, and otherwise is worked out from its parts.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { currencySymbolForIdOrNo, firstCurrencyText } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { formatAmount } from '#/order/lines/orderTexts';
import type { OrderType } from '#/order/lines/saleInfo';
import { groupedBy } from '#/utils/groupedBy';

type Amounts = Pick<OrderDraft, 'items' | 'productAmount' | 'currencyId' | 'currencyName' | 'currencySymbol'>;

/** What an order's goods cost: stock-in orders may hold several currencies, each with a line of its own. */
export function orderAmountLines(draft: Amounts, orderType: OrderType, moneyLength: number): string[] {
  // An empty stock-in order also goes this way, so there is at least one text to show.
  if (orderType !== 'stock-in-order' || draft.items.length === 0) {
    return [formatAmount(draft.productAmount, moneyLength)];
  }
  const currencyOf = (line: OrderItem) =>
    firstCurrencyText(line.currencyId, line.currencyName, draft.currencyId, draft.currencyName);
  const labelOf = (line: OrderItem) =>
    firstCurrencyText(
      line.currencySymbol,
      currencySymbolForIdOrNo(currencyOf(line)),
      line.currencyName,
      line.currencyId,
      draft.currencySymbol,
    );
  // Lines without a usable currency are grouped by their label, so that different symbols are not
  // added together.
  const groups = groupedBy(draft.items, line => currencyOf(line) || labelOf(line));
  return [...groups.values()].map(lines => {
    const [first] = lines;
    // Missing, NaN and infinite amounts are left out of the group's sum.
    const amounts = lines.map(line => line.amount).filter(Number.isFinite);
    return `${first ? labelOf(first) : ''}${formatAmount(sumOrderAmounts(amounts), moneyLength)}`;
  });
}

/** What is left to pay for the goods; drafts of older versions hold no figure of their own. */
export function orderPayableAmount(draft: OrderDraft): number {
  const { productAmount, extraFeeAmount = 0, discountAmount, taxAmount = 0 } = draft;
  const payable = draft.actualPayableAmount as number | undefined;
  // A stored 0 counts as a figure. Without one, goods 100, fee 10, discount 5 and tax 3 make 108.
  return payable ?? sumOrderAmounts([productAmount, extraFeeAmount, -discountAmount, taxAmount]);
}
