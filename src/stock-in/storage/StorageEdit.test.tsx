/*
 * Tests the stock-in form by pressing its buttons against a sample company's server, and the name
 * lookup that precedes a save by calling it directly. The first test cuts the price list off and
 * brings it back, to follow a line whose price comes late.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { rowsOf } from '#standin/server/saleOrderStock';
import { stockInStore } from '#standin/server/stockInActions';
import { createInitialForm } from './storageEditForm';
import { withNamedOptions } from './withNamedOptions';

const company = withSampleCompany();
const priceList = '/App/getInsockPriceList';

/**
 * Several buttons may share a name, so the first one is pressed. The query rejects if none turns
 * up in time, which fails the test here.
 */
async function press(name: string | RegExp): Promise<void> {
  const [first] = await screen.findAllByRole('button', { name });
  if (first) fireEvent.press(first);
}

test('new goods are booked at what their supplier takes, in the supplier’s currency', async () => {
  const order = stockInStore.ordersOf(company.server).find(({ id }) => id === '45');
  await openScreen(company, 'StorageEdit', { id: '45' });
  await screen.findByText('RK000045');
  // Without the price list, the new line must go in with its price still open.
  company.server.behave(priceList, { disconnect: 'before' });
  await press('添加产品');
  await press('C26003');
  await press(/\+$/);
  await press('确定添加');
  // The phone knows their price in euros only: they don't add to the sum.
  expect(await screen.findByText('数量 4')).toBeOnTheScreen();
  expect(screen.getByText('金额 83.25')).toBeOnTheScreen();

  // The prices can be read again, so the save settles the open one: 83.25 + 229.71 = 312.96.
  company.server.behave(priceList);
  await press('保存');
  await screen.findByText('金额 312.96');
  // The form knows the price a moment before the server does.
  await waitFor(() =>
    expect(rowsOf(order?.document.detail).at(-1)).toMatchObject({ currency_id: '1', price: '229.71' }),
  );
});

test('names typed in full are looked up before a save, and nothing is touched meanwhile', async () => {
  const typed = (value: string) => ({ id: '', value });
  const form = { ...createInitialForm(), warehouse: typed('Milano showroom'), logistics: typed('ups') };
  const toast = () => useAppStore.getState().ui.toast?.type;
  // Not awaited yet, so that the loading toast can be seen while the lookup runs.
  const naming = withNamedOptions(form);
  expect(toast()).toBe('loading');
  expect(await naming).toEqual({
    ...form,
    warehouse: { id: '2', value: 'Milano showroom' },
    logistics: { id: '200005', value: 'UPS' },
  });
  expect(toast()).toBeUndefined();
});
