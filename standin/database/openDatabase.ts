import initSqlJs, { type Database, type SqlValue } from 'sql.js';

export type SqlParams = Record<string, unknown>;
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
    statement.free();
  }
}

/** The app names a parameter without its colon. */
export function sqlParams(params: SqlParams): Record<string, SqlValue> {
  return Object.fromEntries(
    Object.entries(params).map(([name, value]) => [`:${name}`, (value ?? null) as SqlValue]),
  );
}
