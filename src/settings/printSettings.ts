import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import {
  BRIDGE_PRINTING,
  DEFAULT_LOCAL_PRINT_CONFIG,
  isValidPrinterIp,
  LAN_PRINTING,
  type LocalPrintConfig,
  normalizeLocalConfig,
  salePrinterName,
} from './localPrintConfig';
import { PRINT_DYNAMIC_SETTING_SCHEMA } from './printDynamicSettingSchema';
import {
  createPrintSettingValuesFromSchema,
  type PrintSettingSchema,
  type PrintSettingValues,
} from './printSettingSchema';
import { DEVICE_VALUES } from './printSettingServices';

/** What the print settings show: the account's options and the device's own settings, until they are saved. */
export interface PrintSettings {
  schema: PrintSettingSchema;
  values: PrintSettingValues;
  /** False: the server couldn't tell its options, and `values` are built-in ones. */
  knowsAccount: boolean;
  /** Keys of `values` that the user has set since they were read. */
  changedValues: readonly string[];
  local: LocalPrintConfig;
  /** False: the host failed to read its record, and `local` began with the defaults. */
  knowsDevice: boolean;
  changedLocal: readonly string[];
}

export function builtInPrintSettings(): PrintSettings {
  return {
    ...accountSettings(PRINT_DYNAMIC_SETTING_SCHEMA, true),
    ...deviceSettings(undefined, true),
  };
}

export function accountSettings(schema: PrintSettingSchema, knowsAccount: boolean) {
  return { schema, values: createPrintSettingValuesFromSchema(schema), knowsAccount, changedValues: [] };
}

export function deviceSettings(record: unknown, knowsDevice: boolean) {
  return { local: normalizeLocalConfig(record), knowsDevice, changedLocal: [] };
}

/** The device's record, read after all, under what the user has set since. */
export function withDeviceRecord(settings: PrintSettings, record: LocalPrintConfig): PrintSettings {
  const changed = only(settings.local, settings.changedLocal);
  return { ...settings, local: { ...record, ...changed }, knowsDevice: true };
}

/** What keeps these settings from being saved, as the key of its text. */
export function printSettingsMistake(
  local: LocalPrintConfig,
  hasValidDefaultBridge: boolean,
): string | undefined {
  if (local.print_method === BRIDGE_PRINTING) {
    return hasValidDefaultBridge ? undefined : 'select_default_bridge';
  }
  if (local.print_method === LAN_PRINTING) {
    if (local.printer_ip.trim() === '') return 'Please input IP';
    if (!isValidPrinterIp(local.printer_ip)) return 'IP address error';
    if (local.select_printer_name.trim() === '') return 'Select printer';
  }
  // Typed, and not picked from the list.
  const isUnknown = local.default_user_id.trim() === '' && local.default_user_name.trim() !== '';
  return isUnknown ? '默认用户不存在' : undefined;
}

/** What a save sends: the account's values, the user's habits, and the device's settings for both server and host. */
export function printSettingsToSave(settings: PrintSettings, savedHabits: unknown) {
  const { local, knowsAccount, changedValues, changedLocal } = settings;
  const known = knowsAccount ? settings.values : only(settings.values, changedValues);
  const values = createPcSaveValues(known, local);
  // The account may print in another size than this device.
  if (!knowsAccount && !changedLocal.includes('print_font_size')) delete values.print_font_size;
  const deviceRecord: LocalPrintConfig = {
    ...local,
    sale_printer_index: local.sale_printer_index || local.select_printer_index,
    sale_printer_name: salePrinterName(local),
    sale_print_lang: known.sale_print_lang ?? local.sale_print_lang ?? '',
  };
  const sale_print_lang = knowsAccount ? undefined : savedPrintLanguage(savedHabits);
  return {
    values,
    deviceRecord,
    /** The server's copy keeps its language when nobody knows the account's. */
    serverCopy: { ...deviceRecord, ...(sale_print_lang !== undefined && { sale_print_lang }) },
  };
}

const PC_SAVE_EXCLUDED_KEYS = [...DEVICE_VALUES, 'sale_paper_size'];

export function createPcSaveValues(
  values: PrintSettingValues,
  local: LocalPrintConfig,
): Record<string, string> {
  const own = Object.entries(values).filter(([key]) => !PC_SAVE_EXCLUDED_KEYS.includes(key));
  const usesBridge = local.print_method === BRIDGE_PRINTING && local.vy_bridge_no !== '';
  return {
    ...Object.fromEntries(own),
    print_font_size: local.print_font_size || DEFAULT_LOCAL_PRINT_CONFIG.print_font_size,
    ...(usesBridge && { print_bridge_no: local.vy_bridge_no }),
  };
}

function savedPrintLanguage(habits: unknown): string | undefined {
  const print = isRecord(habits) ? habits.print : undefined;
  const config = isRecord(print) ? print.config : undefined;
  return isRecord(config) && config.sale_print_lang != null ? textOf(config.sale_print_lang) : undefined;
}

function only(values: Record<string, string>, keys: readonly string[]): Record<string, string> {
  return Object.fromEntries(Object.entries(values).filter(([key]) => keys.includes(key)));
}
