import type { HostPart } from './Phone';

export const appStockInOrder: HostPart = { channel: { notifyChanged() {}, syncEpcRelation() {} } };
