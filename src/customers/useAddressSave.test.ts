import { act, renderHook, waitFor } from '@testing-library/react-native';
import { httpClient } from '#/network/HttpClient';
import { createRandom } from '#standin/company/random';
import { callServerOf, playBadConnection } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import type { AddressDic } from './addressDic';
import { readAddresses } from './addressService';
import { useAddressSave } from './useAddressSave';

const company = withSampleCompany();
callServerOf(company);

async function addressesOf(clientId: string) {
  const listed = await readAddresses(clientId);
  if (!('addresses' in listed)) throw new Error(listed.info);
  return listed;
}

/** A form that is saved until it has worked; now and then something else is typed between two presses. */
async function save(seed: number, clientId: string, opened?: AddressDic): Promise<AddressDic> {
  const random = createRandom(seed);
  const { insist } = playBadConnection(random);
  const { lockVersion } = await addressesOf(clientId);
  const onSaved = jest.fn();
  const typed = (): AddressDic => ({
    ...opened,
    contact: `Contact ${seed}.${random.integer(1, 3)}`,
  });
  const { result, rerender } = renderHook(
    ({ address }: { address: AddressDic }) =>
      useAddressSave({ clientId, lockVersion, address, opened, isEdit: !!opened, onSaved, onFailed() {} }),
    { initialProps: { address: typed() } },
  );
  await insist(async attempt => {
    if (attempt > 0 && random.chance(0.5)) rerender({ address: typed() });
    act(() => result.current.pressSave());
    await waitFor(() => expect(!result.current.isSaving || onSaved.mock.calls.length > 0).toBe(true));
    return onSaved.mock.calls.length > 0;
  });
  return onSaved.mock.calls[0]?.[0];
}

test.each(Array.from({ length: 12 }, (_, seed) => seed + 1))(
  'an address is stored once, however bad the connection (%i)',
  async seed => {
    const before = (await addressesOf('1')).addresses;
    const added = await save(seed, '1');
    const isNew = ({ id }: AddressDic) => before.every(other => other.id !== id);
    const stored = (await addressesOf('1')).addresses.filter(isNew);
    expect(stored).toEqual([expect.objectContaining({ contact: added.contact })]);

    const changed = await save(seed + 100, '1', stored[0]);
    expect((await addressesOf('1')).addresses.filter(isNew)).toEqual([
      expect.objectContaining({ id: stored[0]?.id, contact: changed.contact }),
    ]);
  },
);

test('a gap in the server’s list is left out', async () => {
  const rs = { delivery_address: [null, { id: '1' }] };
  jest.spyOn(httpClient, 'get').mockResolvedValue({ status: 1, rs });
  expect((await addressesOf('1')).addresses).toEqual([{ id: '1' }]);
});
