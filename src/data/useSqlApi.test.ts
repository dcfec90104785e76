/*
 * Checks that paging through `useSqlApi` neither skips nor repeats rows while the list and the
 * database change, that a newer search beats an older one, and that a failed page can be read
 * again. Each test draws the hook with `openList`. Some replace the host's answer to `executeSql`
 * to control its timing, and `afterEach` puts back one that queries the sample database.
 */
import { act, renderHook } from '@testing-library/react-native';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { useSqlApi } from './useSqlApi';

const company = withSampleCompany();
beforeEach(() => {
  setTestConfig({});
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => {
  company.host.answer('AppDataRepository', 'executeSql', async sql => ({
    success: true,
    rows: await company.host.sql(sql),
  }));
  jest.restoreAllMocks();
});

interface Row {
  id: number;
}

function openList() {
  return renderHook(() =>
    useSqlApi<Row>({
      // Pages are cut by offset, so each read needs the same fixed order.
      buildSql: () => 'SELECT id FROM company WHERE comp_type = 1 ORDER BY id',
      rowProcessor: ({ rows }) => rows as never,
      pageSize: 50,
    }),
  ).result;
}

test('pages follow one another, also when rows have left the list in between', async () => {
  const list = openList();
  await act(() => list.current.search());
  expect(list.current.tableList).toHaveLength(50);
  // Of ids 1 to 50, two leave, so 48 are listed and the next read starts at offset 48, which is id
  // 51. Counting whole pages would start at 50 and skip 51 and 52.
  await company.host.sql('DELETE FROM company WHERE id IN (3, 4)');
  act(() => list.current.setTableList(rows => rows.filter(({ id }) => id !== 3 && id !== 4)));
  await act(() => list.current.currentChangehandle());
  const ids = list.current.tableList.map(({ id }) => id);
  expect(ids).toEqual(Array.from({ length: 100 }, (_, at) => at + 1).filter(id => id !== 3 && id !== 4));
  // From 98 rows, four full pages and one of 20 reach 318. The short page marks the end, and the
  // calls after it return without reading.
  for (let page = 0; page < 10; page += 1) await act(() => list.current.currentChangehandle());
  expect(list.current.getIsBottom).toBe(true);
  expect(new Set(list.current.tableList.map(({ id }) => id)).size).toBe(318);
});

test('a row that leaves while the next page is read takes no other one with it', async () => {
  const list = openList();
  await act(() => list.current.search());
  let hasLeft = false;
  company.host.answer('AppDataRepository', 'executeSql', async sql => {
    if (!hasLeft) {
      hasLeft = true;
      await company.host.sql('DELETE FROM company WHERE id = 5');
      list.current.setTableList(rows => rows.filter(({ id }) => id !== 5));
    }
    return { success: true, rows: await company.host.sql(sql) };
  });
  await act(() => list.current.currentChangehandle());
  // The page at offset 50 was read after the delete and began one row late. The hook reads again
  // at 49, so 49 kept rows and 50 new ones make 99.
  const kept = await company.host.sql('SELECT id FROM company WHERE comp_type = 1 ORDER BY id LIMIT 99');
  expect(list.current.tableList).toEqual(kept);
});

test('a newer search wins over a slow one, and a failing page can be asked again', async () => {
  const list = openList();
  const answers: ((answer: unknown) => void)[] = [];
  company.host.answer('AppDataRepository', 'executeSql', () => new Promise(resolve => answers.push(resolve)));
  act(() => void list.current.search());
  act(() => void list.current.search());
  // The newer search is answered first, with a full page: fewer than 50 rows would mark the end,
  // and the later calls would read nothing.
  await act(async () =>
    answers[1]?.({ success: true, rows: Array.from({ length: 50 }, (_, id) => ({ id })) }),
  );
  // Were this late answer of the older search taken, the list would shrink to one row.
  await act(async () => answers[0]?.({ success: true, rows: [{ id: 99 }] }));
  expect(list.current.tableList).toHaveLength(50);

  company.host.answer('AppDataRepository', 'executeSql', () => Promise.reject(new Error('busy')));
  await act(() => list.current.currentChangehandle());
  expect([list.current.netError, list.current.tableList.length]).toEqual([true, 50]);
  company.host.answer('AppDataRepository', 'executeSql', async () => ({
    success: true,
    rows: [{ id: 777 }],
  }));
  await act(() => list.current.currentChangehandle());
  expect(list.current.tableList).toHaveLength(51);
});

test('a page that is listed already, since new rows came in above, does not end the list', async () => {
  const list = openList();
  await act(() => list.current.search());
  const first = list.current.tableList.length;
  // With 50 rows listed, ids -1 to -50 sort above them. Offset 50 then brings the same 50 rows
  // again, so the hook must go on to offset 100 within one call.
  const added = Array.from({ length: first }, (_, at) => `(${-1 - at}, 1)`);
  await company.host.sql(`INSERT INTO company (id, comp_type) VALUES ${added.join(', ')}`);
  await act(() => list.current.currentChangehandle());
  expect(list.current.tableList).toHaveLength(first + 50);
  await company.host.sql('DELETE FROM company WHERE id < 0');
});
