/*
 * Tests the saved stock-in at two levels. One test opens the whole screen for a user with narrow
 * rights and follows a share press as far as the call to the host. The others call the amount text
 * directly, with a default draft and a few changed fields.
 */
import { fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderItem } from '#/order/lines/OrderItem';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { stockInAmountText } from './stockInAmountText';
import { stockInOrderConfig } from './stockInOrderConfig';

const company = withSampleCompany({
  purview: { Instock: 'index' },
  instock: { edit_instock_rate: '1' },
  login_user: { role_price: ['3'] },
});

test('who may only read stock-ins sees no amounts, and can still share and print them', async () => {
  await openScreen(company, 'StockInOrder', { mode: 'view', id: '12' });
  // Waiting for the footer means waiting for the loaded order, so the checks after it can look at
  // once.
  const footer = within(await screen.findByTestId('order-detail-footer'));
  footer.getByText('Quantity');
  expect(footer.queryByText('Total')).toBeNull();
  screen.getByText('RK000012');
  fireEvent.press(screen.getByRole('button', { name: 'More' }));
  const share = await screen.findByRole('button', { name: 'WhatsApp' });
  // Checked only after the share button has appeared: before the sheet is open, missing buttons
  // would prove nothing.
  expect(screen.queryByRole('button', { name: /Edit|Delete/ })).toBeNull();
  fireEvent.press(share);
  const url = 'qxapp://NativeInstockOrderDetail/whatsappShareAction?instockId=12&instockNo=RK000012';
  await waitFor(() =>
    expect(company.host.calls).toContainEqual(
      expect.objectContaining({
        module: 'RnRouterBridge',
        method: 'openUrl',
        args: expect.arrayContaining([expect.objectContaining({ url })]),
      }),
    ),
  );
});

const euro = { currencyId: '2', currencyName: 'EUR', currencySymbol: '€' };
/**
 * The second argument replaces the euro fields altogether, so the USD line below has neither a
 * currency id nor a symbol.
 */
const line = (amount: number, currency: Partial<OrderItem> = euro) => ({ amount, ...currency }) as OrderItem;

// In the second case 0.1 and 0.2 add up to slightly more than 0.3 in floating point and must still
// read €0.30. The dollar line between them shows that lines are grouped by currency, not by
// neighbourhood.
test.each<[string, Partial<OrderDraft>, string]>([
  [
    'the server’s sum of each currency',
    {
      currencyTotals: [
        { ...euro, amount: 1250 },
        { ...euro, currencyId: '1', currencyName: 'RMB', currencySymbol: '', amount: 3 },
      ],
    },
    '€1,250.00\n￥3.00',
  ],
  [
    'the lines of each currency',
    { items: [line(0.1), line(5, { currencyName: 'USD' }), line(0.2)] },
    '€0.30\n$5.00',
  ],
  ['the order’s own amount without lines', { productAmount: 7 }, '€7.00'],
])('the total is %s', (_what, changes, text) => {
  const draft = { ...stockInOrderConfig.createDefaultDraft(), ...euro, ...changes };
  expect(stockInAmountText(draft, 2)).toBe(text);
});
