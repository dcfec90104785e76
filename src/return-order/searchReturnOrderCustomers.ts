/*
 * Looks up one page of customers in the app's database through the SQL function it is given, and
 * tells whether another page follows.
 */
import type { createAppBridgeSql } from '#/bridge/appChannels';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { trimmedText } from '#/utils/textOf';

export interface ReturnOrderCustomer {
  id: string;
  name: string;
}

type RunSql = ReturnType<typeof createAppBridgeSql>['executeSql'];

/** Customers by name or tax number: exact ones first, then the shorter names. */
export async function searchReturnOrderCustomers(
  runSql: RunSql,
  typed: string,
  { limit, offset }: { limit: number; offset: number },
): Promise<{ customers: ReturnOrderCustomer[]; hasMore: boolean }> {
  const keyword = typed.trim();
  // An empty keyword leaves an empty text here and in the ordering, so the query then lists all
  // customers that the fixed conditions admit.
  const matches = keyword && ' and (comp_name like :keywordLike or tax_no like :keywordLike)';
  const exactFirst =
    keyword && 'case when comp_name=:keyword then 0 when tax_no=:keyword then 1 else 2 end, ';
  // One row more than asked for is read, only to learn whether more follow: a limit of 160 fetches
  // up to 161 rows, and the last is cut off again below. The keyword itself is never part of the
  // text; it goes in through the bindings.
  const sql = [
    'select id, comp_name',
    'from company',
    `where to_hide=1 and comp_type=1${matches}`,
    `order by ${exactFirst}length(comp_name) asc, comp_name COLLATE NOCASE ASC`,
    `limit ${limit + 1} offset ${offset}`,
  ].join(' ');
  const bindings = keyword ? { keyword, keywordLike: `%${keyword}%` } : undefined;
  const answer = await runSql(
    { sql, ...(bindings && { bindings }) },
    { scene: 'return-order-list-customer-search' },
  );
  const rows = normalizeSqlRows(answer);
  const customers = rows
    .map(row => ({ id: trimmedText(row.id), name: trimmedText(row.comp_name) }))
    .filter(({ id, name }) => id !== '' && name !== '');
  // Counted with the nameless ones: else a single one of them would hide all further customers.
  return { customers: customers.slice(0, limit), hasMore: rows.length > limit };
}
