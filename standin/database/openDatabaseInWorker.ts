/*
 * Runs a database in a web worker and turns its messages into promises. Each request has a number,
 * under which `waiting` keeps a callback until the answer arrives. The caller gets the database
 * once the worker has opened it, and can no longer read its bytes, as their buffer was handed
 * over.
 */
import type { QueryExecResult } from 'sql.js';
import { type SqlParams, sqlParams } from './sqlParams';

interface WorkerAnswer {
  id: number;
  error?: string;
  results?: QueryExecResult[];
}

/** A database in the worker that sql.js brings along. */
export async function openDatabaseInWorker(bytes: Uint8Array, workerUrl: string) {
  const worker = new Worker(workerUrl);
  const waiting = new Map<number, (answer: WorkerAnswer) => void>();
  let lastId = 0;
  worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) => {
    waiting.get(data.id)?.(data);
    waiting.delete(data.id);
  };

  function ask(message: object, handedOver: Transferable[] = []): Promise<WorkerAnswer> {
    lastId += 1;
    const id = lastId;
    return new Promise((resolve, reject) => {
      // An answer with an error rejects only the request it belongs to.
      waiting.set(id, answer => (answer.error ? reject(new Error(answer.error)) : resolve(answer)));
      worker.postMessage({ id, ...message }, handedOver);
    });
  }

  // Copying a large company would hold up the screen.
  await ask({ action: 'open', buffer: bytes }, [bytes.buffer as ArrayBuffer]);
  return {
    async exec(sql: string, params: SqlParams): Promise<QueryExecResult[]> {
      const { results = [] } = await ask({ action: 'exec', sql, params: sqlParams(params) });
      return results;
    },
  };
}
