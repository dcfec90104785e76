import type { HostPart } from './Phone';

/** Tests set it with `host.answer`, and tell a change by the event "AppRfidBulkScanTestChanged". */
export const appRfidBulkScanTest: HostPart = {
  channel: { getSettings: () => ({ enabled: false, quantity: 500, triggerEpc: 'TEST-500' }) },
};
