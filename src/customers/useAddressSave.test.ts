/*
 * Mounts the address-saving hook over a simulated server and judges it by the customer's list
 * afterwards, since a lost answer says nothing about what was stored. `openForm` reads the list
 * and gives the hook that snapshot with its lock version; `press` makes one attempt and reports
 * whether `onSaved` ran. `save` repeats such attempts over a seeded bad connection, while the
 * later tests lose or delay single requests by hand.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { createRandom } from '#standin/company/random';
import { callServerOf, playBadConnection } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import type { AddressDic } from './addressDic';
import { readAddresses } from './addressService';
import { useAddressSave } from './useAddressSave';

const company = withSampleCompany();
callServerOf(company);

/**
 * Throws when the list can't be read, so that a test stops with the server's reason instead of
 * comparing against a missing list.
 */
async function addressesOf(clientId: string) {
  const listed = await readAddresses(clientId);
  if (!('addresses' in listed)) throw new Error(listed.info);
  return listed;
}

/** A form over the list as it is now. */
async function openForm(clientId: string, typed: AddressDic, opened?: AddressDic) {
  // Read once per form: the hook tells a new address from a former one by this snapshot, so it
  // must stay as it was at opening.
  const { addresses: listed, lockVersion } = await addressesOf(clientId);
  const onSaved = jest.fn();
  // The list below is read again.
  const onFailed = jest.fn(() => readAddresses(clientId));
  const { result, rerender } = renderHook(
    ({ address }: { address: AddressDic }) =>
      useAddressSave({ clientId, listed, lockVersion, address, opened, isEdit: !!opened, onSaved, onFailed }),
    { initialProps: { address: typed } },
  );
  return {
    onSaved,
    onFailed,
    // A rerender keeps the hook's refs, so the text changes while the hook still remembers the
    // sends that got no answer.
    type: (address: AddressDic) => rerender({ address }),
    async press(): Promise<boolean> {
      act(() => result.current.pressSave());
      // Either sign ends the wait: a failed press shows by `isSaving` falling back, a successful
      // one by `onSaved` having run, whatever `isSaving` says then.
      await waitFor(() => expect(!result.current.isSaving || onSaved.mock.calls.length > 0).toBe(true));
      return onSaved.mock.calls.length > 0;
    },
  };
}

/** A form that is saved until it has worked; now and then something else is typed between two presses. */
async function save(seed: number, clientId: string, opened?: AddressDic): Promise<AddressDic> {
  // One generator feeds both the typed texts and the connection, so a failing seed can be run
  // again with the same course.
  const random = createRandom(seed);
  // Spreading `opened` keeps its id, which makes the save an edit. The few possible endings mean
  // that retyping sometimes gives the same text again.
  const typed = (): AddressDic => ({
    ...opened,
    contact: `Contact ${seed}.${random.integer(1, 3)}`,
  });
  const { press, type, onSaved } = await openForm(clientId, typed(), opened);
  await playBadConnection(random).insist(attempt => {
    if (attempt > 0 && random.chance(0.5)) type(typed());
    return press();
  });
  return onSaved.mock.calls[0]?.[0];
}

test.each(Array.from({ length: 12 }, (_, seed) => seed + 1))(
  'an address is stored once, however bad the connection (%i)',
  async seed => {
    const before = (await addressesOf('1')).addresses;
    const added = await save(seed, '1');
    // Compared by id, because two addresses may hold the same text.
    const isNew = ({ id }: AddressDic) => before.every(other => other.id !== id);
    const stored = (await addressesOf('1')).addresses.filter(isNew);
    expect(stored).toEqual([expect.objectContaining({ contact: added.contact })]);

    // Seed 3 adds "Contact 3.x" and then edits to "Contact 103.x", so the edit can't pass by
    // leaving the address as it was.
    const changed = await save(seed + 100, '1', stored[0]);
    expect((await addressesOf('1')).addresses.filter(isNew)).toEqual([
      expect.objectContaining({ id: stored[0]?.id, contact: changed.contact }),
    ]);
  },
);

test('a save that reaches the server only behind the next one is no second address', async () => {
  const { press, type } = await openForm('2', { contact: 'Late' });
  // Bound before the spy is set, so that the held request goes out for real instead of into the
  // mock.
  const post = httpClient.post.bind(httpClient);
  let arrive = () => Promise.resolve<unknown>(undefined);
  jest.spyOn(httpClient, 'post').mockImplementationOnce(async (...request) => {
    arrive = () => post(...request);
    return new Error('Network Error') as never;
  });
  expect(await press()).toBe(false);
  jest.spyOn(httpClient, 'post').mockImplementationOnce(async (...request) => {
    // By now the hook has looked at the list and found nothing new. The first request lands just
    // after that look and ahead of the second, so the hook must still notice it and correct that
    // address.
    await arrive();
    return post(...request) as never;
  });
  type({ contact: 'Late, and corrected' });
  expect(await press()).toBe(true);
  const contacts = (await addressesOf('2')).addresses.map(({ contact }) => String(contact));
  expect(contacts.filter(contact => contact.startsWith('Late'))).toEqual(['Late, and corrected']);
});

test('a new address that says the same as a former one leaves that alone', async () => {
  const before = (await addressesOf('2')).addresses;
  const copy: AddressDic = { ...before[1], id: undefined };
  const { press, type } = await openForm('2', copy);
  // The lost save leaves an unanswered copy that reads just like `before[1]`. On the next press
  // only the exclusion of ids listed at opening keeps the hook from turning that former address
  // into "Corrected".
  company.server.behave('/Ajax/saveClientDeliverAddress', { disconnect: 'before', times: 1 });
  expect(await press()).toBe(false);
  type({ ...copy, contact: 'Corrected' });
  expect(await press()).toBe(true);
  const after = (await addressesOf('2')).addresses;
  expect(after).toHaveLength(before.length + 1);
  expect(after).toEqual(expect.arrayContaining(before));
});

test('without a network the user is told, though the list below can’t be read either', async () => {
  const { press, onFailed } = await openForm('1', { contact: 'Offline' });
  const actions = ['/Ajax/saveClientDeliverAddress', '/Ajax/clientDeliveryAddrList'];
  // One failure each: the first action is the save, the second the list that `onFailed` reads.
  for (const action of actions) company.server.behave(action, { disconnect: 'before', times: 1 });
  expect(await press()).toBe(false);
  // The toast is looked at after the failed read has ended, so a message shown too early and taken
  // away by that read would be noticed.
  await onFailed.mock.results[0]?.value;
  expect(useAppStore.getState().ui.toast?.message).toBe(t('network_error_check_network'));
});

test('a gap in the server’s list is left out', async () => {
  const rs = { delivery_address: [null, { id: '1' }] };
  jest.spyOn(httpClient, 'get').mockResolvedValue({ status: 1, rs });
  expect((await addressesOf('1')).addresses).toEqual([{ id: '1' }]);
});
