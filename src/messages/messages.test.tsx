/*
 * Checks the message centre from its pure helpers up to the list hook. The helpers are called with
 * fixed dates, settings and rights, so the expected values can be worked out by hand. For the
 * hook, a test host collects each page request and leaves it open until the test answers it, which
 * lets answers arrive late or after the filters have changed.
 */
import { NavigationContainer } from '@react-navigation/native';
import { act, renderHook } from '@testing-library/react-native';
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { formatMessageTime } from './formatMessageTime';
import { messageIconName } from './MessageIcon';
import { emptyMessageFilters, type MessageFilters, type MessageRecord, messageQuery } from './messageSource';
import { availableMessageTypes } from './messageTypes';
import { useMessageList } from './useMessageList';

describe('the host’s query', () => {
  test('covers whole local days and names the types of this platform', () => {
    // The end's hour lies before the start's, yet the query runs from midnight of 31 January to
    // midnight of 1 February: hours are dropped and the end day counts in full.
    const dateRange = { startDate: new Date(2024, 0, 31, 15), endDate: new Date(2024, 0, 31, 9) };
    expect(messageQuery({ dateRange, type: 'sales', status: 'unread' }, 'android')).toEqual({
      read: false,
      types: ['new_sales'],
      startTime: new Date(2024, 0, 31).getTime(),
      endTime: new Date(2024, 1, 1).getTime(),
    });
    expect(messageQuery(emptyMessageFilters, 'android')).toEqual({});
    // A type that is not in the table must throw rather than ask for messages of all types.
    expect(() => messageQuery({ type: 'other', status: 'all' }, 'android')).toThrow('Unknown message type');
  });
});

describe('the offered types', () => {
  // One setting passes and two fail for role '3': sales lists it between blanks, storage lists
  // only '35', which merely contains the digit, and instock has the flag 'true' instead of 1.
  const notifications = {
    push_notify_sale_order: 1,
    sale_order_role_id: '35, 3 ,4',
    push_notify_storage: '1',
    storage_role_id: '35',
    push_notify_instock: 'true',
    instock_role_id: '3',
  };
  const offered = (permissions: Record<string, unknown>) =>
    availableMessageTypes(notifications, '3', permissions).map(({ id }) => id);

  // The third row shows the company's User switch overruling an administrator, the last one that
  // rights are worth nothing while the module is off.
  test.each([
    [{}, ['sales']],
    [{ is_open_factory_chain_module: '1', is_admin: 1 }, ['sales', 'supplierApply']],
    [{ is_open_factory_chain_module: 1, is_admin: 1, is_open_node: { User: '0', Role: '1' } }, ['sales']],
    [
      { is_open_factory_chain_module: true, purview: { ProductionOrder: ['index'] } },
      ['sales', 'factoryArrival', 'factoryDelivery'],
    ],
    [{ is_open_factory_chain_module: 0, purview: { User: 'all', ProductionOrder: 'all' } }, ['sales']],
  ])('with the rights %j', (permissions, types) => {
    expect(offered(permissions)).toEqual(types);
  });
});

// Seen from 3 May 18:00, a message exactly 24 hours old still shows its time; one minute older it
// shows month and day, and one of the year before shows the year as well.
test.each([
  [new Date(2024, 4, 3, 9, 5), '09:05'],
  [new Date(2024, 4, 2, 18, 0), '18:00'],
  [new Date(2024, 4, 2, 17, 59), '05-02'],
  [new Date(2023, 11, 31, 23, 59), '2023-12-31'],
])('a message of %s shows %s', (time, text) => {
  expect(formatMessageTime(time.getTime(), new Date(2024, 4, 3, 18, 0))).toBe(text);
});

test('both platforms’ names of a type have its icon', () => {
  // '18' and 'update_sales' are the iOS and the Android name within the same type, edit; a name
  // that no type has gets the general icon.
  expect(['18', 'update_sales', '33', 'unheard_of'].map(messageIconName)).toEqual([
    'edit',
    'edit',
    'user',
    'notification',
  ]);
});

describe('the message list', () => {
  let host: Host;
  /** What the host has been asked for and not answered yet. */
  let asked: { payload: Record<string, unknown>; answer: (page: unknown) => Promise<void> }[];

  beforeEach(() => {
    asked = [];
    host = installTestHost();
    // Opening a message succeeds at once, while each page request stays pending in asked. Answers
    // resolve inside act, so the hook's state is settled before the next expectation.
    host.answer('AppDataRepository', 'messageCenter', (op, payload) =>
      op === 'open'
        ? Promise.resolve(true)
        : new Promise(resolve => {
            asked.push({ payload, answer: page => act(async () => resolve(page)) });
          }),
    );
  });

  // The timestamp is the same for all records, so only the id can tell where a page ended.
  const record = (id: string, read = false): MessageRecord => ({
    id,
    type: 'new_sales',
    title: id,
    content: '',
    timestamp: 1,
    read,
  });
  const page = (...records: MessageRecord[]) => ({ records, hasMore: true, unreadCount: 5 });
  // The filters travel as a prop, so that rerender can hand the hook another object.
  const open = (filters: MessageFilters) =>
    renderHook(({ shown }: { shown: MessageFilters }) => useMessageList(shown), {
      initialProps: { shown: filters },
      wrapper: NavigationContainer,
    });
  const ids = (list: ReturnType<typeof useMessageList>) => list.records.map(({ id }) => id);

  test('pages follow the last record, without doubles and gaps', async () => {
    const { result } = open({ status: 'all' });
    // The null among the records must not reach the list, nor become the cursor for the next page.
    await asked[0]?.answer(page(record('a'), record('b'), null as never));
    act(() => void result.current.loadMore());
    // The second call finds the first still loading and does nothing, hence two requests in all.
    act(() => void result.current.loadMore());
    expect(asked).toHaveLength(2);
    expect(asked[1]?.payload).toEqual({ beforeTime: 1, beforeId: 'b', limit: 30 });
    // The second page repeats b, which is kept once.
    await asked[1]?.answer(page(record('b'), record('c')));
    expect(ids(result.current)).toEqual(['a', 'b', 'c']);
  });

  test('an opened message counts as read, whatever is still on its way', async () => {
    const { result } = open({ status: 'all' });
    await asked[0]?.answer(page(record('a'), record('b')));
    act(() => void result.current.refresh());
    await act(() => result.current.openRecord('a'));
    // This answer was asked for before the message was opened and still has a as unread. Taken
    // over, it would undo the mark and drop b; the count stays at 5 - 1 = 4.
    await asked[1]?.answer(page(record('a')));
    expect(result.current).toMatchObject({ unreadCount: 4, loading: false });
    expect(result.current.records.map(({ read }) => read)).toEqual([true, false]);
  });

  test('other filters drop what was asked for the former ones', async () => {
    const { result, rerender } = open({ status: 'all' });
    rerender({ shown: { status: 'unread' } });
    // The former filters' answer changes nothing, and loading stays true because the request for
    // the new ones is still open.
    await asked[0]?.answer(page(record('old')));
    expect(result.current).toMatchObject({ records: [], loading: true });
    await asked[1]?.answer(page(record('new')));
    expect(ids(result.current)).toEqual(['new']);
    // Under the unread filter an opened message leaves the list instead of being marked.
    await act(() => result.current.openRecord('new'));
    expect(ids(result.current)).toEqual([]);
  });
});
