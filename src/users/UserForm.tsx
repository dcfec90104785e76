/*
 * Edits a user and saves the record from a button in the header. `useUserForm` holds the record,
 * its loading state and its checks, and the sections read and change it through the `form` object
 * they are given. The component itself only tracks which time is being picked and whether the role
 * picker is open. A save first looks for a mistake, then makes sure of the client types for a
 * company user, and only then stores.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, View } from 'react-native';
import { smartGoBack } from '#/bridge/nativeHelpers';
import { isAnswered } from '#/network/answers';
import { useSave } from '#/network/useSave';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { TimePicker } from '#/ui/date/TimePicker';
import { formStyles } from '#/ui/form/formStyles';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { TextInput } from '#/ui/input/TextInput';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { BasicUserFields } from './BasicUserFields';
import { LoginSettings, type TimeTarget } from './LoginSettings';
import { RolePicker } from './RolePicker';
import { UserPermissionSettings } from './UserPermissionSettings';
import { userPermissionStyles as styles } from './userPermissionStyles';
import { SUPPLIER_ACCOUNT } from './userRecord';
import { type UserFormParams, useUserForm } from './useUserForm';

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    UserForm: UserFormParams | undefined;
  }
}

/** A new user, or with an `id` an existing one. */
export function UserForm({ navigation, route }: ScreenProps<'UserForm'>) {
  const t = useTranslate();
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const form = useUserForm(route.params ?? {});
  const { user, patchUserForm } = form;
  // Supplier accounts get neither the login nor the permission section, and `send` skips the
  // client types for them.
  const isCompanyUser = user.user_type !== SUPPLIER_ACCOUNT;
  const [timeTarget, setTimeTarget] = useState<TimeTarget>();
  const [isPickingRole, setPickingRole] = useState(false);
  const scrollView = useRef<ScrollView>(null);
  const { frame, scroller, spacer, scroll } = useScrolledFields({
    scrollable: scrollView,
    isPicking: timeTarget !== undefined,
  });

  const { isSaving, pressSave } = useSave({
    async send() {
      // A mistake comes as a translation key, and nothing is sent while there is one.
      const mistake = form.findMistake();
      if (mistake) {
        showToast({ message: t(mistake) });
        return null;
      }
      if (isCompanyUser) {
        showLoadingToast(t('Loading'));
        // The client types may still be loading or may have failed to load. The save waits for
        // them here, and without them nothing is stored.
        if (!(await form.hasClientTypes())) {
          // Else the client has put what the server said in its place.
          if (useAppStore.getState().ui.toast?.type === 'loading') hideToast();
          return null;
        }
      }
      const answer = await form.save();
      // It may be stored all the same.
      if (!isAnswered(answer)) void route.params?.refreshList?.();
      return answer;
    },
    async onSaved() {
      // Awaited here, so the list has been refreshed before the screen closes. After a save
      // without an answer the refresh runs in the background instead.
      await route.params?.refreshList?.();
      smartGoBack(navigation);
    },
  });
  const isReady = !form.isLoading && form.error === undefined;
  // Needs `pressSave` among its dependencies: the header keeps the element it was given, and with
  // an old handler it would save an earlier state of the form.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () => (
        <HeaderNextButton label={t('Preservation')} disabled={isSaving || !isReady} onPress={pressSave} />
      ),
    });
  }, [navigation, t, isSaving, isReady, pressSave]);

  if (form.isLoading) {
    return <ActivityIndicator size="large" color={normalColors.themePrimary} style={styles.spinner} />;
  }
  if (form.error !== undefined) return <Text style={styles.failure}>{form.error}</Text>;

  // Only 'end' selects the end time. With no target this falls back to the start time, which does
  // no harm because the time picker is hidden then.
  const timeField = timeTarget === 'end' ? 'daily_end_time' : 'daily_start_time';
  return (
    <View {...frame} style={styles.page}>
      <ScrollView {...scroller} ref={scrollView}>
        <BasicUserFields form={form} scroll={scroll} />
        {isCompanyUser && (
          <>
            <LoginSettings form={form} scroll={scroll} onPickTime={setTimeTarget} />
            <UserPermissionSettings form={form} scroll={scroll} onPickRole={() => setPickingRole(true)} />
          </>
        )}
        <Text style={formStyles.sectionTitle}>{t('attention')}</Text>
        <View style={styles.block}>
          <TextInput
            accessibilityLabel={t('attention')}
            multiline={true}
            placeholder={t('pleaseFillAttention')}
            placeholderTextColor={normalColors.placeholderGray}
            value={user.comments}
            onChangeText={comments => patchUserForm({ comments })}
            scrollRequest={scroll.textField('comments', 1.25)}
            style={styles.remark}
          />
        </View>
        <View {...spacer} />
      </ScrollView>
      <TimePicker
        visible={timeTarget !== undefined}
        initialTime={user[timeField]}
        onConfirm={time => patchUserForm({ [timeField]: time })}
        onClose={() => setTimeTarget(undefined)}
      />
      <RolePicker
        visible={isPickingRole}
        onClose={() => setPickingRole(false)}
        onPick={({ id, name }) => {
          // The role is put into the record first, then its client types are loaded in the
          // background. A save pressed in the meantime waits for them in `hasClientTypes`.
          patchUserForm({ role_id: id, role_name: name });
          void form.loadClientTypeAccess(id, user.id);
        }}
        onAdd={params => navigation.navigate('RoleForm', params)}
      />
    </View>
  );
}
