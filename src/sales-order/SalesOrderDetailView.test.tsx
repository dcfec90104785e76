/*
 * Opens the saved order's screen for a sample company and checks it from the user's side. The
 * first test stores an order of its own, compares the figures shown and follows the customer link;
 * the second counts what the host was asked to share and print. Orders must be in the store before
 * the screen opens.
 */
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { AppState } from 'react-native';
import type { ReactTestInstance } from 'react-test-renderer';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { saleOrderStore } from '#standin/server/salesOrderActions';

const company = withSampleCompany();

/**
 * What both lines of the stored order share; each adds its own id, price and quantity.
 */
const line = {
  product_id: '3',
  warehouse_id: '2',
  color_id: '1',
  size_id: '1',
  capability: '1',
  discount: '1',
};

/**
 * The given fields are spread last, so they win over the defaults.
 */
function storeOrder(document: object) {
  saleOrderStore.ordersOf(company.server).push({
    id: '71',
    lock_version: '1',
    order_no: 'XS000071',
    document: {
      client_id: '3',
      currency_id: '2',
      basic_id: '1',
      order_date: '2026-12-01 09:30:00',
      expect_shipping_date: '2026-12-20',
      addition: {},
      pr_money: '0',
      ...document,
    },
  });
}

beforeAll(() => {
  AppState.currentState = 'active';
});

test('a saved order shows returns apart, its tax with the rate, payments and change', async () => {
  // The figures belong together: 1200 - 3 = 1197, with 13.5% tax of 161.60 makes 1358.60, and 1500
  // paid less 141.40 change is the same. Hence the footer shows that sum twice and nothing is left
  // to pay. The rate is stored with a decimal comma.
  storeOrder({
    detail: [
      { ...line, id: '1', price: '1', quantity: '1200' },
      { ...line, id: '2', price: '1', quantity: '-3' },
    ],
    iva: '13,5',
    tax_money: '161.6',
    pay: [{ paid_type: '1', money: '1500' }],
    change_paid_type: '1',
    change_money: '141.4',
  });
  const navigation = await openScreen(company, 'SalesOrder', { mode: 'view', id: '71' });
  const footer = within(await screen.findByTestId('order-detail-footer'));
  footer.getByText('-3 +1200');
  // To be paid, and paid.
  expect(footer.getAllByText('1,358.60')).toHaveLength(2);
  screen.getByText(/× 13.50% = 161.60$/);
  screen.getByText(/^Change:/);
  expect(screen.queryByText('Still to pay')).toBeNull();

  fireEvent.press(screen.getByRole('link', { name: 'García Modas' }));
  await screen.findByText('Customer analysis');
  // Renamed in the phone's database while another page is open; on return the link must show the
  // new name.
  await company.host.sql("UPDATE company SET comp_name = 'García e Hijos' WHERE id = 3");
  act(() => navigation.popToTop());
  await screen.findByRole('link', { name: 'García e Hijos' });
});

test('two taps share or print a saved order once, and its waybill page by page', async () => {
  await openScreen(company, 'SalesOrder', { mode: 'view', id: '1' });
  // Boils the host's calls down to short names and drops the others. A missing page number joins
  // as nothing, so "order" stays bare and page 1 of a waybill is "waybill1".
  const done = () =>
    company.host.calls.flatMap(({ method, args: [asked] }) => {
      const { target, printType, pageNo } = (asked ?? {}) as Record<string, string>;
      return ['share', 'print'].includes(method) ? [[target ?? printType, pageNo].join('')] : [];
    });
  // The second press does not wait for the first to finish, yet only one call may come of the two.
  const twice = (button: ReactTestInstance) => {
    fireEvent.press(button);
    fireEvent.press(button);
  };
  await screen.findByTestId('order-detail-footer');
  twice(screen.getByRole('button', { name: 'Print' }));
  await waitFor(() => expect(done()).toEqual(['order']));

  fireEvent.press(screen.getByRole('button', { name: 'More' }));
  twice(await screen.findByRole('button', { name: 'WhatsApp' }));
  await waitFor(() => expect(done()).toEqual(['order', 'whatsapp']));

  fireEvent.press(screen.getByRole('button', { name: 'More' }));
  const waybill = await screen.findByRole('button', { name: 'Waybill' });
  // The button can be on screen before it may be pressed.
  await waitFor(() => expect(waybill).toBeEnabled());
  fireEvent.press(waybill);
  for (const page of ['1', '2']) {
    // The digit may also stand elsewhere on the screen, so the last match is pressed.
    fireEvent.press((await screen.findAllByText(page)).at(-1) as ReactTestInstance);
  }
  await waitFor(() => expect(done().slice(2)).toEqual(['waybill1', 'waybill2']));
});
