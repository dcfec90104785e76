/*
 * Drives the customer list of a sample company through its swipe button "delete". One test checks
 * that a quick second tap doesn't open the row that moved up; the other checks that a failed
 * deletion shows a translated message and keeps the customer.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';

const company = withSampleCompany();

const row = (name: string) => screen.getByRole('button', { name });

/** Its buttons are drawn with the first touch. */
function pressDelete(name: string): void {
  fireEvent(row(name), 'startShouldSetResponderCapture');
  fireEvent.press(screen.getByRole('button', { name: t('delete') }));
}

test('the second of two taps on "delete" doesn’t open the customer who moves up', async () => {
  const navigation = await openScreen(company, 'ClientList');
  await screen.findByRole('button', { name: 'Abbigliamento Conti' });
  pressDelete('Abbigliamento Conti');
  const isListed = () => screen.queryByRole('button', { name: 'Abbigliamento Conti' }) !== null;
  await waitFor(() => expect(isListed()).toBe(false));
  // Falls within the 500 ms after the deletion in which `CustomerList` ignores presses on rows, so
  // the route count must stay at 1.
  fireEvent.press(row('Abbigliamento Conti 2'));
  await act(async () => {});
  expect(navigation.getState().routes).toHaveLength(1);
  // 600 ms outlast that period, so the same press now has to open the detail screen.
  await act(async () => new Promise(resolve => setTimeout(resolve, 600)));
  fireEvent.press(row('Abbigliamento Conti 2'));
  await act(async () => {});
  expect(navigation.getState().routes.at(-1)?.name).toBe('ClientDetail');
});

test.each([
  ['a broken connection', { disconnect: 'before' }, 'network_error_check_network'],
  ['a refusal without a reason', { status: 0 }, 'request_failed'],
] as const)('%s is told in the user’s language', async (_, behaviour, message) => {
  await openScreen(company, 'ClientList');
  await screen.findByRole('button', { name: 'Bennett Fashions' });
  company.server.behave('/Client/delete', { ...behaviour, times: 1 });
  pressDelete('Bennett Fashions');
  const told = () => useAppStore.getState().ui.toast?.message;
  await waitFor(() => expect(told()).toBeDefined());
  // Lets pending updates finish first, so a message that replaced the first one would be noticed.
  await act(async () => {});
  expect(told()).toBe(t(message));
  expect(row('Bennett Fashions')).toBeTruthy();
});
