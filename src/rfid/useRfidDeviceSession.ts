/*
 * Binds one session to the screen. It is made with the first render and kept; it reads the latest
 * options and context through functions that stay the same, and hands back what to show through
 * show. Effects tell it of set-up, covering and trigger, and the result joins its view with its
 * actions.
 */
import { useEffect, useState } from 'react';
import { useAppBridgeContext } from '#/bridge/AppBridgeContext';
import { useInFront } from '#/ui/useScreenFocused';
import { useSameFunction } from '#/utils/useSameFunction';
import { subscribeAppRfidTriggerPressed } from './AppRfid';
import {
  createRfidDeviceSession,
  noReader,
  type RfidDeviceSession,
  type RfidDeviceSessionOptions,
} from './rfidDeviceSession';

/**
 * The terminal's reader, for as long as the screen is there. There is but one: while something covers the screen, reader
 * and trigger belong to what lies in front.
 */
export function useRfidDeviceSession(wanted: RfidDeviceSessionOptions): RfidDeviceSession {
  const isInFront = useInFront();
  const options = { ...wanted, suspended: wanted.suspended === true || !isInFront };
  const bridgeContext = useAppBridgeContext();
  const [view, show] = useState(noReader);
  const latestOptions = useSameFunction(() => options);
  const latestContext = useSameFunction(() => bridgeContext);
  const [session] = useState(() =>
    createRfidDeviceSession({ options: latestOptions, bridgeContext: latestContext, show }),
  );

  const { enabled = true, logTagEvents = true, hardwareTriggerEnabled = false, suspended } = options;
  // Neither enabled nor logTagEvents is passed on, but a change of either sets up anew.
  useEffect(() => session.setUp(), [session, enabled, logTagEvents]);
  useEffect(() => void session.suspensionChanged(suspended), [session, suspended]);
  useEffect(() => {
    // The trigger is listened to only while both are on.
    if (!enabled || !hardwareTriggerEnabled) return;
    return subscribeAppRfidTriggerPressed(() => void session.triggerPressed());
  }, [session, enabled, hardwareTriggerEnabled]);

  return { ...view, ...session.actions };
}
