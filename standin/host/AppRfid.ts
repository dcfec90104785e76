/*
 * Answers with the reader's settings for the power profile asked for.
 */
import type { HostPart } from './Phone';
import type { RfidReader } from './rfidReader';

export function appRfid({ settingsOf }: RfidReader): HostPart {
  return { channel: { getSettings: ({ powerProfile }) => settingsOf(powerProfile) } };
}
