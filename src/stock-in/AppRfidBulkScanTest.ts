/*
 * Gets the host's settings for bulk scan tests, by one call or through a subscription to their
 * changes, and runs both through the same normalising step. Callers therefore hold either a
 * checked settings object or undefined. The expansion step takes these settings with one tag that
 * was read and returns the tags to be handled in its place; without settings that is the tag
 * itself.
 */
import { callAppNativeMethodWithContext, subscribeAppNativeEvent } from '#/bridge/appChannels';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { isRecord } from '#/utils/isRecord';

/** With these the host lets one tag stand for many, to try out large receipts without the goods. */
export interface AppRfidBulkScanTestSettings {
  enabled: boolean;
  /** For so many test tags the trigger stands. */
  quantity: number;
  triggerEpc: string;
  /** Whatever is read stands for one tag. */
  singleScanEnabled?: boolean;
  singleScanEpc?: string;
}

const MOST_TAGS = 2000;

export async function getAppRfidBulkScanTestSettingsWithContext(
  context?: unknown,
): Promise<AppRfidBulkScanTestSettings | undefined> {
  return normalizeAppRfidBulkScanTestSettings(
    await callAppNativeMethodWithContext('AppRfidBulkScanTest', 'getSettings', {}, null, context),
  );
}

export function subscribeAppRfidBulkScanTestChanged(
  handler: (settings: AppRfidBulkScanTestSettings | undefined) => void,
): () => void {
  return subscribeAppNativeEvent('AppRfidBulkScanTestChanged', settings =>
    handler(normalizeAppRfidBulkScanTestSettings(settings)),
  );
}

/**
 * Numbers sent as text are accepted. A quantity that is not a whole number from 1 to 2000, or an
 * empty trigger, gives undefined for the whole object, and the single-scan fields go with it.
 */
export function normalizeAppRfidBulkScanTestSettings(raw: unknown): AppRfidBulkScanTestSettings | undefined {
  const settings = isRecord(raw) ? raw : {};
  const quantity = Number(settings.quantity);
  const triggerEpc = epcOf(settings.triggerEpc);
  if (!Number.isInteger(quantity) || quantity < 1 || quantity > MOST_TAGS || triggerEpc === '') {
    return undefined;
  }
  const { singleScanEnabled, singleScanEpc } = settings;
  return {
    enabled: isOn(settings.enabled),
    quantity,
    triggerEpc,
    ...((singleScanEnabled !== undefined || singleScanEpc !== undefined) && {
      singleScanEnabled: isOn(singleScanEnabled),
      singleScanEpc: epcOf(singleScanEpc),
    }),
  };
}

/** The tags that one read stands for: mostly itself. */
export function expandStockInRfidBulkScanTestEpcs(
  epc: string,
  settings: AppRfidBulkScanTestSettings | undefined,
): string[] {
  if (!settings) return [epc];
  const { enabled, quantity, triggerEpc, singleScanEnabled, singleScanEpc } = settings;
  // Single scan comes before the trigger and does not ask for `enabled`. Without an EPC to stand
  // in, the read goes on to the trigger check.
  if (singleScanEnabled && singleScanEpc) return [singleScanEpc];
  // The trigger was normalised with the settings, so only the read needs it here. A quantity of 3
  // gives the numbers 1, 2 and 3, each padded with zeros to 30 digits.
  return enabled && normalizedEpc(epc) === triggerEpc
    ? Array.from({ length: quantity }, (_, at) => testEpc(at + 1))
    : [epc];
}

function testEpc(number: number): string {
  return String(number).padStart(30, '0');
}

function isOn(value: unknown): boolean {
  return value === true || value === 1 || value === '1';
}

function epcOf(value: unknown): string {
  return typeof value === 'string' ? normalizedEpc(value) : '';
}
