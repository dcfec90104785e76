import { useEffect, useEffectEvent } from 'react';
import { type HostRecord, notificationService } from './platform';

type NotificationHandler = (data: HostRecord) => void;

/**
 * Notices of the host's pages for as long as the screen exists, also while others cover it. Always calls the
 * newest callback; a change among `renewOn` renews the subscription.
 */
export function useNativeEvent(
  type: string,
  callback: NotificationHandler,
  renewOn: readonly unknown[] = [],
): void {
  const deliver = useEffectEvent(callback);

  useEffect(() => {
    const subscription = notificationService.subscribe(type, data => deliver(data));
    return () => notificationService.unsubscribe(subscription);
  }, [type, ...renewOn]);
}

export interface NativeEventEntry {
  eventType: string;
  callback: NotificationHandler;
}

/** Of two entries of one type the later counts. */
export function useNativeEvents(entries: readonly NativeEventEntry[]): void {
  useEffect(() => {
    const callbacks = new Map(entries.map(entry => [entry.eventType, entry.callback]));
    const subscriptions = [...callbacks].map(([type, callback]) =>
      notificationService.subscribe(type, callback),
    );
    return () => {
      for (const subscription of subscriptions) notificationService.unsubscribe(subscription);
    };
  }, [entries]);
}
