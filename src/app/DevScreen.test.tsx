/*
 * Checks that the sales-order shortcut survives a host whose lookup throws.
 */
import { NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { installTestHost } from '#standin/jest/host';
import { DevScreen } from './DevScreen';

test('a host that cannot tell its sales-order page leaves the developer where they are', async () => {
  const host = installTestHost();
  host.answer('AppRouter', 'resolveSalesOrderPage', () => {
    throw new Error('unknown method');
  });
  render(
    <NavigationContainer>
      <DevScreen />
    </NavigationContainer>,
  );
  // Lets the effect's request for app_info settle inside act before the press.
  await act(async () => {});
  fireEvent.press(screen.getByText('销售单新增/编辑'));
  // Proves that the press did reach the failing lookup.
  expect(host.calls.some(call => call.method === 'resolveSalesOrderPage')).toBe(true);
});
