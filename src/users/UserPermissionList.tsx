/*
 * Shows a company's user accounts, its supplier accounts where it has them, and its roles as three
 * paged lists lying on each other, with the tabs and the add button placed in the navigation
 * header. Two states, the tab and the chosen user list, decide which list is on top. The same
 * three lists go to `useUserActions`, so what a swipe button does works on the lists that are
 * drawn. A form opened from here receives callbacks that bring the matching list to the front,
 * refresh it and scroll it to its start.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import type { ScreenProps } from '#/ui/ScreenProps';
import type { ListSwipeActionButton } from '#/ui/swipe/ListSwipeActionButtonView';
import { ListSwipeActionRow } from '#/ui/swipe/ListSwipeActionRow';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { isRecord } from '#/utils/isRecord';
import { ResetPasswordPopup } from './ResetPasswordPopup';
import { AddRecordButton, type PermissionTab, PermissionTabs } from './UserPermissionHeader';
import { UserPermissionSwipeList } from './UserPermissionSwipeList';
import { RoleRow, UserRow } from './UserRow';
import { type RemotePagedList, useRemotePagedList } from './useRemotePagedList';
import { userPermissionStyles as styles } from './userPermissionStyles';
import { COMPANY_USER, SUPPLIER_ACCOUNT } from './userRecord';
import { hasSupplierAccounts, useUserConfiguration } from './userRights';
import { editUser, getRoleIndex, getUserIndex, type RoleIndexItem, type UserIndexItem } from './userServices';
import { type PermissionLists, useUserActions } from './useUserActions';

const PAGE_ROWS = 50;
/**
 * Stands in for the supplier request when the company has no supplier accounts: no rows and
 * nothing further to load, so the list settles without asking the server.
 */
const noPage = { list: [], total: 0, hasMore: false };

type ListName = keyof PermissionLists;

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    UserPermissionList: undefined;
  }
}

/** The company's accounts and their roles. */
export function UserPermissionList({ navigation }: ScreenProps<'UserPermissionList'>) {
  const t = useTranslate();
  const hasSuppliers = hasSupplierAccounts(useUserConfiguration());
  const [tab, setTab] = useState<PermissionTab>('user');
  const [userList, setUserList] = useState<'company' | 'supplier'>('company');
  const [resetTarget, setResetTarget] = useState<UserIndexItem>();
  // Held in a ref rather than in state because a list view that comes or goes must not draw the
  // screen again.
  const views = useRef<Partial<Record<ListName, Pick<FlashListRef<unknown>, 'scrollToOffset'> | null>>>({});
  // Setting state while rendering makes React start over before anything is shown. Without
  // suppliers the sub-tabs are hidden, so a user left on 'supplier' would have no way back. The
  // second pass finds 'company', which ends the repetition.
  if (!hasSuppliers && userList === 'supplier') setUserList('company');

  const company = useRemotePagedList(page => getUserIndex({ type: COMPANY_USER, ...page }), [], PAGE_ROWS);
  // `hasSuppliers` is a dependency because the loader reads it: a configuration that changes the
  // answer must lead to another loading.
  const supplier = useRemotePagedList(
    async page => (hasSuppliers ? getUserIndex({ type: SUPPLIER_ACCOUNT, ...page }) : noPage),
    [hasSuppliers],
    PAGE_ROWS,
  );
  const role = useRemotePagedList(getRoleIndex, [], PAGE_ROWS);
  const lists: PermissionLists = { company, supplier, role };
  // `userList` keeps its value while the roles are on top, so going back to the users shows the
  // same one of their two lists.
  const shown: ListName = tab === 'role' ? 'role' : userList;
  const actions = useUserActions(lists);

  // Brings the list to the front before waiting for its refresh, so the user sees the right tab
  // meanwhile.
  const reload = async (name: ListName) => {
    if (name === 'role') setTab('role');
    else {
      setTab('user');
      setUserList(name);
    }
    await lists[name].refresh();
    // Waits for the next frame so the refreshed rows can be drawn before the scrolling. The view
    // may be null or not there yet, in which case nothing is scrolled.
    requestAnimationFrame(() => views.current[name]?.scrollToOffset({ offset: 0, animated: false }));
  };
  // An edited user leads to the list of their account type. A new user has no type here, so the
  // user list that was on top is taken, or the company's when the roles were.
  const reloadUserList = (userType?: unknown) => {
    if (!userType) return reload(shown === 'supplier' ? 'supplier' : 'company');
    return reload(String(userType) === SUPPLIER_ACCOUNT ? 'supplier' : 'company');
  };
  const reloadRoleList = () => reload('role');

  // Serves both editing and adding: without a user it asks for the insert right and leaves `id`
  // out of the route parameters.
  const openUser = (user?: UserIndexItem) =>
    actions.withRight('User', user ? 'edit' : 'insert', () =>
      navigation.navigate('UserForm', {
        ...(user && { id: String(user.id) }),
        refreshList: () => reloadUserList(user?.user_type),
      }),
    );
  const openRole = (edited?: RoleIndexItem) =>
    actions.withRight('Role', edited ? 'edit' : 'insert', () =>
      navigation.navigate('RoleForm', {
        ...(edited && { id: String(edited.id) }),
        onSavedRole: reloadRoleList,
        refreshList: reloadRoleList,
      }),
    );

  // The popup opens at once with what the row knows; area code and user name are replaced when the
  // full record arrives.
  const resetPassword = (user: UserIndexItem) =>
    actions.withRight('User', 'resetPasswd', async () => {
      setResetTarget(user);
      // A failed request becomes null, which `userRecordOf` turns into an empty record, so the
      // popup keeps the values of the row.
      const record = userRecordOf(await editUser(String(user.id)).catch(() => null));
      // The popup may have been closed or opened for another user while the answer was under way;
      // comparing the ids drops an answer that no longer fits.
      setResetTarget(target =>
        target?.id === user.id
          ? {
              ...target,
              area_code: String(record.area_code ?? target.area_code ?? ''),
              user_name: String(record.user_name ?? target.user_name ?? ''),
            }
          : target,
      );
    });

  // Until both user lists have loaded, the count stays 0. With 12 company users and 3 suppliers
  // the tab goes from 0 to 15 instead of stopping at 12 in between.
  const areUsersCounted = !hasSuppliers || (company.hasInitialized && supplier.hasInitialized);
  const userCount = areUsersCounted ? countOf(company) + (hasSuppliers ? countOf(supplier) : 0) : 0;
  const roleCount = countOf(role);
  // A layout effect sets the header before the screen is painted. `openUser` and `openRole` are
  // dependencies so that the add button calls the current ones.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerTitle: () => (
        <PermissionTabs active={tab} counts={{ user: userCount, role: roleCount }} onSelect={setTab} />
      ),
      headerRight: () => (
        <AddRecordButton
          label={t(tab === 'user' ? 'New user' : 'New role')}
          onPress={() => (tab === 'user' ? openUser() : openRole())}
        />
      ),
    });
  }, [navigation, t, tab, userCount, roleCount, openUser, openRole]);

  const userRow = (user: UserIndexItem) => (
    <ListSwipeActionRow
      id={String(user.id)}
      styles={longLabels}
      right={[
        swipeButton(t('reset password'), '#00B578', () => resetPassword(user)),
        swipeButton(t('Edit'), normalColors.warning, () => openUser(user)),
        swipeButton(t('delete'), normalColors.danger, () => actions.deleteUser(user)),
      ]}
    >
      <UserRow user={user} onPress={() => openUser(user)} onUnlock={() => actions.unlock(user)} />
    </ListSwipeActionRow>
  );
  const roleRow = (item: RoleIndexItem) => {
    // Leaving `edit` undefined for an administrators' role does two things: the swipe button for
    // editing is left out, and `RoleRow` can't be pressed.
    const edit = String(item.is_admin) === '1' ? undefined : () => openRole(item);
    return (
      <ListSwipeActionRow
        id={String(item.id)}
        right={[
          ...(edit ? [swipeButton(t('Edit'), normalColors.warning, edit)] : []),
          swipeButton(t('delete'), normalColors.danger, () => actions.deleteRole(item)),
        ]}
      >
        <RoleRow role={item} onPress={edit} />
      </ListSwipeActionRow>
    );
  };
  const keepView = (name: ListName) => (view: Pick<FlashListRef<unknown>, 'scrollToOffset'> | null) => {
    views.current[name] = view;
  };

  // All three lists stay mounted and only change layers, which keeps their rows and scroll
  // positions when the tab changes. The loading overlay looks at the list on top alone.
  return (
    <View style={styles.screen}>
      {tab === 'user' && hasSuppliers && (
        <View accessibilityRole="tablist" style={styles.subTabs}>
          <SubTab
            label={t('Companies')}
            isActive={userList === 'company'}
            onPress={() => setUserList('company')}
          />
          <SubTab
            label={t('supplier2')}
            isActive={userList === 'supplier'}
            onPress={() => setUserList('supplier')}
          />
        </View>
      )}
      <View style={styles.lists}>
        <UserPermissionSwipeList
          ref={keepView('company')}
          list={company}
          isShown={shown === 'company'}
          renderRow={userRow}
        />
        <UserPermissionSwipeList
          ref={keepView('supplier')}
          list={supplier}
          isShown={shown === 'supplier'}
          renderRow={userRow}
        />
        <UserPermissionSwipeList
          ref={keepView('role')}
          list={role}
          isShown={shown === 'role'}
          renderRow={roleRow}
        />
      </View>
      <LoadingOverlay visible={!lists[shown].hasInitialized} />
      <ResetPasswordPopup target={resetTarget} onClose={() => setResetTarget(undefined)} />
    </View>
  );
}

interface SubTabProps {
  label: string;
  isActive: boolean;
  onPress: () => void;
}

function SubTab({ label, isActive, onPress }: SubTabProps) {
  return (
    <Pressable
      accessibilityRole="tab"
      accessibilityState={{ selected: isActive }}
      onPress={onPress}
      style={[styles.subTab, isActive && styles.activeSubTab]}
    >
      <Text style={[styles.subTabText, isActive && styles.activeSubTabText]}>{label}</Text>
    </Pressable>
  );
}

/** "Reset password" needs more than the usual room. */
const longLabels = { actionButton: { paddingHorizontal: 6 } };

/**
 * `onPress` may return anything, so the asynchronous actions fit without a wrapper.
 */
function swipeButton(text: string, backgroundColor: string, onPress: () => unknown): ListSwipeActionButton {
  return { text, backgroundColor, numberOfLines: 2, onPress };
}

/** Some servers leave the total out. */
function countOf({
  total,
  items,
}: Pick<RemotePagedList<{ id: string | number }>, 'total' | 'items'>): number {
  // A total of 120 with 50 rows loaded gives 120. A total of 0 or none gives 50, which then grows
  // with the pages.
  return total || items.length;
}

/**
 * Unwraps an answer in two steps: `data` if it is a record, else the answer itself; then the first
 * record among `rs`, `user` and `info`, else the content as it is. So `{ data: { user: {
 * user_name: 'a' } } }` gives `{ user_name: 'a' }`, and an answer that is no record gives an empty
 * one.
 */
function userRecordOf(answer: unknown): Record<string, unknown> {
  if (!isRecord(answer)) return {};
  const content = isRecord(answer.data) ? answer.data : answer;
  return [content.rs, content.user, content.info, content].find(isRecord) ?? {};
}
