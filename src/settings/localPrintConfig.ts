import { isRecord } from '#/utils/isRecord';

/** What this device prints with, and how. The host keeps it, and follows it when it prints. */
export const DEFAULT_LOCAL_PRINT_CONFIG = {
  /** One of `PRINT_METHOD_OPTIONS`. */
  print_method: '1',
  default_user_id: '',
  default_user_name: '',
  /** Where printers are looked for. */
  printer_ip: '',
  select_printer_index: '',
  select_printer_name: '',
  sale_printer_index: '',
  /** For sales documents; empty stands for the device's printer. */
  sale_printer_name: '',
  sale_paper_size: 'A4',
  sticker_paper_size: 'A4',
  invoice_paper_size: 'A4',
  thermal_paper: '0',
  print_font_size: '1',
  /** The default print bridge; both are set together. */
  vy_bridge_no: '',
  vy_bridge_name: '',
};

export type LocalPrintConfigKey = keyof typeof DEFAULT_LOCAL_PRINT_CONFIG;

/** Whatever else the host has stored with it stays in the record, and goes back. */
export type LocalPrintConfig = Record<LocalPrintConfigKey, string> & { [further: string]: string };

export const LOCAL_PRINT_CONFIG_KEYS = Object.keys(DEFAULT_LOCAL_PRINT_CONFIG) as LocalPrintConfigKey[];

export const LAN_PRINTING = '1';
export const BRIDGE_PRINTING = '3';

export const PRINT_METHOD_OPTIONS = [
  { value: LAN_PRINTING, labelKey: 'LAN' },
  { value: '2', labelKey: 'WAN' },
  { value: BRIDGE_PRINTING, labelKey: 'vy_print' },
];

export const PRINT_FONT_SIZE_OPTIONS = [
  { value: '1', labelKey: 'font_standard' },
  { value: '2', labelKey: 'font_enlarge' },
];

const IP_PART = '(?:25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)';
export const PRINTER_IP_PATTERN = new RegExp(`^${IP_PART}(?:\\.${IP_PART}){3}$`);

export function isValidPrinterIp(text: string): boolean {
  return PRINTER_IP_PATTERN.test(text.trim());
}

export function isLocalPrintConfigKey(key: string): key is LocalPrintConfigKey {
  return Object.hasOwn(DEFAULT_LOCAL_PRINT_CONFIG, key);
}

/** The host's record as texts; the defaults stand in for what it lacks. */
export function normalizeLocalConfig(record: unknown): LocalPrintConfig {
  const stored = isRecord(record) ? Object.entries(record).filter(([, value]) => value != null) : [];
  const texts = Object.fromEntries(stored.map(([key, value]) => [key, String(value)]));
  return { ...DEFAULT_LOCAL_PRINT_CONFIG, ...texts };
}

/** Sales documents come out of the device's printer unless they have one of their own. */
export function salePrinterName(local: LocalPrintConfig): string {
  return local.sale_printer_name || local.select_printer_name;
}
