/*
 * Drives the whole association popup through its labelled fields and buttons and checks the rows
 * that it hands to `onConfirm`. `rowsOf` makes the rows, `popup` wraps the component in what it
 * needs around it, and `type` and `press` act as the user. The sample company stands in for the
 * host and its database. One query client serves all tests and is emptied after each.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { View } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { AssociationPopup } from './AssociationPopup';
import type { AssociationRow } from './AssociationRow';
import { storageProductToAssociationRow } from './storageProductToAssociationRow';

const company = withSampleCompany();
const queries = new QueryClient();
/** Lists float only beside a field that has a place. */
const places = View.prototype as never as {
  measure: (tell: (...frame: number[]) => void) => void;
};
beforeEach(() => {
  // Each view reports a size of 300 by 36 at 10, 100 on the page; the callback takes x, y, width,
  // height, pageX and pageY in this order.
  jest.spyOn(places, 'measure').mockImplementation(tell => tell(0, 0, 300, 36, 10, 100));
});
// The client outlives a test, so answers cached in one would otherwise turn up in the next.
afterEach(() => queries.clear());

/**
 * Real time passes inside `act`, so that state changes during the wait are applied before the test
 * goes on.
 */
const wait = (time: number) => act(() => new Promise(resolve => setTimeout(resolve, time)));
/**
 * Throws unless exactly one element matches, so the rows of a test need labels that differ, such
 * as "Product no. A" and "Product no. B".
 */
const field = (label: string) => screen.getByLabelText(label, { includeHiddenElements: true });
/**
 * The library gives up after one second by default, which is short for steps that wait on several
 * others.
 */
const patiently = { timeout: 10_000 };
async function press(name: string): Promise<void> {
  fireEvent.press(await screen.findByRole('button', { name, includeHiddenElements: true }, patiently));
}

/**
 * Gives each product one colour, "rosso", with all the sizes: `rowsOf(['A', 'B'], ['S', 'M'])`
 * makes two rows with two SKUs each.
 */
const rowsOf = (productNos: readonly string[], sizeNames: readonly string[]) =>
  productNos.map((productNo, at) => {
    const sizes = sizeNames.map(sizeName => ({ sizeName, quantity: 1 }));
    const colors = [{ colorName: 'rosso', quantity: 1, sizes }];
    return storageProductToAssociationRow({ productNo, quantity: 1, colors }, at);
  });

function popup(initialRows: readonly AssociationRow[], onConfirm = jest.fn()) {
  return (
    <QueryClientProvider client={queries}>
      <TestScreen>
        <AssociationPopup
          params={{ supplier: { id: '5', comp_name: 'Conti', currency_id: '2' } }}
          initialRows={initialRows}
          onClose={jest.fn()}
          onConfirm={onConfirm}
        />
      </TestScreen>
    </QueryClientProvider>
  );
}

/**
 * Leaves the field focused without a blur, so that a test decides itself when, or whether, typing
 * ends before the next step.
 */
async function type(label: string, text: string) {
  fireEvent.press(field(label));
  await wait(50);
  fireEvent(field(label), 'focus');
  fireEvent.changeText(field(label), text);
}

test('what was said stays when goods come in, and what is typed last is confirmed, too', async () => {
  const onConfirm = jest.fn();
  const { rerender } = render(popup(rowsOf(['A'], ['S']), onConfirm));
  await type('Size S', 'small');
  fireEvent(field('Size S'), 'blur');
  await wait(100);

  // B and size M are new here. The size "small" said for S of product A has to outlive this
  // change.
  rerender(popup(rowsOf(['A', 'B'], ['S', 'M']), onConfirm));
  await type('Product no. B', 'unknown here');
  // Pressed while the field of B still has the focus, so its text must be fetched by the
  // confirming itself.
  await press('Confirm');
  // The keyboard takes the focus away as it leaves.
  fireEvent(field('Product no. B'), 'blur');
  await waitFor(() => expect(onConfirm).toHaveBeenCalled(), patiently);
  // Arrays must match in length, too: this asks for a single call with one argument that holds two
  // rows. The empty object for M only asks that a mapping is there.
  expect(onConfirm.mock.calls).toMatchObject([
    [
      [
        { local: { skuMappings: { 'rosso\u001fS': { localSizeName: 'small' }, 'rosso\u001fM': {} } } },
        { local: { localProductId: '', localProductNo: 'unknown here' } },
      ],
    ],
  ]);
});

test('a product that the host has created is linked, with its picture', async () => {
  useAppStore.setState({ fixConfiguration: { purview: { Product: 'all' } } });
  const onConfirm = jest.fn();
  render(popup(rowsOf(['A'], ['S']), onConfirm));
  // The blanks around the number are typed on purpose: the address expected below has `N-1`
  // without them.
  await type('Product no. A', ' N-1 ');
  await press('+ New product');
  const newItem = expect.stringContaining('newProductAction?productName=N-1');
  const opened = { module: 'AppRouter', method: 'openUrl', args: [newItem, {}] };
  await waitFor(() => expect(company.host.calls).toContainEqual(opened), patiently);
  // The phone hears of it late.
  company.host.answer('AppDataRepository', 'syncDataWithServer', async () => {
    await new Promise(resolve => setTimeout(resolve, 200));
    await company.host.sql(`INSERT INTO product (id, product_no, to_hide) VALUES (9999, 'N-1', 1);
      INSERT INTO gallery (id, relation_type, relation_id, file_url) VALUES (99999, 1, 9999, 'new.png');
      INSERT INTO product_price_extend (id, product_id, type, currency_id, price) VALUES (999999, 9999, 1, 2, '8.5')`);
  });
  // The event comes before the product is in the database: the answer set above inserts it only
  // after 200 ms.
  await act(async () => company.host.emit('NativeNotNewProduct', { productID: 9999 }));
  // Confirming waits for what the product brings along.
  await press('Confirm');
  await waitFor(() => expect(onConfirm).toHaveBeenCalled(), patiently);
  // The price of 8.5 is stored for currency 2, which is the supplier's `currency_id` in `popup`.
  expect(onConfirm.mock.calls).toMatchObject([
    [
      [
        {
          local: {
            localProductId: '9999',
            localProductNo: 'N-1',
            imageUrl: expect.stringContaining('new.png'),
            priceFields: expect.arrayContaining([
              expect.objectContaining({ kind: 'purchase', value: '8.5' }),
            ]),
          },
        },
      ],
    ],
  ]);
});
