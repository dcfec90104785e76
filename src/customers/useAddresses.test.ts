/*
 * Changes and removes addresses through the hook while the answers to its writes are lost or
 * empty. Each test starts from two rows on the server, waits for the hook's first load and only
 * then replaces `post`, so the list and lock version it begins with are real. The outcome is read
 * in up to three places: the hook's list, the phone's own table and the toast in the store.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { callServerOf } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import { useAddresses } from './useAddresses';

const company = withSampleCompany();
callServerOf(company);

const CUSTOMER = '1';
const lost = new Error('Network Error');
const toast = () => useAppStore.getState().ui.toast?.message;

/**
 * Asks the phone's database through the host, not the server, so it shows whether a change got as
 * far as the copy.
 */
async function addressesOnPhone(): Promise<Record<string, unknown>[]> {
  const answer = await company.host.modules.AppDataRepository?.executeSql?.(
    'SELECT id, is_default FROM client_delivery_address WHERE client_id = :client_id ORDER BY id',
    { client_id: CUSTOMER },
  );
  return (answer as { rows: Record<string, unknown>[] }).rows;
}

async function openList() {
  const { result } = renderHook(() => useAddresses(CUSTOMER));
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  return result;
}

// The tests change these rows, so they are built anew each time. The toast lives in a shared store
// and would otherwise carry over into the next test.
beforeEach(() => {
  company.server.run('DELETE FROM client_delivery_address WHERE client_id = :id', { id: CUSTOMER });
  for (const [contact, is_default] of Object.entries({ Ada: 1, Bea: 0 })) {
    company.server.run(
      'INSERT INTO client_delivery_address (client_id, contact, is_default) VALUES (:id, :contact, :is_default)',
      { id: CUSTOMER, contact, is_default },
    );
  }
  useAppStore.getState().actions.hideToast();
});

test('a change whose answer was lost counts, and reaches the phone’s copy, which orders read', async () => {
  const list = await openList();
  const [ada, bea] = list.current.addresses;
  // The real `post` is kept so that the write reaches the server and its answer alone is lost.
  const post = httpClient.post.bind(httpClient);
  jest.spyOn(httpClient, 'post').mockImplementation(async (...request) => {
    await post(...request);
    return lost as never;
  });

  await act(() => list.current.setDefault(bea as never));
  // The copy may reach the phone later than `setDefault` ends, hence the polling.
  await waitFor(async () =>
    expect(await addressesOnPhone()).toEqual([
      { id: Number(ada?.id), is_default: 0 },
      { id: Number(bea?.id), is_default: 1 },
    ]),
  );
  // This write follows one whose answer was lost, so it depends on the lock version that the hook
  // has read again since.
  await act(() => list.current.remove(ada as never));
  expect(list.current.addresses.map(({ contact }) => contact)).toEqual(['Bea']);
  await waitFor(async () => expect(await addressesOnPhone()).toHaveLength(1));
  expect(toast()).toBeUndefined();
});

// Neither answer counts as accepted, and with `post` replaced nothing reaches the server in either
// case.
test.each([
  ['never reached the server', lost],
  ['got an empty answer', ''],
])('a change that %s is told of, after a look at the list', async (_, answer) => {
  const list = await openList();
  const [ada, bea] = list.current.addresses;
  jest.spyOn(httpClient, 'post').mockResolvedValue(answer as never);
  const get = httpClient.get.bind(httpClient);
  // Holds the toast at the end of each reading of the list. "Loading" there proves that the
  // failure is told after the look, not before it.
  const shownMeanwhile: unknown[] = [];
  jest.spyOn(httpClient, 'get').mockImplementation(async (...request) => {
    const listed = await get(...request);
    shownMeanwhile.push(toast());
    return listed as never;
  });
  await act(() => list.current.setDefault(bea as never));
  expect(toast()).toBe(t('set_failed'));
  await act(() => list.current.remove(ada as never));
  expect(toast()).toBe(t('Failed to delete'));
  expect(shownMeanwhile).toEqual([t('Loading'), t('Loading')]);
  expect(list.current.addresses).toHaveLength(2);
});
