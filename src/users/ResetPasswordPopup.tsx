/*
 * Shows a popup in which a new password is typed twice for one user and sent to the server. A
 * defined `target` opens it and supplies the id and name that go out with the request. Saving runs
 * through `useSave`: `send` checks the input and makes the request, `onSaved` closes the popup and
 * reports success. The busy flag from that hook also blocks closing while a request is under way.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { isAccepted } from '#/network/answers';
import { useSave } from '#/network/useSave';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { Button } from '#/ui/Button';
import { formStyles } from '#/ui/form/formStyles';
import { TextInput } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { isValidResetPassword } from './passwordRules';
import { userPermissionStyles as styles } from './userPermissionStyles';
import { refusalOf, resetUserPassword, type UserIndexItem } from './userServices';

interface Props {
  target?: UserIndexItem;
  onClose: () => void;
}

export function ResetPasswordPopup({ target, onClose }: Props) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  // The user for whom the two fields below were typed.
  const [targetId, setTargetId] = useState(target?.id);
  // Setting state during render makes React render again before anything is shown, so a password
  // typed for one user does not appear under the next. Closing and reopening for the same user
  // clears the fields too, since the id goes from 5 to undefined and back to 5.
  if (target?.id !== targetId) {
    setTargetId(target?.id);
    setPassword('');
    setConfirmation('');
  }

  const { isSaving, pressSave } = useSave({
    async send() {
      if (!target) return null;
      if (!isValidResetPassword(password)) {
        showToast({ message: t('reset_password_format_error') });
        return null;
      }
      // Compared after the format check, so a malformed password gets the format message even if
      // the two fields also differ.
      if (confirmation !== password) {
        showToast({ message: t('reset_password_confirm_error') });
        return null;
      }
      const answer = await resetUserPassword({
        id: String(target.id),
        user_name: target.user_name ?? '',
        user_password: password,
        user_password_confirm: confirmation,
      });
      // Prefers the reason given by the server and falls back to the general network message when
      // `refusalOf` finds none.
      if (!isAccepted(answer)) showToast({ message: refusalOf(answer) ?? t('network_error') });
      return answer;
    },
    onSaved() {
      onClose();
      showToast({ message: t('reset_password_success') });
    },
    staysOpen: true,
  });

  const close = () => {
    // Without the call to `onClose` the parent keeps `target` set, and the popup stays visible
    // until the answer is in.
    if (isSaving) return false;
    return onClose();
  };
  // Drops a leading plus because the next line adds its own: '+39' and 39 both end up as '+39',
  // and with the name '3471234' the account reads '+39 3471234'. A missing code or name is
  // filtered out, so no stray plus or space is left.
  const areaCode = String(target?.area_code ?? '').replace(/^\+/, '');
  const account = [areaCode && `+${areaCode}`, target?.user_name].filter(Boolean).join(' ');

  return (
    <AutoHeightCustomPopup
      visible={target !== undefined}
      position="center"
      center={true}
      width={320}
      maskClosable={!isSaving}
      keyboardVisible={keyboardHeight > 0}
      keyboardHeight={keyboardHeight}
      onClose={close}
    >
      <View style={styles.resetPanel}>
        <Text style={styles.resetTitle}>{t('reset password')}</Text>
        <Labelled label={t('account')}>
          <View style={[styles.resetField, styles.readOnlyField]}>
            <Text numberOfLines={1} style={styles.recordPhone}>
              {account}
            </Text>
          </View>
        </Labelled>
        <Labelled label={t('New Password')} required={true}>
          <TextInput
            accessibilityLabel={t('New Password')}
            autoFocus={true}
            secureTextEntry={true}
            value={password}
            onChangeText={setPassword}
            style={styles.resetField}
          />
        </Labelled>
        <Labelled label={t('confirm_password')} required={true}>
          <TextInput
            accessibilityLabel={t('confirm_password')}
            secureTextEntry={true}
            value={confirmation}
            onChangeText={setConfirmation}
            style={styles.resetField}
          />
        </Labelled>
        <View style={styles.resetButtons}>
          <Button
            text={t('Cancel')}
            outlined={true}
            disabled={isSaving}
            onPress={close}
            style={styles.resetButton}
          />
          <Button text={t('Preservation')} isBusy={isSaving} onPress={pressSave} style={styles.resetButton} />
        </View>
      </View>
    </AutoHeightCustomPopup>
  );
}

interface LabelledProps {
  label: string;
  required?: boolean;
  children: ReactNode;
}

/**
 * The asterisk is only a mark for the reader; the checks themselves are made in `send`.
 */
function Labelled({ label, required, children }: LabelledProps) {
  return (
    <View style={styles.resetRow}>
      <Text style={styles.resetLabel}>
        {label}
        {required && <Text style={formStyles.required}> *</Text>}
      </Text>
      {children}
    </View>
  );
}
