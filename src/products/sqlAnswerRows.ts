import { isRecord } from '#/utils/isRecord';

type Row = Record<string, unknown>;

/**
 * The rows of a SQL answer. Colours and sizes are also read from hosts that wrap them in other ways than `normalizeSqlRows`
 * knows, some as their database gives them.
 */
export function sqlAnswerRows(answer: unknown): Row[] {
  if (Array.isArray(answer)) return answer;
  if (!isRecord(answer)) return [];
  const rows = listedRows(answer.rows);
  if (rows.length > 0) return rows;
  return [answer.data, answer.result, answer.rawData].find(Array.isArray) ?? [];
}

function listedRows(rows: unknown): Row[] {
  if (Array.isArray(rows)) return rows;
  if (!isRecord(rows)) return [];
  if (Array.isArray(rows._array)) return rows._array;
  const { length, item } = rows;
  if (typeof length !== 'number' || typeof item !== 'function') return [];
  return Array.from({ length }, (_, at) => item.call(rows, at)).filter(row => row != null);
}
