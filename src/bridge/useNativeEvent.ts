import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useEffectEvent } from 'react';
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

/**
 * Notices of a record that was created on a page of the host. All forms hear of it, and the one in front has asked for
 * it: the host's page lay over that.
 */
export function useNewRecordNotice(type: string, callback: NotificationHandler): void {
  const screen = useContext(NavigationContext);
  useNativeEvent(type, data => {
    if (screen?.isFocused() !== false) callback(data);
  });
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
