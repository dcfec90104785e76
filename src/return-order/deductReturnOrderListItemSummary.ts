/*
 * Works out the totals of the return order list after a deletion by subtracting the order from the
 * texts already shown. The day's total and the list's total are each reduced by their own
 * function, which finds the entry of the order's currency and builds the amount texts anew from
 * the entries. All arithmetic is on decimal texts through subtractDecimalText. One undefined on
 * the way makes the whole result undefined, so the caller never gets half a deduction.
 */
import { ExactDecimal } from '#/order/lines/orderArithmetic';
import type { ReturnOrderListItem } from './returnOrderListItem';
import {
  type CurrencyOfTotal,
  dateAmountText,
  type ReturnOrderListDateTotal,
  type ReturnOrderListTotals,
  totalAmountTexts,
} from './returnOrderListTotals';

interface Deduction {
  dateTotal?: ReturnOrderListDateTotal;
  totals?: ReturnOrderListTotals;
}

/** The totals without a deleted order; nothing where they can't be told exactly. */
export function deductReturnOrderListItemSummary(
  item: ReturnOrderListItem,
  dateTotal: ReturnOrderListDateTotal | undefined,
  totals: ReturnOrderListTotals | undefined,
  withMoney: boolean,
): Deduction | undefined {
  const restOfDate = dateTotal && deductFromDate(item, dateTotal, withMoney);
  const rest = totals && deductFromTotals(item, totals, withMoney);
  // A total that wasn't given is no failure and stays undefined in the result; one that was given
  // but can't be reduced spoils both.
  if ((dateTotal && !restOfDate) || (totals && !rest)) return undefined;
  return { dateTotal: restOfDate, totals: rest };
}

function deductFromDate(
  item: ReturnOrderListItem,
  total: ReturnOrderListDateTotal,
  withMoney: boolean,
): ReturnOrderListDateTotal | undefined {
  const quantity = subtractDecimalText(total.quantity, item.totalQuantity);
  if (quantity === undefined) return undefined;
  // Without money only the quantity changes; amounts and currency entries are kept as they were.
  if (!withMoney) return { ...total, quantity };
  const own = entryOf(item, total.currencyTotals);
  const rest = own && subtractTexts(own, { quantity: item.totalQuantity, amount: item.totalAmount });
  if (!rest) return undefined;
  // Compared as numbers, since the texts may read '0' or '0.00'. A currency with neither quantity
  // nor amount left drops out of the day, but one with an amount of 0 and a quantity of 3 stays.
  const isEmpty = Number(rest.quantity) === 0 && Number(rest.amount) === 0;
  const currencyTotals = total.currencyTotals.flatMap(entry => {
    if (entry !== own) return [entry];
    return isEmpty ? [] : [rest];
  });
  return { quantity, amount: dateAmountText(currencyTotals), currencyTotals };
}

function deductFromTotals(
  item: ReturnOrderListItem,
  totals: ReturnOrderListTotals,
  withMoney: boolean,
): ReturnOrderListTotals | undefined {
  const quantity = subtractDecimalText(totals.quantity, item.totalQuantity);
  if (quantity === undefined) return undefined;
  if (!withMoney) return { ...totals, quantity };
  const { discount: amount, tax } = item.summary;
  const own = entryOf(item, totals.currencyTotals);
  const rest = own && subtractTexts(own, { amount, tax, refund: item.refundedAmount });
  if (!rest) return undefined;
  // Unlike in the day's total, an entry that comes down to zero stays in the list.
  const currencyTotals = totals.currencyTotals.map(entry => (entry === own ? rest : entry));
  return { quantity, ...totalAmountTexts(currencyTotals), currencyTotals };
}

/** The only entry of the order's currency; two that could be meant are none. */
function entryOf<Entry extends CurrencyOfTotal>(
  { summary, currencySymbol }: ReturnOrderListItem,
  entries: readonly Entry[],
): Entry | undefined {
  // Ids decide when both sides have one, even if the symbols agree. If either is missing, equal
  // symbols that aren't empty count. Two entries with the same symbol then leave nothing to choose
  // by, and the result is undefined.
  const own = entries.filter(entry =>
    summary.currencyId !== '' && entry.currencyId !== ''
      ? summary.currencyId === entry.currencyId
      : currencySymbol !== '' && currencySymbol === entry.currencySymbol,
  );
  return own.length === 1 ? own[0] : undefined;
}

function subtractTexts<Entry extends Amounts, Amounts extends Record<string, string>>(
  entry: Entry,
  amounts: Amounts,
): Entry | undefined {
  // Only the named amounts are replaced; the entry's other fields pass through. A name the entry
  // lacks is read as '', which is no decimal and so fails the whole entry.
  const rest = Object.entries(amounts).map(
    ([name, amount]) => [name, subtractDecimalText(entry[name] ?? '', amount)] as const,
  );
  if (rest.some(([, text]) => text === undefined)) return undefined;
  return { ...entry, ...Object.fromEntries(rest) };
}

/**
 * A leading minus passes; '+5', '1,200', '.5' and '5.' don't.
 */
const plainDecimal = /^-?\d+(?:\.\d+)?$/;

/** With all decimals of the longer text; nothing for texts with groups, signs or blanks. */
export function subtractDecimalText(text: string, other: string): string | undefined {
  if (!plainDecimal.test(text) || !plainDecimal.test(other)) return undefined;
  // '10.5' less '0.25' has 1 and 2 decimals, so the result is '10.25'; '5' less '5.00' gives
  // '0.00'.
  const places = Math.max(...[text, other].map(number => number.split('.')[1]?.length ?? 0));
  return new ExactDecimal(text).minus(other).toFixed(places);
}
