import { act, renderHook, waitFor } from '@testing-library/react-native';
import { httpClient } from '#/network/HttpClient';
import { useRemotePagedList } from './useRemotePagedList';
import { getRoleIndex, type RemotePage, type RemotePageRequest } from './userServices';

interface Row {
  id: number;
  name?: string;
}

/** What a server holds, page by page. */
function serverWith(count: number) {
  let rows: Row[] = Array.from({ length: count }, (_, at) => ({ id: at + 1 }));
  const pageOf = ({ nextPage, listRows }: RemotePageRequest): RemotePage<Row> => ({
    list: rows.slice((nextPage - 1) * listRows, nextPage * listRows),
    total: rows.length,
    hasMore: nextPage * listRows < rows.length,
  });
  return {
    pageOf,
    fetchPage: jest.fn(async (request: RemotePageRequest) => pageOf(request)),
    remove(id: number) {
      rows = rows.filter(row => row.id !== id);
    },
  };
}

test('the count follows a deletion at once, and every other row is listed', async () => {
  const { fetchPage, remove } = serverWith(7);
  const { result } = renderHook(() => useRemotePagedList(fetchPage, [], 2));
  await waitFor(() => expect(result.current.items).toHaveLength(2));
  await act(() => result.current.loadMore());
  const ids = () => result.current.items.map(({ id }) => id);
  const { removeById } = result.current;
  remove(2);
  remove(3);
  act(() => {
    removeById('2');
    removeById(3);
    removeById(3);
  });
  expect(ids()).toEqual([1, 4]);
  expect(result.current).toMatchObject({ total: 5, hasMore: true });

  act(() => result.current.updateById('4', row => ({ ...row, name: 'new' })));
  expect(result.current.items[1]).toEqual({ id: 4, name: 'new' });
  while (result.current.hasMore) await act(() => result.current.loadMore());
  expect(ids()).toEqual([1, 4, 5, 6, 7]);
  expect(result.current.total).toBe(5);
});

test('another filter empties the list; a late answer to the former one doesn’t count', async () => {
  const answers: Record<string, (page: RemotePage<Row>) => void> = {};
  const { result, rerender } = renderHook(
    ({ filter }: { filter: string }) =>
      useRemotePagedList<Row>(() => new Promise(resolve => (answers[filter] = resolve)), [filter]),
    { initialProps: { filter: 'a' } },
  );
  await act(async () => answers.a?.({ list: [{ id: 1 }], total: 1, hasMore: false }));
  act(() => void result.current.refresh());
  expect(result.current).toMatchObject({
    items: [],
    loading: true,
    loadingMore: false,
    hasInitialized: true,
  });
  rerender({ filter: 'b' });
  await act(async () => answers.b?.({ list: [{ id: 9 }], total: 1, hasMore: false }));
  await act(async () => answers.a?.({ list: [{ id: 1 }], total: 1, hasMore: false }));
  expect(result.current).toMatchObject({ items: [{ id: 9 }], loading: false });
});

test('after a page that failed or was refused the same one is asked for again', async () => {
  const { fetchPage } = serverWith(5);
  fetchPage.mockRejectedValueOnce(new Error('no'));
  const { result } = renderHook(() => useRemotePagedList(fetchPage, [], 2));
  await waitFor(() => expect(result.current.error).toEqual(new Error('no')));
  expect(result.current).toMatchObject({ items: [], hasInitialized: true, hasMore: true });
  await act(() => result.current.loadMore());
  fetchPage.mockResolvedValueOnce({ list: [], total: 0, hasMore: false, isMissing: true });
  await act(() => result.current.loadMore());
  expect(result.current).toMatchObject({ total: 5, hasMore: true, error: new Error('load failed') });
  await act(() => result.current.loadMore());
  expect(fetchPage.mock.calls.map(([{ nextPage }]) => nextPage)).toEqual([1, 1, 2, 2]);
  expect(result.current).toMatchObject({
    items: [{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }],
    error: undefined,
  });
});

test('the list ends, also where the server doesn’t tell which page it hands over', async () => {
  const list = { list: [{ id: 1 }] };
  jest.spyOn(httpClient, 'post').mockResolvedValue({ status: 1, list, pageInfo: { totalPages: 3 } });
  const hasMore = async (nextPage: number) => (await getRoleIndex({ nextPage, listRows: 1 })).hasMore;
  expect([await hasMore(1), await hasMore(2), await hasMore(3)]).toEqual([true, true, false]);
});

test('a network’s login page is no empty list', async () => {
  jest.spyOn(httpClient, 'post').mockResolvedValue('<html>');
  const { result } = renderHook(() => useRemotePagedList(getRoleIndex));
  await waitFor(() => expect(result.current.error).toBeDefined());
});

test('a gap in the server’s list is left out', async () => {
  jest.spyOn(httpClient, 'post').mockResolvedValue({ status: 1, list: { list: [null, { id: 1 }] } });
  expect((await getRoleIndex({ nextPage: 1, listRows: 20 })).list).toEqual([{ id: 1 }]);
});
