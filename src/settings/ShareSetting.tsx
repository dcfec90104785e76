/*
 * Lets the user choose how orders are shared and saves the choice at the tap, without a separate
 * button. A tap runs through saveMode, which notes the mode in the saving ref and starts useSave;
 * send then takes the mode from the ref to the server. Once that has accepted, the store and then
 * the host are brought up to date. The ref is both the message to send and the lock against
 * further taps, so each way out has to clear it.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import { getNativeModule } from '#/bridge/nativeHelpers';
import { isAccepted, messageText } from '#/network/answers';
import { useSave } from '#/network/useSave';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { formStyles } from '#/ui/form/formStyles';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { type OrderShareMode, saveShareSetting } from './printSettingServices';
import { RadioChoices } from './RadioChoices';
import { settingStyles as styles } from './settingStyles';

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ShareSetting: undefined;
  }
}

/** Whether the account's orders are shared as on the PC or as in the app; the host shares them. */
export function ShareSetting() {
  const t = useTranslate();
  const { showToast } = useAppActions();
  // Made a text because the radios compare strictly with '1' and '2'.
  const chosen = String(useAppStore(state => state.fixConfiguration.order_share_mode));
  /** From the tap until all is done: a second tap may come before the screen is drawn again. */
  const saving = useRef<OrderShareMode>(undefined);

  const { isSaving, pressSave } = useSave({
    staysOpen: true,
    async send() {
      // A call that fails becomes undefined and so takes the same path as a refusal, only without
      // an info from the server to show.
      const answer = saving.current && (await saveShareSetting(saving.current).catch(() => undefined));
      if (!isAccepted(answer)) {
        // Left set, it would make saveMode turn away each further tap.
        saving.current = undefined;
        showToast({ message: messageText(answer?.info) || t('Save failed') });
      }
      return answer;
    },
    async onSaved() {
      // The ref is still set during this wait, so a tap in between is ignored. A failing host
      // doesn't reject here, so the ref is cleared and the success told all the same.
      if (saving.current) await keepShareMode(saving.current);
      saving.current = undefined;
      showToast({ message: t('Save success') });
    },
  });

  function saveMode(mode: OrderShareMode): void {
    // The ref is asked and not isSaving, which changes only with the next drawing: of two quick
    // taps on '2', the second would still see isSaving as false and send again.
    if (saving.current || mode === chosen) return;
    saving.current = mode;
    pressSave();
  }

  return (
    <View style={styles.page}>
      <View style={[formStyles.row, styles.wrappingRow]}>
        <Text style={styles.rowTitle}>{t('order_share_style')}</Text>
        <RadioChoices
          options={[
            { value: '1', label: t('same_as_pc') },
            { value: '2', label: t('same_as_app') },
          ]}
          value={chosen}
          disabled={isSaving}
          chosenColor={normalColors.themePrimary}
          onChoose={mode => saveMode(mode as OrderShareMode)}
        />
      </View>
    </View>
  );
}

/** The server has it already: a host that fails to follow is no failure for the user. */
async function keepShareMode(mode: OrderShareMode): Promise<void> {
  // Set before the host is asked, so the radio moves without waiting for it and stays moved if it
  // fails.
  useAppStore.setState(draft => {
    draft.fixConfiguration.order_share_mode = mode;
  });
  try {
    // Without the module the method is undefined, which throws just below; that and a rejected
    // call both end as a warning in the catch.
    const { setOrderShareMode } = getNativeModule('AppDataRepository') ?? {};
    if (!setOrderShareMode) throw new Error('AppDataRepository.setOrderShareMode is unavailable');
    await setOrderShareMode(mode);
  } catch (error) {
    console.warn('[ShareSetting] 原生分享配置缓存同步失败:', error);
  }
}
