import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import { withSampleCompany } from '#standin/jest/host';
import { useOrderTags } from './useOrderTags';

/**
 * With this setting the company doesn't keep pieces by colour and size, so only readsAllProducts
 * lets tags be read.
 */
const company = withSampleCompany({ sale: { storage_format: '2' } });

beforeEach(() => jest.spyOn(console, 'debug').mockImplementation());
afterEach(() => jest.restoreAllMocks());

function openScreen(rules: Partial<Parameters<typeof useOrderTags>[0]>) {
  company.host.rfid.connect();
  const onResolved = jest.fn();
  const { result, rerender } = renderHook(
    (changed: Partial<typeof rules>) =>
      useOrderTags({
        mode: 'create',
        tags: { setCovered() {} },
        onResolved,
        onBatchError() {},
        ...rules,
        ...changed,
      }),
    { wrapper: AppFixedConfigProvider, initialProps: {} },
  );
  // A function, because each render yields a new result and a stored one would go stale.
  return { tags: () => result.current, onResolved, rerender };
}

test('an order type may read tags of all goods, and decides what each stands for', async () => {
  const { tags, onResolved } = openScreen({
    readsAllProducts: true,
    powerProfile: 'instock',
    dedupeWindowMs: 0,
    // One tag stands for two pieces here. The second reading queues the same two codes again, and
    // the session drops them.
    takeTag: (epc, seen) => ['1', '2'].forEach(piece => void seen.enqueue(`${epc}-${piece}`)),
    resolveBatch: async epcs =>
      epcs.map(epc => ({ epc, orderIds: {}, skuIds: { product_id: '', color_id: '', size_id: '' } })),
  });
  await waitFor(() => expect(tags().shown.isReaderShown).toBe(true));
  await act(() => tags().reader.start());
  // The host keeps nothing back.
  for (const _ of [1, 2]) expect(company.host.rfid.read('E1')).toEqual([true]);
  // Saving pauses the reader and flushes the queue, so both pieces arrive now, in one batch.
  const ended = await act(() => tags().screen.beforeSave());
  expect(onResolved.mock.calls.map(([read]) => read.map(({ epc }: { epc: string }) => epc))).toEqual([
    ['E1-1', 'E1-2'],
  ]);
  // Only a save that succeeded stops the reader; after a failed one it would resume.
  await act(async () => ended?.(true));
  expect(company.host.rfid.state().scanning).toBe(false);
});

test('while there is no order, nothing is read; then the scan goes on', async () => {
  const { tags, rerender } = openScreen({ readsAllProducts: true });
  const { rfid } = company.host;
  await waitFor(() => expect(tags().shown.isReaderShown).toBe(true));
  await act(() => tags().reader.start());
  // Without a mode the reader is suspended, not stopped, which is why the scan returns by itself
  // below.
  rerender({ mode: undefined });
  await waitFor(() => expect(rfid.state().scanning).toBe(false));
  rerender({ mode: 'create' });
  await waitFor(() => expect(rfid.state().scanning).toBe(true));
});

test('else a company that sells by the carton reads none', async () => {
  const { tags } = openScreen({});
  // The reader is hidden at first in any case, so the settings get time to arrive before the check
  // means anything.
  await act(() => new Promise(resolve => setTimeout(resolve, 100)));
  expect(tags().shown.isReaderShown).toBe(false);
  expect(await tags().reader.start()).toBe(false);
});
