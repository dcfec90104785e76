/*
 * Checks that the reset popup ignores the hardware back key while its request is pending, and
 * closes on the next press once the request has been refused. The service module is mocked, and
 * fake timers drive the clock.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { TestScreen } from '#standin/jest/TestScreen';
import { ResetPasswordPopup } from './ResetPasswordPopup';
import { resetUserPassword } from './userServices';

jest.mock('./userServices');

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the back key leaves the panel in place while the password is on its way', async () => {
  // Takes the resolver of the pending request, so the test decides when the server answers.
  let answer = (_envelope: unknown) => {};
  jest.mocked(resetUserPassword).mockReturnValue(
    new Promise(resolve => {
      answer = resolve as never;
    }),
  );
  const onClose = jest.fn();
  render(
    <TestScreen>
      <ResetPasswordPopup target={{ id: 5, user_name: '3471234' }} onClose={onClose} />
    </TestScreen>,
  );
  await act(() => jest.advanceTimersByTimeAsync(1000));
  for (const label of ['New Password', 'confirm_password']) {
    fireEvent.changeText(screen.getByLabelText(t(label)), 'abc123');
  }
  fireEvent.press(screen.getByLabelText(t('Preservation')));
  const pressBack = () =>
    act(async () => {
      DeviceEventEmitter.emit('hardwareBackPress');
      await jest.advanceTimersByTimeAsync(1000);
    });
  await pressBack();
  // A refusal ends the save without closing the panel, so it is the second back press that calls
  // `onClose`.
  await act(async () => answer({ status: 0, info: 'Refused' }));
  expect(screen.getByLabelText(t('New Password'))).toBeTruthy();
  expect(onClose).not.toHaveBeenCalled();
  await pressBack();
  expect(onClose).toHaveBeenCalledTimes(1);
});
