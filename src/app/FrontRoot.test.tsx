import { act, screen } from '@testing-library/react-native';
import { BackHandler, DeviceEventEmitter, View } from 'react-native';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';

import { FrontRoot } from './FrontRoot';

const company = withSampleCompany();

const pressBack = () => act(async () => void DeviceEventEmitter.emit('hardwareBackPress'));

test('the back button closes pages of the root in front only; a touched root comes to the front', async () => {
  const exitApp = jest.spyOn(BackHandler, 'exitApp').mockImplementation();
  const below = await openScreen(company, 'ClientList');
  await act(async () => below.navigate('AddressList', { clientID: '1' }));
  const rootBelow = screen.UNSAFE_getByType(FrontRoot).findByType(View);
  const above = await openScreen(company, 'ClientList');
  expect([below.isFocused(), above.isFocused()]).toEqual([false, true]);

  await pressBack();
  expect(exitApp).toHaveBeenCalledTimes(1);
  expect(below.getState().routes).toHaveLength(2);

  await act(async () => above.navigate('AddressList', { clientID: '1' }));
  // `fireEvent` knows only what was drawn last.
  act(() => rootBelow.props.onStartShouldSetResponderCapture());
  await pressBack();
  expect([below, above].map(root => root.getState().routes.length)).toEqual([1, 2]);
  expect([below.isFocused(), above.isFocused()]).toEqual([true, false]);

  screen.unmount();
  await pressBack();
  expect(exitApp).toHaveBeenCalledTimes(2);
});
