/*
 * Asks the host's print module to read and store the device's settings, list paper sizes, find
 * printers and copy text. Each request goes through callPrintSetting, which pairs the answer with
 * whether the module has that method. The two list requests also bring the data into a list,
 * whatever the host sent.
 */
import { callHost, getNativeModule } from '#/bridge/nativeHelpers';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import type { LocalPrintConfig } from './localPrintConfig';

/** What the host's module "PrintSetting" does for this device; an older host lacks it, or some of its methods. */
interface HostAnswer<Data> {
  /**
   * Tells an empty list from a host that found nothing apart from one of a host that lacks the
   * method.
   */
  available: boolean;
  data: Data;
}

export interface HostPrinter {
  value?: unknown;
  name?: unknown;
  id?: unknown;
  index?: unknown;
}

interface PaperSizeQuery {
  ip: string;
  printerName: string;
  printMethod: string;
}

/** The stored record, or nothing. */
export function getLocalPrintConfig(): Promise<HostAnswer<unknown>> {
  return callPrintSetting('getLocalPrintConfig');
}

export function saveLocalPrintConfig(config: LocalPrintConfig): Promise<HostAnswer<unknown>> {
  return callPrintSetting('saveLocalPrintConfig', config);
}

export async function getPaperSizes(query: PaperSizeQuery): Promise<HostAnswer<string[]>> {
  const { available, data } = await callPrintSetting('getPaperSizes', query);
  // Anything but a list counts as no sizes, and names that come out empty are dropped.
  const names = Array.isArray(data) ? data.map(textOf).filter(name => name !== '') : [];
  return { available, data: names };
}

export async function scanLanPrinters(ip: string): Promise<HostAnswer<HostPrinter[]>> {
  const { available, data } = await callPrintSetting('scanLanPrinters', { ip });
  return { available, data: Array.isArray(data) ? data.filter(isRecord) : [] };
}

export function copyTextToClipboard(text: string): Promise<HostAnswer<unknown>> {
  return callPrintSetting('copyTextToClipboard', text);
}

/** Any other answer means that it was done. */
export function isRefusedByHost(answer: unknown): boolean {
  // The status may be the number 0 or the text "0".
  return isRecord(answer) && String(answer.status) === '0';
}

async function callPrintSetting(method: string, ...args: unknown[]): Promise<HostAnswer<unknown>> {
  // Only looks the method up; the call below is made even when it is missing.
  const available = Boolean(getNativeModule('PrintSetting')?.[method]);
  return { available, data: await callHost(method, 'PrintSetting', method, ...args) };
}
