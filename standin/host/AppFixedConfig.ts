/*
 * Answers with the fixed configuration of the account current at each call.
 */
import { fixedConfiguration } from '../company/configuration';
import type { HostPart, Phone } from './Phone';

export function appFixedConfig({ account }: Phone): HostPart {
  return { channel: { getFixedConfig: () => fixedConfiguration(account()) } };
}
