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
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Abbigliamento Conti' })).toBeNull());
  fireEvent.press(row('Abbigliamento Conti 2'));
  await act(async () => {});
  expect(navigation.getState().routes).toHaveLength(1);
  await act(async () => new Promise(resolve => setTimeout(resolve, 600)));
  fireEvent.press(row('Abbigliamento Conti 2'));
  await act(async () => {});
  expect(navigation.getState().routes.at(-1)?.name).toBe('ClientDetail');
});

test('a broken connection is told in the user’s language', async () => {
  await openScreen(company, 'ClientList');
  await screen.findByRole('button', { name: 'Bennett Fashions' });
  company.server.behave('/Client/delete', { disconnect: 'before' });
  pressDelete('Bennett Fashions');
  const told = () => useAppStore.getState().ui.toast?.message;
  await waitFor(() => expect(told()).toBeDefined());
  await act(async () => {});
  expect(told()).toBe(t('network_error_check_network'));
  expect(row('Bennett Fashions')).toBeTruthy();
});
