/*
 * Checks that a change made in the order's form is worked out from the order getDraft returns at
 * that moment, not from the draft the form was last drawn with. Every case gives the form two
 * different orders, performs a user's action and looks at the last patch passed to onDraftChange.
 * The two orders have different sums, so a patch based on the drawn one cannot match.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { OrderMoreForm } from '#/order/form/OrderMoreForm';
import type { OrderItem } from '#/order/lines/OrderItem';
import { enableSalesOrderTaxPatch } from '#/order/lines/orderTotals';
import { buildSummaryPatch } from '#/payments/buildSummaryPatch';
import { SingleOpenSwipeProvider } from '#/ui/swipe/SingleOpenSwipe';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { salesOrderMoreForm } from './salesOrderMoreForm';

withSampleCompany();
beforeEach(() => setTestConfig({ login_user: { role_price: ['1', '2'] } }));
const queries = new QueryClient();
// Dropping the cached queries also stops their clean-up timers, which could keep Jest waiting at
// the end.
afterAll(() => queries.clear());

/**
 * The summary is computed last, from the items and the patch together: 453 with a discount of 3
 * leaves 450 to be received.
 */
function orderOf(amount: number, patch: OrderDraftPatch = {}): OrderDraft {
  const items = [{ amount, quantity: 1 } as OrderItem];
  const draft = { ...createBasicOrderDraft(), currencyId: '2', items, ...patch };
  return { ...draft, ...buildSummaryPatch(draft, {}) };
}

function taxed(draft: OrderDraft): OrderDraft {
  return { ...draft, ...enableSalesOrderTaxPatch({ ...draft, taxRate: '10' }) };
}

const hidden = { includeHiddenElements: true };

/** The topmost of that text: popups repeat what stands below them. */
function press(text: string): void {
  // Presses the last match alone; getAllByText throws when there is none, so a missing button
  // fails the case.
  for (const found of screen.getAllByText(text, hidden).slice(-1)) fireEvent.press(found);
}

// The figures follow from the newest order: 453 - 1 is 452, where the drawn 302 would give 301.
// For the cents, 453.4 - 2.2 leaves 451.2, so 0.2 joins the discount to make 2.4, and 451 remains.
// A tax of 20% on 453 is 90.6.
test.each<[string, OrderDraft, OrderDraft, () => unknown, OrderDraftPatch]>([
  [
    'a typed discount',
    orderOf(302),
    orderOf(453),
    () => fireEvent.changeText(screen.getByTestId('order-more-field-discountAmount-input'), '1'),
    { discountAmount: 1, unreceivedAmount: 452 },
  ],
  [
    'the cents that are dropped',
    orderOf(302.4),
    orderOf(453.4, { discountAmount: 2.2 }),
    () => press(t('wipeZero')),
    { discountAmount: 2.4, unreceivedAmount: 451 },
  ],
  [
    'a tax rate',
    taxed(orderOf(302)),
    taxed(orderOf(453)),
    () => fireEvent.changeText(screen.getByLabelText('%'), '20'),
    { taxAmount: 90.6, unreceivedAmount: 543.6 },
  ],
  [
    'another extra charge',
    orderOf(302, { extraCharges: [{ id: '1', name: 'Parcel', amount: 5 }] }),
    orderOf(453, { extraCharges: [{ id: '1', name: 'Parcel', amount: 5 }], discountAmount: 3 }),
    () => {
      // The 7 replaces the old 5: 453 + 7 - 3 = 457.
      press('Parcel');
      fireEvent.changeText(screen.getByLabelText(t('Sum'), hidden), '7');
      press(t('Confirm'));
    },
    { extraFeeAmount: 7, unreceivedAmount: 457 },
  ],
  [
    'a payment',
    orderOf(302),
    orderOf(453, { discountAmount: 3 }),
    async () => {
      press(t('Pay'));
      const cash = await screen.findByLabelText('Cash', hidden);
      fireEvent.press(cash);
      // No amount is typed, yet 450 is expected: what 453 less the discount of 3 leaves to pay.
      fireEvent(cash, 'focus');
      press(t('Confirm'));
    },
    { discountAmount: 3, receivedAmount: 450, unreceivedAmount: 0 },
  ],
])('%s starts from the newest order, drawn or not', async (_, drawn, newest, act, expected) => {
  const onDraftChange = jest.fn<void, [OrderDraftPatch]>();
  render(
    <QueryClientProvider client={queries}>
      <GestureHandlerRootView>
        <TestScreen>
          <SingleOpenSwipeProvider>
            <OrderMoreForm
              editable={true}
              draft={drawn}
              getDraft={() => newest}
              sections={salesOrderMoreForm}
              onDraftChange={onDraftChange}
            />
          </SingleOpenSwipeProvider>
        </TestScreen>
      </GestureHandlerRootView>
    </QueryClientProvider>,
  );
  await act();
  // Other keys in the patch are ignored; without a call the value is undefined, which fails too.
  expect(onDraftChange.mock.lastCall?.[0]).toMatchObject(expected);
});
