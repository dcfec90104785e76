/*
 * Opens the user form for a new account on a sample company and checks the messages shown when the
 * account type is missing and when the right to add a role is missing.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';

/**
 * Of the role rights only 'index' is granted, so adding a role has to be refused.
 */
const company = withSampleCompany({ purview: { User: 'all', Role: ['index'] } });
const told = () => useAppStore.getState().ui.toast?.message;

test('a form that is opened first asks for the account type, and offers no role that its user may not make', async () => {
  const navigation = await openScreen(company, 'UserForm');
  // The configuration comes after the form has been drawn.
  fireEvent.press(await screen.findByLabelText(t('account_type')));
  // Lets pending updates finish before the form is saved.
  await act(async () => {});
  fireEvent.press(screen.getByRole('button', { name: t('Preservation') }));
  await waitFor(() => expect(told()).toBe(t('Please select user type')));

  fireEvent.press(screen.getByText(t('Please select role')));
  fireEvent.press(await screen.findByRole('button', { name: t('New role') }));
  await waitFor(() => expect(told()).toBe(t('Without permission')));
  expect(navigation.getState().routes.map(({ name }) => name)).toEqual(['UserForm']);
});
