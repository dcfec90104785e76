/*
 * Opens a return order placed directly in the sample server's store and follows it through
 * display, printing and deletion as a user without sight of money. The figures are chosen so that
 * hidden sums can be told from visible ones. The steps build on one another: deletion comes last,
 * as it removes the order and leaves the page.
 */
import { fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { AppState, Image } from 'react-native';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { returnOrderStore } from '#standin/server/returnOrderActions';

const company = withSampleCompany({
  purview: { ReturnSaleOrder: 'update, delete' },
  login_user: { role_price: ['1'], user_id: '7' },
});
/**
 * Lists the first argument of each print call, in the order of the calls.
 */
const printed = () =>
  company.host.calls.filter(({ method }) => method === 'print').map(({ args }) => args[0]);

beforeAll(() => {
  AppState.currentState = 'active';
});

test('who may not see money sees what was refunded; the order is printed and deleted', async () => {
  const line = {
    product_id: '3',
    warehouse_id: '2',
    color_id: '1',
    size_id: '1',
    capability: '1',
    is_use: '1',
  };
  // 1200 pieces at 20 make 24,000, and 10% tax adds 2,400, which gives 26,400. Of this 1,500 has
  // been refunded.
  returnOrderStore.ordersOf(company.server).push({
    id: '9071',
    lock_version: '1',
    order_no: 'TH009071',
    document: {
      client_id: '3',
      currency_id: '2',
      basic_id: '1',
      return_order_date: '2026-12-01 09:30:00',
      sale_order_ids: ['103000', '103001'],
      product_comments: { 3: { comments: ' Torn seam ' } },
      detail: [{ ...line, id: '1', price: '20', discount: '1', quantity: '1200' }],
      iva: '10',
      tax_money: '2400',
      tax_arrears_money: '24000',
      pay: [{ paid_type: '1', money: '1500' }],
    },
  });
  await openScreen(company, 'ReturnOrder', { mode: 'view', id: '9071' });

  const footer = within(await screen.findByTestId('return-order-detail-footer'));
  // Without a comma, unlike the amounts.
  footer.getByText('1200');
  footer.getByText('1,500.00');
  expect(footer.queryByText('To refund')).toBeNull();
  screen.getByText('XS103000,XS103001');
  screen.getByText('Torn seam');
  screen.getByText('€1,500.00');
  // Nothing but space may precede the ×: the tax is shown, but the amount it is reckoned on is
  // left blank.
  screen.getByText(/^\s*× 10\.00% = €2,400\.00$/);
  // Neither the goods' total nor the total with tax may appear anywhere on the page.
  expect(screen.queryByText(/24,000|26,400/)).toBeNull();

  // Opens the menu afresh for each action and reads its picture before pressing, as the button may
  // be gone afterwards.
  const choose = async (name: string) => {
    fireEvent.press(screen.getByRole('button', { name: 'More' }));
    const action = await screen.findByRole('button', { name });
    const picture = within(action).UNSAFE_getByType(Image).props.source;
    fireEvent.press(action);
    return picture;
  };
  // Both actions are pressed within this line, from left to right, which fixes the order of the
  // print calls expected below.
  expect(await choose('Return order')).not.toEqual(await choose('Return invoice'));
  const resource = { type: 'returnSaleOrder', id: '9071' };
  await waitFor(() =>
    expect(printed()).toEqual([
      { resource, printType: 'order', language: 'cn' },
      { resource, printType: 'returnInvoice' },
    ]),
  );

  await choose('Delete');
  fireEvent.press(await screen.findByRole('button', { name: 'Confirm' }));
  // The host had opened this page: it takes the user back.
  await waitFor(() => expect(company.host.calls.some(({ method }) => method === 'goBack')).toBe(true));
  // Checks the store itself, since leaving the page alone wouldn't prove the deletion.
  expect(returnOrderStore.ordersOf(company.server).some(({ id }) => id === '9071')).toBe(false);
});
