/*
 * Edits the name, comment, price flags and permission tree of a role and saves them from a button
 * in the header. The role itself lives in `useRoleForm`, and the rows, the picker and the popup
 * hand their changes back through `patchRole`. `useSave` runs `send` and, after a successful save,
 * `onSaved`, which tells the opener the id and name and leaves the screen. Until the role has
 * loaded without an error, the body is just a spinner or the error text, and the button is
 * disabled.
 */
import { useLayoutEffect, useState } from 'react';
import { ActivityIndicator, ScrollView, View } from 'react-native';
import { smartGoBack } from '#/bridge/nativeHelpers';
import { isAnswered } from '#/network/answers';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import { formStyles } from '#/ui/form/formStyles';
import { TextRow } from '#/ui/form/TextRow';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { useKeyboardCover } from '#/ui/keyboard/useKeyboardCover';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalColors } from '#/ui/theme';
import { PermissionPicker } from './PermissionPicker';
import { buildSelectedPermissionRows } from './permissionTree';
import { insertedRoleId, type RolePriceOption } from './roleRecord';
import { SelectedPermissionsPopup } from './SelectedPermissionsPopup';
import { useRoleForm } from './useRoleForm';
import { userPermissionStyles as styles } from './userPermissionStyles';

export interface RoleFormParams {
  /** Of the edited role. */
  id?: string;
  initialRoleName?: string;
  /**
   * Called after a successful save; `RolePicker` uses it to pick the new role straight away.
   */
  onSavedRole?: (role: { id: string; value: string }) => void;
  /** After a save without an answer. */
  refreshList?: () => Promise<void>;
}

/**
 * Declaration merging adds this route to the shared `RouteParams`, which is how
 * `ScreenProps<'RoleForm'>` knows the type of its params.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    RoleForm: RoleFormParams | undefined;
  }
}

/** A new role, or with an `id` an existing one. */
export function RoleForm({ navigation, route }: ScreenProps<'RoleForm'>) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  // The route may be opened without params; the empty object then leaves `id` undefined, which
  // means a new role.
  const { id, initialRoleName, onSavedRole, refreshList } = route.params ?? {};
  const { role, patchRole, isLoading, error, save } = useRoleForm(id, initialRoleName);
  const [areSelectedShown, showSelected] = useState(false);
  const covered = useKeyboardCover();

  const { isSaving, pressSave } = useSave({
    async send() {
      // A name made only of blanks counts as empty. The trim serves this check alone:
      // `onSavedRole` gets the name as it was typed.
      if (role.role_name.trim() === '') {
        showToast({ message: t('Please enter role name') });
        return null;
      }
      const answer = await save();
      // It may be stored all the same.
      if (!isAnswered(answer)) void refreshList?.();
      return answer;
    },
    onSaved(answer) {
      // An edited role keeps its `id`. A new one has none yet, so its id is read from the answer
      // to the save.
      onSavedRole?.({ id: id || insertedRoleId(answer), value: role.role_name });
      smartGoBack(navigation);
    },
  });
  const isReady = !isLoading && error === undefined;
  // Runs before the screen is painted and again whenever the state of the save or `pressSave`
  // changes, so the header does not keep a button with an outdated handler. It has to stand above
  // the early returns below, because React needs the same hooks in the same order on each render.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () => (
        <HeaderNextButton label={t('Preservation')} disabled={isSaving || !isReady} onPress={pressSave} />
      ),
    });
  }, [navigation, t, isSaving, isReady, pressSave]);

  if (isLoading) {
    return <ActivityIndicator size="large" color={normalColors.themePrimary} style={styles.spinner} />;
  }
  if (error !== undefined) return <Text style={styles.failure}>{error}</Text>;

  return (
    <View style={styles.page}>
      <ScrollView keyboardShouldPersistTaps="handled" showsVerticalScrollIndicator={false}>
        <TextRow
          label="roleName"
          required={true}
          value={role.role_name}
          onChangeText={role_name => patchRole({ role_name })}
          style={formStyles.rightText}
        />
        <TextRow
          label="introduce"
          value={role.comment}
          onChangeText={comment => patchRole({ comment })}
          style={formStyles.rightText}
        />
        <RolePrices prices={role.prices} onChange={prices => patchRole({ prices })} />
        <View style={styles.permissionHeader}>
          <Text style={styles.blockTitleText}>{t('setPermission')}</Text>
          <Pressable
            accessibilityRole="button"
            hitSlop={8}
            onPress={() => {
              // The rows are built here only to see whether anything is ticked; the popup builds
              // its own when it opens.
              if (buildSelectedPermissionRows(role.tree).length > 0) showSelected(true);
              else showToast({ message: t('Please select permissions') });
            }}
            style={styles.badge}
          >
            <Text style={styles.badgeText}>{t('selected')}</Text>
          </Pressable>
        </View>
        {role.tree.length > 0 ? (
          <PermissionPicker
            tree={role.tree}
            currentIndex={role.currentIndex}
            openSecondId={role.openSecondId}
            onChange={patchRole}
          />
        ) : (
          <Text style={styles.noPermissions}>{t('no_data')}</Text>
        )}
        <View style={styles.pageEnd} />
        <View style={{ height: covered }} />
      </ScrollView>
      <SelectedPermissionsPopup
        visible={areSelectedShown}
        tree={role.tree}
        onClose={() => showSelected(false)}
        onConfirm={tree => patchRole({ tree })}
      />
    </View>
  );
}

interface PricesProps {
  prices: RolePriceOption[];
  /**
   * Gets a complete new list. The prices passed in are not changed in place, so the parent can
   * simply store the result.
   */
  onChange: (prices: RolePriceOption[]) => void;
}

/** The prices that the role sees. */
function RolePrices({ prices, onChange }: PricesProps) {
  const t = useTranslate();
  // `every` is true for an empty list, so without this return a role without prices would show a
  // ticked heading over nothing.
  if (prices.length === 0) return null;
  // A single unticked price makes this false. Pressing the heading sets each price to the opposite
  // of this value: true, false, true becomes three times true, and the next press makes it three
  // times false.
  const isAll = prices.every(({ checked }) => checked);
  return (
    <>
      <Pressable
        accessibilityRole="checkbox"
        accessibilityState={{ checked: isAll }}
        onPress={() => onChange(prices.map(price => ({ ...price, checked: !isAll })))}
        style={styles.priceAll}
      >
        <TickBox checked={isAll} filled={true} />
        <Text style={styles.blockTitleText}>{t('pricePermission')}</Text>
      </Pressable>
      {prices.map(price => (
        <Pressable
          key={price.id}
          accessibilityRole="checkbox"
          accessibilityState={{ checked: price.checked }}
          onPress={() =>
            onChange(prices.map(other => (other === price ? { ...other, checked: !other.checked } : other)))
          }
          style={styles.price}
        >
          <TickBox checked={price.checked} filled={true} />
          <Text numberOfLines={1} style={formStyles.tickLabel}>
            {price.label}
          </Text>
        </Pressable>
      ))}
    </>
  );
}
