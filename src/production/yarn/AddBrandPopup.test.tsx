/*
 * Checks that the back button can't close the brand popup while a request is open, and closes it
 * once the server has refused. The request is held open by a promise that the test resolves by
 * hand.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { TestScreen } from '#standin/jest/TestScreen';
import { AddBrandPopup } from './AddBrandPopup';
import { addClientBrand } from './productionApi';

jest.mock('./productionApi');
jest.mock('#/bridge/nativeHelpers', () => ({ syncDataWithServer: jest.fn(async () => {}) }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * Runs the timers of one second, and the promises that settle meanwhile, inside `act`, so that the
 * screen is up to date afterwards.
 */
const wait = () => act(() => jest.advanceTimersByTimeAsync(1000));
const pressBack = () => act(async () => DeviceEventEmitter.emit('hardwareBackPress'));

test('the popup stays while its brand is being stored, and can be left once that has failed', async () => {
  const told = { onConfirm: jest.fn(), onClose: jest.fn() };
  render(
    <TestScreen>
      <AddBrandPopup visible={true} client="7" brandName="Luna" {...told} />
    </TestScreen>,
  );
  await wait();
  let refuse = () => {};
  jest.mocked(addClientBrand).mockReturnValueOnce(
    new Promise(resolve => {
      // Handed out of the promise, so the test decides when the refusal arrives.
      refuse = () => resolve({ status: 0, info: 'There is one' } as never);
    }),
  );
  fireEvent.press(screen.getByRole('button', { name: '确定' }));
  await wait();
  expect(addClientBrand).toHaveBeenCalledTimes(1);
  await pressBack();
  expect(told.onClose).not.toHaveBeenCalled();

  refuse();
  await wait();
  await pressBack();
  expect(told.onClose).toHaveBeenCalledTimes(1);
  expect(told.onConfirm).not.toHaveBeenCalled();
});
