/*
 * Checks the draft, stores it on the server and then on the host, and after success shows a
 * message while the screen gets ready to leave. If the host's record could not be read earlier, it
 * is read again before the check. Each failure the user can act on ends in a toast and leaves the
 * draft untouched for another attempt.
 */
import { useEffect, useState } from 'react';
import { messageText } from '#/network/answers';
import { AppUpgradeRequiredError } from '#/network/envelope';
import { useSave } from '#/network/useSave';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { useGoBack } from '#/ui/useGoBack';
import { isRecord } from '#/utils/isRecord';
import { hasValidDefaultBridge } from './printBridges';
import { isRefusedByHost, saveLocalPrintConfig } from './printSettingHost';
import { savePrintDynamicSettingConfig } from './printSettingServices';
import { type PrintSettings, printSettingsMistake, printSettingsToSave } from './printSettings';
import type { PrintBridges } from './usePrintBridges';
import type { PrintSettingsForm } from './usePrintSettings';

/** Long enough to read that it worked. */
const TIME_TO_READ = 1000;

interface Outcome {
  /**
   * 1 when the server accepted and the host did not refuse, 0 for a failure.
   */
  status: 0 | 1;
  message: string;
}

/** Saves on the server, then on the device, and leaves the screen. */
export function usePrintSettingsSave(
  navigation: AppNavigation,
  { latestSettings, readDeviceAfterAll }: PrintSettingsForm,
  { latestInfo, loadMissingBridges }: PrintBridges,
) {
  const t = useTranslate();
  const { showToast, hideToast } = useAppActions();
  // Undefined until a save has succeeded; it then drives both the toast and the delayed leaving.
  const [savedMessage, setSavedMessage] = useState<string>();

  const { isSaving, pressSave } = useSave<Outcome>({
    async send() {
      if (!latestSettings.current.knowsDevice) {
        // The order matters: the record read here may switch the device to bridge printing, and
        // only then does the next step know that bridges are needed for the check.
        await readDeviceAfterAll();
        await loadMissingBridges();
      }
      // Read after the waits above, so the check covers the record just merged in.
      const { local } = latestSettings.current;
      const mistake = printSettingsMistake(local, hasValidDefaultBridge(local, latestInfo.current));
      if (mistake) {
        showToast({ message: t(mistake) });
        return null;
      }
      const outcome = await store(latestSettings.current).catch(untoldFailure);
      if (outcome.status === 0) showToast({ message: outcome.message });
      return outcome;
    },
    onSaved: ({ message }) => setSavedMessage(message),
  });

  const isSaved = savedMessage !== undefined;
  const goBack = useGoBack(navigation, isSaved ? TIME_TO_READ : undefined);
  useEffect(() => {
    if (savedMessage === undefined) return;
    showToast({ message: savedMessage, duration: TIME_TO_READ });
    // Remembers this very toast, so that the cleanup hides it but not another one shown since.
    const shown = useAppStore.getState().ui.toast;
    return () => {
      if (useAppStore.getState().ui.toast === shown) hideToast();
    };
  }, [savedMessage, showToast, hideToast]);

  return { isSaving, isSaved, savePrintSettings: pressSave, goBack };
}

/** The server comes first: what it refuses must not print from this device either. */
async function store(settings: PrintSettings): Promise<Outcome> {
  const { login_user } = useAppStore.getState().fixConfiguration;
  const habits = isRecord(login_user) ? login_user.user_habits : undefined;
  const { values, deviceRecord, serverCopy } = printSettingsToSave(settings, habits);
  const answer = await savePrintDynamicSettingConfig(values, habits, serverCopy);
  // `Number` lets the status come as 1 or '1'. Returning here keeps a refused save away from the
  // host.
  if (Number(answer.status) !== 1) return refused(answer);
  const { available, data } = await saveLocalPrintConfig(deviceRecord);
  // The server has stored its part by now. The outcome is still a failure, and another save sends
  // both parts again.
  if (isRefusedByHost(data)) return refused(data);
  return { status: 1, message: t(available ? 'Save success' : 'PC配置已保存，本机打印原生模块未接入') };
}

/**
 * Takes an answer of either server or host, so its shape is checked before `info` is read.
 */
function refused(answer: unknown): Outcome {
  const info = isRecord(answer) ? messageText(answer.info) : '';
  return { status: 0, message: info || t('Save failed') };
}

/**
 * Turns an error thrown while storing into an outcome with status 0, except for a required
 * upgrade, which is passed on.
 */
function untoldFailure(error: unknown): Outcome {
  // The user is told of it already.
  if (error instanceof AppUpgradeRequiredError) throw error;
  console.warn('[PrintDynamicSetting]', error);
  return { status: 0, message: t('network_error_check_network') };
}
