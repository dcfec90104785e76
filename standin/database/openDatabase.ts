/*
 * Opens sql.js databases in the calling thread and reads query results as one record per row,
 * keyed by column name.
 */
import initSqlJs, { type Database } from 'sql.js';
import { type SqlParams, sqlParams } from './sqlParams';

export type DatabaseRow = Record<string, unknown>;

/** A database in this process; empty, or from a file's bytes. */
export async function openDatabase(bytes?: Uint8Array): Promise<Database> {
  const sql = await initSqlJs();
  return new sql.Database(bytes);
}

export function queryDatabase(database: Database, sql: string, params: SqlParams = {}): DatabaseRow[] {
  const statement = database.prepare(sql, sqlParams(params));
  try {
    const rows: DatabaseRow[] = [];
    while (statement.step()) rows.push(statement.getAsObject());
    return rows;
  } finally {
    // A prepared statement holds memory of the WebAssembly module, so it is freed even when a step
    // throws.
    statement.free();
  }
}
