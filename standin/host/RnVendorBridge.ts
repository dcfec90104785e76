/*
 * Answers the analytics calls with one shared function that resolves to true and ignores its
 * arguments.
 */
import type { HostPart } from './Phone';

const recorded = async () => true;

export const rnVendorBridge: HostPart = {
  module: {
    analyticsLogPageView: recorded,
    analyticsBeginLogPageView: recorded,
    analyticsEndLogPageView: recorded,
    analyticsLogEvent: recorded,
    analyticsBeginLogEvent: recorded,
    analyticsEndLogEvent: recorded,
  },
};
