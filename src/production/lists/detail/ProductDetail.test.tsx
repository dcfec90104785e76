/*
 * Opens the production detail against the sample company's server and checks what stays on screen
 * when the order changes or can't be reached meanwhile. Each test upsets one thing once the screen
 * is open, by a delay, a changed order or a cut connection, then acts through the buttons and
 * looks at the sheet, the list or the toast.
 */
import { act, fireEvent, screen, waitFor, waitForElementToBeRemoved } from '@testing-library/react-native';
import { Alert } from 'react-native';
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { findYarnOrder } from '#standin/server/yarnOrders';

const company = withSampleCompany();
const press = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));

test('an open sheet stays that of its send-out when a late reload shows another process', async () => {
  const ask = jest.spyOn(Alert, 'alert').mockImplementation();
  await openScreen(company, 'ProductionDetail', { id: '2' });
  await press('More');
  company.server.behave('/YarnProduction/processOrder', { delay: 1000, times: 1 });
  await press('加工完成');
  // The mocked alert shows nothing, so its second button is pressed by hand, which confirms.
  await act(async () => ask.mock.calls[0]?.[2]?.[1]?.onPress?.());
  await press('More');
  await screen.findByText(/^取回单/);
  await waitForElementToBeRemoved(() => screen.queryByRole('button', { name: '取回' }), { timeout: 5000 });
  screen.getByRole('button', { name: '加工完成' });
});

test('goods that nobody can send out any more are no longer offered', async () => {
  await openScreen(company, 'ProductionDetail', { id: '1' });
  await screen.findByText('待加工');
  const processing = findYarnOrder(company.server, '1')?.processes.find(({ type }) => type === '2');
  // Changed on the server alone, after the screen has read the order: it still offers the goods
  // when '外发' is pressed.
  if (processing) processing.cancelled = [10_000, 10_000, 10_000];
  await press('外发');
  await screen.findByText('Nothing waits to be sent out.');
  await waitFor(() => expect(screen.queryByText('待加工')).not.toBeOnTheScreen());
});

test('a change without a network is told of, though the order can’t be read again either', async () => {
  await openScreen(company, 'ProductionDetail', { id: '2' });
  const alert = jest.spyOn(Alert, 'alert').mockImplementation();
  const cancel = await screen.findByRole('button', { name: /^取消待/ });
  for (const action of ['processOrder', 'view']) {
    company.server.behave(`/YarnProduction/${action}`, { disconnect: 'before', times: 1 });
  }
  fireEvent.press(cancel);
  // Spied on only now, so that its first result is the reading after the failed change, not the
  // one that opened the screen.
  const reading = jest.spyOn(httpClient, 'get');
  await act(async () => alert.mock.calls.at(-1)?.[2]?.at(-1)?.onPress?.());
  await waitFor(() => expect(reading).toHaveBeenCalled());
  await act(() => reading.mock.results[0]?.value);
  expect(useAppStore.getState().ui.toast?.message).toBe('删除失败');
});
