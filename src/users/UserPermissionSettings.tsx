/*
 * Draws the part of the user form that deals with the role, the customer types whose prices are
 * visible, and the limits on each kind of document. It holds no state: values are read from the
 * `UserForm` it is given, and each change goes back through `patchUserForm`. The document sections
 * are generated from `DOC_PERMISSION_KINDS`, whose entries name the fields to read and write.
 */
import { Fragment } from 'react';
import { View } from 'react-native';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { TextRow } from '#/ui/form/TextRow';
import { Tick } from '#/ui/form/Tick';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Switch } from '#/ui/Switch';
import { Text } from '#/ui/Text';
import { isFlagSet } from '#/utils/isFlagSet';
import { userPermissionStyles as styles } from './userPermissionStyles';
import { DOC_PERMISSION_KINDS } from './userRecord';
import type { UserForm } from './useUserForm';

interface Props {
  form: UserForm;
  scroll: FormScroll;
  /**
   * Pressing the role row only calls this; choosing and storing the role is up to the owner of the
   * form.
   */
  onPickRole: () => void;
}

/** What the user may see and change. */
export function UserPermissionSettings({ form, scroll, onPickRole }: Props) {
  const t = useTranslate();
  const { user, patchUserForm, configuration } = form;
  const types = user.client_type_access;
  // `every` is true for an empty list, hence the check of the length. The tick for all sets the
  // opposite of this on each type: with three of four ticked it ticks the fourth too, and pressed
  // again it clears all four.
  const isAll = types.length > 0 && types.every(({ checked }) => checked);
  // The patch carries the whole `doc_permission` object with one entry replaced, so the other
  // entries go along unchanged.
  const setPermission = (name: string, value: string) =>
    patchUserForm({ doc_permission: { ...user.doc_permission, [name]: value } });

  return (
    <>
      <Text style={formStyles.sectionTitle}>{t('permissionSetting')}</Text>
      <Pressable accessibilityRole="button" onPress={onPickRole}>
        <FormRow label="role" required={true}>
          <Text style={[formStyles.text, formStyles.rightText, !user.role_name && formStyles.placeholder]}>
            {user.role_name || t('Please select role')}
          </Text>
          <ChevronRightIcon />
        </FormRow>
      </Pressable>
      {isFlagSet(configuration.multi_client) && types.length > 0 && (
        <View style={styles.block}>
          <Text style={styles.blockTitleText}>{t('salesPricePermission')}</Text>
          <View style={styles.ticks}>
            <Tick
              label={t('all')}
              checked={isAll}
              onPress={() =>
                patchUserForm({ client_type_access: types.map(type => ({ ...type, checked: !isAll })) })
              }
            />
            {types.map(type => (
              <Tick
                key={type.id}
                label={type.client_type_name ?? ''}
                checked={type.checked}
                onPress={() =>
                  patchUserForm({
                    client_type_access: types.map(other =>
                      other.id === type.id ? { ...other, checked: !other.checked } : other,
                    ),
                  })
                }
              />
            ))}
          </View>
        </View>
      )}
      {DOC_PERMISSION_KINDS.map(({ title, owner, view, edit }) => {
        // The flag may come as a number or a text, so it is compared as text. The switch writes
        // '1' or '0' back, and a missing flag counts as off.
        const isOwnOnly = String(user.doc_permission[owner]) === '1';
        // Both day limits are kept as the typed text. Their scroll ids are made from the owner
        // field plus `_view` or `_edit`, which tells the two fields of a section apart.
        return (
          <Fragment key={title}>
            <Text style={formStyles.sectionTitle}>{t(title)}</Text>
            <FormRow label="cannotViewOthers" wideLabel={true} longestLabel={10}>
              <Switch
                accessibilityLabel={`${t(title)}: ${t('cannotViewOthers')}`}
                checked={isOwnOnly}
                trackColor={{ false: '#c5c5c5' }}
                onChange={isOn => setPermission(owner, isOn ? '1' : '0')}
              />
            </FormRow>
            {[
              { label: 'viewBillTime', name: view, id: `${owner}_view` },
              { label: 'editBillTime', name: edit, id: `${owner}_edit` },
            ].map(({ label, name, id }) => (
              <TextRow
                key={name}
                label={label}
                longestLabel={10}
                accessibilityLabel={`${t(title)}: ${t(label)}`}
                unit="days"
                keyboardType="number-pad"
                value={String(user.doc_permission[name] ?? '')}
                onChangeText={days => setPermission(name, days)}
                scrollRequest={scroll.textField(id)}
              />
            ))}
          </Fragment>
        );
      })}
    </>
  );
}
