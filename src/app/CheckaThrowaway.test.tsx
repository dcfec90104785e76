/*
 * Exercises saves and back presses that meet a covered or closed root. The pages are opened with
 * openScreen against the sample company. In the save tests the server's answer is delayed, and the
 * root is covered or closed before it comes. What happened is then read from the host's recorded
 * calls, a callback or spies.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Alert, BackHandler, DeviceEventEmitter } from 'react-native';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';

const company = withSampleCompany();
/**
 * Waiting inside act lets the state updates that come in meanwhile be applied before the test goes
 * on.
 */
const wait = (ms: number) => act(() => new Promise(r => setTimeout(r, ms)));
/**
 * A running total: what one step has caused shows only by comparing the counts before and after
 * it.
 */
const calls = (m: string) => company.host.calls.filter(({ method }) => method === m).length;

test('closed root: late save asks nothing', async () => {
  await openScreen(company, 'ClientList');
  const onSavedRole = jest.fn();
  await openScreen(company, 'RoleForm', { initialRoleName: 'Packer', onSavedRole });
  company.server.behave('/Role/insert', { delay: 500 });
  await screen.findByDisplayValue('Packer');
  fireEvent.press(screen.getByText(t('Preservation')));
  await wait(150);
  // About 150 ms after the press, so the answer is still some 350 ms away when the root closes.
  screen.unmount();
  await wait(1500);
  // The result is still handed over, but a closed root never has the focus again, so the page
  // doesn't ask the host to go back.
  expect(onSavedRole).toHaveBeenCalledTimes(1);
  expect(calls('goBack')).toBe(0);
});

test('address delete/back with popup open in covered root; back in front goes to front popup', async () => {
  const exitApp = jest.spyOn(BackHandler, 'exitApp').mockImplementation();
  exitApp.mockClear();
  await openScreen(company, 'SalesOrder', { mode: 'create' });
  // `screen` moves on to whatever is rendered next, so the older root has to be kept in a
  // variable.
  const below = screen;
  await below.findByText('Add product');
  const wasOpen = below.toJSON();
  void wasOpen;
  await openScreen(company, 'ClientList');
  const above = screen;
  await act(async () => void DeviceEventEmitter.emit('hardwareBackPress'));
  // The covered root's listener returns false; only the one in front gets as far as exitApp.
  expect(exitApp).toHaveBeenCalledTimes(1);
  above.unmount();
  await act(async () => void DeviceEventEmitter.emit('hardwareBackPress'));
  await wait(300);
  console.warn('XX', exitApp.mock.calls.length, calls('goBack'), below.queryAllByText('Add product').length);
});

test('sale saved while covered, sheet; then third root', async () => {
  const alert = jest.spyOn(Alert, 'alert');
  await openScreen(company, 'SalesOrder', { mode: 'edit', id: '1' });
  const order = screen;
  await order.findByText(t('Save'));
  company.server.behave('/SaleOrder/update', { delay: 600 });
  fireEvent.press(order.getByText('Save'));
  await wait(200);
  await openScreen(company, 'ClientList');
  const above = screen;
  await wait(2000);
  console.warn('XX goBack while covered', calls('goBack'), alert.mock.calls.length, order.queryAllByText(t('Sales order')).length);
  above.unmount();
  await wait(600);
  console.warn('XX goBack after', calls('goBack'));
});

test('user form supplier/newProduction save covered', async () => {
  await openScreen(company, 'UserForm', { id: '2' });
  const form = screen;
  await form.findByText(t('Preservation'));
  company.server.behave('/User/update', { delay: 600 });
  fireEvent.press(form.getByText(t('Preservation')));
  await wait(200);
  await openScreen(company, 'ClientList');
  const above = screen;
  await wait(1500);
  // Taken while the form is still covered, to tell calls made then from those made once it is in
  // front.
  const before = calls('goBack');
  above.unmount();
  await wait(400);
  console.warn('XX user form', before, calls('goBack'));
});
