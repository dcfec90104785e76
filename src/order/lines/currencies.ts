import { namedSqlList } from '#/data/namedSqlList';
import { isRecord } from '#/utils/isRecord';
import { trimmedText, trimmedTexts } from '#/utils/textOf';
import { type ConfigReader, firstConfigText, readFixedConfig } from './configReading';

export { namedSqlList };

export interface CurrencyOption {
  id: string;
  /** The code, such as EUR. */
  value: string;
  symbol: string;
}

/** Runs a statement on the host's database, such as `useAppNativeChannel().executeSql`. */
export type SqlRunner = (
  sql: string,
  params?: Record<string, unknown> | null,
  options?: { scene: string },
) => Promise<unknown>;

const builtInSymbols: Record<string, string> = {
  '1': '￥',
  RMB: '￥',
  CNY: '￥',
  '2': '€',
  EUR: '€',
  '3': '$',
  USD: '$',
  '4': '£',
  GBP: '£',
  '5': 'HK$',
  HKD: 'HK$',
  '6': '₽',
  RUB: '₽',
  '7': 'R$',
  BRL: 'R$',
  '8': 'Ft',
  HUF: 'Ft',
  '9': 'Mex$',
  MXN: 'Mex$',
};

/** The symbol of a currency's id or code; a code without one shows as written. */
export function currencySymbolForIdOrNo(idOrNo: unknown): string {
  const text = trimmedText(idOrNo);
  return isUsableCurrencyId(text) ? (builtInSymbols[text.toUpperCase()] ?? text) : '';
}

export function isUsableCurrencyId(id: unknown): boolean {
  const text = trimmedText(id);
  return text !== '' && text !== '0';
}

/** The first that names a currency: goods that were stored without one carry "0" in its place. */
export function firstCurrencyText(...texts: unknown[]): string {
  return trimmedText(texts.find(isUsableCurrencyId));
}

export function splitSalesOrderCurrencyIds(text: unknown): string[] {
  return trimmedTexts(text);
}

/** What a company pays carriers in: where it names nothing, its own currency. */
export function freightCurrencyIds(named: unknown, own: unknown): string[] {
  const idsOf = (text: unknown) => splitSalesOrderCurrencyIds(text).filter(isUsableCurrencyId);
  const ids = idsOf(named);
  return ids.length > 0 ? ids : idsOf(own);
}

/** The company's own currency where it sells in it, else the first that it sells in. */
export function resolveSalesOrderDefaultCurrencyId({
  clientCurrencyIds,
  clientCurrencyCount,
  standardCurrencyId,
}: {
  clientCurrencyIds: readonly string[];
  clientCurrencyCount?: unknown;
  standardCurrencyId?: unknown;
}): string {
  const standard = trimmedText(standardCurrencyId);
  const count = trimmedText(clientCurrencyCount);
  const [first] = clientCurrencyIds;
  if (!first) return standard;
  const sellsInOne = count === '1' || (count === '' && clientCurrencyIds.length === 1);
  return !sellsInOne && standard !== '' && clientCurrencyIds.includes(standard) ? standard : first;
}

export function resolveSalesOrderDefaultCurrency(read: ConfigReader = readFixedConfig): {
  id: string;
  symbol: string;
} {
  const id = resolveSalesOrderDefaultCurrencyId({
    clientCurrencyIds: splitSalesOrderCurrencyIds(
      firstConfigText(read, ['config.client_currency', 'client_currency']),
    ),
    clientCurrencyCount: firstConfigText(read, ['config.client_currency_count', 'client_currency_count']),
    standardCurrencyId: firstConfigText(read, ['config.currency', 'currency']),
  });
  return { id, symbol: currencySymbolForIdOrNo(id) };
}

export async function fetchSalesOrderCurrenciesByIds(
  run: SqlRunner,
  ids: readonly string[],
): Promise<CurrencyOption[]> {
  if (ids.length === 0) return [];
  const { placeholders, params } = namedSqlList('currencyId', ids);
  const answer = await run(
    [
      'SELECT id, currency_no AS value',
      ', currency_symbol AS symbol',
      'FROM currency',
      `WHERE id IN (${placeholders})`,
    ].join('\n'),
    params,
    { scene: 'sales-order-currencies' },
  );
  // Unlike for `normalizeSqlRows`, the answer has to tell of its success.
  if (!isRecord(answer) || answer.success !== true || !Array.isArray(answer.rows)) return [];
  return answer.rows
    .filter(isRecord)
    .map(currencyOption)
    .filter(({ id, value }) => id !== '' && value !== '');
}

export async function fetchStockInOrderCurrencyById(
  run: SqlRunner,
  id: unknown,
): Promise<CurrencyOption | undefined> {
  const wanted = trimmedText(id);
  return wanted === '' ? undefined : (await fetchSalesOrderCurrenciesByIds(run, [wanted]))[0];
}

function currencyOption(row: Record<string, unknown>): CurrencyOption {
  const id = trimmedText(row.id);
  const value = trimmedText(row.value) || trimmedText(row.currency_no) || id;
  const symbol =
    trimmedText(row.symbol) ||
    trimmedText(row.currency_symbol) ||
    currencySymbolForIdOrNo(value) ||
    currencySymbolForIdOrNo(id);
  return { id, value, symbol };
}
