import type { DatabaseRow } from '../database/openDatabase';
import { isTableName, schema, type TableName } from '../database/schema';
import type { LocalDatabase } from './localDatabase';

/** Brought up to date only when it is named: the host has a call of its own for it. */
export const TAG_RELATIONS = 'epc_relation' satisfies TableName;

type FetchTables = (names: readonly string[]) => Promise<Record<string, DatabaseRow[]>>;

export function tablesOfServer(serverUrl: string): FetchTables {
  return async names => {
    const response = await fetch(`${serverUrl}/standin/tables?names=${names.join(',')}`);
    return response.json();
  };
}

/**
 * Brings tables up to date. Deleted records stay unless "sync_del" is among the names, so that a forgotten
 * request shows. No names mean every table, deletions included.
 */
export async function synchronise(
  database: LocalDatabase,
  fetchTables: FetchTables,
  names: readonly string[],
): Promise<void> {
  const withDeletions = names.length === 0 || names.includes('sync_del');
  const wanted = names.filter(isTableName);
  // Without a name the server would send every table.
  if (names.length > 0 && wanted.length === 0) return;
  for (const [table, rows] of Object.entries(await fetchTables(wanted))) {
    if (isTableName(table) && (table !== TAG_RELATIONS || wanted.includes(table))) {
      await database.query(updateSql(table, withDeletions), { rows: JSON.stringify(rows) });
    }
  }
}

function updateSql(table: TableName, withDeletions: boolean): string {
  const columns = Object.entries(schema[table]);
  const values = columns.map(([column]) => `json_extract(value, '$.${column}')`);
  const rows = `SELECT ${values.join(', ')} FROM json_each(:rows)`;
  const hasId = 'id' in schema[table];
  // Links between records have nothing that could change; stock and the like does, without an id to find it by.
  const isLink = !hasId && columns.every(([, type]) => type === 'INTEGER');
  if (withDeletions || !(hasId || isLink)) return `DELETE FROM "${table}"; INSERT INTO "${table}" ${rows}`;
  if (isLink) return `INSERT INTO "${table}" ${rows} EXCEPT SELECT * FROM "${table}"`;
  return `INSERT OR REPLACE INTO "${table}" ${rows}`;
}
