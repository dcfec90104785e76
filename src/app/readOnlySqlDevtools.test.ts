/*
 * Pins down which texts the SQL console runs, which it refuses and with what message, and how it
 * shortens long results. The first two tables call the normalizer alone; the last goes through
 * querySql with an executor that returns fixed rows.
 */
import { createReadOnlySqlDevtools, normalizeReadOnlySql } from './readOnlySqlDevtools';

// A forbidden name within single quotes is a value and no call, so it passes.
test.each([
  ['-- today\nselect 1;', 'select 1'],
  ['/* a */ -- b\n SELECT * FROM product ', 'SELECT * FROM product'],
  ['eXplain  query\n plan SELECT 1', 'eXplain  query\n plan SELECT 1'],
  ["select 'load_extension(1)'", "select 'load_extension(1)'"],
])('%j runs as %j', (given, statement) => {
  expect(normalizeReadOnlySql(given)).toBe(statement);
});

// A semicolon counts even inside a string. In the last case the apostrophe within double quotes
// must not open a string, or it would hide the call after it.
test.each([
  ['/* open', 'SQL 注释未闭合'],
  ['-- only a remark', 'SQL 不能为空'],
  [' ; ', 'SQL 不能为空'],
  ['select 1; select 2', '只允许执行单条 SQL 查询'],
  ["select ';'", '只允许执行单条 SQL 查询'],
  ['update product set id = 1', 'DevTools SQL 仅允许 SELECT 或 EXPLAIN SELECT'],
  ['selector', 'DevTools SQL 仅允许 SELECT 或 EXPLAIN SELECT'],
  ['select Load_Extension ("x")', 'DevTools SQL 禁止调用文件或扩展函数'],
  ['select "load_extension"(1)', 'DevTools SQL 禁止调用文件或扩展函数'],
  ['select"load_extension"(1)', 'DevTools SQL 禁止调用文件或扩展函数'],
  ['select [writefile]/* */(1)', 'DevTools SQL 禁止调用文件或扩展函数'],
  [`select "it's", writefile('x')`, 'DevTools SQL 禁止调用文件或扩展函数'],
])('%j is refused with %s', (given, message) => {
  expect(() => normalizeReadOnlySql(given)).toThrow(message);
});

// Null becomes 0 and is raised to 1, while undefined and text that is no number fall back to 200.
test.each([
  [undefined, 200],
  [0, 1],
  [null, 1],
  [2.9, 2],
  [5000, 1000],
  ['many', 200],
])('with maxRows %j a console shows %i rows and tells how many there are', async (maxRows, shown) => {
  // More than the upper limit of 1000, so that each case is cut.
  const rows = Array.from({ length: 1200 }, (_, id) => ({ id }));
  const console = createReadOnlySqlDevtools(async () => ({ success: true, rows }));
  expect(await console.querySql('select id from product', undefined, { maxRows })).toEqual({
    success: true,
    rows: rows.slice(0, shown),
    devtools: { truncated: true, returnedRows: shown, totalRows: 1200 },
  });
});
