import type { QueryExecResult } from 'sql.js';
import type { DatabaseRow } from '../database/openDatabase';
import { openDatabaseInWorker } from '../database/openDatabaseInWorker';
import type { SqlParams } from '../database/sqlParams';

/** The phone's copy of the business database. */
export interface LocalDatabase {
  /** Runs all statements of the text without another's between them; answers the last one's rows. */
  query(sql: string, params?: SqlParams): Promise<DatabaseRow[]>;
}

interface OpenDatabase {
  exec(sql: string, params: SqlParams): QueryExecResult[] | Promise<QueryExecResult[]>;
}

/** Phones up to Android 11 bind no more. */
const MOST_PARAMETERS = 999;

/** Opened by its first statement. */
export function localDatabase(open: () => Promise<OpenDatabase>): LocalDatabase {
  let opened: Promise<OpenDatabase> | undefined;
  return {
    async query(sql, params = {}) {
      if (Object.keys(params).length > MOST_PARAMETERS) throw new Error('too many SQL variables');
      opened ??= open();
      const { columns = [], values = [] } = (await (await opened).exec(sql, params)).at(-1) ?? {};
      return values.map(row => Object.fromEntries(row.map((value, at) => [columns[at] ?? '', value])));
    },
  };
}

/** In a worker: like on the phone, SQL then costs the script thread nothing. */
export function workerDatabase(load: () => Promise<Uint8Array>, workerUrl: string): LocalDatabase {
  return localDatabase(async () => openDatabaseInWorker(await load(), workerUrl));
}
