/*
 * Reads the account's options and the device's record into one draft, which starts from built-in
 * settings, and records every key the user sets. Those records decide later what may be sent when
 * one of the sources could not be read. Callers that wait for something should use
 * `latestSettings`, not the rendered `settings`.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { latestOnly } from '#/utils/latestOnly';
import { isValidPrinterIp, type LocalPrintConfigKey } from './localPrintConfig';
import { PRINT_DYNAMIC_SETTING_SCHEMA } from './printDynamicSettingSchema';
import { getLocalPrintConfig } from './printSettingHost';
import { getPrintDynamicSettingConfig, PrintSchemaError } from './printSettingServices';
import {
  accountSettings,
  builtInPrintSettings,
  deviceSettings,
  type PrintSettings,
  withDeviceRecord,
} from './printSettings';

/** The settings of account and device, from the moment they are read until they are saved. */
export function usePrintSettings() {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const [settings, change, latestSettings] = useDraftStateWithRef<PrintSettings>(builtInPrintSettings);
  const [isLoading, setLoading] = useState(true);
  // One instance for the hook's lifetime; each load asks it whether a newer load or the unmount
  // has outdated it.
  const [loads] = useState(latestOnly);

  async function loadPrintSettings(): Promise<void> {
    const isCurrent = loads.next();
    setLoading(true);
    const account = await readAccount();
    if (!isCurrent()) return;
    // Both fallbacks of `readAccount` carry this very schema object, so identity is enough to tell
    // them from an answer of the server.
    if (account.schema === PRINT_DYNAMIC_SETTING_SCHEMA) showToast({ message: t('request_failed') });
    const device = await readDevice();
    if (!isCurrent()) return;
    // Replaces the whole draft in one step, along with the lists of changed keys, so edits made
    // before a reload ends are lost.
    change({ ...account, ...device });
    setLoading(false);
  }
  const open = useEffectEvent(() => void loadPrintSettings());
  useEffect(() => {
    open();
    return loads.cancel;
  }, [loads]);

  function setLocalValue(key: LocalPrintConfigKey, value: string): void {
    change(draft => {
      draft.local[key] = value;
      // Repeated keys do no harm, as the list is only searched.
      draft.changedLocal.push(key);
    });
  }

  function setPcValue(key: string, value: string): void {
    change(draft => {
      draft.values[key] = value;
      draft.changedValues.push(key);
    });
  }

  function changePrinterIp(text: string): void {
    setLocalValue('printer_ip', text);
    // They stood at the former address.
    setLocalValue('select_printer_index', '');
    // Name and index go together for both printers; a leftover of either would still be saved.
    setLocalValue('select_printer_name', '');
    setLocalValue('sale_printer_index', '');
    setLocalValue('sale_printer_name', '');
  }

  /** When the user has left its field. */
  function commitPrinterIp(): void {
    const { printer_ip } = latestSettings.current.local;
    const address = printer_ip.trim();
    if (address === '') return;
    // The invalid text stays in the field for the user to correct, and a save over LAN printing is
    // refused until then.
    if (!isValidPrinterIp(address)) showToast({ message: t('IP address error') });
    else if (address !== printer_ip) setLocalValue('printer_ip', address);
  }

  /** For a save: the host's record would else be replaced by the defaults. */
  async function readDeviceAfterAll(): Promise<void> {
    const { local, knowsDevice } = await readDevice();
    // Merged into the draft as it stands after the wait, so values set meanwhile survive. If the
    // host fails again, nothing changes.
    if (knowsDevice) change(withDeviceRecord(latestSettings.current, local));
  }

  return {
    settings,
    latestSettings,
    isLoading,
    loadPrintSettings,
    setLocalValue,
    setPcValue,
    changePrinterIp,
    commitPrinterIp,
    readDeviceAfterAll,
  };
}

export type PrintSettingsForm = ReturnType<typeof usePrintSettings>;

/**
 * Doesn't reject: a failure yields the built-in schema. If the error says that the account has no
 * options, the built-in ones count as known; otherwise only what the user changed will be sent.
 */
async function readAccount() {
  try {
    // The `await` has to stand inside the `try`, or a rejected request would escape the `catch`.
    return accountSettings(await getPrintDynamicSettingConfig(), true);
  } catch (error) {
    const hasNone = error instanceof PrintSchemaError && error.accountHasNone;
    return accountSettings(PRINT_DYNAMIC_SETTING_SCHEMA, hasNone);
  }
}

/** A host without such a record is no failure. */
async function readDevice() {
  try {
    const { data } = await getLocalPrintConfig();
    return deviceSettings(data, true);
  } catch {
    // It is in the log; a save asks again.
    return deviceSettings(undefined, false);
  }
}
