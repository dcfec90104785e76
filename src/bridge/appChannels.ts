/*
 * Sends requests to the host over named channels, fixing the method name and parameter shape of
 * each. Functions ending in `WithContext` take the bridge context as their last argument and pass
 * it through `resolveAppBridgeContext` at the moment of the call. The short forms pass none, while
 * the `createAppBridge…` factories and `useAppNativeChannel` bind one context to a group of
 * functions. Answers come back as `unknown`: nothing here checks their shape, so the caller has
 * to.
 */
import { resolveAppBridgeContext, useAppBridgeContext } from './AppBridgeContext';
import {
  callNativeMethod,
  callNativeMethodSync,
  executeNativeSql,
  getNativeData,
  type HostRecord,
  type SqlRequest,
  subscribeNativeEvent,
} from './platform';
import { withTagRelations } from './tagRelations';

/**
 * The newer road to the host: named channels, one record of parameters, the bridge context with every call. Where
 * `nativeHelpers` has a function of the same name, new code takes the one here.
 */

export const APP_ROUTER_CHANNEL = 'AppRouter';
export const APP_DATA_REPOSITORY_CHANNEL = 'AppDataRepository';
export const APP_FIXED_CONFIG_CHANNEL = 'AppFixedConfig';
/**
 * Not exported: `executeLocalSqlWithContext` is the one way to this channel, which keeps local
 * statements apart from those for `APP_DATA_REPOSITORY_CHANNEL`.
 */
const LOCAL_SQL_CHANNEL = 'AppLocalSqlRepository';
const EVENT_EMITTER = 'AppEventEmitter';

/** What the host tells of the account. */
export const AppNativeNotificationName = {
  loginSuccess: 'AppLoginSuccess',
  logout: 'AppLogout',
  fixedConfigChanged: 'AppFixedConfigChanged',
} as const;

export type AppSoundName = 'addQuantity' | 'reduceQuantity' | 'confirmNumberInput';

/**
 * The context stands last here so that callers can omit it, but goes first to `callNativeMethod`.
 * Most of the wrappers below end here, so a change to the defaults reaches them too.
 */
export function callAppNativeMethodWithContext(
  channel: string,
  method: string,
  params?: object | null,
  extra?: unknown,
  context?: unknown,
): Promise<unknown> {
  // The host gets every position filled: a missing `extra` becomes null and missing `params` an
  // empty record. Because of `??`, an `extra` of 0, false or '' is passed on unchanged.
  return callNativeMethod(resolveAppBridgeContext(context), extra ?? null, channel, method, params ?? {});
}

/**
 * Returns the host's answer directly instead of a promise, so a failure is thrown into the
 * caller's stack. It has no `extra` parameter; null holds that place.
 */
export function callAppNativeMethodSyncWithContext(
  channel: string,
  method: string,
  params?: object | null,
  context?: unknown,
): unknown {
  return callNativeMethodSync(resolveAppBridgeContext(context), null, channel, method, params ?? {});
}

/**
 * A read that fails is tried again, up to three times in all, and a write is not;
 * `nativeHelpers.test.ts` holds this rule for both roads. The retrying sits behind
 * `executeNativeSql`, so callers should not add a loop of their own.
 */
export function executeSqlWithContext(
  request: SqlRequest,
  extra?: unknown,
  context?: unknown,
): Promise<unknown> {
  return executeNativeSql(
    resolveAppBridgeContext(context),
    extra ?? null,
    APP_DATA_REPOSITORY_CHANNEL,
    request,
  );
}

/**
 * Takes the same request as `executeSqlWithContext` and differs only in the channel, so a
 * statement sent to the wrong one of the two still compiles.
 */
export function executeLocalSqlWithContext(
  request: SqlRequest,
  extra?: unknown,
  context?: unknown,
): Promise<unknown> {
  return executeNativeSql(resolveAppBridgeContext(context), extra ?? null, LOCAL_SQL_CHANNEL, request);
}

export function getNativeDataWithContext(
  key: string,
  params?: HostRecord | null,
  context?: unknown,
): Promise<unknown> {
  // Key and parameters travel in one record, whereas the function of the same name in
  // `nativeHelpers` passes them as two positional arguments.
  const request = { key, params: params ?? {} };
  return getNativeData(
    resolveAppBridgeContext(context),
    null,
    APP_DATA_REPOSITORY_CHANNEL,
    'getData',
    request,
  );
}

/** The only call that does not fall back to the current context: a logout may outlive its page. */
export function loginOut(info?: string, context: unknown = null): Promise<unknown> {
  // The context goes out as given, null when omitted. The text is always present in the record:
  // `loginOut()` sends `{ info: '' }`.
  return callNativeMethod(context, null, APP_ROUTER_CHANNEL, 'loginOut', { info: info ?? '' });
}

/**
 * Resolves the context before handing it to `loginOut`, for callers that do want the fallback
 * which `loginOut` leaves out.
 */
export function loginOutWithContext(info?: string, context?: unknown): Promise<unknown> {
  return loginOut(info, resolveAppBridgeContext(context));
}

export function showAppUpgradeRequiredWithContext(info?: unknown, context?: unknown): Promise<unknown> {
  // Since `info` is `unknown`, only a string with visible text is sent; a number, an object or '
  // ' gives an empty record. The trimming serves the test alone: ' 2 ' is sent with its spaces.
  const params = typeof info === 'string' && info.trim() !== '' ? { info } : {};
  return callAppNativeMethodWithContext(APP_ROUTER_CHANNEL, 'showAppUpgradeRequired', params, null, context);
}

export function reloadInputViewsWithContext(context?: unknown): Promise<unknown> {
  return callAppNativeMethodWithContext('AppUI', 'reloadInputViews', {}, null, context);
}

/** Hands over the event's payload, null when it has none. */
export function subscribeAppNativeEvent(name: string, handler: (payload: unknown) => void): () => void {
  // The handler never sees undefined, while a payload of 0, false or '' arrives unchanged. No
  // context is involved, which is why `useAppNativeChannel` hands this function over as it is.
  return subscribeNativeEvent(EVENT_EMITTER, name, event => handler(event.payload ?? null));
}

/**
 * The list is wrapped in a record under `configKey`; `getFixConfiguration` on the older road
 * passes it bare.
 */
export function getAppConfigWithContext(configKey: readonly string[], context?: unknown): Promise<unknown> {
  return callDataRepository('getAppConfig', { configKey }, context);
}

export function getPicPathConfigurationWithContext(context?: unknown): Promise<unknown> {
  return callDataRepository('getPicPathConfiguration', {}, context);
}

/** The text of the QR code in a picture; empty when there is none. */
export function scanQRCodeFromImageWithContext(imageUri: string, context?: unknown): Promise<unknown> {
  return callDataRepository('scanQRCodeFromImage', { imageUri }, context);
}

export function syncDataWithServerWithContext(
  tables?: readonly string[] | null,
  context?: unknown,
): Promise<unknown> {
  // Without tables the host gets an empty text, not null: `syncDataWithServer()` sends `{ data: ''
  // }`, and `['size']` sends `{ data: ['size'] }`. An empty list is truthy, so it goes out as a
  // list.
  const answer = callDataRepository('syncDataWithServer', { data: tables || '' }, context);
  // The same truthiness decides here: only a sync that names no tables passes through
  // `withTagRelations`. Keep both tests alike, or the request and the handling of its answer drift
  // apart.
  return tables ? answer : withTagRelations(answer);
}

export function getAppFixedConfigWithContext(context?: unknown): Promise<unknown> {
  return callAppNativeMethodWithContext(APP_FIXED_CONFIG_CHANNEL, 'getFixedConfig', {}, null, context);
}

export function playSoundWithContext(sound: AppSoundName, context?: unknown): Promise<unknown> {
  return callAppNativeMethodWithContext('AppSound', 'play', { sound }, null, context);
}

/**
 * These short forms are arrows rather than aliases, so that a stray second argument, such as the
 * index `map` supplies, cannot be taken for a context.
 */
export const getAppConfig = (configKey: readonly string[]) => getAppConfigWithContext(configKey);
export const getPicPathConfiguration = () => getPicPathConfigurationWithContext();
export const scanQRCodeFromImage = (imageUri: string) => scanQRCodeFromImageWithContext(imageUri);
export const syncDataWithServer = (tables?: readonly string[] | null) =>
  syncDataWithServerWithContext(tables);
export const getAppFixedConfig = () => getAppFixedConfigWithContext();
export const playSound = (sound: AppSoundName) => playSoundWithContext(sound);

/**
 * The context is kept in the closures but resolved anew at each call. A repository created with
 * undefined therefore follows whatever `resolveAppBridgeContext` gives at that time.
 */
export function createAppBridgeDataRepository(context: unknown) {
  return {
    scanQRCodeFromImage: (imageUri: string) => scanQRCodeFromImageWithContext(imageUri, context),
    getNativeData: (key: string, params?: HostRecord | null) =>
      getNativeDataWithContext(key, params, context),
    syncDataWithServer: (tables?: readonly string[] | null) => syncDataWithServerWithContext(tables, context),
    getPicPathConfiguration: () => getPicPathConfigurationWithContext(context),
    getAppConfig: (configKey: readonly string[]) => getAppConfigWithContext(configKey, context),
  };
}

export function createAppBridgeFixedConfig(context: unknown) {
  return { getAppFixedConfig: () => getAppFixedConfigWithContext(context) };
}

export function createAppBridgeSound(context: unknown) {
  return { playSound: (sound: AppSoundName) => playSoundWithContext(sound, context) };
}

/** Values stand in the statement as ":name"; a list is bound as numbered parameters. */
export function createAppBridgeSql(context?: unknown) {
  return {
    // Takes a whole `SqlRequest`, unlike the `executeSql` of `useAppNativeChannel`, which takes
    // the statement and its bindings separately.
    executeSql: (request: SqlRequest, extra?: unknown) => executeSqlWithContext(request, extra, context),
  };
}

/**
 * A hook, so it must be called while rendering. Each call builds a new record of functions, so do
 * not count on its identity in a dependency list.
 */
export function useAppNativeChannel() {
  return createAppNativeChannel(useAppBridgeContext());
}

function createAppNativeChannel(context: unknown) {
  return {
    getNativeData: (key: string, params?: HostRecord | null) =>
      getNativeDataWithContext(key, params, context),
    callNativeMethod: (channel: string, method: string, params?: object | null, extra?: unknown) =>
      callAppNativeMethodWithContext(channel, method, params, extra, context),
    // Builds the request from positional arguments; omitted bindings become null, not an empty
    // record as `params` do elsewhere.
    executeSql: (sql: string, bindings?: HostRecord | null, extra?: unknown) =>
      executeSqlWithContext({ sql, bindings: bindings ?? null }, extra, context),
    executeLocalSql: (sql: string, bindings?: HostRecord | null, extra?: unknown) =>
      executeLocalSqlWithContext({ sql, bindings: bindings ?? null }, extra, context),
    reloadInputViews: () => reloadInputViewsWithContext(context),
    // Uses `loginOut` rather than `loginOutWithContext`, so the context from the hook is sent
    // without being resolved again.
    loginOut: (info?: string) => loginOut(info, context),
    subscribeNativeEvent: subscribeAppNativeEvent,
  };
}

/**
 * Binds the channel and a null `extra` for the data repository's methods. SQL and
 * `getNativeDataWithContext` use the same channel but go through their own platform functions.
 */
function callDataRepository(method: string, params: object, context: unknown): Promise<unknown> {
  return callAppNativeMethodWithContext(APP_DATA_REPOSITORY_CHANNEL, method, params, null, context);
}
