import { act, renderHook, waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';
import { isAccepted } from '#/network/answers';
import { useAppStore } from '#/store/useAppStore';
import { createRandom } from '#standin/company/random';
import { callServerOf, playBadConnection } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import { type HeldRecord, type RecordContent, saveRecord } from './recordSaving';
import { useRemotePagedList } from './useRemotePagedList';
import { useRoleForm } from './useRoleForm';
import { editUser, getRoleIndex, getUserIndex, type RoleIndexItem } from './userServices';
import { useUserActions } from './useUserActions';
import { useUserForm } from './useUserForm';

const company = withSampleCompany();
callServerOf(company);

const seeds = Array.from({ length: 20 }, (_, seed) => seed + 1);
const allRoles = async () => (await getRoleIndex({ nextPage: 1, listRows: 500 })).list;

async function open<Form extends { isLoading: boolean }>(useForm: () => Form) {
  const { result } = renderHook(useForm);
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  return () => result.current;
}

test.each(seeds)(
  'a role is stored once, changed and deleted, however bad the connection (%i)',
  async seed => {
    const random = createRandom(seed);
    const { insist, untilQuiet } = playBadConnection(random);
    const before = await allRoles();
    const isNew = ({ id }: RoleIndexItem) => before.every(other => other.id !== id);
    const someName = () => `Role ${random.integer(1, 3)}`;

    const firstName = someName();
    const newRole = await open(() => useRoleForm(undefined, firstName));
    await insist(async attempt => {
      if (attempt > 0 && random.chance(0.3)) act(() => newRole().patchRole({ role_name: someName() }));
      return isAccepted(await newRole().save());
    });
    const [added, ...doubles] = (await allRoles()).filter(isNew);
    expect(doubles).toEqual([]);
    expect(added?.role_name).toBe(newRole().role.role_name);

    const changedRole = await open(() => useRoleForm(added?.id as string));
    await insist(async attempt => {
      const comment = `Until ${random.integer(1, 30)} May`;
      if (attempt === 0 || random.chance(0.3)) act(() => changedRole().patchRole({ comment }));
      return isAccepted(await changedRole().save());
    });
    expect((await allRoles()).find(isNew)?.comment).toBe(changedRole().role.comment);

    const { result } = renderHook(() => {
      const list = useRemotePagedList(getRoleIndex, [], 500);
      return { list, ...useUserActions({ company: list, supplier: list, role: list }) };
    });
    await waitFor(() => expect(result.current.list.items.some(isNew)).toBe(true));
    jest.spyOn(Alert, 'alert').mockImplementation((_title, _message, buttons) => buttons?.[1]?.onPress?.());
    await insist(async () => {
      await act(async () => {
        result.current.deleteRole(added as RoleIndexItem);
        await untilQuiet();
      });
      return !result.current.list.items.some(isNew);
    });
    expect((await allRoles()).some(isNew)).toBe(false);
  },
);

test.each(seeds)('a changed user is stored, however bad the connection (%i)', async seed => {
  const random = createRandom(seed);
  const { insist } = playBadConnection(random);
  const [{ id = '' } = {}] = (await getUserIndex({ type: '1', nextPage: 1, listRows: 1 })).list;
  const form = await open(() => useUserForm({ id: String(id) }));
  await form().hasClientTypes();
  await insist(async attempt => {
    const comments = `Until ${random.integer(1, 30)} May`;
    if (attempt === 0 || random.chance(0.3)) act(() => form().patchUserForm({ comments }));
    return isAccepted(await form().save());
  });
  expect((await editUser(String(id))).rs).toMatchObject({ comments: form().user.comments });
});

test('a user is saved where the server tells no status with what is read, also after a lost answer', async () => {
  const withoutStatus = { change: ({ status, ...answer }: Record<string, unknown>) => answer };
  for (const action of ['/User/edit', '/Ajax/getClientTypeByRoleId']) {
    company.server.behave(action, withoutStatus);
  }
  const [{ id = '' } = {}] = (await getUserIndex({ type: '1', nextPage: 1, listRows: 1 })).list;
  const form = await open(() => useUserForm({ id: String(id) }));
  expect(await form().hasClientTypes()).toBe(true);
  act(() => form().patchUserForm({ comments: 'On Mondays' }));
  company.server.behave('/User/update', { disconnect: 'after', times: 1 });
  expect(isAccepted(await form().save())).toBe(false);
  expect(isAccepted(await form().save())).toBe(true);

  company.server.behave('/Ajax/getClientTypeByRoleId', { change: () => '<html>' });
  await act(() => form().loadClientTypeAccess(form().user.role_id, String(id)));
  expect(useAppStore.getState().ui.toast?.message).toBe(t('request_failed'));
  expect(await form().hasClientTypes()).toBe(false);
});

test('after a lost save, what someone else has changed is refused once, and then saved over', async () => {
  const server = { lockVersion: 2, content: { comment: 'theirs' } as RecordContent };
  const requests = {
    insert: async () => ({ status: 0 }),
    async update({ id, lock_version, ...content }: RecordContent) {
      if (lock_version !== server.lockVersion) return { status: 0, info: 'Changed by someone else' };
      Object.assign(server, { content, lockVersion: server.lockVersion + 1 });
      return { status: 1 };
    },
    read: async (id: string) => ({ id, ...server }),
  };
  const held: HeldRecord = { id: '7', lockVersion: 1 };
  const progress = { held, unanswered: { comment: 'mine' } };
  const save = () => saveRecord(progress, { comment: 'mine' }, requests);
  expect([(await save()).status, server.content]).toEqual([0, { comment: 'theirs' }]);
  expect([(await save()).status, server.content]).toEqual([1, { comment: 'mine' }]);
});
