import { isRecord } from '#/utils/isRecord';

/** The rows of an answer, bare or in a record. `rowsOfAnswer` is for those that have to tell of their success. */
export function normalizeSqlRows(answer: unknown): Record<string, unknown>[] {
  if (Array.isArray(answer)) return answer;
  return isRecord(answer) && Array.isArray(answer.rows) ? answer.rows : [];
}
