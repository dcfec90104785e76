/*
 * Checks against a test host which analytics records reach the native module and in what shape.
 */
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { analytics } from './analytics';

let host: Host;
beforeEach(() => {
  host = installTestHost();
});

test('a record without its key is dropped', async () => {
  expect(await analytics.logEvent(null, null, { eventId: '  ' })).toBe(false);
  // A page view needs pageKey, so an eventId does not help it.
  expect(await analytics.endLogPageView(null, null, { eventId: 'sale' })).toBe(false);
  expect(host.calls).toEqual([]);
});

test('a tracker adds its fields to each record and may hold records back', async () => {
  const { begin, end } = analytics.createPageTracker({
    pageKey: 'orders',
    area: 'sale',
    shouldTrack: action => action !== 'endLogPageView',
  });
  // The call's pageKey wins over the tracker's, extra leaves the request for its own argument, and
  // the undefined id disappears.
  expect(await begin({ pageKey: 'order', id: undefined, extra: 'x' })).toBe(true);
  expect(await end()).toBe(false);
  expect(host.calls).toEqual([
    {
      module: 'RnVendorBridge',
      method: 'analyticsBeginLogPageView',
      args: [null, 'x', { pageKey: 'order', area: 'sale' }],
    },
  ]);
});
