/*
 * Runs the colour and size queries on a real SQLite database from sql.js, so that the SQL itself
 * is tested along with the reading of its rows. Each test starts from a fresh database with the
 * same few rows, and the expected names and ids depend on them. The runner is a mock around that
 * database, which also lets a test prove that no query was sent. The last cases answer by hand
 * instead, to cover the shapes in which a host may return rows.
 */
import type { Database } from 'sql.js';
import type { SqlRunner } from '#/order/lines/currencies';
import { openDatabase, queryDatabase } from '#standin/database/openDatabase';
import { schemaSql } from '#standin/database/schema';
import {
  findColorSizeNameConflict,
  queryColorSizeGroups,
  queryColorSizeOptions,
  queryManyColorSizeOptions,
  queryProductBoundColorSizeIds,
} from './colorSizeQueries';

let database: Database;
/**
 * Reads `database` at the time of the call, so it follows the new one that `beforeEach` opens. The
 * queries pass null when nothing is bound.
 */
const run = jest.fn<ReturnType<SqlRunner>, Parameters<SqlRunner>>(async (sql, params) => ({
  success: true,
  rows: queryDatabase(database, sql, params ?? {}),
}));

beforeEach(async () => {
  run.mockClear();
  database = await openDatabase();
  database.run(schemaSql);
  // The rows are chosen for their edge cases: colours 6 and 7 share a name but for its case, and 7
  // is deleted; the group Red occurs with spaces and in lower case; product 1 is tied to colour 7
  // twice.
  database.run(`
    INSERT INTO color (id, color_name, color_no, group_name, to_hide) VALUES
      (1, '红色', 'R', 'Red', 1), (2, 'Blue', '', '', 1), (3, '黑', '', ' Red ', 1), (4, '10号', '', NULL, 1),
      (5, 'apple', '', 'red', 1), (6, 'Hot', '', '冷色', 1), (7, 'HOT', '', 'Old', 2);
    INSERT INTO size (id, size_name, sort, lock_version, is_default, group_name, to_hide) VALUES
      (1, 'M', 10, 3, '1', 'EU', 1), (2, 'S', 9, NULL, NULL, 'EU', 1), (3, 'XS', 1, 1, '2', '', 2);
    INSERT INTO product_color (product_id, color_id) VALUES (1, 5), (1, 7), (1, 7), (2, 1)`);
});

const names = ({ items }: { items: { name: string }[] }) => items.map(({ name }) => name);

test('colours stand under their letters, Chinese names after Latin ones, the rest last', async () => {
  const list = await queryColorSizeOptions(run, { kind: 'color' });
  // Both Chinese names belong to H and follow 'Hot' there. '10号' begins with a digit and so goes
  // to the end.
  expect(names(list)).toEqual(['apple', 'Blue', 'Hot', '红色', '黑', '10号']);
  expect(list.indexTitles).toEqual(['A', 'B', 'H', '#']);
  // H covers rows 2 to 4, so '#' begins at 5.
  expect(list.indexRows.map(({ row }) => row)).toEqual([0, 1, 2, 5]);
  expect(list.items[3]).toEqual({
    id: '1',
    name: '红色',
    code: 'R',
    groupName: 'Red',
    toHide: '1',
    selected: false,
    canUnselect: true,
    productBound: false,
  });
});

test('sizes stand in their own order, with what changes to them need', async () => {
  const { items, indexTitles } = await queryColorSizeOptions(run, {
    kind: 'size',
    selectedIds: ['2'],
    lockedIds: ['2'],
  });
  expect(indexTitles).toEqual([]);
  // 9 comes before 10 because the order is numeric; as texts they would stand the other way round.
  // XS has the lowest `sort` but is deleted, so it is missing.
  expect(items).toMatchObject([
    { name: 'S', sort: '9', selected: true, canUnselect: false },
    { name: 'M', sort: '10', lockVersion: '3', isDefault: '1', selected: false, canUnselect: true },
  ]);
  // A NULL column leaves no member behind, which `toMatchObject` alone wouldn't show.
  expect(items[0]).not.toHaveProperty('lockVersion');
});

test('the list narrows to what is asked for', async () => {
  const ask = async (query: Partial<Parameters<typeof queryColorSizeOptions>[1]>) =>
    names(await queryColorSizeOptions(run, { kind: 'color', ...query }));
  // The search ignores outer spaces and letter case.
  expect(await ask({ searchText: ' O ' })).toEqual(['Hot']);
  // A percent sign is looked for as such; as a wildcard it would find every colour.
  expect(await ask({ searchText: '%' })).toEqual([]);
  // ' Red ' matches once trimmed, but 'red' of apple doesn't: groups are compared with their case.
  expect(await ask({ groupName: 'Red' })).toEqual(['红色', '黑']);
  expect(await ask({ groupName: t('unclassified') })).toEqual(['Blue']);
  expect(await ask({ filterIds: ['1', '2', '3', '4'] })).toEqual(['apple', 'Hot']);
  expect(await ask({ includeInvalid: true, searchText: 'hot' })).toEqual(['Hot', 'HOT']);
  // Without `boundIds` no deleted option gets in, although `includeInvalid` is set.
  expect(await ask({ includeInvalid: true, includeInvalidBoundOnly: true, searchText: 'hot' })).toEqual([
    'Hot',
  ]);
  const bound = { includeInvalid: true, includeInvalidBoundOnly: true, boundIds: ['7'] };
  expect(await ask({ ...bound, searchText: 'hot' })).toEqual(['Hot', 'HOT']);
});

test('groups are listed once, in the order of their letters', async () => {
  const groups = await queryColorSizeGroups(run, 'color', 'Red');
  // 'Red' and 'red' are merged by the query, ' Red ' by the trimming afterwards. 冷色 is sorted by
  // its letter L, ahead of Old.
  expect(groups).toEqual([
    { name: '冷色', selected: false },
    { name: 'Old', selected: false },
    { name: 'Red', selected: true },
  ]);
  // Old is named by a deleted colour alone, so it goes when only bound ones of those count.
  const valid = await queryColorSizeGroups(run, 'color', '', { includeInvalidBoundOnly: true });
  expect(valid.map(({ name }) => name)).toEqual(['冷色', 'Red']);
});

test('a name is taken in whatever case; a deleted option comes first, to be restored', async () => {
  expect(await findColorSizeNameConflict(run, 'color', ' hot ')).toMatchObject({ id: '7', toHide: '2' });
  expect(await findColorSizeNameConflict(run, 'size', 'm')).toMatchObject({ id: '1', sort: '10' });
  expect(await findColorSizeNameConflict(run, 'color', 'Green')).toBeNull();
  // Forgets the calls made above, so that the last line speaks only of the blank inputs.
  run.mockClear();
  expect(await findColorSizeNameConflict(run, 'color', '  ')).toBeNull();
  expect(await queryProductBoundColorSizeIds(run, ' ', 'color')).toEqual([]);
  expect(await queryManyColorSizeOptions(run, 'color', [' '])).toEqual([]);
  expect(run).not.toHaveBeenCalled();
});

test('a product’s options are found, deleted ones too', async () => {
  const ids = await queryProductBoundColorSizeIds(run, '1', 'color');
  expect(ids).toEqual(['5', '7']);
  const options = await queryManyColorSizeOptions(run, 'color', ids, ['7']);
  expect(options).toMatchObject([
    { name: 'apple', selected: true, canUnselect: true },
    { name: 'HOT', toHide: '2', selected: true, canUnselect: false },
  ]);
});

test.each([
  ['a list', (rows: unknown[]) => rows],
  [
    'rows of a list kind',
    (rows: unknown[]) => ({ rows: { length: rows.length, item: (at: number) => rows[at] } }),
  ],
  ['an inner list', (rows: unknown[]) => ({ rows: { _array: rows } })],
  ['data', (rows: unknown[]) => ({ data: rows })],
])('the host may answer with %s', async (_kind, answer) => {
  const ids = await queryProductBoundColorSizeIds(async () => answer([{ id: 5 }, { id: '' }]), '1', 'color');
  expect(ids).toEqual(['5']);
});
