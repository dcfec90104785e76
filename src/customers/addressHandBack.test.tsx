/*
 * Tests how an address gets from the address step back to the order that opened it, whether typed,
 * chosen from the list or newly saved. openAddressStep opens the step over DevScreen and returns
 * the array that onSelectAddress fills; for the entry type "sale" the tests look at the calls
 * recorded by the host instead. Several tests leave the page while a save is still running, to
 * check that a late answer neither closes the wrong page nor gets lost.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { AppNavigation } from '#/ui/ScreenProps';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import type { AddressDic } from './addressDic';

const company = withSampleCompany();
/**
 * Set by openAddressStep, so routes() and goBack work on the tree opened last that way.
 */
let navigation: AppNavigation;

/** The address step over another page of this app, in place of an order, with what the order gets from it. */
async function openAddressStep(
  clientID: unknown,
  entryType: 'sale' | 'rnSale' = 'rnSale',
): Promise<AddressDic[]> {
  // Returned while still empty and filled later by the callback, so tests have to look at it after
  // the hand-over.
  const received: AddressDic[] = [];
  navigation = await openScreen(company, 'DevScreen');
  await act(async () =>
    navigation.navigate('AddressInsert', {
      entryType,
      clientID: String(clientID),
      addressDic: { id: '', contact: 'As in the order', is_default: '0' },
      onSelectAddress: address => received.push(address),
    }),
  );
  return received;
}

const routes = () => navigation.getState().routes.map(({ name }) => name);

test('leaving the form hands its address to the order, changed or not', async () => {
  const received = await openAddressStep(1);
  fireEvent.changeText(await screen.findByLabelText(t('Contacts')), 'Someone else');
  await act(async () => navigation.goBack());
  // Compares the whole array, so a second hand-over would fail too, as would a lost id or
  // is_default.
  expect(received).toEqual([{ id: '', contact: 'Someone else', is_default: '0' }]);
  expect(routes()).toEqual(['DevScreen']);
});

test('a chosen address, and a new one, reach the order in place of the form’s', async () => {
  // Taken from the sample data, so that the list opened for this customer surely holds an address
  // to press.
  const [stored] = company.server.rows('SELECT client_id, contact FROM client_delivery_address LIMIT 1');
  const received = await openAddressStep(stored?.client_id);
  fireEvent.press(screen.getByText(t('choose_other_address')));
  fireEvent.press((await screen.findAllByText(String(stored?.contact)))[0] as never);
  await act(async () => {});
  expect(received.map(({ contact }) => contact)).toEqual([stored?.contact]);
  expect(received[0]?.id).toBeTruthy();
  expect(routes()).toEqual(['DevScreen']);
  // Takes the first tree away before the step is opened a second time.
  screen.unmount();

  const further = await openAddressStep(stored?.client_id);
  fireEvent.press(screen.getByText(t('choose_other_address')));
  fireEvent.press(await screen.findByText(t('add_shipping_address')));
  // The order's form stays mounted beneath and has a field with the same label, so the last match
  // is the one in the new form.
  fireEvent.changeText((await screen.findAllByLabelText(t('Contacts'))).at(-1) as never, 'New contact');
  fireEvent.press(await screen.findByText(t('save_shipping_address')));
  await screen.findByText('当前是RN页面', {}, { timeout: 3000 });
  // Leaves time for a second hand-over to turn up; toMatchObject also checks the length of the
  // array.
  await act(async () => new Promise(resolve => setTimeout(resolve, 100)));
  expect(further).toMatchObject([{ contact: 'New contact' }]);
  expect(routes()).toEqual(['DevScreen']);
});

test('going back while a new address is being saved leaves the order open', async () => {
  const received = await openAddressStep(1);
  fireEvent.press(screen.getByText(t('choose_other_address')));
  fireEvent.press(await screen.findByText(t('add_shipping_address')));
  fireEvent.changeText((await screen.findAllByLabelText(t('Contacts'))).at(-1) as never, 'Saved late');
  fireEvent.press(await screen.findByText(t('save_shipping_address')));
  // Leaves the new form before the server has answered.
  await act(async () => navigation.goBack());
  await screen.findByText('Saved late', {}, { timeout: 3000 });
  // The late save shows up in the list but closes no further page and hands nothing to the order.
  expect(routes()).toEqual(['DevScreen', 'AddressInsert', 'AddressList']);
  expect(received).toEqual([]);
});

test('a new address reaches its order under another root, and the host’s once its page is in front', async () => {
  const saveNew = async () => {
    const form = screen;
    fireEvent.press(form.getByText(t('choose_other_address')));
    fireEvent.press(await form.findByText(t('add_shipping_address')));
    fireEvent.changeText((await form.findAllByLabelText(t('Contacts'))).at(-1) as never, 'Covered');
    // Holds back one answer for 500 ms, so that another root can be opened before the save ends.
    company.server.behave('/Ajax/saveClientDeliverAddress', { delay: 500, times: 1 });
    fireEvent.press(form.getByText(t('save_shipping_address')));
  };
  const received = await openAddressStep(1);
  await saveNew();
  // Replaces the root while the save is pending. The callback given to the first root still has to
  // receive the address.
  await openScreen(company, 'DevScreen');
  await waitFor(() => expect(received).toMatchObject([{ contact: 'Covered' }]));
  expect(routes()).toEqual(['DevScreen']);

  await openAddressStep(2, 'sale');
  await saveNew();
  await openScreen(company, 'DevScreen');
  // Emptied so that what follows sees just the calls made after the new root was opened.
  company.host.calls.length = 0;
  const calls = () => company.host.calls.map(({ method }) => method);
  // This call marks that the save has got through, which gives the check for goBack below its
  // meaning: before that, its absence would prove nothing.
  await waitFor(() => expect(calls()).toContain('syncDataWithServer'));
  await act(async () => {});
  expect(calls()).not.toContain('goBack');
  // With the covering root gone the address page is in front again, and now the address is handed
  // over before the page is closed.
  screen.unmount();
  expect(calls().slice(-2)).toEqual(['onShippingAddressSelected', 'goBack']);
});

test('two quick taps on an address hand the host one, and close one page', async () => {
  const [stored] = company.server.rows('SELECT client_id, contact FROM client_delivery_address LIMIT 1');
  await openAddressStep(stored?.client_id, 'sale');
  fireEvent.press(screen.getByText(t('choose_other_address')));
  const [card] = await screen.findAllByText(String(stored?.contact));
  company.host.calls.length = 0;
  fireEvent.press(card as never);
  // Pressed again with no wait in between, on the element found before the first press, so the
  // second tap arrives before the page has gone.
  fireEvent.press(card as never);
  const calls = company.host.calls.map(({ method }) => method);
  // An exact comparison: a repeated goBack would close the order's page as well.
  expect(calls).toEqual(['onShippingAddressSelected', 'goBack']);
});
