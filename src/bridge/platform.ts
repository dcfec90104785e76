import { DeviceEventEmitter, type TurboModule, TurboModuleRegistry } from 'react-native';
import { runStatement } from './runStatement';

/**
 * The one place where the app touches its host. Everything below stands on three native modules
 * (`AppHostBridge`, `AppLanguage`, `AppLogger`) and on device events; the other host modules are looked up
 * by name with `hostModule` at the moment of each call. `getNativeData` is for this folder: other code takes that of
 * `useAppBridge` or `getNativeDataWithContext`.
 */

export type HostRecord = Record<string, unknown>;

/** Any module of the host: methods by name. Callers check that a method exists before they call it. */
// biome-ignore lint/suspicious/noExplicitAny: what a host method takes and answers is known only to its caller.
export type HostModule = Record<string, ((...args: any[]) => any) | undefined>;

export interface SqlRequest {
  sql: string;
  bindings?: HostRecord | null;
}

export interface NativeDataRequest {
  key: string;
  params: HostRecord;
}

/** What the host hands to a subscriber of one of its events. */
export interface HostEvent {
  payload?: unknown;
}

interface HostBridgeModule {
  call(context: unknown, extra: unknown, channel: string, method: string, params: unknown): Promise<unknown>;
  callSync(context: unknown, extra: unknown, channel: string, method: string, params: unknown): unknown;
}

/** A module of the host by its name, or null. Read anew each time, so that a late module is found. */
export function hostModule(name: string): HostModule | null {
  return TurboModuleRegistry.get<TurboModule>(name) as HostModule | null;
}

/** A module without which the layer that binds it can't work; its absence is an error at once. */
export function requiredHostModule(name: string): HostModule {
  const module = hostModule(name);
  if (module == null) throw new Error(`The host app offers no module ${name}`);
  return module;
}

function hostBridge(): HostBridgeModule {
  return requiredHostModule('AppHostBridge') as unknown as HostBridgeModule;
}

export async function callNativeMethod(
  context: unknown,
  extra: unknown,
  channel: string,
  method: string,
  params: unknown,
): Promise<unknown> {
  return hostBridge().call(context, extra, channel, method, params);
}

export function callNativeMethodSync(
  context: unknown,
  extra: unknown,
  channel: string,
  method: string,
  params: unknown,
): unknown {
  return hostBridge().callSync(context, extra, channel, method, params);
}

export async function executeNativeSql(
  context: unknown,
  extra: unknown,
  channel: string,
  request: SqlRequest,
): Promise<unknown> {
  const { sql, bindings = null } = request;
  const bridge = hostBridge();
  return runStatement(sql, () => bridge.call(context, extra, channel, 'executeNativeSql', { sql, bindings }));
}

export async function getNativeData(
  context: unknown,
  extra: unknown,
  channel: string,
  method: string,
  request: NativeDataRequest,
): Promise<unknown> {
  return hostBridge().call(context, extra, channel, method, request);
}

/** The host sends an event of an emitter as the device event "<emitter>.<event>". */
export function subscribeNativeEvent(
  emitter: string,
  event: string,
  handler: (event: HostEvent) => void,
): () => void {
  const subscription = DeviceEventEmitter.addListener(`${emitter}.${event}`, (sent: HostEvent | null) =>
    handler(sent ?? {}),
  );
  return () => subscription.remove();
}

/** Modules that report by themselves, such as the RFID reader, send their events under the bare name. */
export function subscribeModuleEvent<Event = unknown>(
  event: string,
  handler: (event: Event) => void,
): () => void {
  const subscription = DeviceEventEmitter.addListener(event, handler);
  return () => subscription.remove();
}

const notificationSubscriptions = new Map<string, { remove(): void }>();
let lastNotificationId = 0;

/** Notices of the host's own pages; the host sends each as the device event "AppNotification.<type>". */
export const notificationService = {
  subscribe(type: string, callback: (data: HostRecord) => void): string {
    lastNotificationId += 1;
    const id = String(lastNotificationId);
    notificationSubscriptions.set(
      id,
      DeviceEventEmitter.addListener(`AppNotification.${type}`, (data: HostRecord | null) =>
        callback(data ?? {}),
      ),
    );
    return id;
  },
  unsubscribe(id: string): void {
    notificationSubscriptions.get(id)?.remove();
    notificationSubscriptions.delete(id);
  },
};

export type LogLevel = 'info' | 'error';

export const appLogger = {
  /** `fixedLength` tells how much of the line has the same fields in every line. */
  network(level: LogLevel, line: string, host: string, fixedLength: number): void {
    hostModule('AppLogger')?.network?.(level, line, host, fixedLength);
  },
  info(tag: string, text: string): void {
    hostModule('AppLogger')?.info?.(tag, text);
  },
};

export interface LanguageTable {
  locale: string;
  texts: Record<string, string>;
}

const languageListeners = new Set<() => void>();
let language: LanguageTable | null = null;

function currentLanguage(): LanguageTable {
  if (language == null) {
    language = (hostModule('AppLanguage')?.getLanguage?.() as LanguageTable | undefined) ?? {
      locale: 'zh',
      texts: {},
    };
    // The host sends the whole table with the event, so that a switch needs no further call.
    DeviceEventEmitter.addListener('AppLanguage.changed', (next: LanguageTable) => {
      language = next;
      for (const listener of [...languageListeners]) listener();
    });
  }
  return language;
}

export const appLang = {
  getLocale(): string {
    return currentLanguage().locale;
  },
  subscribe(listener: () => void): () => void {
    currentLanguage();
    languageListeners.add(listener);
    return () => {
      languageListeners.delete(listener);
    };
  },
};

/** The text of a key in the user's language, else the fallback, else the key itself. */
export function t(key: string, fallback?: string): string {
  return currentLanguage().texts[key] ?? fallback ?? key;
}

/** Lets every module call `t(key)` and read `appLang` without an import. */
export function installPlatformGlobals(): void {
  Object.assign(globalThis, { t, appLang });
}
