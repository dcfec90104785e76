/*
 * Draws the first section of the user form: account type, companies or supplier, phone number,
 * name and, for a new account, the password. It keeps no copy of the values: each field shows
 * `form.user` and writes its change back through `patchUserForm`. The account type decides which
 * fields appear. The supplier field has a second way to a value: it opens a page of the host for a
 * new supplier and takes over the record that a later notice brings, provided it is still waiting
 * for one.
 */
import { useRef, useState } from 'react';
import { Keyboard, View } from 'react-native';
import { openPage } from '#/bridge/nativeHelpers';
import { useNewRecordNotice } from '#/bridge/useNativeEvent';
import { hasRight } from '#/config/hasRight';
import { useAppActions } from '#/store/useAppStore';
import { MultiAutoComplete } from '#/ui/autocomplete/MultiAutoComplete';
import { CustomDropdown } from '#/ui/dropdown/CustomDropdown';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { SearchRow } from '#/ui/form/SearchRow';
import { TextRow } from '#/ui/form/TextRow';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { TextInput } from '#/ui/input/TextInput';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { trimmedTexts } from '#/utils/textOf';
import { CountryCodeSelectPopup } from './CountryCodeSelectPopup';
import { userPermissionStyles as styles } from './userPermissionStyles';
import { COMPANY_USER, choosesCompanies, SUPPLIER_ACCOUNT, type SupplierBinding } from './userRecord';
import { signedInUser } from './userRights';
import {
  getCompanyNameAutoComplete,
  getDistrict,
  getEmployeeAutoComplete,
  getFactoryAutoComplete,
} from './userServices';
import type { UserForm } from './useUserForm';

/** The keyboard leaves before something else takes its place. */
const KEYBOARD_LEAVES = 200;

/**
 * Both components here take the same two: the form that owns the values, and the scroll helper
 * from which each field gets its props under a name of its own.
 */
interface Props {
  form: UserForm;
  scroll: FormScroll;
}

/**
 * Supplier accounts get the supplier search in place of the name and password fields. For the
 * others the passwords appear while the account is being made, not when it is edited. The account
 * type, too, is a dropdown for a new account and plain text afterwards.
 */
export function BasicUserFields({ form, scroll }: Props) {
  const t = useTranslate();
  const { user, patchUserForm, isEdit, configuration } = form;
  // The popup stays mounted and gets this as `visible`, so what it holds in its own state outlasts
  // a closing.
  const [isChoosingCountry, setChoosingCountry] = useState(false);
  const isSupplier = user.user_type === SUPPLIER_ACCOUNT;
  // Goes along with the company search as `ids`, after `trimmedTexts`.
  const { user_basic } = signedInUser(configuration);
  // Built on each render, so that the labels follow the language. The keys are what `user_type`
  // stores, and the dropdown's button finds its label by them.
  const accountTypes = [
    { key: COMPANY_USER, label: t('Companies') },
    { key: SUPPLIER_ACCOUNT, label: t('supplier2') },
  ];

  return (
    <>
      <Text style={formStyles.sectionTitle}>{t('basicInfo')}</Text>
      {form.hasAccountTypes && isEdit && (
        <FormRow label="account_type" required={true}>
          <Text style={formStyles.text}>
            {t(user.user_type === COMPANY_USER ? 'Companies' : 'supplier2')}
          </Text>
        </FormRow>
      )}
      {form.hasAccountTypes && !isEdit && (
        <CustomDropdown
          actions={accountTypes}
          modelValue={user.user_type}
          accessibilityLabel={t('account_type')}
          onSelect={({ key }) => patchUserForm({ user_type: key })}
        >
          <FormRow label="account_type" required={true}>
            <Text style={formStyles.text}>
              {accountTypes.find(({ key }) => key === user.user_type)?.label}
            </Text>
            <ChevronDownIcon />
          </FormRow>
        </CustomDropdown>
      )}
      {choosesCompanies(user, configuration) && (
        <FormRow label="Corporate name" required={true}>
          <MultiAutoComplete
            {...scroll.searchField('companies')}
            formKey="user_company_multi"
            inputStyle={formStyles.searchText}
            value={form.companies}
            onValueChange={rows =>
              form.changeCompanies(rows.map(({ id, value }) => ({ id: String(id), value })))
            }
            placeholder={t('Please select company')}
            fetchDataApi={({ term }) => getCompanyNameAutoComplete({ term, ids: trimmedTexts(user_basic) })}
          />
        </FormRow>
      )}
      {isSupplier && <SupplierField form={form} scroll={scroll} />}
      <FormRow label="account" required={true} longestLabel={8}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('country')}
          hitSlop={{ left: 8, right: 8 }}
          onPress={() => {
            // The number field beside this button may have the keyboard up, and the popup would
            // open while it is still sliding away.
            Keyboard.dismiss();
            setTimeout(() => setChoosingCountry(true), KEYBOARD_LEAVES);
          }}
          style={styles.country}
        >
          <Text style={[formStyles.choice, !user.area_code && formStyles.placeholder]}>
            {user.area_code ? `+${user.area_code}` : t('country')}
          </Text>
        </Pressable>
        <View style={styles.divider} />
        <TextInput
          accessibilityLabel={t('account')}
          keyboardType="number-pad"
          value={user.user_name}
          onChangeText={user_name => patchUserForm({ user_name })}
          scrollRequest={scroll.textField('phone')}
          style={formStyles.input}
        />
      </FormRow>
      {!isSupplier && (
        <SearchRow
          {...scroll.searchField('employee')}
          label="username"
          required={true}
          formKey="user_employee"
          value={user.real_name}
          fetchDataApi={getEmployeeAutoComplete}
          onValueChange={({ value }) => patchUserForm({ real_name: value })}
          blurReturn={true}
        />
      )}
      {!isSupplier && !isEdit && (
        <>
          <TextRow
            label="loginPassword"
            required={true}
            longestLabel={8}
            secureTextEntry={true}
            placeholder={t('passwordTips2')}
            value={user.user_password}
            onChangeText={user_password => patchUserForm({ user_password })}
            scrollRequest={scroll.textField('password')}
          />
          <TextRow
            label="confirm_password"
            required={true}
            longestLabel={8}
            secureTextEntry={true}
            value={user.user_password_confirm}
            onChangeText={user_password_confirm => patchUserForm({ user_password_confirm })}
            scrollRequest={scroll.textField('passwordConfirm')}
          />
        </>
      )}
      <CountryCodeSelectPopup
        visible={isChoosingCountry}
        value={user.area_code}
        fetchCountries={getDistrict}
        enableInitialDataFilter={true}
        onClose={() => setChoosingCountry(false)}
        onPick={({ area_code }) => patchUserForm({ area_code })}
      />
    </>
  );
}

/** The supplier that the account belongs to; a missing one can be made on a page of the host. */
function SupplierField({ form, scroll }: Props) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const { user, latestUser, patchUserForm, configuration } = form;
  // The last text typed into the search, kept in a ref because it isn't drawn from here: it is
  // read when the host's page opens, and a keystroke needs no render for it.
  const typed = useRef('');
  // True from the opening of the host's page until its record arrives, the opening fails or the
  // user returns to the search field. A ref, since the notice handler has to see the value of the
  // moment and not that of a render.
  const isWaiting = useRef(false);
  // Guards both the button and the function behind it: a new supplier can be made just while the
  // account itself is new, and with the right to insert.
  const canCreate = !form.isEdit && hasRight(configuration.purview, 'Factory', 'insert');
  // Merges into the newest `command` rather than the rendered one, as answers from the search or
  // the host may arrive after further edits. Columns that the change doesn't name stay as they
  // are.
  const changeSupplier = (change: SupplierBinding) =>
    patchUserForm({ command: { ...latestUser.current.command, ...change } });

  useNewRecordNotice('NativeNotNewFactory', ({ factoryID, factoryName }) => {
    // A notice counts only if this field asked for it. The user may also have switched the account
    // type in the meantime, and then a supplier must not be written into the account.
    if (!isWaiting.current || latestUser.current.user_type !== SUPPLIER_ACCOUNT) return;
    // One opening takes one record; a second notice finds the flag down and is dropped.
    isWaiting.current = false;
    // The name goes into both columns because the field shows `value` first and `comp_name` only
    // when that is missing. An old `value` left behind would hide the new name.
    changeSupplier({ comp_id: factoryID, comp_name: factoryName, value: factoryName });
  });

  const openNewFactoryPage = () => {
    if (!canCreate || isWaiting.current) return;
    scroll.abort();
    Keyboard.dismiss();
    // The typed text is read when the wait is over, so whatever was last entered goes along as the
    // new supplier's name.
    setTimeout(async () => {
      // Set before the call and not after it, so that a notice arriving while `openPage` is still
      // pending is accepted.
      isWaiting.current = true;
      try {
        await openPage('NativeYarnProductionDetail', 'newFactoryAction', {
          factoryName: typed.current.trim(),
          fromUserPermission: '1',
          waitForSync: '1',
        });
      } catch (failure) {
        // Without a page no record will come. Left true, the flag would keep the button dead until
        // the search field gets the focus.
        isWaiting.current = false;
        showToast({ message: String(failure) });
      }
    }, KEYBOARD_LEAVES);
  };

  // Taken out first because its `onInputFocus` is wrapped below; the wrapper has to stand after
  // the spread, or the spread would replace it.
  const field = scroll.searchField('supplier');
  return (
    <SearchRow
      {...field}
      onInputFocus={() => {
        // Whoever searches by hand no longer wants the record from the host's page: a late notice
        // would overwrite the choice. This also lets the button open the page again.
        isWaiting.current = false;
        field.onInputFocus();
      }}
      label="Manufacturer"
      required={true}
      longestLabel={8}
      formKey="supplier_command"
      cache={false}
      value={String(user.command.value ?? user.command.comp_name ?? '')}
      placeholder={t('Please select supplier')}
      fetchDataApi={({ term }) => getFactoryAutoComplete({ term, classId: form.supplierClasses })}
      onInputChange={text => {
        // Choosing a row doesn't pass through here. That goes to `onValueChange`, which copies the
        // row's columns but keeps the command's own `id`, since the row's `id` is the supplier's
        // and belongs in `comp_id`.
        typed.current = text;
      }}
      onValueChange={({ id, value, ...columns }) =>
        changeSupplier({
          ...columns,
          id: latestUser.current.command.id,
          comp_id: String(id),
          comp_name: value,
          value,
        })
      }
    >
      {canCreate && (
        <Pressable accessibilityRole="button" onPress={openNewFactoryPage} style={styles.newFactory}>
          <Text style={styles.newFactoryText}>{`+${t('new_factory')}`}</Text>
        </Pressable>
      )}
    </SearchRow>
  );
}
