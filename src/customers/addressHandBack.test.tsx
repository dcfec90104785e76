import { NavigationContainer, type ParamListBase } from '@react-navigation/native';
import { createStackNavigator, type StackNavigationProp } from '@react-navigation/stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { refreshBaseURL } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { AddressInsert } from './AddressInsert';
import { AddressList } from './AddressList';
import type { AddressDic } from './addressDic';

const company = withSampleCompany();
const Stack = createStackNavigator<ParamListBase>();
let navigation: StackNavigationProp<ParamListBase>;

function OrderPage(props: { navigation: typeof navigation }) {
  navigation = props.navigation;
  return <Text>The order</Text>;
}

/** The address step of an order of this app, with what the order gets from it. */
async function openAddressStep(clientID: unknown, entryType = 'rnSale'): Promise<AddressDic[]> {
  const received: AddressDic[] = [];
  render(
    <TestScreen>
      <NavigationContainer>
        <Stack.Navigator screenOptions={{ animation: 'none' }}>
          <Stack.Screen name="Order" component={OrderPage as never} />
          <Stack.Screen name="AddressInsert" component={AddressInsert as never} />
          <Stack.Screen name="AddressList" component={AddressList as never} />
        </Stack.Navigator>
      </NavigationContainer>
    </TestScreen>,
  );
  await act(async () =>
    navigation.navigate('AddressInsert', {
      entryType,
      clientID,
      addressDic: { id: '', contact: 'As in the order', is_default: '0' },
      onSelectAddress: (address: AddressDic) => received.push(address),
    }),
  );
  return received;
}

const routes = () => navigation.getState().routes.map(({ name }) => name);

beforeEach(() => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  const { actions } = useAppStore.getState();
  actions.updateSettings({ apiUrl: company.server.apiUrl, baseQuery: company.server.logIn() });
  refreshBaseURL(company.server.apiUrl);
});
afterEach(() => jest.restoreAllMocks());

test('leaving the form hands its address to the order, changed or not', async () => {
  const received = await openAddressStep(1);
  fireEvent.changeText(await screen.findByLabelText(t('Contacts')), 'Someone else');
  await act(async () => navigation.goBack());
  expect(received).toEqual([{ id: '', contact: 'Someone else', is_default: '0' }]);
  expect(routes()).toEqual(['Order']);
});

test('a chosen address, and a new one, reach the order in place of the form’s', async () => {
  const [stored] = company.server.rows('SELECT client_id, contact FROM client_delivery_address LIMIT 1');
  const received = await openAddressStep(stored?.client_id);
  fireEvent.press(screen.getByText(t('choose_other_address')));
  fireEvent.press((await screen.findAllByText(String(stored?.contact)))[0] as never);
  await act(async () => {});
  expect(received.map(({ contact }) => contact)).toEqual([stored?.contact]);
  expect(received[0]?.id).toBeTruthy();
  expect(routes()).toEqual(['Order']);
  screen.unmount();

  const further = await openAddressStep(stored?.client_id);
  fireEvent.press(screen.getByText(t('choose_other_address')));
  fireEvent.press(await screen.findByText(t('add_shipping_address')));
  fireEvent.changeText((await screen.findAllByLabelText(t('Contacts'))).at(-1) as never, 'New contact');
  fireEvent.press(await screen.findByText(t('save_shipping_address')));
  await screen.findByText('The order', {}, { timeout: 3000 });
  await act(async () => new Promise(resolve => setTimeout(resolve, 100)));
  expect(further).toMatchObject([{ contact: 'New contact' }]);
  expect(routes()).toEqual(['Order']);
});

test('going back while a new address is being saved leaves the order open', async () => {
  const received = await openAddressStep(1);
  fireEvent.press(screen.getByText(t('choose_other_address')));
  fireEvent.press(await screen.findByText(t('add_shipping_address')));
  fireEvent.changeText((await screen.findAllByLabelText(t('Contacts'))).at(-1) as never, 'Saved late');
  fireEvent.press(await screen.findByText(t('save_shipping_address')));
  await act(async () => navigation.goBack());
  await screen.findByText('Saved late', {}, { timeout: 3000 });
  expect(routes()).toEqual(['Order', 'AddressInsert', 'AddressList']);
  expect(received).toEqual([]);
});

test('two quick taps on an address hand the host one, and close one page', async () => {
  const [stored] = company.server.rows('SELECT client_id, contact FROM client_delivery_address LIMIT 1');
  await openAddressStep(stored?.client_id, 'sale');
  fireEvent.press(screen.getByText(t('choose_other_address')));
  const [card] = await screen.findAllByText(String(stored?.contact));
  company.host.calls.length = 0;
  fireEvent.press(card as never);
  fireEvent.press(card as never);
  const calls = company.host.calls.map(({ method }) => method);
  expect(calls).toEqual(['onShippingAddressSelected', 'goBack']);
});
