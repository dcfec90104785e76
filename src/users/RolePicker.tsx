/*
 * Shows a popup in which a role is found by name and picked, or a new one is added. `useAllRoles`
 * loads the roles page by page when the popup opens, and the search then works on the loaded list
 * without further requests. The typed text reaches the list through a debounce. A role added from
 * here comes back through `onSavedRole`, which picks it and loads the list again.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { Keyboard, useWindowDimensions, View } from 'react-native';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { SearchField } from '#/ui/input/SearchField';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { collators } from '#/utils/collators';
import { latestOnly } from '#/utils/latestOnly';
import { useDebounce } from '#/utils/useDebounce';
import type { RoleFormParams } from './RoleForm';
import { userPermissionStyles as styles } from './userPermissionStyles';
import { useWithRight } from './userRights';
import { getRoleIndex, type RoleIndexItem } from './userServices';

/**
 * The size of one request, not a limit on how many roles are listed.
 */
const PAGE_ROWS = 100;

interface Props {
  visible: boolean;
  onClose: () => void;
  onPick: (role: { id: string; name: string }) => void;
  /** Opens the form of a new role. */
  onAdd: (params: Partial<RoleFormParams> & { mode: 'insert' }) => void;
}

/** All roles, the newest first. */
export function RolePicker({ visible, onClose, onPick, onAdd }: Props) {
  const t = useTranslate();
  const { height } = useWindowDimensions();
  const withRight = useWithRight();
  // `search` is what the field shows at once, while `filter` follows through the debounce and
  // decides which rows are listed.
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState('');
  const filterLater = useDebounce(setFilter, 300);
  const { roles, isLoading, error, loadAllRoles } = useAllRoles();
  const [wasVisible, setWasVisible] = useState(visible);
  // Runs on opening and on closing alike. Doing it during render rather than in an effect avoids a
  // frame with the old text in the field.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    setSearch('');
    setFilter('');
  }
  // `loadAllRoles` is a new function on each render. The effect event calls the newest one without
  // making it a dependency, which would start another load after every render.
  const begin = useEffectEvent(() => loadAllRoles());
  useEffect(() => {
    if (visible) void begin();
  }, [visible]);

  const change = (text: string) => {
    setSearch(text);
    // An emptied search shows every role at once, and overtakes what still waits.
    if (text === '') setFilter('');
    filterLater(text);
  };
  const close = () => {
    Keyboard.dismiss();
    onClose();
  };
  const add = () =>
    withRight('Role', 'insert', () => {
      // Closing clears the search for the next render, but `search` here is still the value of the
      // current one, so the typed text becomes the suggested name of the new role.
      close();
      onAdd({
        mode: 'insert',
        initialRoleName: search.trim(),
        onSavedRole({ id, value }) {
          onPick({ id, name: value });
          void loadAllRoles();
        },
      });
    });
  const wanted = filter.trim().toLowerCase();
  // Case is ignored and the text may stand anywhere in the name: ' Adm ' becomes 'adm' and finds
  // 'Shop admin'. An empty filter keeps every role, and a role without a name counts as ''.
  const found = roles.filter(role =>
    String(role.role_name ?? '')
      .toLowerCase()
      .includes(wanted),
  );

  return (
    <AutoHeightCustomPopup
      visible={visible}
      onClose={close}
      popupStyle={[styles.rolePopup, { height: height * 0.85 }]}
    >
      <PopupTitleBar title={t('select_role')} right={{ text: t('close'), onPress: close }} />
      <View style={styles.roleSearch}>
        <SearchField
          value={search}
          onChangeText={change}
          placeholder={t('role')}
          placeholderTextColor={normalColors.placeholderGray}
          hasIcon={false}
          style={styles.roleField}
        />
        <Pressable accessibilityRole="button" accessibilityLabel={t('New role')} hitSlop={8} onPress={add}>
          <PlusIcon color={normalColors.themePrimary} />
        </Pressable>
      </View>
      <PagedList
        data={isLoading || error ? [] : found}
        keyExtractor={role => String(role.id)}
        renderItem={({ item }) => (
          <Pressable
            accessibilityRole="button"
            onPress={() => {
              onPick({ id: String(item.id), name: String(item.role_name ?? '') });
              close();
            }}
            style={({ pressed }) => [styles.roleRow, pressed && styles.pressedRecord]}
          >
            <Text style={styles.roleName}>{item.role_name}</Text>
          </Pressable>
        )}
        isLoading={isLoading}
        emptyText={t('no_data')}
        emptyPicture={null}
        emptyView={
          error && (
            <Pressable accessibilityRole="button" onPress={loadAllRoles}>
              <Text style={styles.failure}>{error}</Text>
            </Pressable>
          )
        }
      />
    </AutoHeightCustomPopup>
  );
}

function useAllRoles() {
  const [roles, setRoles] = useState<RoleIndexItem[]>([]);
  const [isLoading, setLoading] = useState(false);
  const [error, setError] = useState<string>();
  // `latestOnly` is passed as the initializer, so React calls it once and all loads of this hook
  // share the same object.
  const [latest] = useState(latestOnly);

  async function loadAllRoles(): Promise<void> {
    // Marks this load as the newest. Each state change after the wait is guarded by `isCurrent`,
    // so an overtaken load can neither replace newer roles, nor show its error, nor end the
    // spinner of its successor.
    const isCurrent = latest.next();
    setLoading(true);
    setError(undefined);
    try {
      const found = await getAllRoles(isCurrent);
      if (isCurrent()) setRoles(found);
    } catch (failure) {
      // Anything thrown that is not an `Error`, or has an empty message, gets the fixed text, so
      // `error` is truthy after a failure.
      if (isCurrent()) setError((failure instanceof Error && failure.message) || 'load roles failed');
    }
    if (isCurrent()) setLoading(false);
  }

  return { roles, isLoading, error, loadAllRoles };
}

/** Page by page, as long as they are wanted. */
async function getAllRoles(isWanted: () => boolean): Promise<RoleIndexItem[]> {
  const found: RoleIndexItem[] = [];
  // The pages are fetched in turn, because only the answer to one tells whether another follows.
  // With 250 roles that makes pages of 100, 100 and 50. The loop also stops between pages once a
  // newer load has begun.
  for (let nextPage = 1, hasMore = true; hasMore && isWanted(); nextPage += 1) {
    const page = await getRoleIndex({ nextPage, listRows: PAGE_ROWS });
    found.push(...page.list);
    // An empty page ends the loop even if the server claims there is more; otherwise such an
    // answer could keep it asking forever.
    hasMore = page.hasMore && page.list.length > 0;
  }
  // `b` is compared with `a`, which gives descending order. The times are compared as strings, and
  // a role without one counts as '' and goes to the end.
  return found.sort((a, b) =>
    collators.plain.compare(String(b.create_time ?? ''), String(a.create_time ?? '')),
  );
}
