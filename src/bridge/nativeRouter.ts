/*
 * Each way of opening a page here ends in `openUrl`, which calls the host's router module: module
 * and method names are first built into a URL, and the context is resolved on the way. An open
 * that waits leaves its promise in `openers` under a request id, and one shared listener, started
 * by the first such open, settles it when the host's event names that id. Going back tries the own
 * stack, then the host, then a fallback route. `createAppBridgeRouter` binds these functions to
 * one context.
 */
import { isRecord } from '#/utils/isRecord';
import { resolveAppBridgeContext, useAppBridgeContext } from './AppBridgeContext';
import { APP_ROUTER_CHANNEL, callAppNativeMethodSyncWithContext, loginOut } from './appChannels';
import { buildOpenUrl, type GoBackNavigation, type HostPageParams, popOwnStack } from './nativeHelpers';
import { requiredHostModule } from './platform';

/**
 * Opens host pages and can wait for what they hand back when they close. New code takes `openUrl` and `goBack` from
 * here, through `useAppBridge`; where no result is waited for, `openPage` and `smartGoBack` of `nativeHelpers` do.
 */

/** `replace`: the opened page takes the place of the current one. */
export type OpenOptions = Record<string, unknown>;

interface RouteResultOptions {
  /**
   * A waiting open without an id makes its own. One given here must differ from those still
   * waiting, as a later entry replaces an earlier one in `openers`.
   */
  requestId?: string;
  waitResult?: boolean;
}

interface OpenRequest extends RouteResultOptions {
  url: string;
  options?: OpenOptions;
}

export interface OpenNativePageRequest extends RouteResultOptions {
  moduleName: string;
  methodName: string;
  params?: HostPageParams | null;
  options?: OpenOptions;
}

interface BackNavigation extends GoBackNavigation {
  replace?(route: string, params?: object): void;
  navigate?(route: string, params?: object): void;
}

interface BackFallback {
  fallbackRoute?: string;
  fallbackParams?: object;
}

interface Opener {
  resolve: (result: unknown) => void;
}

export type SalesOrderAction = 'create' | 'edit' | 'copy' | 'view' | 'convert';

/**
 * Looked up while this module loads, so importing it throws where the host has no such module.
 * Single methods may still be missing; a call to one answers undefined.
 */
const router = requiredHostModule('RnRouterBridge');
/**
 * Waiting opens by request id. An entry goes with its result or with a failed opening, whichever
 * comes first; there is no time limit.
 */
const openers = new Map<string, Opener>();
let lastRequestNumber = 0;
let followsResults = false;

/** With `waitResult` it settles when the opened page reports its result, however long that takes. */
export async function openUrl(context: unknown, extra: unknown, request: OpenRequest): Promise<unknown> {
  if (!request.waitResult) return router.openUrl?.(context, extra, request);
  followRouteResults();
  const requestId = request.requestId || nextRequestId();
  return new Promise((resolve, reject) => {
    // Known before the host is asked: a quick page may report before the host has answered.
    openers.set(requestId, { resolve });
    // Starting from a resolved promise turns an error that the host method throws at once into a
    // rejection, so that the entry is removed then, too.
    Promise.resolve()
      .then(() => router.openUrl?.(context, extra, { ...request, requestId }))
      .then(
        answer => {
          // Anything but a record with `success: true` counts as not opened, also the undefined of
          // a missing method, and the caller gets that answer. `delete` tells whether the entry
          // was still there: a result that came first has already settled the promise.
          if (isRecord(answer) && answer.success === true) return;
          // The page did not open, so no result will follow.
          if (openers.delete(requestId)) resolve(answer);
        },
        error => {
          if (openers.delete(requestId)) reject(error);
        },
      );
  });
}

export async function goBack(context: unknown, extra: unknown, request?: object): Promise<unknown> {
  return router.goBack?.(context, extra, request ?? {});
}

export async function popTo(context: unknown, extra: unknown, request: object): Promise<unknown> {
  return router.popTo?.(context, extra, request);
}

export const subscribeRouteResults = subscription('onRouteResult');
export const subscribeGoBackRequests = subscription('onGoBackRequest');
export const subscribeOpenUrlRequests = subscription('onOpenUrlRequest');
export const subscribePopToRequests = subscription('onPopToRequest');

export { buildOpenUrl };

export function openUrlWithContext(
  url: string,
  extra?: unknown,
  context?: unknown,
  options?: OpenOptions,
  routeResult?: RouteResultOptions,
): Promise<unknown> {
  return openUrl(resolveAppBridgeContext(context), extra ?? null, {
    url,
    options,
    requestId: routeResult?.requestId,
    waitResult: routeResult?.waitResult,
  });
}

export function openPageWithContext(
  module: string,
  action: string,
  params?: HostPageParams | null,
  context?: unknown,
  options?: OpenOptions,
  routeResult?: RouteResultOptions,
): Promise<unknown> {
  return openUrlWithContext(buildOpenUrl(module, action, params), null, context, options, routeResult);
}

type OpenArguments =
  | [request: OpenNativePageRequest]
  | [
      moduleName: string,
      methodName: string,
      params?: HostPageParams | null,
      options?: OpenOptions & RouteResultOptions,
    ];

/**
 * Brings both forms to one request: ('m', 'a', null, { replace: true, waitResult: true }) becomes
 * options { replace: true } with `waitResult` beside them. In a request object only the outer
 * `requestId` and `waitResult` count; the same names inside its options are dropped. A second pass
 * changes nothing, so `openNativePage` may normalize before `openNativePageWithContext` does.
 */
export function normalizeOpenNativePageRequest(...args: OpenArguments): OpenNativePageRequest {
  const [first, methodName, params, given] = args;
  if (typeof first !== 'string') {
    return { ...first, options: first.options && openOptions(first.options) };
  }
  if (!methodName) throw new Error('[openNativePage] methodName is required');
  return {
    moduleName: first,
    methodName,
    params,
    options: given && openOptions(given),
    requestId: given?.requestId,
    waitResult: given?.waitResult,
  };
}

export function openNativePage(...args: OpenArguments): Promise<unknown> {
  return openNativePageWithContext(normalizeOpenNativePageRequest(...args));
}

export function openNativePageWithContext(
  request: OpenNativePageRequest,
  context?: unknown,
): Promise<unknown> {
  const { moduleName, methodName, params, options, requestId, waitResult } =
    normalizeOpenNativePageRequest(request);
  return openPageWithContext(moduleName, methodName, params, context, options, { requestId, waitResult });
}

export function goBackWithContext(data?: unknown, context?: unknown): Promise<unknown> {
  // Null and undefined send no data field, while 0, false and an empty string are still sent.
  return goBack(resolveAppBridgeContext(context), null, data == null ? {} : { data });
}

/** Pops the stack or asks the host; where the host can't go back, the fallback route takes this one's place. */
export function smartGoBackWithContext(
  navigation: BackNavigation,
  fallback: BackFallback = {},
  context?: unknown,
): void {
  if (popOwnStack(navigation, () => smartGoBackWithContext(navigation, fallback, context))) return;
  // Only a rejection leads to the fallback; any answer of the host ends the attempt.
  goBackWithContext({}, context).catch(error => {
    console.warn('原生返回失败:', error);
    const { fallbackRoute, fallbackParams } = fallback;
    if (!fallbackRoute) return;
    if (navigation.replace) navigation.replace(fallbackRoute, fallbackParams);
    else navigation.navigate?.(fallbackRoute, fallbackParams);
  });
}

/** "native": a page of the host, "rn": the app's own screen, "legacy-rn": its older view. */
export function resolveSalesOrderPage(action: SalesOrderAction, context?: unknown): unknown {
  return callAppNativeMethodSyncWithContext(APP_ROUTER_CHANNEL, 'resolveSalesOrderPage', { action }, context);
}

export function createAppBridgeRouter(context: unknown) {
  return {
    loginOut: (info?: string) => loginOut(info, context),
    resolveSalesOrderPage: (action: SalesOrderAction) => resolveSalesOrderPage(action, context),
    openUrl: (url: string, extra?: unknown, options?: OpenOptions, routeResult?: RouteResultOptions) =>
      openUrlWithContext(url, extra, context, options, routeResult),
    openNativePage: (...args: OpenArguments) =>
      openNativePageWithContext(normalizeOpenNativePageRequest(...args), context),
    goBack: (data?: unknown) => goBackWithContext(data, context),
    smartGoBack: (navigation: BackNavigation, fallback?: BackFallback) =>
      smartGoBackWithContext(navigation, fallback, context),
  };
}

/**
 * Builds new functions with each drawing, so they don't suit a dependency list; the bridge of
 * `useAppBridge` stays the same while its context does.
 */
export function useAppNativeRouter() {
  return createAppNativeRouter(useAppBridgeContext());
}

function createAppNativeRouter(context: unknown) {
  const { openUrl: open, goBack: back, smartGoBack } = createAppBridgeRouter(context);
  return {
    openUrl: open,
    openPage: (
      module: string,
      action: string,
      params?: HostPageParams | null,
      options?: OpenOptions,
      routeResult?: RouteResultOptions,
    ) => openPageWithContext(module, action, params, context, options, routeResult),
    goBack: back,
    smartGoBack,
  };
}

/**
 * Subscribes once and for good: the flag is never reset, so all waiting opens share one listener.
 */
function followRouteResults(): void {
  if (followsResults) return;
  followsResults = true;
  subscribeRouteResults(event => {
    if (!isRecord(event)) return;
    // As text, since the keys of `openers` are strings: 7 from the host finds '7'. An id nobody
    // waits for, or a second report of one, finds no entry and is ignored.
    const requestId = String(event.requestId);
    const opener = openers.get(requestId);
    openers.delete(requestId);
    opener?.resolve(event.result);
  });
}

function nextRequestId(): string {
  lastRequestNumber += 1;
  // Such as route-result-1700000000000-1. The counter keeps two opens within one millisecond
  // apart; the time does so across restarts, when the counter begins again.
  return `route-result-${Date.now()}-${lastRequestNumber}`;
}

/** What is asked of the opener is no option of the page. */
function openOptions(given: OpenOptions & RouteResultOptions): OpenOptions | undefined {
  // `{ waitResult: true }` leaves nothing and gives undefined instead of an empty object.
  const { requestId: _requestId, waitResult: _waitResult, ...options } = given;
  return Object.keys(options).length > 0 ? options : undefined;
}

/**
 * Makes the subscriber of one host event. The host's method is looked up when a handler is given;
 * where it is missing, the returned function has nothing to remove.
 */
function subscription(event: string) {
  return (handler: (event: unknown) => void): (() => void) => {
    const subscribed = router[event]?.(handler) as { remove(): void } | undefined;
    return () => subscribed?.remove();
  };
}
