/*
 * Exposes the reader's `module` as a host part, without its `controls`.
 */
import type { HostPart } from './Phone';
import type { RfidReader } from './rfidReader';

export function rnRfidBridge({ module }: RfidReader): HostPart {
  return { module };
}
