/*
 * Tests how an open order takes over new product numbers and names. The first test goes through
 * the hook and a sample database, including the return to the app. The others drive the refresh
 * directly with a mocked reader, which lets them count the reads, settle them out of order or have
 * them fail.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import type { OrderItem } from '#/order/lines/OrderItem';
import { withSampleCompany } from '#standin/jest/host';
import { createProductMasterRefresh } from './orderProductMaster';
import { useOrderItemProductMasterRefresh } from './useOrderItemProductMasterRefresh';

const company = withSampleCompany();
const item = (productId: string, productNo = 'Old', quantity = 1): OrderItem => ({
  id: `line-${productId}`,
  productId,
  productNo,
  productName: 'Old',
  quantity,
  price: 1,
  priceText: '',
  discount: 0,
  amount: 1,
});

test('an open order takes over new numbers and names, on return to the app too', async () => {
  await company.host.sql("UPDATE product SET product_no = 'NEW', product_name = 'New' WHERE id = 10");
  const appState = jest.spyOn(AppState, 'addEventListener');
  const onItemsChange = jest.fn();
  // Neither can be corrected: product 16 is hidden, and the other line has no product id.
  const untouched = [item('16'), item('')];
  const { rerender } = renderHook(useOrderItemProductMasterRefresh, {
    initialProps: { enabled: true, items: [item('10'), ...untouched], onItemsChange },
  });
  await waitFor(() => expect(onItemsChange).toHaveBeenCalledTimes(1));
  const [corrected] = onItemsChange.mock.calls[0] as [OrderItem[]];
  expect(corrected[0]).toMatchObject({ productNo: 'NEW', productName: 'New' });
  // Hidden products, and lines without one, stay the very same.
  expect([corrected[1], corrected[2]]).toEqual(untouched);
  // Identity matters here, as a copy with equal contents would pass the check above.
  expect(corrected[1]).toBe(untouched[0]);

  // Handing back the corrected lines causes no read, because their signature was stored before
  // they were reported. The second change thus comes from the app's return alone.
  rerender({ enabled: true, items: corrected, onItemsChange });
  await company.host.sql("UPDATE product SET product_name = 'Newer' WHERE id = 10");
  const [, comesBack] = appState.mock.calls.at(-1) ?? [];
  act(() => comesBack?.('active'));
  await waitFor(() => expect(onItemsChange).toHaveBeenCalledTimes(2));
  expect(onItemsChange.mock.calls[1]?.[0][0]).toMatchObject({ productName: 'Newer' });
});

test('only what has changed is read, once, and only the latest answer counts', async () => {
  jest.useFakeTimers();
  // Keeps each read open until the test answers it, so that a later read can be answered first.
  const answers: ((rows: object[]) => void)[] = [];
  const run = jest.fn(() => new Promise(resolve => answers.push(resolve)));
  const onItemsChange = jest.fn();
  const master = createProductMasterRefresh(run);
  const show = (items: OrderItem[], enabled = true) => master.update({ enabled, items, onItemsChange });
  show([item('1')], false);
  expect(run).not.toHaveBeenCalled();
  show([item('1')]);
  // Only the quantity differs, which isn't part of the signature.
  show([item('1', 'Old', 5)]);
  expect(run).toHaveBeenCalledTimes(1);

  // The new line is read for at once, so the request finds on its turn that a read has started
  // since, and drops out: two reads, not three.
  master.request();
  show([item('1'), item('2')]);
  jest.runAllTimers();
  expect(run).toHaveBeenCalledTimes(2);
  // The second request replaces the timer of the first, so both together make the third read.
  master.request();
  master.request();
  jest.runAllTimers();
  expect(run).toHaveBeenCalledTimes(3);

  const named = (product_no: string) => [{ id: 2, product_no, product_name: 'Old' }];
  answers[2]?.(named('Latest'));
  answers[0]?.(named('Late'));
  await act(async () => {});
  expect(onItemsChange.mock.calls).toEqual([[[item('1'), item('2', 'Latest')]]]);
  jest.useRealTimers();
});

test('after a failure the next change reads again', async () => {
  const run = jest.fn(async () => Promise.reject(new Error('No database')));
  const master = createProductMasterRefresh(run);
  // A new quantity alone wouldn't read again. It does here because the failure has cleared the
  // stored signature.
  for (const quantity of [1, 2]) {
    master.update({ enabled: true, items: [item('1', 'Old', quantity)], onItemsChange() {} });
    await act(async () => {});
  }
  expect(run).toHaveBeenCalledTimes(2);
});
