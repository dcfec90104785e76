/*
 * Drives the user form and its hook against mocked services and a mocked native bridge. The first
 * test presses the save button in the header while the client types are not yet known, then
 * follows what is sent, refreshed and shown. The second runs the hook alone and checks that an
 * applicant's form opens whether or not the host finishes its copy.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { useAppStore } from '#/store/useAppStore';
import { TestScreen } from '#standin/jest/TestScreen';
import { UserForm } from './UserForm';
import { addUser, editUser, getClientTypeByRoleId, getFactoriesByMobile, updateUser } from './userServices';
import { useUserForm } from './useUserForm';

jest.mock('#/bridge/nativeHelpers');
jest.mock('./userServices');

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a user is stored once, and only with the client types of the role; a save without an answer is told', async () => {
  const user = {
    id: '5',
    user_type: '1',
    user_name: '3471234',
    area_code: '39',
    real_name: 'Anna',
    role_id: '2',
  };
  jest.mocked(editUser).mockResolvedValue({ status: 1, rs: user } as never);
  // The first save gets a page of HTML instead of an object with a status, which counts as no
  // answer; later saves succeed.
  jest
    .mocked(updateUser)
    .mockResolvedValueOnce('<html>' as never)
    .mockResolvedValue({ status: 1 });
  const refreshList = jest.fn(async () => {});
  let answerTypes = (_answer: unknown) => {};
  // The first request for client types is refused, so saving has to ask again. That second request
  // stays open until `answerTypes` is called.
  jest
    .mocked(getClientTypeByRoleId)
    .mockResolvedValueOnce({ status: 0, info: 'Busy' })
    .mockReturnValue(
      new Promise(resolve => {
        answerTypes = resolve as never;
      }),
    );
  let header: ReactElement<{ onPress: () => void }> | undefined;
  // Each call of `setOptions` renders the header anew, so `header` holds the latest button and its
  // current handler.
  const navigation = {
    isFocused: () => true,
    setOptions: (options: { headerRight: () => typeof header }) => {
      header = options.headerRight();
    },
  };
  const client = new QueryClient();
  render(
    <QueryClientProvider client={client}>
      <TestScreen>
        <UserForm navigation={navigation as never} route={{ params: { id: '5', refreshList } }} />
      </TestScreen>
    </QueryClientProvider>,
  );
  await act(async () => {});
  fireEvent.changeText(screen.getByLabelText(t('attention')), 'back on Monday');
  const pressSave = () =>
    act(async () => {
      header?.props.onPress();
      await jest.advanceTimersByTimeAsync(150);
    });
  await pressSave();
  // The press is waiting for the client types: nothing has been stored yet, and the loading toast
  // is up.
  expect(updateUser).not.toHaveBeenCalled();
  expect(useAppStore.getState().ui.toast?.type).toBe('loading');
  const client_type = [{ id: 7, client_type_name: 'Shops' }];
  await act(async () => answerTypes({ status: 1, client_type, user_client_type_access: { 7: 1 } }));
  // The entry { 7: 1 } in the answer grants type 7, and the save is expected to send this as the
  // list [7].
  const sent = [expect.objectContaining({ id: '5', comments: 'back on Monday', client_type_access: [7] })];
  expect(jest.mocked(updateUser).mock.calls).toEqual([sent]);
  // It may be stored all the same.
  expect(refreshList).toHaveBeenCalledTimes(1);
  expect(useAppStore.getState().ui.toast?.message).toBe(t('Save failed'));
  await pressSave();
  await pressSave();
  // The second press saves again and succeeds. The third sends nothing more, which leaves two
  // calls for three presses.
  expect(jest.mocked(updateUser).mock.calls).toEqual([sent, sent]);
  client.clear();
});

test.each([
  ['has copied the suppliers', async () => 'sync_success', '7'],
  ['never answers', () => new Promise(() => {}), undefined],
])('an applicant’s form opens where the host %s', async (_, copy, supplier) => {
  jest.mocked(addUser).mockResolvedValue({ status: 1 });
  jest.mocked(getFactoriesByMobile).mockResolvedValue([{ id: 7, value: 'Filati Rossi' }]);
  jest.mocked(syncDataWithServer).mockImplementation(copy);
  const params = { factoryChainApply: { mobile: '3471234', area_code: '39' } };
  const { result } = renderHook(() => useUserForm(params));
  // In one of the two cases the copy never settles, so the hook has to stop waiting within these
  // ten seconds of fake time.
  await act(() => jest.advanceTimersByTimeAsync(10_000));
  expect(result.current).toMatchObject({ isLoading: false, error: undefined });
  // The supplier is chosen only where the copy was reported as done, and its numeric id 7 is
  // expected as the string '7'.
  expect(result.current.user.command.comp_id).toBe(supplier);
});
