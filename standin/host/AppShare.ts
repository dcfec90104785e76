/*
 * Accepts share calls without opening anything or returning a result.
 */
import type { HostPart } from './Phone';

export const appShare: HostPart = { channel: { share() {} } };
