/*
 * Runs the association screen within the app's navigation, with a scanned order of two products,
 * and judges it by the routes on the stack and the rows in sight. It covers going on to the new
 * stock-in and back, staying put when nothing was loaded, and giving way to the supplier
 * selection. Each test calls open first, as that sets the navigation that routes reads.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { AppNavigation, ScreenProps } from '#/ui/ScreenProps';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { notifyAssociationRowsChange } from '../associationRowsChange';
import { buildSaleOrderFromScanPayload } from '../scannedSaleOrder';

const company = withSampleCompany();
let navigation: AppNavigation;

const supplier = { id: '100015', comp_name: 'Hughes Tex 15', currency_id: '2' };
const saleOrder = buildSaleOrderFromScanPayload({
  sale_order_no: 'XS1',
  mapped_detail: ['S1', 'S2'].map(no => ({
    order_product_id: no,
    order_product_no: no,
    order_color_name: 'rosso',
    price: 8,
  })),
});

async function open(params: ScreenProps<'ProductAssociation'>['route']['params']) {
  navigation = await openScreen(company, 'DevScreen');
  // Pushed onto DevScreen, so the stack has two routes while this screen is on top.
  await act(async () => navigation.push('ProductAssociation', { supplier, ...params } as never));
}

const routes = () => navigation.getState().routes;
const press = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));
const wait = (time: number) => act(() => new Promise(resolve => setTimeout(resolve, time)));

test('the new stock-in gets the rows, and what is corrected there comes back', async () => {
  await open({ saleOrder });
  // Nothing was edited yet, so the button still has the label for skipping.
  await press('Skip');
  await waitFor(() => expect(routes()).toHaveLength(3));
  const params = routes()[2]?.params as ScreenProps<'NewInstock'>['route']['params'];
  expect(params).toMatchObject({
    supplier,
    associationRows: [{ upstream: { key: 'S1' } }, { upstream: { key: 'S2' } }],
    backRoute: { screen: 'ProductAssociation', mode: 'goBack' },
  });

  const [first, second] = params?.associationRows ?? [];
  // Marks S2 as related, which leaves nothing to say about it; the first row stays as it came.
  const corrected = [first, { ...second, isRelated: true }] as never;
  act(() => notifyAssociationRowsChange(params?.associationRowsChangeKey, corrected));
  act(() => navigation.goBack());
  // S1 has to be there first: on an empty screen the missing S2 would prove nothing.
  await screen.findByText('S1');
  await waitFor(() => expect(screen.queryByText('S2')).not.toBeOnTheScreen());
});

test('an order that could not be read is offered again, and goes nowhere', async () => {
  await open({});
  await screen.findByText('网络异常,点击重试');
  await press('Skip');
  // Gives a wrong navigation the time to happen, as going on is asynchronous.
  await wait(400);
  expect(routes()).toHaveLength(2);
});

test('back leads to another supplier for the same code', async () => {
  const params = { scanTk: 'tk=SO9003', factoryClassId: 1 };
  await open({ saleOrder, backRoute: { screen: 'SelectSupplier', mode: 'replace', params } });
  await screen.findByText('S1');
  // Screens below can have a back button in the tree as well; the last one belongs to the screen
  // on top.
  fireEvent.press(screen.getAllByRole('button', { name: 'Back' }).at(-1) as never);
  await screen.findByPlaceholderText('Supplier');
  // Still two routes: the supplier selection has taken the place of this screen, with its own
  // parameters and fromPrev added.
  expect(routes()).toMatchObject([
    { name: 'DevScreen' },
    { name: 'SelectSupplier', params: { ...params, fromPrev: true } },
  ]);
});
