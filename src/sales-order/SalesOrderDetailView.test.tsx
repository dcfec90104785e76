import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { saleOrderStore } from '#standin/server/salesOrderActions';

const company = withSampleCompany();

const line = {
  product_id: '3',
  warehouse_id: '2',
  color_id: '1',
  size_id: '1',
  capability: '1',
  discount: '1',
};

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
  await company.host.sql("UPDATE company SET comp_name = 'García e Hijos' WHERE id = 3");
  act(() => navigation.popToTop());
  await screen.findByRole('link', { name: 'García e Hijos' });
});
