import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { savedConfiguration } from '#standin/server/configurationActions';

const company = withSampleCompany();
const toast = () => useAppStore.getState().ui.toast?.message;
const choice = (name: string) => screen.getByRole('radio', { name });
const onPc = 'as on the PC';
const inApp = 'as in the app';
const savedMode = () => savedConfiguration(company.server).app_config.order_share_mode;

test('the first of two hasty taps is saved, and what the server refuses stays as it was', async () => {
  await openScreen(company, 'ShareSetting');
  await waitFor(() => expect(choice(onPc)).toBeChecked());

  // Refuses a single time, so the same tap can succeed further down.
  company.server.behave('/Ajax/updateAppToConfig', { status: 0, info: 'Not today', times: 1 });
  fireEvent.press(choice(inApp));
  await waitFor(() => expect(toast()).toBe('Not today'));
  expect(choice(onPc)).toBeChecked();

  // The radios are disabled during a save, so the next taps have to wait until the refused one is
  // over.
  await waitFor(() => expect(choice(inApp)).toBeEnabled());
  // Both before the screen is drawn again.
  act(() => {
    fireEvent.press(choice(inApp));
    fireEvent.press(choice(onPc));
  });
  await waitFor(() => expect(toast()).toBe('Saved'));
  expect(choice(inApp)).toBeChecked();
  expect(savedMode()).toBe('2');
  // Just one call, with '2': neither the refused attempt nor the second tap may reach the host.
  expect(company.host.calls.filter(({ method }) => method === 'setOrderShareMode')).toMatchObject([
    { args: ['2'] },
  ]);
});

test('a host that can’t follow doesn’t hold the choice back', async () => {
  // The host's failure comes after the server has accepted, so the toast still says "Saved" and
  // the radio stays on the new choice.
  company.host.answer('AppDataRepository', 'setOrderShareMode', () => Promise.reject(new Error('No room')));
  await openScreen(company, 'ShareSetting');
  await waitFor(() => expect(choice(onPc)).toBeEnabled());
  fireEvent.press(choice(onPc));
  await waitFor(() => expect(toast()).toBe('Saved'));
  expect(savedMode()).toBe('1');
  expect(choice(onPc)).toBeChecked();
});

test('a server that writes its status as a text has saved, too', async () => {
  // Keeps the rest of the server's answer and replaces only its status, by the text '1'.
  const change = (answer: object) => ({ ...answer, status: '1' });
  company.server.behave('/Ajax/updateAppToConfig', { change, times: 1 });
  await openScreen(company, 'ShareSetting');
  await waitFor(() => expect(choice(inApp)).toBeChecked());
  fireEvent.press(choice(onPc));
  await waitFor(() => expect(toast()).toBe('Saved'));
  expect(choice(onPc)).toBeChecked();
});
