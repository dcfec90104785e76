import { isRecord } from '#/utils/isRecord';

/** The bridge's executor answers with the rows, or with a record that holds them. */
export function normalizeSqlRows(answer: unknown): Record<string, unknown>[] {
  if (Array.isArray(answer)) return answer;
  return isRecord(answer) && Array.isArray(answer.rows) ? answer.rows : [];
}
