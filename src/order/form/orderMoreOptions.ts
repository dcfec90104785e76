/*
 * Looks up choices by name in the local tables and returns them as options with an `id` and a
 * `value`. Each fetch builds its SQL, binds the trimmed term as `:keywordLike` instead of writing
 * it into the statement, and lets `optionsOf` turn the answer into options. The company lists are
 * cut off at 50 rows, so a longer term is the way to names further down.
 */
import { namedSqlList } from '#/data/namedSqlList';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { OrderMoreFieldOption } from '#/order/draft/orderMoreForm';
import { type ConfigReader, readFixedConfig } from '#/order/lines/configReading';
import type { SqlRunner } from '#/order/lines/currencies';
import { salesOrderUserBasicIds } from '#/order/lines/salesOrderPolicies';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';

/** What the "more" form's fields offer from the local database. */

interface OptionQuery {
  term: string;
  executeSql: SqlRunner;
}

export interface LogisticsCompanyOption extends OrderMoreFieldOption {
  mobile: string;
  contact: string;
}

export async function fetchLogisticsCompanyOptions(
  query: OptionQuery,
  scene: string,
): Promise<LogisticsCompanyOption[]> {
  // A blank term drops the LIKE condition and its parameter together, so the SQL never names a
  // parameter that isn't bound.
  const isSearch = query.term.trim() !== '';
  const sql = [
    'SELECT id, comp_name, mobile, contact FROM company',
    `WHERE ${isSearch ? 'comp_name LIKE :keywordLike AND ' : ''}to_hide = 1 AND comp_type = 3`,
    'ORDER BY comp_name COLLATE NOCASE ASC LIMIT 50',
  ].join(' ');
  const rows = await query.executeSql(sql, isSearch ? keywordOf(query) : null, { scene });
  return optionsOf(rows, 'comp_name', row => ({
    mobile: trimmedText(row.mobile),
    contact: trimmedText(row.contact),
  }));
}

/** The user's own companies, or all where none are assigned. */
export async function fetchBasicCompanyOptions(
  query: OptionQuery,
  scene: string,
  read: ConfigReader = readFixedConfig,
): Promise<OrderMoreFieldOption[]> {
  // Empty `placeholders` leave out the whole IN condition, and then no restriction by id remains.
  const { placeholders, params } = namedSqlList('allowedId', salesOrderUserBasicIds(read));
  const sql = [
    'SELECT id, basic_name FROM basic',
    `WHERE to_hide = 1 ${placeholders === '' ? '' : `AND id IN (${placeholders}) `}AND basic_name LIKE :keywordLike`,
    'ORDER BY basic_name COLLATE NOCASE ASC LIMIT 50',
  ].join(' ');
  const rows = await query.executeSql(sql, { ...params, ...keywordOf(query) }, { scene });
  return optionsOf(rows, 'basic_name');
}

export async function fetchSalesmanOptions(
  query: OptionQuery,
  scene: string,
): Promise<OrderMoreFieldOption[]> {
  const sql = 'SELECT id, employee_name FROM employee WHERE employee_name LIKE :keywordLike AND to_hide = 1';
  return optionsOf(await query.executeSql(sql, keywordOf(query), { scene }), 'employee_name');
}

function keywordOf({ term }: OptionQuery): { keywordLike: string } {
  // " ab " becomes "%ab%"; a blank term becomes "%%", which matches every name that isn't NULL.
  return { keywordLike: `%${term.trim()}%` };
}

function optionsOf<Further extends object = object>(
  answer: unknown,
  nameColumn: string,
  further?: (row: Record<string, unknown>) => Further,
): (OrderMoreFieldOption & Further)[] {
  // `further` is spread first, so it can't replace `id` or `value`. A blank name column falls back
  // to `name`, and a row that still lacks an id or a name is dropped.
  return normalizeSqlRows(answer)
    .filter(isRecord)
    .map(row => ({
      ...(further?.(row) as Further),
      id: trimmedText(row.id),
      value: trimmedText(row[nameColumn]) || trimmedText(row.name),
    }))
    .filter(({ id, value }) => id !== '' && value !== '');
}
