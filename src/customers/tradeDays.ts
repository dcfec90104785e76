import { DateFormat, DateFormatter } from '#/utils/DateFormatter';
import { isRecord } from '#/utils/isRecord';
import { startOfDay } from '#/utils/startOfDay';
import { parseChartAmount } from './computeChartYRange';

export const TRADE_DAYS = 90;

export interface TradePoint {
  /** Of the day under the axis, such as "3/7". */
  label: string;
  value: number;
  /** What the day's card shows. */
  date: string;
  orderCount: string;
  amountText: string;
  quantity: string;
}

/** The first of the days that end today. */
export function firstTradeDay(today = new Date()): Date {
  return startOfDay(today, 1 - TRADE_DAYS);
}

export function tradeRange(today = new Date()): { startDate: string; endDate: string } {
  const text = (date: Date) => DateFormatter.format(date, DateFormat.ISO);
  return { startDate: text(firstTradeDay(today)), endDate: text(today) };
}

/** One point for each day of the window; the server's entries belong to the days by their place. */
export function tradePoints(analysis: unknown, today = new Date()): TradePoint[] {
  const entries = Array.isArray(analysis) ? analysis : [];
  const first = firstTradeDay(today);
  return Array.from({ length: TRADE_DAYS }, (_, at) => {
    const day = startOfDay(first, at);
    const label = `${day.getMonth() + 1}/${day.getDate()}`;
    const entry = entries[at];
    if (!isRecord(entry)) {
      return { label, value: 0, date: label, orderCount: '0', amountText: '0€', quantity: '0' };
    }
    return {
      label,
      value: parseChartAmount(entry.order_amount as string | number | null),
      date: String(entry.date ?? label),
      orderCount: String(entry.order_total || 0),
      amountText: `${entry.order_amount ?? 0}${entry.currency_symbol || '€'}`,
      quantity: String(entry.order_quantity || 0),
    };
  });
}
