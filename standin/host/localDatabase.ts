import type { Database } from 'sql.js';
import {
  type DatabaseRow,
  openDatabase,
  queryDatabase,
  type SqlParams,
  sqlParams,
} from '../database/openDatabase';
import { isTableName, schema } from '../database/schema';

/** The phone's copy of the business database. */
export interface LocalDatabase {
  query(sql: string, params?: SqlParams): Promise<DatabaseRow[]>;
}

/** In this process: for tests. */
export function localDatabase(load: () => Promise<Uint8Array>): LocalDatabase {
  let opened: Promise<Database> | undefined;
  return {
    async query(sql, params) {
      opened ??= load().then(openDatabase);
      return queryDatabase(await opened, sql, params);
    },
  };
}

interface WorkerAnswer {
  id: number;
  error?: string;
  results?: { columns: string[]; values: unknown[][] }[];
}

/** In a worker: like on the phone, SQL then costs the script thread nothing. */
export function workerDatabase(load: () => Promise<Uint8Array>, workerUrl: string): LocalDatabase {
  const waiting = new Map<number, (answer: WorkerAnswer) => void>();
  let lastId = 0;
  let worker: Worker | undefined;
  let opened: Promise<unknown> | undefined;

  function ask(message: object): Promise<WorkerAnswer> {
    lastId += 1;
    const id = lastId;
    return new Promise((resolve, reject) => {
      waiting.set(id, answer => (answer.error ? reject(new Error(answer.error)) : resolve(answer)));
      worker?.postMessage({ id, ...message });
    });
  }

  async function open() {
    const buffer = await load();
    worker = new Worker(workerUrl);
    worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) => {
      waiting.get(data.id)?.(data);
      waiting.delete(data.id);
    };
    await ask({ action: 'open', buffer });
  }

  return {
    async query(sql, params = {}) {
      opened ??= open();
      await opened;
      const { results = [] } = await ask({ action: 'exec', sql, params: sqlParams(params) });
      const last = results.at(-1);
      return (last?.values ?? []).map(values =>
        Object.fromEntries(values.map((value, at) => [last?.columns[at] ?? '', value])),
      );
    },
  };
}

/**
 * Brings tables up to date. Deleted records stay unless "sync_del" is among the names, so that a forgotten
 * request shows. No names mean every table, deletions included.
 */
export async function synchronise(
  database: LocalDatabase,
  fetchTables: (names: string[]) => Promise<Record<string, DatabaseRow[]>>,
  names: readonly string[],
): Promise<void> {
  const withDeletions = names.length === 0 || names.includes('sync_del');
  const tables = await fetchTables(names.filter(isTableName));
  for (const [table, rows] of Object.entries(tables)) {
    if (!isTableName(table)) continue;
    const columns = Object.keys(schema[table]);
    if (withDeletions || !columns.includes('id')) await database.query(`DELETE FROM "${table}"`);
    const values = columns.map(column => `json_extract(value, '$.${column}')`);
    await database.query(
      `INSERT OR REPLACE INTO "${table}" SELECT ${values.join(', ')} FROM json_each(:rows)`,
      {
        rows: JSON.stringify(rows),
      },
    );
  }
}
