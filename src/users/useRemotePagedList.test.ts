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

test('pages follow each other once, and every row is listed although others are deleted', async () => {
  const { fetchPage, remove } = serverWith(7);
  const { result } = renderHook(() => useRemotePagedList(fetchPage, [], 2));
  await waitFor(() => expect(result.current.items).toHaveLength(2));
  await act(async () => {
    // The second call comes while the first is on its way.
    await Promise.all([result.current.loadMore(), result.current.loadMore()]);
  });
  expect(fetchPage).toHaveBeenCalledTimes(2);

  const ids = () => result.current.items.map(({ id }) => id);
  remove(2);
  await act(async () => result.current.removeById('2'));
  expect(ids()).toEqual([1, 3, 4, 5]);
  expect(result.current.total).toBe(6);
  fetchPage.mockRejectedValueOnce('no');
  remove(3);
  await act(async () => result.current.removeById(3));
  expect(ids()).toEqual([1, 4, 5]);
  // This one while a page is on its way.
  await act(async () => {
    const page = result.current.loadMore();
    remove(1);
    result.current.removeById(1);
    await page;
  });
  await act(() => result.current.loadMore());
  expect(ids().sort()).toEqual([4, 5, 6, 7]);
  expect(result.current).toMatchObject({ total: 4, hasMore: false });
  act(() => result.current.updateById('4', row => ({ ...row, name: 'new' })));
  expect(result.current.items[0]).toEqual({ id: 4, name: 'new' });
});

test('a reload that is asked for while a page is on its way comes after it, with the latest filter', async () => {
  const answers: ((page: RemotePage<Row>) => void)[] = [];
  const fetchPage = jest.fn(
    (_request: RemotePageRequest, _filter: string) =>
      new Promise<RemotePage<Row>>(resolve => answers.push(resolve)),
  );
  const { result, rerender } = renderHook(
    ({ filter }: { filter: string }) =>
      useRemotePagedList(request => fetchPage(request, filter), [filter], 2),
    { initialProps: { filter: 'a' } },
  );
  const reloaded = jest.fn();
  act(() => void result.current.refresh().then(reloaded));
  rerender({ filter: 'b' });
  await act(async () => answers[0]?.({ list: [{ id: 1 }], total: 1, hasMore: false }));
  expect(fetchPage.mock.calls.map(([, filter]) => filter)).toEqual(['a', 'b']);
  expect(reloaded).not.toHaveBeenCalled();
  await act(async () => answers[1]?.({ list: [{ id: 9 }], total: 1, hasMore: false }));
  expect(result.current.items).toEqual([{ id: 9 }]);
  expect(reloaded).toHaveBeenCalled();
});

test('after a page that failed or was refused the same one is asked for again', async () => {
  const { fetchPage } = serverWith(5);
  fetchPage.mockRejectedValueOnce('no');
  const { result } = renderHook(() => useRemotePagedList(fetchPage, [], 2));
  await waitFor(() => expect(result.current.error).toEqual(new Error('load failed')));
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

test('a gap in the server’s list is left out', async () => {
  jest.spyOn(httpClient, 'post').mockResolvedValue({ status: 1, list: { list: [null, { id: 1 }] } });
  expect((await getRoleIndex({ nextPage: 1, listRows: 20 })).list).toEqual([{ id: 1 }]);
});
