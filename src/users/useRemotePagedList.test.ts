import { act, renderHook, waitFor } from '@testing-library/react-native';
import { useRemotePagedList } from './useRemotePagedList';
import type { RemotePageRequest } from './userServices';

const rows = Array.from({ length: 5 }, (_, at) => ({ id: at + 1 }));
const pageOf = ({ nextPage, listRows }: RemotePageRequest) => ({
  list: rows.slice((nextPage - 1) * listRows, nextPage * listRows),
  total: rows.length,
  hasMore: nextPage * listRows < rows.length,
});

test('pages follow each other once, and rows can be changed and removed', async () => {
  const fetchPage = jest.fn(async (request: RemotePageRequest) => pageOf(request));
  const { result } = renderHook(() => useRemotePagedList(fetchPage, [], 2));
  await waitFor(() => expect(result.current.items).toHaveLength(2));
  await act(async () => {
    // The second call comes while the first is on its way.
    await Promise.all([result.current.loadMore(), result.current.loadMore()]);
  });
  await act(() => result.current.loadMore());
  await act(() => result.current.loadMore());
  expect(result.current.items).toEqual(rows);
  expect(fetchPage).toHaveBeenCalledTimes(3);

  act(() => result.current.removeById('2'));
  act(() => result.current.updateById('3', row => ({ ...row, name: 'new' })));
  expect(result.current.items).toEqual([{ id: 1 }, { id: 3, name: 'new' }, { id: 4 }, { id: 5 }]);
  expect(result.current.total).toBe(4);
});

test('a change while a page is on its way loads once more; a failure can be tried again', async () => {
  const answers: ((page: ReturnType<typeof pageOf>) => void)[] = [];
  const fetchPage = jest.fn(
    (_request: RemotePageRequest, _filter: string) =>
      new Promise<ReturnType<typeof pageOf>>(resolve => answers.push(resolve)),
  );
  const { result, rerender } = renderHook(
    ({ filter }: { filter: string }) =>
      useRemotePagedList(request => fetchPage(request, filter), [filter], 2),
    { initialProps: { filter: 'a' } },
  );
  rerender({ filter: 'b' });
  await act(async () => answers[0]?.(pageOf({ nextPage: 1, listRows: 2 })));
  expect(fetchPage.mock.calls.map(([, filter]) => filter)).toEqual(['a', 'b']);
  await act(async () => answers[1]?.({ list: [{ id: 9 }], total: 1, hasMore: false }));
  expect(result.current.items).toEqual([{ id: 9 }]);

  fetchPage.mockRejectedValueOnce('no');
  await act(() => result.current.refresh());
  expect(result.current).toMatchObject({ items: [], hasInitialized: true, error: new Error('load failed') });
  act(() => void result.current.loadMore());
  expect(fetchPage).toHaveBeenLastCalledWith({ nextPage: 1, listRows: 2 }, 'b');
});
