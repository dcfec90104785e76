import { named, recordOf, type ServerFields } from '#/data/serverValues';
import { isAcceptedWith, isAnswered } from '#/network/answers';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import type { StockInExchangeRate } from '#/order/draft/OrderDocumentDescriptor';
import { firstTextValue } from '#/order/lines/orderTexts';
import { showToast } from '#/store/showToast';
import { isRecord } from '#/utils/isRecord';

/** The rates of a day, which may come with a time; two-digit years are those of this century. */
export function getStorageExchangeRate(dateText: string): Promise<ApiEnvelope> {
  const [date = ''] = dateText.trim().split(/[ T]/);
  const [day, month, year, ...more] = date.split('/');
  const isDayFirst = day && month && year && more.length === 0;
  const object_date = isDayFirst
    ? [year.length === 2 ? `20${year}` : year, month.padStart(2, '0'), day.padStart(2, '0')].join('-')
    : date;
  return httpClient.get('/Ajax/getFlowRate', { flow: 'instock', object_date }, { showToast: false });
}

/** Nothing where the server doesn't tell the rates: the user knows, and may type them. */
export async function fetchStockInExchangeRates(date: string): Promise<StockInExchangeRate[] | undefined> {
  const answer = await getStorageExchangeRate(date).catch(() => undefined);
  const rates = normalizeStockInExchangeRates(answer);
  // Without a status, they may also stand elsewhere in the answer.
  if (isAcceptedWith('rs', answer) || (!isAnswered(answer) && rates.length > 0)) return rates;
  showToast(t('request_failed'));
  return undefined;
}

export function normalizeStockInExchangeRates(answer: unknown): StockInExchangeRate[] {
  const { rs, data } = recordOf(answer);
  return exchangeRatesOf(rs ?? recordOf(data).rs ?? data ?? answer, 'new_rate', 'rate');
}

/** Of a list, or of a record by the server's keys. Rows that say nothing are left out. */
export function exchangeRatesOf(rows: unknown, ...rateNames: string[]): StockInExchangeRate[] {
  const entries = isRecord(rows) || Array.isArray(rows) ? Object.entries(rows) : [];
  return entries
    .filter((entry): entry is [string, ServerFields] => isRecord(entry[1]))
    .map(([key, row]) => ({
      key,
      fromCurrencyNo: firstTextValue(...named(row, 'from_currency_no', 'fromCurrencyNo')),
      toCurrencyNo: firstTextValue(...named(row, 'to_currency_no', 'toCurrencyNo')),
      rate: firstTextValue(...named(row, ...rateNames)),
    }))
    .filter(({ fromCurrencyNo, toCurrencyNo, rate }) => fromCurrencyNo + toCurrencyNo + rate !== '');
}
