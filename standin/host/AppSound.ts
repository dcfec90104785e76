/*
 * Accepts calls to play a sound and stays silent.
 */
import type { HostPart } from './Phone';

export const appSound: HostPart = { channel: { play() {} } };
