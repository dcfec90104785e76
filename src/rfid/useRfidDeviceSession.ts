import { useEffect, useLayoutEffect, useState } from 'react';
import { useAppBridgeContext } from '#/bridge/AppBridgeContext';
import { subscribeAppRfidTriggerPressed } from './AppRfid';
import {
  createRfidDeviceSession,
  noReader,
  type RfidDeviceSession,
  type RfidDeviceSessionOptions,
} from './rfidDeviceSession';

/** The terminal's reader, for as long as the screen is there. */
export function useRfidDeviceSession(options: RfidDeviceSessionOptions): RfidDeviceSession {
  const bridgeContext = useAppBridgeContext();
  const [view, show] = useState(noReader);
  const [{ session, adopt }] = useState(() => {
    let latest = { options, bridgeContext };
    return {
      session: createRfidDeviceSession({
        options: () => latest.options,
        bridgeContext: () => latest.bridgeContext,
        show,
      }),
      adopt: (next: typeof latest) => {
        latest = next;
      },
    };
  });
  useLayoutEffect(() => adopt({ options, bridgeContext }));

  const { enabled = true, logTagEvents = true, hardwareTriggerEnabled = false, suspended = false } = options;
  useEffect(() => session.setUp(), [session, enabled, logTagEvents]);
  useEffect(() => void session.suspensionChanged(suspended), [session, suspended]);
  useEffect(() => {
    if (!enabled || !hardwareTriggerEnabled) return;
    return subscribeAppRfidTriggerPressed(() => void session.triggerPressed());
  }, [session, enabled, hardwareTriggerEnabled]);

  return { ...view, ...session.actions };
}
