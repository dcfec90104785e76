import type { NativeListRow } from './nativeListRows';

/** What the view was last sent. */
export interface NativeListTransactionState {
  /** The texts of the rows, by key. */
  rows: ReadonlyMap<string, string>;
  rowValues: ReadonlyMap<string, NativeListRow>;
  order: readonly string[];
  settings: string;
}

/** Changes a view's rows; the view keeps what it doesn't name. */
export interface NativeListTransaction {
  /** The view begins with an empty list. */
  reset: boolean;
  upserts: NativeListRow[];
  removed: string[];
  order?: readonly string[];
  settings?: unknown;
}

/** Only what differs from the previous state; no transaction when nothing does. */
export function createNativeListTransaction(
  rows: readonly NativeListRow[],
  settings: string,
  previousState: NativeListTransactionState | null,
): { state: NativeListTransactionState; transaction: string | null } {
  const texts = new Map<string, string>();
  const rowValues = new Map<string, NativeListRow>();
  for (const row of rows) {
    const sent = previousState?.rowValues.get(row.key) === row && previousState.rows.get(row.key);
    texts.set(row.key, sent || JSON.stringify(row));
    rowValues.set(row.key, row);
  }
  const order = rows.map(row => row.key);
  const state = { rows: texts, rowValues, order, settings };

  const upserts = rows.filter(row => previousState?.rows.get(row.key) !== texts.get(row.key));
  const removed = previousState?.order.filter(key => !texts.has(key)) ?? [];
  const hasNewOrder =
    !previousState ||
    order.length !== previousState.order.length ||
    order.some((key, at) => key !== previousState.order[at]);
  const hasNewSettings = previousState?.settings !== settings;
  if (upserts.length === 0 && removed.length === 0 && !hasNewOrder && !hasNewSettings) {
    return { state, transaction: null };
  }
  const transaction: NativeListTransaction = {
    reset: !previousState,
    upserts,
    removed,
    ...(hasNewOrder && { order }),
    ...(hasNewSettings && { settings: JSON.parse(settings) }),
  };
  return { state, transaction: JSON.stringify(transaction) };
}
