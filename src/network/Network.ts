/*
 * Sends requests over a session or a public channel and resolves each one into a uniform result.
 * Before sending, the address and query are worked out from the login configuration, the store and
 * the caller; if either is insufficient, a failure result comes back and nothing is sent. Answers
 * and errors are then normalised, checked for an expired session and reported by toast. The
 * store's query is remembered from before sending, so that a late expiry can be told from one of
 * the session now in force.
 */
import { Logout } from '#/bridge/nativeHelpers';
import { AppFixedConfigAccessor } from '#/config/AppFixedConfigAccessor';
import { type BaseQuery, useAppStore } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';
import { messageText } from './answers';
import {
  envelopeMessage,
  interceptAppUpgradeRequired,
  markSessionExpiryHandled,
  SESSION_EXPIRED,
} from './envelope';
import { formUrlEncoded, isFileValue, multipartForm } from './formEncoding';
import { isNetworkRequestError, isTimeoutRequestError } from './HttpClient';
import { createTransport, FIXED_HEADERS, isAbsoluteUrl } from './transport';

const TIMEOUT = 8000;

/** "session" requests carry the session query, "public" ones only the caller's. */
export type NetworkChannel = 'session' | 'public';
export type NetworkMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
export type NetworkBodyFormat = 'json' | 'multipart' | 'raw' | 'formUrlEncoded';
type Query = Record<string, unknown>;

export interface NetworkRequestOptions {
  /** Wins over all other members. */
  query?: object;
  /**
   * Ignored for GET.
   */
  body?: unknown;
  /**
   * Left out, it is chosen from the body by defaultFormat.
   */
  bodyFormat?: NetworkBodyFormat;
  /**
   * These override the content type that the body format brings, but not the fixed headers.
   */
  headers?: Record<string, string>;
  signal?: AbortSignal;
  timeout?: number;
  /** The envelope statuses that count as success. */
  acceptStatus?: readonly (string | number)[];
  showToast?: boolean;
  showLoading?: boolean;
  loadingMessage?: string;
  logError?: boolean;
}

export interface NetworkRuntime {
  /**
   * True for a full address, which gets neither a base address nor the session.
   */
  absolute: boolean;
  baseURL?: string;
  query: Query;
  /**
   * False keeps the request from being sent; missingReason then becomes the result's info.
   */
  ready: boolean;
  missingReason?: 'apiUrl not ready' | 'session_id not ready';
}

export interface NetworkResult {
  ok: boolean;
  /**
   * The envelope's status, not that of HTTP, which is httpStatus. Undefined if the envelope has
   * none that reads as a number.
   */
  status?: number;
  info: string;
  body?: Record<string, unknown>;
  data?: unknown;
  /**
   * The answer's data as received, or the error itself if no data came with it.
   */
  raw: unknown;
  httpStatus?: number;
  error?: unknown;
  summary: NetworkSummary;
}

export interface NetworkSummary {
  code?: unknown;
  /**
   * Names only, at most the first twelve.
   */
  dataKeys: string[];
  dataStatus?: number;
  httpStatus?: number;
  keys?: string[];
  message?: unknown;
  method?: unknown;
  responseDataKeys: string[];
  responseDataStatus?: number;
  status?: number;
  url?: unknown;
  valueType: string;
}

const transport = createTransport(TIMEOUT);

/** Works out address and session anew for each request, and never rejects: callers test `ok`. */
export const Network = {
  request,
  session: channelOperations('session'),
  public: channelOperations('public'),
};

async function request(
  channel: NetworkChannel,
  method: NetworkMethod,
  path: string,
  options: NetworkRequestOptions = {},
): Promise<NetworkResult> {
  // Read before sending; logOutIfExpired later compares this very object with the store's.
  const baseQuery = useAppStore.getState().settings.baseQuery;
  const runtime = resolveNetworkRuntime(channel, path, options.query);
  const { baseURL, query } = runtime;
  if (!runtime.ready) {
    return reported(
      createNetworkFailureResult(runtime.missingReason ?? '', { baseURL, path, query }),
      options,
    );
  }

  const { body: given, bodyFormat = defaultFormat(given) } = options;
  const body = method === 'GET' ? { data: undefined } : prepareNetworkBody(given, bodyFormat);
  const { actions } = useAppStore.getState();
  if (options.showLoading === true) actions.showLoadingToast(options.loadingMessage || t('Loading'));
  const hideLoading = () => {
    if (options.showLoading === true) actions.hideToast();
  };
  const sent = { channel, path, runtime, baseQuery };
  try {
    // The later headers win: the format's content type, then the caller's, then the fixed ones.
    const answer = await transport.request({
      baseURL,
      url: path,
      method,
      params: query,
      data: body.data,
      headers: {
        ...(body.contentType !== undefined && { 'Content-Type': body.contentType }),
        ...options.headers,
        ...FIXED_HEADERS,
      },
      signal: options.signal,
      timeout: options.timeout ?? TIMEOUT,
    });
    // Ahead of reported, whose toast it would otherwise remove.
    hideLoading();
    // A demanded upgrade never counts as success, whatever the envelope says, and it skips both
    // the toast and the logout.
    if (interceptAppUpgradeRequired(answer)) return { ...normalizeNetworkResponse(answer), ok: false };
    const result = normalizeNetworkResponse(answer, options.acceptStatus);
    logOutIfExpired(result, sent);
    return reported(result, options);
  } catch (error) {
    hideLoading();
    const result = normalizeNetworkError(error);
    // A failed HTTP answer can also carry an envelope that reports expiry.
    logOutIfExpired(result, sent);
    if (options.logError !== false) {
      const { httpStatus, status } = result;
      console.warn(
        '[Network] request failed',
        method,
        path.split('?')[0],
        { httpStatus, status },
        result.info,
      );
    }
    return reported(result, options);
  }
}

/** The server's address and the query that a request gets now. */
export function resolveNetworkRuntime(channel: NetworkChannel, path: string, query?: object): NetworkRuntime {
  // Gets nothing but the caller's own query and needs no session, so it is ready at once.
  if (isAbsoluteUrl(path)) return { absolute: true, query: compactNetworkQuery(query), ready: true };
  const { apiUrl, baseQuery } = useAppStore.getState().settings;
  // The address of the login's configuration goes before the store's.
  const baseURL = apiUrlFromVisitServerUrl(configText('login_data.visit_server_url')) || apiUrl.trim();
  // Later entries win: the store's query, then the configuration's session, then the caller's.
  // Compacting comes after the merge, so a caller's null removes an inherited value; for
  // session_id that leaves a session request not ready.
  const compacted = compactNetworkQuery({
    is_android: 1,
    ...(channel === 'session' && { ...baseQuery, ...sessionOfConfig() }),
    ...query,
  });
  const runtime = { absolute: false, baseURL, query: compacted };
  // The address is checked for both channels and first, so it is the reason given when both are
  // missing.
  if (baseURL === '') return { ...runtime, ready: false, missingReason: 'apiUrl not ready' };
  if (channel === 'session' && String(compacted.session_id ?? '').trim() === '') {
    return { ...runtime, ready: false, missingReason: 'session_id not ready' };
  }
  return { ...runtime, ready: true };
}

/** The server's API entry for the address at which it is visited. */
export function apiUrlFromVisitServerUrl(value: unknown): string {
  // 'host/shop//' loses its slashes and becomes 'host/shop/api.php'; 'host/api.php/' becomes
  // 'host/api.php'. An empty address stays empty, so the caller can fall back on another.
  const address = String(value ?? '')
    .trim()
    .replace(/\/+$/, '');
  return address === '' || /\/api\.php$/i.test(address) ? address : `${address}/api.php`;
}

/** Drops what says nothing: missing values, empty texts and empty lists. */
export function compactNetworkQuery(query?: object | null): Query {
  // Lists lose their missing elements first, and an empty list reads as an empty text. Thus { a:
  // 0, b: '', c: [null] } leaves only a; 0 and false stay.
  return Object.fromEntries(
    Object.entries(query ?? {})
      .map(([name, value]) => [name, Array.isArray(value) ? value.filter(element => element != null) : value])
      .filter(([, value]) => value != null && String(value) !== ''),
  );
}

export function prepareNetworkBody(
  body: unknown,
  format?: NetworkBodyFormat,
): { data: unknown; contentType?: string } {
  // No content type either, since there is nothing to describe.
  if (body == null) return { data: undefined };
  switch (format) {
    case 'json':
      return { data: JSON.stringify(body), contentType: 'application/json' };
    case 'multipart':
      return {
        data: multipartForm(body, { isFile: isDescribedFile }),
        contentType: 'multipart/form-data',
      };
    case 'raw':
      return { data: body };
    // Also taken when no format is given.
    default:
      return {
        data: formUrlEncoded(body, { keepsEmptyLists: false }),
        contentType: 'application/x-www-form-urlencoded;charset=utf-8',
      };
  }
}

export function normalizeNetworkResponse(
  answer: { status: number; data: unknown },
  acceptStatus: readonly (string | number)[] = [],
): NetworkResult {
  // Anything but a record has no envelope; it remains available as raw.
  const body = isRecord(answer.data) ? answer.data : undefined;
  const status = normalizedStatus(body?.status);
  // A list of accepted statuses replaces the usual rule and is compared as text, so '2' accepts 2,
  // while a missing status matches no number. Without a list, status 1 is success, and an envelope
  // without a status leaves it to HTTP's 200 to 299.
  const accepted = () => {
    if (acceptStatus.length > 0) return acceptStatus.some(entry => String(entry) === String(status));
    return status === undefined ? answer.status >= 200 && answer.status < 300 : status === 1;
  };
  return {
    ok: accepted(),
    status,
    info: envelopeMessage(body) ?? '',
    body,
    data: body?.data,
    raw: answer.data,
    httpStatus: answer.status,
    summary: summarizeNetworkValue(answer),
  };
}

export function normalizeNetworkError(error: unknown): NetworkResult {
  const response = (error as { response?: { status?: number; data?: unknown } } | null)?.response;
  // What the server sent is preferred; if it sent nothing, the error stands in for it.
  const raw = response?.data || error;
  const body = isRecord(raw) ? raw : undefined;
  const fallback = error instanceof Error ? error.message : t('Sorry, something went wrong.Please wait');
  // The envelope's text goes first. Transport texts such as the one for a time-out are considered
  // only if there was no response at all.
  const info = envelopeMessage(body) ?? fallback;
  return {
    ok: false,
    // The error's own status is that of HTTP.
    status: raw === error ? undefined : normalizedStatus(body?.status),
    info: response ? info : transportFailureText(error, info),
    body,
    data: body?.data,
    raw,
    httpStatus: response?.status,
    error,
    summary: summarizeNetworkValue(error),
  };
}

/**
 * For requests that were never sent, hence without any status.
 */
export function createNetworkFailureResult(info: string, raw: unknown): NetworkResult {
  return { ok: false, info, raw, error: raw, summary: summarizeNetworkValue(raw) };
}

/** Names and numbers of a value, for diagnosis; never its contents. */
export function summarizeNetworkValue(value: unknown): NetworkSummary {
  // Values that are no objects are replaced by an empty one, so each member can be read and comes
  // out undefined.
  const record = (typeof value === 'object' && value !== null ? value : {}) as Query;
  const response = (isObject(record.response) ? record.response : {}) as Query;
  const settings = (isObject(record.config) ? record.config : {}) as Query;
  // The same fields serve answers and errors. For an answer with HTTP status 200 and an envelope
  // status of 1, status is 200 and dataStatus 1; an error has its answer under response, and so
  // fills httpStatus and the response fields.
  return {
    code: record.code,
    dataKeys: firstKeys(record.data) ?? [],
    dataStatus: statusOf(record.data),
    httpStatus: response.status as number | undefined,
    keys: firstKeys(value),
    message: record.message,
    method: settings.method,
    responseDataKeys: firstKeys(response.data) ?? [],
    responseDataStatus: statusOf(response.data),
    status: normalizedStatus(record.status),
    url: settings.url,
    valueType: Array.isArray(value) ? 'array' : typeof value,
  };
}

/**
 * What held when the request went out, to be compared with what holds when its answer arrives.
 */
interface SentRequest {
  channel: NetworkChannel;
  path: string;
  runtime: NetworkRuntime;
  baseQuery?: BaseQuery;
}

/** Only the session still in force is logged out, and only once. */
function logOutIfExpired(result: NetworkResult, { channel, path, runtime, baseQuery }: SentRequest): void {
  // Public requests and absolute addresses do not get the stored session, so their answers say
  // nothing about it.
  if (result.status !== SESSION_EXPIRED || channel !== 'session' || runtime.absolute) return;
  const current = useAppStore.getState().settings.baseQuery;
  const sent = runtime.query.session_id;
  // Another query object in the store means that the session was replaced while the request was
  // under way.
  if (current !== baseQuery || typeof sent !== 'string' || sent.trim() === '') return;
  // The id sent may come from the configuration. If the store has one of its own that differs, the
  // expiry does not concern it.
  if (current?.session_id && current.session_id !== sent) return;
  // Worked out again without the caller's query, so a session id that the caller passed in counts
  // only if it is also the current one. A changed server address rules the logout out as well.
  const now = resolveNetworkRuntime(channel, path);
  if (now.query.session_id !== sent || now.baseURL !== runtime.baseURL) return;
  // A store's query without a session outlives logins; the configuration comes anew with each.
  const session = baseQuery && !baseQuery.session_id ? AppFixedConfigAccessor.rawData() : baseQuery;
  if (markSessionExpiryHandled(session)) void Logout(result.info);
}

function reported(result: NetworkResult, { showToast }: NetworkRequestOptions): NetworkResult {
  // Expiry raises no toast here, as logging out handles it. The result is handed back unchanged,
  // which lets request end with this call.
  if (!result.ok && result.status !== SESSION_EXPIRED && showToast !== false) {
    const message = messageText(result.info) || t('Sorry, something went wrong.Please wait');
    useAppStore.getState().actions.showToast({ message });
  }
  return result;
}

function channelOperations(channel: NetworkChannel) {
  // Binds channel and method; address and session are still worked out at each call, not here.
  const operation = (method: NetworkMethod) => (path: string, options?: NetworkRequestOptions) =>
    request(channel, method, path, options);
  return {
    get: operation('GET'),
    post: operation('POST'),
    put: operation('PUT'),
    patch: operation('PATCH'),
    delete: operation('DELETE'),
  };
}

/** The configuration knows the session of the login itself; an empty value leaves the host's in place. */
function sessionOfConfig(): Query {
  // The user's entry goes before the more general one, for the session id as for the language.
  // What is empty in the configuration is dropped, so spreading this over the store's query cannot
  // blank a value.
  return compactNetworkQuery({
    sys_id: configText('login_user.sys_id'),
    session_id: configText('login_user.session_id') || configText('login_data.session_id'),
    l: configText('login_user.lang_set') || configText('constant.LANG_SET'),
    visit_server_id: configText('login_data.visit_server_id'),
    constant_key: configText('constant_key'),
    config_key: configText('config_key'),
    format_money_key: configText('format_money_key'),
    purview_key: configText('purview_key'),
    version_key: configText('version_key'),
    login_user_key: configText('login_user_key'),
  });
}

function configText(path: string): string {
  // A missing entry becomes an empty text, which the alternatives joined by || depend on, and a
  // number becomes its digits.
  return String(AppFixedConfigAccessor.objectForNestedKeyPath(path) ?? '').trim();
}

function defaultFormat(body: unknown): NetworkBodyFormat {
  // Forms and files are already in the shape to be sent and must not be encoded again; other
  // objects become a form, texts go out as they are.
  const isReady = body instanceof FormData || isFileValue(body);
  return typeof body === 'object' && !isReady ? 'formUrlEncoded' : 'raw';
}

/** React Native describes a file of the phone instead of holding it. */
function isDescribedFile(value: unknown): boolean {
  if (isFileValue(value)) return true;
  // An address alone is not enough: without a name or a type the record is treated as ordinary
  // data.
  if (!isRecord(value) || typeof value.uri !== 'string') return false;
  return typeof value.name === 'string' || typeof value.type === 'string';
}

function transportFailureText(error: unknown, fallback: string): string {
  // Asked first, because a time-out also counts as a network error and would get the other text.
  if (isTimeoutRequestError(error)) return t('Request timed out');
  return isNetworkRequestError(error) ? t('No Network') : fallback;
}

/** Older actions answer the status as a text, or in a list of one. */
function normalizedStatus(status: unknown): number | undefined {
  // '1' and ['1'] both become 1. A missing status gives no finite number and so undefined, which
  // is what lets the HTTP status decide.
  if (Array.isArray(status) && status.length === 1) return normalizedStatus(status[0]);
  const number = Number(status);
  return Number.isFinite(number) ? number : undefined;
}

function statusOf(value: unknown): number | undefined {
  return isRecord(value) ? normalizedStatus(value.status) : undefined;
}

/**
 * Undefined tells a value that is no record from a record without members, which gives an empty
 * list.
 */
function firstKeys(value: unknown): string[] | undefined {
  return isRecord(value) ? Object.keys(value).slice(0, 12) : undefined;
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}
