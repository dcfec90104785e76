/*
 * Accepts print calls without printing, so the app can continue.
 */
import type { HostPart } from './Phone';

export const appPrint: HostPart = { channel: { print() {} } };
