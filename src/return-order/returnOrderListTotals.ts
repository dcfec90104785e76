/*
 * Reads the sums that come with a page of return orders: those of each date and those of the whole
 * list. Both keep the entries by currency beside the joined display texts, so the texts can be
 * built again by the exported helpers after an entry changes. Quantities are added up over
 * currencies, but money is not, since amounts of different currencies have no common sum.
 */
import { named, recordOf } from '#/data/serverValues';
import { firstTextValue } from '#/order/lines/orderTexts';
import { isRecord } from '#/utils/isRecord';
import { answerPart } from './returnOrderListAnswer';
import { parseMoneyText } from './returnOrderListItem';

/** Texts of several lines have one for each currency. */
export interface ReturnOrderListDateTotal {
  /**
   * One number over all currencies, or empty when no entry has a readable quantity.
   */
  quantity: string;
  amount: string;
  currencyTotals: ReturnOrderListDateCurrencyTotal[];
}

export interface CurrencyOfTotal {
  currencyId: string;
  currencySymbol: string;
}

export interface ReturnOrderListDateCurrencyTotal extends CurrencyOfTotal {
  quantity: string;
  amount: string;
}

/** By return date. */
export type ReturnOrderListDateTotals = ReadonlyMap<string, ReturnOrderListDateTotal>;

/** Of all orders that match the filters, listed or not. */
export interface ReturnOrderListTotals {
  quantity: string;
  amount: string;
  tax: string;
  refund: string;
  /**
   * The source of the three texts above, which must be rebuilt whenever an entry changes.
   */
  currencyTotals: ReturnOrderListCurrencyTotal[];
}

export interface ReturnOrderListCurrencyTotal extends CurrencyOfTotal {
  amount: string;
  tax: string;
  refund: string;
}

export function mapReturnOrderListDateTotals(envelope: unknown): ReturnOrderListDateTotals {
  const dates = Object.entries(recordOf(answerPart(envelope, 'date_detail')));
  return new Map(
    dates.map(([date, entries]) => {
      // The entries come as an array or as a record. Of a record only the values are used, not its
      // keys.
      const listed = Array.isArray(entries) ? entries : Object.values(recordOf(entries));
      const currencyTotals = listed.map(dateCurrencyTotal);
      return [
        date,
        {
          quantity: sumOfQuantities(currencyTotals.map(({ quantity }) => quantity)),
          amount: dateAmountText(currencyTotals),
          currencyTotals,
        },
      ];
    }),
  );
}

export function mapReturnOrderListTotals(envelope: unknown): ReturnOrderListTotals | undefined {
  const total = answerPart(envelope, 'all_total');
  // Undefined lets callers tell an answer without totals from totals that are zero.
  if (!isRecord(total) || Object.keys(total).length === 0) return undefined;
  // Here the key is the currency's id, whereas the entries of a date carry it in `currency_id`.
  const currencyTotals = Object.entries(recordOf(total.currency_id_sum)).map(([currencyId, value]) => {
    const sums = recordOf(value);
    return {
      currencyId,
      currencySymbol: firstTextValue(sums.currency_symbol),
      amount: firstTextValue(sums.dml_discount_money),
      tax: firstTextValue(sums.dml_tax_money),
      refund: firstTextValue(sums.dml_have_paid),
    };
  });
  return {
    quantity: firstTextValue(total.dml_sum_quantity, total.dml_sum_qua),
    ...totalAmountTexts(currencyTotals),
    currencyTotals,
  };
}

/** "12.00€" */
export function dateAmountText(totals: readonly ReturnOrderListDateCurrencyTotal[]): string {
  return totals
    .filter(({ amount }) => amount !== '')
    .map(({ amount, currencySymbol }) => amount + currencySymbol)
    .join('\n');
}

/** "12.00 €", unlike the totals of a date. */
export function totalAmountTexts(totals: readonly ReturnOrderListCurrencyTotal[]) {
  // Each kind skips its own empty values, so the three texts may differ in their number of lines.
  // Trimming removes the blank when there is no symbol.
  const lines = (kind: 'amount' | 'tax' | 'refund') =>
    totals
      .filter(total => total[kind] !== '')
      .map(total => `${total[kind]} ${total.currencySymbol}`.trim())
      .join('\n');
  return { amount: lines('amount'), tax: lines('tax'), refund: lines('refund') };
}

function dateCurrencyTotal(value: unknown): ReturnOrderListDateCurrencyTotal {
  const entry = recordOf(value);
  const first = (...names: string[]) => firstTextValue(...named(entry, ...names));
  // The `edml_` names come first here, the reverse of the order used for a single item.
  return {
    currencyId: first('currency_id'),
    currencySymbol: first('currency_symbol'),
    quantity: first('edml_sum_quantity', 'dml_sum_quantity', 'sum_quantity'),
    amount: first('edml_total_money', 'dml_total_money', 'dml_discount_money', 'dml_money', 'money'),
  };
}

/** Rounded, as binary sums are off in their last digits. */
function sumOfQuantities(texts: readonly string[]): string {
  // Unreadable quantities are left out instead of spoiling the sum with NaN.
  const quantities = texts.map(parseMoneyText).filter(quantity => quantity !== undefined);
  // Besides showing no invented zero, this guards `reduce`, which throws on an empty array without
  // a start value.
  if (quantities.length === 0) return '';
  // 0.1 + 0.2 gives 0.30000000000000004; eight decimals make it "0.30000000", and the way through
  // `Number` drops the zeros to "0.3".
  return String(Number(quantities.reduce((sum, quantity) => sum + quantity).toFixed(8)));
}
