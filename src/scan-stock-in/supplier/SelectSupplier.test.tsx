/*
 * Drives the supplier screen against a sample company: sorting, picking, creating on a host page,
 * and going on with a scanned order. The tests share `company` and `navigation`, which `open` sets
 * anew, and the stored guide flag outlives a screen, so a test that needs the hint removes it
 * first.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { appKeyValueStorage } from '#/store/keyValueStorage';
import type { AppNavigation, ScreenProps } from '#/ui/ScreenProps';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { sortSuppliersByName } from './sortSuppliersByName';

const company = withSampleCompany();
let navigation: AppNavigation;

/**
 * DevScreen lies beneath, so that closing the supplier screen has somewhere to return to and shows
 * in the routes.
 */
async function open(params: ScreenProps<'SelectSupplier'>['route']['params']) {
  navigation = await openScreen(company, 'DevScreen');
  act(() => navigation.push('SelectSupplier', params ?? {}));
}

const routes = () => navigation.getState().routes.map(({ name }) => name);
const supplier = (name: string | RegExp) => screen.findByRole('button', { name });
const type = (text: string) => fireEvent.changeText(screen.getByPlaceholderText('Supplier'), text);
const tell = (notice: object) => act(async () => company.host.emit('NativeNotNewFactory', notice));
const scanTk = 'https://orders.example/s?tk=SO9003';

// Chinese names stand among the Latin ones by their sound: 陈 (chen) falls between beta and Cord, 赵
// (zhao) after Cord.
test('suppliers stand by the pinyin of their names, digits and signs last', () => {
  const named = ['9 Knit', '赵', 'beta', '陈', 'Alfa', '(x)', 'Cord'].map(comp_name => ({
    id: comp_name,
    comp_name,
    currency_id: '',
  }));
  expect(sortSuppliersByName(named).map(({ id }) => id)).toEqual([
    'Alfa',
    'beta',
    '陈',
    'Cord',
    '赵',
    '(x)',
    '9 Knit',
  ]);
});

// Both `onSelect` and `scanTk` are given: the callback wins, and the order isn't gone on with.
test('a supplier is picked for the screen below, or created on a page of the host', async () => {
  const onSelect = jest.fn();
  await open({ onSelect, scanTk });
  await supplier('Hughes Tex 15');
  type('nuova');
  const guide = 'No such supplier yet? Add it here';
  fireEvent.press(await screen.findByText(guide));
  await waitFor(() => expect(company.host.calls.at(-1)?.method).toBe('openUrl'));
  expect(company.host.calls.at(-1)?.args[0]).toBe(
    'qxapp://NativeYarnProductionDetail/newInstockFactoryAction?factoryName=nuova&factoryClassId=1',
  );
  expect(screen.queryByText(guide)).toBeNull();
  // It points there once for good.
  expect(appKeyValueStorage.getString('SUPPLIER_GUIDE')).toBe('true');

  // The phone hears of it late.
  company.server.database.run(`INSERT INTO company (id, comp_name, comp_type, to_hide) VALUES (999999, 'nuova', 2, 1);
    INSERT INTO factory_class_info (factory_id, factory_class_id) VALUES (999999, 1)`);
  // Without an id the notice is ignored. With one, the name equals the typed text, so the same
  // search runs again and finds the new row; the later 'Hughes' differs from it and is put into
  // the field instead.
  await tell({ factoryName: 'nuova' });
  expect(screen.queryByRole('button', { name: 'nuova' })).toBeNull();
  await tell({ factoryID: 999999, factoryName: 'nuova' });
  await supplier('nuova');
  await tell({ factoryID: 100015, factoryName: 'Hughes' });
  fireEvent.press(await supplier('Hughes Tex 15'));
  expect(onSelect.mock.calls).toEqual([[{ id: '100015', comp_name: 'Hughes Tex 15', currency_id: '2' }]]);
  expect(routes()).toEqual(['DevScreen']);
});

test('the hint about new suppliers makes way for those that are found, for good', async () => {
  appKeyValueStorage.remove('SUPPLIER_GUIDE');
  await open({ onSelect: jest.fn() });
  const guide = 'No such supplier yet? Add it here';
  await supplier('Hughes Tex 15');
  type('niente');
  await screen.findByText(guide);
  type('hughes');
  await supplier('Hughes Tex 15');
  expect(screen.queryByText(guide)).toBeNull();
  type('nessuno');
  await screen.findByText('No data');
  expect(screen.queryByText(guide)).toBeNull();
});

// The refusal counts for one request, so the next press gets through. Of two quick presses the
// second is dropped, which leaves a single ProductAssociation in the routes.
test('the order goes on with its supplier, once, unless it is refused or the user has gone back', async () => {
  await open({ scanTk });
  const { server } = company;
  const address = '/App/getSaleOrderByQrcode';
  server.behave(address, { status: 0, info: 'Not yours', times: 1 });
  fireEvent.press(await supplier('Hughes Tex 15'));
  await screen.findByText('Not yours');
  expect(routes()).toEqual(['DevScreen', 'SelectSupplier']);

  fireEvent.press(await supplier('Hughes Tex 15'));
  fireEvent.press(await supplier('Hughes Tex 15'));
  await screen.findByText('S700911');
  expect(routes()).toEqual(['DevScreen', 'SelectSupplier', 'ProductAssociation']);
  act(() => navigation.goBack());

  // The answer takes 300 ms and the wait is 700, so it arrives after the user has left and must
  // not open a screen.
  server.behave(address, { delay: 300, times: 1 });
  fireEvent.press(await supplier('Hughes Tex 15'));
  act(() => navigation.goBack());
  await act(() => new Promise(resolve => setTimeout(resolve, 700)));
  expect(routes()).toEqual(['DevScreen']);
});

test('a text that is no code of an order is told at once', async () => {
  await open({ scanTk: 'no code' });
  fireEvent.press(await supplier('Hughes Tex 15'));
  await screen.findByText("This isn't the code of a supplier's sales order");
});
