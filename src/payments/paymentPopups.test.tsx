/*
 * Checks that several quick presses on the popup triggers of one order end with a single open
 * popup, that of the last press. The order, tax and extra-charge triggers are drawn together in
 * one `OrderBottomSheetScope`, pressed in turn, and looked at once the ways of paying have been
 * read.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { executeSqlWithContext } from '#/bridge/appChannels';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { OrderBottomSheetScope } from '#/order/form/OrderBottomSheetScope';
import { Text } from '#/ui/Text';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { loadPaymentMethods } from './paymentOptions';
import { SalesOrderExtraChargeAction } from './SalesOrderExtraChargeAction';
import { SalesOrderPaymentPopupTrigger } from './SalesOrderPaymentPopup';

withSampleCompany();

const draft = { ...createBasicOrderDraft(), currencyId: '2' };
const order = { draft, getDraft: () => draft };
const cache = new QueryClient();

/**
 * Runs the read inside `act`, so that the state updates it sets off are applied before the test
 * goes on.
 */
const waysOfPayingRead = () =>
  act(async () => {
    await loadPaymentMethods(sql => executeSqlWithContext({ sql }), '2');
  });

beforeAll(waysOfPayingRead);
afterAll(() => cache.clear());

test.each([
  [['pay', 'pay the tax'], 'Tax paid'],
  [['pay the tax', 'pay', 'pay the tax'], 'Tax paid'],
  [['pay the tax', 'pay'], 'Payment'],
  [['pay', 'Extra charges'], 'Kind of charge'],
])('of %j, pressed before the ways of paying are read, only the last one opens', async (pressed, shown) => {
  render(
    <GestureHandlerRootView>
      <QueryClientProvider client={cache}>
        <OrderBottomSheetScope>
          <TestScreen>
            {(['order', 'tax'] as const).map(mode => (
              <SalesOrderPaymentPopupTrigger
                key={mode}
                {...order}
                mode={mode}
                renderTrigger={open => <Text onPress={open}>{mode === 'tax' ? 'pay the tax' : 'pay'}</Text>}
              />
            ))}
            <SalesOrderExtraChargeAction {...order} amountText="" />
          </TestScreen>
        </OrderBottomSheetScope>
      </QueryClientProvider>
    </GestureHandlerRootView>,
  );
  // The presses follow each other without an await, so no earlier one gets time to finish opening.
  for (const text of pressed) fireEvent.press(screen.getByText(text));
  await waysOfPayingRead();
  // Exactly one button is expected: a second popup left open below the last would add another
  // 'Confirm'.
  expect(screen.getAllByText('Confirm')).toHaveLength(1);
  expect(screen.getByText(shown)).toBeOnTheScreen();
});
