/*
 * Uses the size popup as a user would, finding its parts by role and label, while the request and
 * the sync with the phone are mocked. `open` sets the configuration, draws the popup and returns
 * the callbacks to look at; `confirm` presses the button and lets the answer arrive. The answer
 * has to be set before `confirm` is called.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { addSizeScheme } from '#/production/schemeRequests';
import { useAppStore } from '#/store/useAppStore';
import { TestScreen } from '#standin/jest/TestScreen';
import { AddSizeSchemePopup } from './AddSizeSchemePopup';

jest.mock('#/production/schemeRequests');
jest.mock('#/bridge/nativeHelpers', () => ({ syncDataWithServer: jest.fn(async () => {}) }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * The async variant also lets promises settle between timers, so an awaited answer has been dealt
 * with when this returns.
 */
const wait = () => act(() => jest.advanceTimersByTimeAsync(1000));
const confirm = async () => {
  fireEvent.press(screen.getByRole('button', { name: 'Confirm' }));
  await wait();
};

async function open(configuration: Record<string, unknown>) {
  useAppStore.setState({ fixConfiguration: configuration });
  const told = { onConfirm: jest.fn(), onClose: jest.fn() };
  // A query client of its own keeps cached answers from passing from one test to the next.
  render(
    <QueryClientProvider client={new QueryClient()}>
      <TestScreen>
        <AddSizeSchemePopup targetScheme={{ sizeCode: '', sizeName: ' 44 ' }} {...told} />
      </TestScreen>
    </QueryClientProvider>,
  );
  await wait();
  return told;
}

test('a size is sent as it was entered; a refused one can be corrected', async () => {
  const { onConfirm, onClose } = await open({});
  jest.mocked(addSizeScheme).mockResolvedValueOnce({ status: 0, info: 'There is one' } as never);
  await confirm();
  // A refusal shows the server's own text and leaves the popup open, so the entry can be changed
  // and sent again.
  expect(useAppStore.getState().ui.toast).toMatchObject({ message: 'There is one' });
  expect(onClose).not.toHaveBeenCalled();

  fireEvent.changeText(screen.getByLabelText('Size'), '46');
  fireEvent.press(screen.getByRole('radio', { name: 'Yes' }));
  // Some servers write the status as a text.
  jest.mocked(addSizeScheme).mockResolvedValueOnce({ status: '1', id: 7 } as never);
  await confirm();
  // The name came in as ' 44 ' and is sent without its blanks. The untouched choice gives '2', and
  // there is no `size_no`, as the configuration is empty.
  expect(jest.mocked(addSizeScheme).mock.calls).toEqual([
    [{ size_name: '44', is_default: '2', group_name: '' }],
    [{ size_name: '46', is_default: '1', group_name: '' }],
  ]);
  expect(onConfirm.mock.calls).toEqual([[{ id: '7', sizeCode: '', sizeName: '46', isDefault: '1' }]]);
  expect(onClose).toHaveBeenCalledTimes(1);
  // The refused one may be there already, and not on the phone.
  expect(jest.mocked(syncDataWithServer).mock.calls).toEqual([[['size']], [['size']]]);
});

test('where sizes are numbered by hand, the number is needed, and the back key waits for the answer', async () => {
  // The setting is a number here, which must work like the text '2'.
  const { onClose } = await open({ setauto_size_no: 2 });
  expect(screen.getByRole('button', { name: 'Confirm' }).props.accessibilityState).toMatchObject({
    disabled: true,
  });
  fireEvent.changeText(screen.getByLabelText('Size no.'), '044');
  // This promise never settles, so the popup is still sending when the back key comes.
  jest.mocked(addSizeScheme).mockReturnValueOnce(new Promise(() => {}));
  await confirm();
  expect(addSizeScheme).toHaveBeenLastCalledWith(expect.objectContaining({ size_no: '044' }));
  await act(async () => DeviceEventEmitter.emit('hardwareBackPress'));
  expect(onClose).not.toHaveBeenCalled();
});
