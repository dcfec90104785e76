import type { CompleteQuery } from '#/data/autoCompleteSources';
import { executeSqlWithProcessor, rowsOfAnswer } from '#/data/executeSqlWithProcessor';
import { recordOf } from '#/data/serverValues';
import { buildCompleteSql, buildQuerySql, escapeSqlString, type SqlCompletion } from '#/data/sqlBuilders';
import { currencySymbolForIdOrNo, fetchSalesOrderCurrenciesByIds } from '#/order/lines/currencies';
import { runLocalSql } from '#/order/lines/runLocalSql';
import { trimmedText } from '#/utils/textOf';

/** What the head of a stock-in refers to, read from the phone's copy of the business database. */

/** A warehouse, a logistics company or a currency. */
export interface InstockLookupOption {
  id: string;
  /** Its name, or a currency's code. */
  value: string;
  symbol: string;
}

type Configuration = Record<string, unknown>;

const IN_USE = 'to_hide = 1';

/** The user's warehouses, or everybody's where the company has only one (`multiStorage` false). */
export async function getInstockWarehouseComplete({
  term,
  userId,
  multiStorage,
}: CompleteQuery & { userId?: unknown; multiStorage?: boolean }): Promise<InstockLookupOption[]> {
  const access = accessCondition(userId, multiStorage !== false);
  if (access === undefined) return [];
  const name = escapeSqlString(trimmedText(term));
  const named = name === '' ? [] : [`w_name LIKE '%${name}%'`];
  return fetchWarehouses([IN_USE, ...named, ...access], 40);
}

/** The warehouse with this id, or the company's default one without an id. */
export async function fetchDefaultInstockWarehouse(
  warehouseId: unknown,
  userId: unknown,
  onlyOfUser = true,
): Promise<InstockLookupOption | null> {
  const access = accessCondition(userId, onlyOfUser);
  if (access === undefined) return null;
  const id = trimmedText(warehouseId);
  const wanted = id === '' ? 'is_default = 1' : `id = '${escapeSqlString(id)}'`;
  const [warehouse] = await fetchWarehouses([wanted, IN_USE, ...access], 1);
  return warehouse ?? null;
}

export function getClothInstockWarehouseComplete(query: CompleteQuery): Promise<InstockLookupOption[]> {
  return complete(query, {
    table: 'material_warehouse',
    searchField: 'w_name',
    fixedConditions: [IN_USE, 'is_use = 1'],
    groupBy: ['w_name'],
    orderDirection: 'DESC',
  });
}

export function getInstockLogisticsComplete(query: CompleteQuery): Promise<InstockLookupOption[]> {
  return complete(query, {
    table: 'company',
    searchField: 'comp_name',
    fixedConditions: ['comp_type = 3', IN_USE],
    orderDirection: 'DESC',
  });
}

export function fetchInstockCurrenciesByIds(ids: readonly string[]): Promise<InstockLookupOption[]> {
  return fetchSalesOrderCurrenciesByIds(runLocalSql, ids.map(trimmedText));
}

/** Other codes stand for themselves. */
export function currencySymbolFromNo(currencyNo: unknown): string {
  const code = trimmedText(currencyNo);
  // A warehouse may be called "2", which is no currency's id.
  return /^[A-Z]{3}$/.test(code) ? currencySymbolForIdOrNo(code) : code;
}

/** A setting of the legacy configuration, which some hosts hand over within sections. */
export function getFixedConfigValue(configuration: Configuration, key: string): unknown {
  return companySettings(configuration)[key] ?? configuration[key];
}

/** The same for what stock-ins may have otherwise than other documents. */
export function getInstockConfigValue(configuration: Configuration, key: string): unknown {
  const settings = companySettings(configuration);
  return (
    recordOf(settings.instock)[key] ??
    settings[key] ??
    recordOf(configuration.instock)[key] ??
    configuration[key]
  );
}

function companySettings(configuration: Configuration): Configuration {
  return recordOf(recordOf(configuration.fixed_config).config ?? configuration.config ?? configuration);
}

/** Undefined for a user who may see none. */
function accessCondition(userId: unknown, onlyOfUser: boolean): string[] | undefined {
  if (!onlyOfUser) return [];
  const id = typeof userId === 'number' || typeof userId === 'string' ? trimmedText(userId) : '';
  if (!/^[1-9]\d*$/.test(id)) return undefined;
  return [`id IN (SELECT warehouse_id FROM user_warehouse WHERE user_id = ${id})`];
}

function fetchWarehouses(whereConditions: string[], limit: number): Promise<InstockLookupOption[]> {
  const sql = buildQuerySql({
    table: 'warehouse',
    selectFields: ['id', 'w_name AS value'],
    whereConditions,
    limit,
    offset: 0,
  });
  return executeSqlWithProcessor(sql, optionsOfAnswer);
}

function complete({ term }: CompleteQuery, source: SqlCompletion): Promise<InstockLookupOption[]> {
  return executeSqlWithProcessor(buildCompleteSql(source, term), optionsOfAnswer);
}

function optionsOfAnswer(answer: unknown): InstockLookupOption[] {
  return rowsOfAnswer(answer)
    .map(row => ({
      id: trimmedText(row.id),
      value: trimmedText(row.value),
      symbol: currencySymbolFromNo(row.value),
    }))
    .filter(({ id, value }) => id !== '' && value !== '');
}
