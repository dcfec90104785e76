import type { CompleteRow } from '#/data/autoCompleteSources';
import { withNumericStatus } from '#/network/answers';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { normalizeCompleteResult } from '#/ui/autocomplete/useCompletionRows';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import type { LocalPrintConfig } from './localPrintConfig';
import type { PrintSettingSchema, PrintSettingValues } from './printSettingSchema';

/** The server told no usable schema. */
export class PrintSchemaError extends Error {
  override name = 'PrintSchemaError';

  constructor(
    /** It did answer: the account has no options of its own yet. Otherwise nobody knows what it has. */
    readonly accountHasNone: boolean,
  ) {
    super('request_failed');
  }
}

/** Throws when there is none. */
export async function getPrintDynamicSettingConfig(): Promise<PrintSettingSchema> {
  const answer: unknown = await httpClient.get('/Ajax/getConfigToApp', undefined, { showToast: false });
  if (!isRecord(answer) || Number(answer.status) !== 1) throw new PrintSchemaError(false);
  const config = parseAppPrintConfig(isRecord(answer.rs) ? answer.rs.app_print_config : undefined);
  if (isRecord(config) && Array.isArray(config.sections)) return config as unknown as PrintSettingSchema;
  throw new PrintSchemaError(isEmpty(config));
}

function parseAppPrintConfig(config: unknown): unknown {
  if (typeof config !== 'string') return config;
  return config.trim() === '' ? undefined : JSON.parse(config);
}

/** The server writes an empty record as a list. */
function isEmpty(config: unknown): boolean {
  return config == null || (typeof config === 'object' && Object.keys(config).length === 0);
}

export function savePrintDynamicSettingConfig(
  values: PrintSettingValues,
  habits: unknown,
  localConfig?: LocalPrintConfig,
): Promise<ApiEnvelope> {
  return httpClient.post('/Ajax/updateAppToConfig', buildAppConfigUpdate(values, habits, localConfig), {
    showLoading: true,
    loadingMessage: t('Saving'),
  });
}

/** "1" as on the PC, "2" as in the app. */
export type OrderShareMode = '1' | '2';

/** Leaves every message to the screen. */
export async function saveShareSetting(order_share_mode: OrderShareMode): Promise<ApiEnvelope> {
  const answer = await httpClient.post(
    '/Ajax/updateAppToConfig',
    { type: 'app', app_config: { order_share_mode } },
    { showLoading: true, loadingMessage: t('Saving'), showToast: false },
  );
  return withNumericStatus(answer);
}

/** These belong to the device, and travel with its settings in the user's habits. */
export const DEVICE_VALUES = [
  'thermal_paper',
  'sale_print_paper_size',
  'sticker_paper_size',
  'invoice_paper_size',
];

/** Copies of print jobs are kept elsewhere; all other print habits go back as they came. */
export function buildAppConfigUpdate(
  values: PrintSettingValues,
  habits: unknown,
  localConfig?: LocalPrintConfig,
) {
  const saved = isRecord(habits) && isRecord(habits.print) ? habits.print : {};
  const { copies: _, config: savedConfig, ...print } = saved;
  const config: Record<string, unknown> = {
    ...(isRecord(savedConfig) && savedConfig),
    ...(localConfig && deviceHabits(localConfig)),
  };
  const app_config: Record<string, string> = {};
  for (const [key, value] of Object.entries(values)) {
    if (DEVICE_VALUES.includes(key)) config[key] = value;
    else app_config[key] = value;
  }
  if (values.sale_print_lang !== undefined) config.sale_print_lang = values.sale_print_lang;
  const { print_bridge_no } = values;
  return {
    type: 'app',
    app_config,
    habits: { print: { ...print, config }, ...(print_bridge_no && { print_bridge_no }) },
  };
}

/** The device's settings under the names that the server has for them. */
function deviceHabits(local: LocalPrintConfig): Record<string, string> {
  const habits = {
    print_method: local.print_method,
    printer_id: local.default_user_id,
    printer_name: local.default_user_name,
    print_ip: local.printer_ip,
    print_name: local.select_printer_name,
    print_index: local.select_printer_index,
    sale_print_name: local.sale_printer_name || local.select_printer_name,
    sale_print_index: local.sale_printer_index || local.select_printer_index,
    sale_print_paper_size: local.sale_paper_size,
    thermal_paper: local.thermal_paper,
    sticker_paper_size: local.sticker_paper_size,
    invoice_paper_size: local.invoice_paper_size,
    sale_print_lang: local.sale_print_lang,
  };
  return Object.fromEntries(Object.entries(habits).map(([name, value]) => [name, textOf(value)]));
}

/** Users by their real names. */
export async function searchDefaultPrintUsers(term = ''): Promise<(CompleteRow & { name: string })[]> {
  const answer = await httpClient.post(
    '/AutoComplete/userRealName',
    { term, show_type: 'not_page', where: 'to_hide=1' },
    { showToast: false },
  );
  return normalizeCompleteResult(answer)
    .filter(isRecord)
    .map(({ id, value, name }) => ({ id: textOf(id), name: textOf(value) || textOf(name) }))
    .filter(({ name }) => name !== '')
    .map(user => ({ ...user, value: user.name }));
}
