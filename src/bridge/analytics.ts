/*
 * Sends page views and events to the host module RnVendorBridge, each through an operation that
 * first checks its key. Trackers merge fixed settings with those of a call and may hold a record
 * back, while the WithContext functions and the hook look up the app's bridge context and pass it
 * as the host reference. A tracker does no such lookup, so without a hostRef it passes null.
 */
import { resolveAppBridgeContext, useAppBridgeContext } from './AppBridgeContext';
import { requiredHostModule } from './platform';

/** Page views and events for the host's analytics. A record without its key is dropped and answers false. */

type AnalyticsRequest = Record<string, unknown>;
type Operation = (hostRef: unknown, extra: unknown, request: AnalyticsRequest) => Promise<unknown>;

const pageActions = { log: 'logPageView', begin: 'beginLogPageView', end: 'endLogPageView' } as const;
const eventActions = { log: 'logEvent', begin: 'beginLogEvent', end: 'endLogEvent' } as const;
type Actions = typeof pageActions | typeof eventActions;
type Action = Actions[keyof Actions];

interface TrackerSettings extends AnalyticsRequest {
  hostRef?: unknown;
  extra?: unknown;
  /** False keeps a record back. */
  shouldTrack?: (action: Action, hostRef: unknown, extra: unknown, request: AnalyticsRequest) => unknown;
}

const vendor = requiredHostModule('RnVendorBridge');

const operations: Record<Action, Operation> = {
  logPageView: operation('analyticsLogPageView', 'pageKey'),
  beginLogPageView: operation('analyticsBeginLogPageView', 'pageKey'),
  endLogPageView: operation('analyticsEndLogPageView', 'pageKey'),
  logEvent: operation('analyticsLogEvent', 'eventId'),
  beginLogEvent: operation('analyticsBeginLogEvent', 'eventId'),
  endLogEvent: operation('analyticsEndLogEvent', 'eventId'),
};

export const analytics = {
  ...operations,
  createPageTracker: (settings: TrackerSettings = {}) => createTracker(pageActions, settings),
  createEventTracker: (settings: TrackerSettings = {}) => createTracker(eventActions, settings),
};

export function logPageViewWithContext(request: AnalyticsRequest, extra?: unknown, context?: unknown) {
  return operations.logPageView(resolveAppBridgeContext(context), extra ?? null, request);
}

export function logEventWithContext(request: AnalyticsRequest, extra?: unknown, context?: unknown) {
  return operations.logEvent(resolveAppBridgeContext(context), extra ?? null, request);
}

/**
 * A null context from the hook falls back to the current one in resolveAppBridgeContext.
 */
export function useAppVendorBridge() {
  return createVendorBridge(useAppBridgeContext());
}

function createVendorBridge(context: unknown) {
  return {
    logPageView: (request: AnalyticsRequest, extra?: unknown) =>
      logPageViewWithContext(request, extra, context),
    logEvent: (request: AnalyticsRequest, extra?: unknown) => logEventWithContext(request, extra, context),
  };
}

/**
 * Builds one checked sender. The key is trimmed just for the test; the request goes on unchanged.
 */
function operation(method: string, key: string): Operation {
  return async (hostRef, extra, request) => {
    const name = request[key];
    if (typeof name !== 'string' || name.trim() === '') return false;
    // If the module lacks the method, the answer is undefined instead of an error.
    return vendor[method]?.(hostRef, extra, request);
  };
}

function createTracker(actions: Actions, settings: TrackerSettings) {
  // What is left after these three are taken out becomes the default fields of each request.
  const { hostRef, extra, shouldTrack, ...defaults } = settings;
  const track =
    (action: Action) =>
    async (call: AnalyticsRequest = {}): Promise<unknown> => {
      const { hostRef: callHostRef, extra: callExtra, ...fields } = call;
      const usedHostRef = callHostRef ?? hostRef ?? null;
      const usedExtra = callExtra ?? extra ?? null;
      // Filtering comes after the merge, so an undefined field in the call also removes the
      // default: area "sale" with area undefined leaves no area.
      const request = Object.fromEntries(
        Object.entries({ ...defaults, ...fields }).filter(([, value]) => value !== undefined),
      );
      // Just a strict false holds back; a shouldTrack that returns nothing lets the record pass.
      if (shouldTrack?.(action, usedHostRef, usedExtra, request) === false) return false;
      return operations[action](usedHostRef, usedExtra, request);
    };
  return { log: track(actions.log), begin: track(actions.begin), end: track(actions.end) };
}
