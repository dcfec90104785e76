/*
 * Checks what several open roots share: the back button, the keyboard, the reader, the host's
 * notices and the focus. Each openScreen draws one more root over the earlier ones, and unmounting
 * stands for the host closing one. `screen` follows the root drawn last, so a test keeps hold of
 * an older one before it opens the next.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { BackHandler, DeviceEventEmitter, Keyboard, View } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { epcOf } from '#standin/company/tags';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { saleOrderStore } from '#standin/server/salesOrderActions';

import { FrontRoot } from './FrontRoot';

const company = withSampleCompany();

const pressBack = () => act(async () => void DeviceEventEmitter.emit('hardwareBackPress'));

test('the back button closes pages of the root in front only; a touched root comes to the front', async () => {
  const exitApp = jest.spyOn(BackHandler, 'exitApp').mockImplementation();
  const below = await openScreen(company, 'ClientList');
  await act(async () => below.navigate('AddressList', { clientID: '1' }));
  // The outermost View that FrontRoot draws, which carries the touch handler.
  const newestRoot = () => screen.UNSAFE_getByType(FrontRoot).findByType(View);
  // `fireEvent` knows only what was drawn last.
  const touch = (root: ReturnType<typeof newestRoot>, timestamp: number) =>
    act(() => root.props.onStartShouldSetResponderCapture({ nativeEvent: { timestamp } }));
  // Has to be taken before the second root is drawn, as `screen` then points there.
  const rootBelow = newestRoot();
  // Read before the second root opens. A touch at tappedAt + 350 is therefore at most 350 ms later
  // than that root's opening, under the 500 ms that count as settled.
  const tappedAt = performance.now();
  const above = await openScreen(company, 'ClientList');
  // Read after the opening, so this time is at least 500 ms past it and a touch then counts.
  const settledAt = performance.now() + 500;
  // The second tap on what has opened the root above.
  touch(rootBelow, tappedAt + 350);
  expect([below.isFocused(), above.isFocused()]).toEqual([false, true]);

  await pressBack();
  // The root in front has a single page, so the press leaves the app. The covered root keeps both
  // of its pages.
  expect(exitApp).toHaveBeenCalledTimes(1);
  expect(below.getState().routes).toHaveLength(2);

  // Now both roots have two pages, so the lengths tell which of them the next press has closed a
  // page of.
  await act(async () => above.navigate('AddressList', { clientID: '1' }));
  touch(rootBelow, settledAt);
  await pressBack();
  expect([below, above].map(root => root.getState().routes.length)).toEqual([1, 2]);
  expect([below.isFocused(), above.isFocused()]).toEqual([true, false]);
  // The host shows it again at once.
  touch(newestRoot(), settledAt);
  expect(below.isFocused()).toBe(false);

  // Closes the upper root. The lower one is in front again with one page left, so the press asks
  // to leave the app a second time.
  screen.unmount();
  await pressBack();
  expect(exitApp).toHaveBeenCalledTimes(2);
});

test('a keyboard that went with its window no longer counts as open', async () => {
  // React Native's own record and the store's copy must agree, as both are read for the height.
  const heights = () => [Keyboard.metrics()?.height ?? 0, useAppStore.getState().ui.keyboardHeight];
  const showKeyboard = (height: number) =>
    act(() => void DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { height, screenY: 452 } }));
  // Spied on without a replacement, so the real dismiss still runs.
  const leaveField = jest.spyOn(Keyboard, 'dismiss');
  await openScreen(company, 'ClientList');
  const below = screen;
  // A field that is written into by a scanner keeps the focus.
  await openScreen(company, 'ClientList');
  const covered = screen;
  // With no keyboard open, covering a root leaves the field alone.
  expect(leaveField).not.toHaveBeenCalled();

  showKeyboard(260);
  await openScreen(company, 'ClientList');
  expect(leaveField).toHaveBeenCalledTimes(1);
  expect(heights()).toEqual([0, 0]);

  // This keyboard belongs to the newest root. Closing a covered root must not touch it, so both
  // heights stay at 260.
  showKeyboard(260);
  // The host closes a root late.
  covered.unmount();
  expect(heights()).toEqual([260, 260]);
  // The root in front takes its keyboard with it, and both heights fall to 0.
  screen.unmount();
  expect(heights()).toEqual([0, 0]);
  below.unmount();
});

test('reader, trigger and new records belong to the page in front; a scan that ran below goes on afterwards', async () => {
  const { rfid } = company.host;
  rfid.connect();
  const scansBegun = () => company.host.calls.filter(({ method }) => method === 'startScan').length;
  // While the reader is idle the expression is false, which equals no count; it passes only when a
  // scan is running and is the expected one.
  const scans = (count: number) => waitFor(() => expect(rfid.state().scanning && scansBegun()).toBe(count));
  const pressTrigger = () => act(async () => rfid.pressTrigger());
  // Only the last argument changes, so each piece gives another tag of the same product.
  const read = (piece: number) => act(async () => void rfid.read(epcOf(10, 1, 2, piece)));
  const tell = (notice: string, data: object) => act(async () => company.host.emit(notice, data));
  const open = async (...page: [route: 'SaleDetail' | 'SalesOrder' | 'Stocktaking', params: object]) => {
    await openScreen(company, ...page);
    return screen;
  };

  // Stays open at the very bottom. If it heard the trigger as well, the count of scans begun could
  // exceed the expected one.
  await open('Stocktaking', { defaultWarehouseJson: '{"id":1,"value":"Main"}' });
  const saved = await open('SaleDetail', { id: '1' });
  await saved.findByText('XS000001');
  const below = await open('SalesOrder', { mode: 'create' });
  await below.findByText(t('scan_rfid'));
  await pressTrigger();
  await scans(1);
  await read(1);
  await below.findAllByText('151.00');

  // Covering the first order has to stop its scan before the trigger may begin one for the second.
  const above = await open('SalesOrder', { mode: 'create' });
  await above.findByText(t('scan_rfid'));
  await waitFor(() => expect(rfid.state().scanning).toBe(false));
  await pressTrigger();
  await scans(2);
  await read(2);
  await above.findAllByText('151.00');
  await tell('NativeNotNewClient', { clientID: '9999', clientName: 'New shop' });
  await above.findAllByText('New shop');
  // Names another order than the one shown in the covered detail page, which must still show
  // XS000001 at the end.
  await tell('NativeNotReloadSaleOrder', { saleOrderID: '2' });

  above.unmount();
  // Nobody presses the trigger here: the order resumes its own scan on coming to the front, the
  // third begun.
  await scans(3);
  await read(3);
  // Two pieces at 151.00 make 302.00. The piece read above isn't among them, or the sum would be
  // 453.00.
  await below.findAllByText('302.00');
  expect(below.queryAllByText('New shop')).toEqual([]);
  saved.getByText('XS000001');
});

test('a page whose save ends while it is covered closes once it is in front again', async () => {
  const wentBack = () => company.host.calls.filter(({ method }) => method === 'goBack').length;
  const onSavedRole = jest.fn();
  await openScreen(company, 'RoleForm', { initialRoleName: 'Packer', onSavedRole });
  company.server.behave('/Role/insert', { delay: 500 });
  await screen.findByDisplayValue('Packer');
  fireEvent.press(screen.getByText(t('Preservation')));
  await openScreen(company, 'ClientList');
  // The save has ended and handed over its result while the form is covered; only going back is
  // put off.
  await waitFor(() => expect(onSavedRole).toHaveBeenCalled());
  expect(wentBack()).toBe(0);
  screen.unmount();
  // No waiting is needed: closing the upper root tells the lower one of its focus during the
  // unmount.
  expect(wentBack()).toBe(1);
});

test('an order that waits for its last tags is saved under another root, too', async () => {
  const { rfid } = company.host;
  rfid.connect();
  await openScreen(company, 'SalesOrder', { mode: 'edit', id: '1' });
  const order = screen;
  await order.findByText(t('scan_rfid'));
  await act(async () => rfid.pressTrigger());
  await order.findByText(t('stop_scanning'));
  const tag = epcOf(10, 1, 2, 9);
  // Read and save follow each other without a pause, so the order is asked to save while the tag
  // may still be waiting to be taken in.
  act(() => void rfid.read(tag));
  fireEvent.press(order.getByText('Save'));
  await openScreen(company, 'ClientList');
  await order.findByText(t('Sales order'));
  // Compared as text, so that a numeric id is found too.
  const [stored] = saleOrderStore.ordersOf(company.server).filter(({ id }) => String(id) === '1');
  expect(stored).toMatchObject({ document: { epc: [tag] } });
});

test('a covered message list goes on, and isn’t begun anew for whoever comes back from a message', async () => {
  await openScreen(company, 'MessageCenter');
  const asked = () => company.host.calls.filter(({ method }) => method === 'messageCenter').length;
  await waitFor(() => expect(asked()).toBeGreaterThan(0));
  // Opening may ask more than once, so the later counts are compared with this one.
  const before = asked();
  await openScreen(company, 'ClientList');
  await act(async () => company.host.emit('MessageCenterChanged', {}));
  expect(asked()).toBe(before + 1);
  screen.unmount();
  // Gives the returning focus time to cause a request, which the unchanged count then rules out.
  await act(async () => {});
  expect(asked()).toBe(before + 1);
});
