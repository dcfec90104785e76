const DEFAULT_ROWS = 200;
const MOST_ROWS = 1000;

type SqlExecutor = (sql: string, params: unknown) => Promise<unknown>;

/** The one SELECT that a text holds; fails for everything else. */
export function normalizeReadOnlySql(sql: string): string {
  const statement = withoutLeadingComments(sql).trim().replace(/\s*;$/, '');
  if (statement === '') throw new Error('SQL 不能为空');
  if (statement.includes(';')) throw new Error('只允许执行单条 SQL 查询');
  if (!/^(explain\s+(query\s+plan\s+)?)?select\b/i.test(statement)) {
    throw new Error('DevTools SQL 仅允许 SELECT 或 EXPLAIN SELECT');
  }
  if (/\b(load_extension|writefile)\s*\(/i.test(withoutCommentsAndQuotes(statement))) {
    throw new Error('DevTools SQL 禁止调用文件或扩展函数');
  }
  return statement;
}

/** A console for developer tools: single SELECTs through an executor that the tool supplies. */
export function createReadOnlySqlDevtools(executor: SqlExecutor) {
  return {
    async querySql(sql: string, params?: unknown, options: { maxRows?: unknown } = {}): Promise<unknown> {
      const statement = normalizeReadOnlySql(sql);
      return limitRows(await executor(statement, params), rowLimit(options.maxRows));
    },
  };
}

/** No tool is installed in the app itself. */
export function installReadOnlySqlDevtools(_target?: unknown): void {}

function withoutLeadingComments(sql: string): string {
  let text = sql.trimStart();
  while (text.startsWith('--') || text.startsWith('/*')) {
    if (text.startsWith('--')) {
      const end = text.indexOf('\n');
      text = end < 0 ? '' : text.slice(end + 1);
    } else {
      const end = text.indexOf('*/', 2);
      if (end < 0) throw new Error('SQL 注释未闭合');
      text = text.slice(end + 2);
    }
    text = text.trimStart();
  }
  return text;
}

/** SQLite also calls a function whose name is quoted, even right after a keyword, or followed by a comment. */
function withoutCommentsAndQuotes(statement: string): string {
  const quotedOrComment =
    /'(?:[^']|'')*'|"((?:[^"]|"")*)"|`((?:[^`]|``)*)`|\[([^\]]*)\]|--[^\n]*|\/\*[\s\S]*?(?:\*\/|$)/g;
  return statement.replace(
    quotedOrComment,
    (_found, double, backtick, bracket) => ` ${double ?? backtick ?? bracket ?? ''}`,
  );
}

function rowLimit(maxRows: unknown): number {
  const wanted = maxRows === undefined ? Number.NaN : Number(maxRows);
  if (!Number.isFinite(wanted)) return DEFAULT_ROWS;
  return Math.min(MOST_ROWS, Math.max(1, Math.floor(wanted)));
}

function limitRows(result: unknown, limit: number): unknown {
  if (Array.isArray(result)) return result.slice(0, limit);
  const rows = (result as { rows?: unknown } | null)?.rows;
  if (!Array.isArray(rows) || rows.length <= limit) return result;
  return {
    ...(result as object),
    rows: rows.slice(0, limit),
    devtools: { truncated: true, returnedRows: limit, totalRows: rows.length },
  };
}
