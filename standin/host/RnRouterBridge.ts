/*
 * Connects the app's routing calls to the phone: `openUrl` goes to the phone's `openPage`, while
 * results and requests come back as device events prefixed "RnRouterBridge.".
 */
import { DeviceEventEmitter } from 'react-native';
import type { Answer, HostPart, Phone } from './Phone';

/** Takes a handler for the device event of the same name. */
const subscription =
  (event: string): Answer =>
  handler =>
    DeviceEventEmitter.addListener(`RnRouterBridge.${event}`, handler);

export function rnRouterBridge({ openPage }: Phone): HostPart {
  return {
    module: {
      openUrl: async (_context, _extra, { url, requestId }) => openPage(url, requestId),
      // Going back resolves without moving anything or emitting an event.
      async goBack() {},
      async popTo() {},
      onRouteResult: subscription('onRouteResult'),
      onGoBackRequest: subscription('onGoBackRequest'),
      onOpenUrlRequest: subscription('onOpenUrlRequest'),
      onPopToRequest: subscription('onPopToRequest'),
    },
  };
}
