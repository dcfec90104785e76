import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, BackHandler, Pressable, View } from 'react-native';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { TextInput } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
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
  const [isRunning, setRunning] = useState(false);
  const [targetId, setTargetId] = useState(target?.id);
  if (target?.id !== targetId) {
    setTargetId(target?.id);
    setPassword('');
    setConfirmation('');
  }

  useEffect(() => {
    if (!isRunning) return;
    // The panel would leave before its owner could object.
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => true);
    return () => subscription.remove();
  }, [isRunning]);

  const submit = async () => {
    if (!target || isRunning) return;
    if (!isValidResetPassword(password)) {
      showToast({ message: t('reset_password_format_error') });
      return;
    }
    if (confirmation !== password) {
      showToast({ message: t('reset_password_confirm_error') });
      return;
    }
    setRunning(true);
    const answer = await resetUserPassword({
      id: String(target.id),
      user_name: target.user_name ?? '',
      user_password: password,
      user_password_confirm: confirmation,
    }).catch(() => null);
    setRunning(false);
    if (answer?.status === 1) {
      onClose();
      showToast({ message: t('reset_password_success') });
    } else showToast({ message: refusalOf(answer) ?? t('network_error') });
  };

  const close = () => {
    if (!isRunning) onClose();
  };
  const areaCode = String(target?.area_code ?? '').replace(/^\+/, '');
  const account = [areaCode && `+${areaCode}`, target?.user_name].filter(Boolean).join(' ');

  return (
    <AutoHeightCustomPopup
      visible={target !== undefined}
      position="center"
      center={true}
      width={320}
      maskClosable={!isRunning}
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
          <Pressable
            accessibilityRole="button"
            disabled={isRunning}
            onPress={close}
            style={styles.cancelButton}
          >
            <Text style={styles.cancelText}>{t('Cancel')}</Text>
          </Pressable>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('Preservation')}
            disabled={isRunning}
            onPress={submit}
            style={styles.submitButton}
          >
            {isRunning ? (
              <ActivityIndicator color={normalColors.white} />
            ) : (
              <Text style={styles.submitText}>{t('Preservation')}</Text>
            )}
          </Pressable>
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

function Labelled({ label, required, children }: LabelledProps) {
  return (
    <View style={styles.resetRow}>
      <Text style={styles.resetLabel}>
        {label}
        {required && <Text style={styles.required}> *</Text>}
      </Text>
      {children}
    </View>
  );
}
