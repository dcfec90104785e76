import { Alert } from 'react-native';
import { isAccepted, isAnswered, isUnreadable } from '#/network/answers';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { displayName, isSupplierAccount } from './UserRow';
import type { RemotePagedList } from './useRemotePagedList';
import { signedInUser, useUserConfiguration, useWithRight } from './userRights';
import {
  deleteRole,
  deleteUser,
  isRoleListed,
  isUserListed,
  type RoleIndexItem,
  refusalOf,
  type UserIndexItem,
  unlockUser,
} from './userServices';

export interface PermissionLists {
  company: RemotePagedList<UserIndexItem>;
  supplier: RemotePagedList<UserIndexItem>;
  role: RemotePagedList<RoleIndexItem>;
}

/** What is done to a row of the lists after a question. */
export function useUserActions(lists: PermissionLists) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const configuration = useUserConfiguration();
  const withRight = useWithRight();
  const listOf = (user: UserIndexItem) => (isSupplierAccount(user) ? lists.supplier : lists.company);

  const ask = (title: string, message: string, onConfirm: () => unknown) =>
    Alert.alert(t(title), message, [
      { text: t('Cancel'), style: 'cancel' },
      { text: t('Confirm'), style: 'destructive', onPress: () => void onConfirm() },
    ]);
  const accountOf = (user: UserIndexItem) => `${displayName(user)} ${user.user_name ?? ''}`;

  const unlock = async (user: UserIndexItem) => {
    const answer = await unlockUser(String(user.id), signedInUser(configuration).sys_id).catch(() => null);
    if (isAccepted(answer)) {
      listOf(user).updateById(user.id, row => ({ ...row, is_lock: 0 }));
      showToast({ message: t('unlock_success') });
    } else showToast({ message: refusalOf(answer) ?? t('network_error') });
  };

  /** What the server has no longer counts as deleted: by a request whose answer was lost, or by someone else. */
  const remove = async (
    id: string | number,
    request: (id: string) => Promise<unknown>,
    isStillListed: () => Promise<boolean>,
    { removeById }: Pick<PermissionLists['role'], 'removeById'>,
  ) => {
    const answer = await request(String(id)).catch(() => null);
    if (!isAccepted(answer) && (await isStillListed().catch(() => true))) {
      if (isUnreadable(answer)) showToast({ message: t('request_failed') });
      return;
    }
    removeById(id);
    // That someone else was faster the server has told.
    if (isAccepted(answer) || !isAnswered(answer)) showToast({ message: t('delete_success') });
  };

  return {
    withRight,
    unlock: (user: UserIndexItem) =>
      ask('confirm_unlock_user', accountOf(user), () => withRight('User', 'unlock', () => unlock(user))),
    deleteUser: (user: UserIndexItem) =>
      withRight('User', 'delete', () =>
        ask('confirm_delete_user', accountOf(user), () =>
          remove(user.id, deleteUser, () => isUserListed(user), listOf(user)),
        ),
      ),
    deleteRole: (role: RoleIndexItem) =>
      withRight('Role', 'delete', () =>
        ask('confirm_delete_role', role.role_name ?? '', () =>
          remove(role.id, deleteRole, () => isRoleListed(role), lists.role),
        ),
      ),
  };
}
