/*
 * Tests the store of print copies against a mocked service: the limits on the numbers, which
 * copies are saved on closing, and how loading and saving wait for each other. Most cases open the
 * sheet with refresh, change a number and close it. As close does not return the save's promise, a
 * further refresh, which waits for pending saves, is used before the calls are counted.
 */
import { getSaleOrderPrintBefore, saveSaleOrderPrintCopies } from './saleOrderService';
import { createSalesPrintCopies, normalizeSalesPrintCopies } from './salesOrderPrintCopies';

jest.mock('./saleOrderService');
const load = jest.mocked(getSaleOrderPrintBefore);
const save = jest.mocked(saveSaleOrderPrintCopies);

const defaults = (sticker: string, waybill: string, order: string, more = {}) => ({
  status: 1,
  rs: {
    default_copies: { sticker_pack_copies: sticker, waybill_print_copies: waybill, sale_print_copies: order },
    ...more,
  },
});

beforeEach(() => {
  // Failed loads and saves are logged, and some cases provoke them.
  jest.spyOn(console, 'warn').mockImplementation();
  load.mockReset().mockResolvedValue(defaults('1', '1', '1'));
  save.mockReset().mockResolvedValue({ status: 1 });
});

// Labels have no upper limit, the other copies stop at 5. Reading ends at the first character that
// is no digit, so "2.7" gives 2, and what is empty or below 1 becomes 1.
test.each([
  ['sticker', '12', '12'],
  ['order', '12', '5'],
  ['waybill', '3 pages', '3'],
  ['order', '2.7', '2'],
  ['order', '0', '1'],
  ['sticker', '', '1'],
])('%s copies of "%s" are %s', (key, text, copies) => {
  expect(normalizeSalesPrintCopies(key, text)).toBe(copies);
});

test('the server’s defaults are brought into their limits, and only changes are saved', async () => {
  load.mockResolvedValue(defaults('0', '8', 'some', { waybill_print_mode: '2', waybill_page_count: '9' }));
  const store = createSalesPrintCopies();
  await store.refresh('7');
  expect(store.read()).toMatchObject({
    copies: { sticker: '1', waybill: '5', order: '1' },
    waybill: { smallPaper: true, pageCount: 9 },
    loading: false,
  });

  // Nothing is saved, since the labels' copies are never sent.
  store.update('sticker', '12');
  store.close(true);
  await store.refresh('7');
  expect(save).not.toHaveBeenCalled();

  // Without the x this is 12, which is cut to 5; one step down gives the 4 that is saved.
  store.update('order', '1x2');
  expect(store.read().copies.order).toBe('5');
  store.step('order', -1);
  store.close(false);
  await store.refresh('7');
  expect(save.mock.calls).toEqual([[{ salePrintCopies: '4' }]]);
});

test('a sheet that is opened again waits for the save, and a failed load changes nothing on the server', async () => {
  const store = createSalesPrintCopies();
  await store.refresh('7');
  store.update('order', '3');
  let answer = (_: { status: number }) => {};
  save.mockReturnValue(new Promise(resolve => (answer = resolve)));
  store.close(true);

  load.mockClear().mockResolvedValue({ message: 'Network Error' } as never);
  const reopened = store.refresh('7');
  // Lets all pending promise callbacks run, so a load that did not wait for the save would have
  // been seen by now.
  await new Promise(resolve => setTimeout(resolve));
  expect(load).not.toHaveBeenCalled();
  answer({ status: 1 });
  await reopened;
  expect(store.read()).toMatchObject({ copies: { order: '1' }, loading: false });
  // The failed load left one copy of each, which also counts as the server's state, so there is no
  // change to save.
  store.close(true);
  await store.refresh('7');
  expect(save).toHaveBeenCalledTimes(1);
});

test('a lost save keeps nothing from being printed, in the copies that were chosen', async () => {
  const store = createSalesPrintCopies();
  await store.refresh('7');
  store.update('order', '3');
  let lose = (_: unknown) => {};
  save.mockReturnValueOnce(new Promise((_, reject) => (lose = reject)));
  store.close(true);

  jest.useFakeTimers();
  // The labels' 2 comes from the new load; the order's 3 is the unanswered choice laid over the
  // server's 1.
  const chosen = { copies: { sticker: '2', waybill: '1', order: '3' }, loading: false };
  load.mockResolvedValue(defaults('2', '1', '1'));
  const reopened = store.refresh('7');
  // Exactly the time refresh is willing to wait for a save.
  await jest.advanceTimersByTimeAsync(3000);
  await reopened;
  jest.useRealTimers();
  expect(store.read()).toMatchObject(chosen);

  // The next close tries again.
  lose(new Error('timeout'));
  store.close(true);
  await store.refresh('7');
  expect(save).toHaveBeenCalledTimes(2);
  expect(save).toHaveBeenLastCalledWith({ salePrintCopies: '3', waybillPrintCopies: '1' });
});

test('what is closed while it loads is neither taken over nor saved', async () => {
  load.mockResolvedValue(defaults('2', '2', '2'));
  const store = createSalesPrintCopies();
  const opened = store.refresh('7');
  // Ignored, because the load is still running.
  store.update('order', '4');
  store.close(true);
  await opened;
  expect(store.read()).toMatchObject({ copies: { order: '1' }, loading: false });
  expect(save).not.toHaveBeenCalled();

  await store.refresh('7');
  store.update('order', '3');
  store.close(true);
  // Opened and closed again before the save has answered.
  void store.refresh('7');
  // The ones showing during the load differ from the server's 2, yet must not be saved as a
  // choice.
  store.close(true);
  await store.refresh('7');
  expect(save.mock.calls).toEqual([[{ salePrintCopies: '3', waybillPrintCopies: '2' }]]);
});

test('without the server’s defaults only the copies that were changed are saved', async () => {
  // The answer succeeds but has no default_copies, so the ones shown are mere placeholders.
  load.mockResolvedValue({ status: 1, rs: { waybill_print_mode: '1' } });
  const store = createSalesPrintCopies();
  const saveOnly = async (key: 'order' | 'waybill') => {
    await store.refresh('7');
    store.step(key, 1);
    store.close(true);
  };
  await saveOnly('waybill');
  await saveOnly('order');
  await store.refresh('7');
  expect(save.mock.calls).toEqual([[{ waybillPrintCopies: '2' }], [{ salePrintCopies: '2' }]]);
});
