import type { HostPart } from './Phone';

/** Heard once for each tag, in place of the terminal's own sound. */
export const stockInRfidSound: HostPart = {
  module: { async play() {}, async preload() {}, async stop() {} },
};
