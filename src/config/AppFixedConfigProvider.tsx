/*
 * Gives screens the host's configuration through one store for each provider, and plain code the
 * snapshot that a store publishes. The host's login, logout and change notices drive the store;
 * the reading hooks follow it through `useSyncExternalStore` and, after each drawing, ask it to
 * load if needed. When the provider whose snapshot is published closes, the newest one still open
 * takes over, or the snapshot becomes null.
 */
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useState,
  useSyncExternalStore,
} from 'react';
import { AppNativeNotificationName, subscribeAppNativeEvent } from '#/bridge/appChannels';
import {
  type AppFixedConfigSnapshot,
  getAppFixedConfigSnapshot,
  setAppFixedConfigSnapshot,
} from './AppFixedConfigAccessor';
import { createFixedConfigStore, type FixedConfigStore } from './fixedConfigStore';

export { AppNativeNotificationName };

type NotificationName = (typeof AppNativeNotificationName)[keyof typeof AppNativeNotificationName];

interface EventBridge {
  subscribeNativeEvent(name: string, handler: (payload: unknown) => void): () => void;
}

/**
 * One fixed object, as `useSyncExternalStore` compares snapshots by identity and would redraw
 * without end if each read made a new one.
 */
const emptySnapshot: AppFixedConfigSnapshot = {
  loading: false,
  loadFailed: false,
  version: 0,
  refresh: async () => {},
  ensureLoaded: async () => {},
  objectForNestedKeyPath: () => undefined,
  boolValueForNestedKeyPath: () => false,
};

/** What readers find where no provider is above them. */
const emptyStore = { current: () => emptySnapshot, subscribe: () => () => {} };

const StoreContext = createContext<Pick<FixedConfigStore, 'current' | 'subscribe'>>(emptyStore);

/** Of the roots that are open, the newest last. */
const openStores: FixedConfigStore[] = [];

/** Owns the host's configuration: loaded when something first reads it, gone with the logout. */
export function AppFixedConfigProvider({ children }: { children?: ReactNode }) {
  // Kept in state, so that drawing the provider again keeps the store and what it has loaded.
  const [store] = useState(() => createFixedConfigStore(setAppFixedConfigSnapshot));

  useAppNativeNotification(AppNativeNotificationName.loginSuccess, store.login);
  useAppNativeNotification(AppNativeNotificationName.logout, store.logout);
  useAppNativeNotification(AppNativeNotificationName.fixedConfigChanged, store.reload);

  useEffect(() => {
    openStores.push(store);
    return () => {
      store.stop();
      // Taken out first, so that `at(-1)` below can't pick the store that is closing.
      openStores.splice(openStores.indexOf(store), 1);
      // Where another root's snapshot is the published one, there is nothing to hand over.
      if (getAppFixedConfigSnapshot() !== store.current()) return;
      // Plain code of a root that stays goes on reading.
      const remaining = openStores.at(-1)?.current();
      setAppFixedConfigSnapshot(remaining ?? null);
      // The root that stays may not have loaded yet.
      void remaining?.ensureLoaded();
    };
  }, [store]);

  return <StoreContext value={store}>{children}</StoreContext>;
}

export function useAppFixedConfig(): AppFixedConfigSnapshot {
  const store = useContext(StoreContext);
  const snapshot = useSyncExternalStore(store.subscribe, store.current);
  useLoadedConfig();
  return snapshot;
}

interface ValueOptions<Value> {
  defaultValue?: Value;
  parser?: (value: unknown) => Value;
}

/** The value at a dotted path; the screen redraws only when that value changes. */
export function useAppFixedConfigValue<Value = unknown>(
  path: string,
  { defaultValue, parser }: ValueOptions<Value> = {},
): Value | undefined {
  const store = useContext(StoreContext);
  // Compared with `Object.is`: a text or number by its value, an object or list by its identity.
  const value = useSyncExternalStore(store.subscribe, () => store.current().objectForNestedKeyPath(path));
  useLoadedConfig();
  // Null counts as missing and skips the parser, and the default is returned unparsed; 0, false
  // and an empty text are values and do reach the parser.
  if (value == null) return defaultValue;
  return parser ? parser(value) : (value as Value);
}

export function useAppFixedConfigLoaded(): boolean {
  const store = useContext(StoreContext);
  // A yes or no, so a later load that only changes values redraws nobody here.
  const loaded = useSyncExternalStore(store.subscribe, () => store.current().rawData !== undefined);
  useLoadedConfig();
  return loaded;
}

export function subscribeAppNativeNotification(
  bridge: EventBridge,
  name: NotificationName,
  handler: (payload: unknown) => void,
): () => void {
  return bridge.subscribeNativeEvent(name, handler);
}

export function useAppNativeNotification(name: NotificationName, handler: (payload: unknown) => void): void {
  // Calls the newest handler, so that only another name renews the subscription.
  const deliver = useEffectEvent(handler);
  useEffect(
    () =>
      subscribeAppNativeNotification({ subscribeNativeEvent: subscribeAppNativeEvent }, name, payload =>
        deliver(payload),
      ),
    [name],
  );
}

/** Asks with every drawing: a logout may have taken the configuration away since the last one. */
function useLoadedConfig(): void {
  const store = useContext(StoreContext);
  useEffect(() => {
    void store.current().ensureLoaded();
  });
}
