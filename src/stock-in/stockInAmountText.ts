/*
 * Writes the money of a stock-in as text, one line for each currency. The amounts come from the
 * first source that applies: the draft's own currency totals, its product amount where it has no
 * lines, or else the sums of its lines. Whatever names no currency takes the symbol of the draft.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { currencySymbolForIdOrNo, firstCurrencyText } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import { groupedBy } from '#/utils/groupedBy';
import { formatNumberToEn } from '#/utils/numberText';

/** That of an order, a line or a total; empty where it names no currency. */
export function stockInCurrencySymbol({
  currencySymbol,
  currencyName,
  currencyId,
}: Pick<OrderItem, 'currencySymbol' | 'currencyName' | 'currencyId'>): string {
  return firstTextValue(
    currencySymbol,
    currencySymbolForIdOrNo(currencyName),
    currencySymbolForIdOrNo(currencyId),
  );
}

/** What a saved stock-in comes to, in a line of text for each currency. */
export function stockInAmountText(draft: OrderDraft, moneyLength: number): string {
  const { currencyTotals = [], items, productAmount } = draft;
  const ownSymbol = stockInCurrencySymbol(draft);
  const symbolOf = (priced: Partial<OrderItem>) => stockInCurrencySymbol(priced) || ownSymbol;
  const written = (symbol: string, amount: unknown) =>
    symbol + formatNumberToEn(Number(amount) || 0, moneyLength);

  // Totals that the draft brings along win, and its lines aren't added up again.
  if (currencyTotals.length > 0) {
    return currencyTotals.map(total => written(symbolOf(total), total.amount)).join('\n');
  }
  if (items.length === 0) return written(ownSymbol, productAmount);
  // Lines of 10 and 2.5 in one currency and 5 in another give two lines of text, for 12.5 and 5.
  const currencies = groupedBy(items, item =>
    firstCurrencyText(item.currencyId, item.currencyName, symbolOf(item)),
  );
  return [...currencies.values()]
    .map(lines => {
      // An amount that is no number counts as 0, so that it can't spoil the sum of its group.
      const amount = sumOrderAmounts(lines.map(line => Number(line.amount) || 0));
      return written(lines.map(symbolOf)[0] ?? ownSymbol, amount);
    })
    .join('\n');
}
