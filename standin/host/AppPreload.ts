/*
 * Accepts the call to remove the preload view, doing nothing.
 */
import type { HostPart } from './Phone';

export const appPreload: HostPart = { channel: { removePreloadView() {} } };
