import type { SqlValue } from 'sql.js';

export type SqlParams = Record<string, unknown>;

/** The app names a parameter without its colon. */
export function sqlParams(params: SqlParams): Record<string, SqlValue> {
  return Object.fromEntries(
    Object.entries(params).map(([name, value]) => [`:${name}`, (value ?? null) as SqlValue]),
  );
}
