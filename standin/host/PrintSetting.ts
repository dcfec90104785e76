/*
 * Answers print requests from memory: fixed tables of printers and paper sizes, and one saved
 * configuration that lasts as long as the returned part.
 */
import type { HostPart } from './Phone';

const printers = [
  { name: 'Epson WF-C5790 (office)', value: 'EPSON-WF-C5790', index: 0 },
  { name: 'HP LaserJet M404 (warehouse)', value: 'HP-M404', index: 1 },
  { name: 'Zebra ZD421 (stickers)', value: 'ZEBRA-ZD421', index: 2 },
];

/**
 * Keyed by a printer's `value`, not its `name`; an unlisted key yields an empty list.
 */
const paperSizes: Record<string, string[]> = {
  'EPSON-WF-C5790': ['A4', 'A5', 'A6', 'Letter'],
  'HP-M404': ['A4', 'A5', 'Executive'],
  'ZEBRA-ZD421': ['100 × 150 mm', '50 × 30 mm'],
};

/** This device's printing: its record, the printers of the shop's network, and the clipboard. */
export function printSetting(): HostPart {
  let stored: Record<string, string> | undefined;
  return {
    module: {
      getLocalPrintConfig: async () => stored,
      async saveLocalPrintConfig(config) {
        // A shallow copy, so later changes to the caller's top-level fields don't reach the saved
        // record.
        stored = { ...config };
        return { status: 1 };
      },
      getPaperSizes: async ({ printerName }) => paperSizes[printerName] ?? [],
      scanLanPrinters: async ({ ip }) => (ip.startsWith('192.168.1.') ? printers : []),
      copyTextToClipboard: async () => ({ status: 1 }),
    },
  };
}
