/*
 * Sends SQL through the app bridge to the local database, fetching the bridge context anew on each
 * call, and offers the answer raw or as rows.
 */
import { getCurrentAppBridgeContext } from '#/bridge/AppBridgeContext';
import { executeSqlWithContext } from '#/bridge/appChannels';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { SqlRunner } from './currencies';

/** The phone's copy of the business database, for code outside screens. */
export const runLocalSql: SqlRunner = (sql, params, options) =>
  executeSqlWithContext({ sql, bindings: params ?? null }, options, getCurrentAppBridgeContext());

/**
 * Takes the runner's own arguments, so both stay in step.
 */
export async function readLocalRows(...request: Parameters<SqlRunner>): Promise<Record<string, unknown>[]> {
  return normalizeSqlRows(await runLocalSql(...request));
}
