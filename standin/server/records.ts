import type { ActionCall, Answer, ServerState } from './businessServer';
import type { Fields } from './requestBody';

/** A record as the server keeps it. What it sends as text it keeps as text. */
export type StoredRecord = Record<string, unknown> & { id: string };

/** What a server keeps beside its database, of which the phone has a copy without it; made at the first use. */
export function keptBeside<Kept>(create: (server: ServerState) => Kept): (server: ServerState) => Kept {
  const keptOf = new WeakMap<ServerState['database'], Kept>();
  return server => {
    const kept = keptOf.get(server.database) ?? create(server);
    keptOf.set(server.database, kept);
    return kept;
  };
}

export function refusal(info: string): Answer {
  return { status: 0, info };
}

export function findRecord<Row extends StoredRecord>(rows: readonly Row[], id: unknown): Row | undefined {
  return rows.find(row => row.id === String(id));
}

export function nextId(rows: readonly StoredRecord[]): string {
  return String(Math.max(0, ...rows.map(({ id }) => Number(id))) + 1);
}

/** One page of a list, with the figures from which the app knows whether there are more. */
export function pageOf<Row>(
  { body }: Pick<ActionCall, 'body'>,
  rows: readonly Row[],
  view: (row: Row) => object,
) {
  const size = Number(body.listRows) || 20;
  const nowPage = Number(body.nextPage) || 1;
  return {
    list: { list: rows.slice((nowPage - 1) * size, nowPage * size).map(view) },
    pageInfo: { nowPage, totalPages: Math.ceil(rows.length / size), totalRows: String(rows.length) },
  };
}

/** Refuses what was made from an older state of the record. */
export function changeRecord(
  rows: readonly StoredRecord[],
  { id, lock_version }: Fields,
  columns: Fields,
): Answer {
  const row = findRecord(rows, id);
  if (!row) return refusal('It was deleted meanwhile.');
  if (String(lock_version) !== String(row.lock_version)) {
    return refusal('Someone else changed it meanwhile.');
  }
  Object.assign(row, columns, { id: row.id, lock_version: String(Number(row.lock_version) + 1) });
  return {};
}

export function removeRecord(rows: StoredRecord[], id: unknown): Answer {
  const at = rows.findIndex(row => row.id === String(id));
  if (at < 0) return refusal('It was deleted meanwhile.');
  rows.splice(at, 1);
  return {};
}

/** "2026-12-23 09:30:00" */
export function now(): string {
  return new Date().toISOString().slice(0, 19).replace('T', ' ');
}

/** The server sends every column as text. */
export function asTexts(row: Record<string, unknown>): Record<string, string | null> {
  const texts = Object.entries(row).map(([name, value]) => [name, value === null ? null : String(value)]);
  return Object.fromEntries(texts);
}

/** "1,234.50" */
export function formattedMoney(amount: number): string {
  return amount.toLocaleString('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });
}
