import { executeSql } from '#/bridge/nativeHelpers';
import { isRecord } from '#/utils/isRecord';

export type SqlRow = Record<string, unknown>;

/** Runs a finished statement on the host's database and hands the answer, null among them, to the processor. */
export async function executeSqlWithProcessor<Result>(
  sql: string,
  processor: (answer: unknown) => Result | Promise<Result>,
  params?: Record<string, unknown>,
): Promise<Result> {
  try {
    return await processor(await executeSql(sql, params));
  } catch (error) {
    console.error('[executeSqlWithProcessor] 处理失败:', error);
    throw error;
  }
}

/** The rows of an answer that tells of its success; none for any other. `normalizeSqlRows` doesn't ask for that. */
export function rowsOfAnswer(answer: unknown): SqlRow[] {
  return isRecord(answer) && answer.success && Array.isArray(answer.rows) ? answer.rows : [];
}
