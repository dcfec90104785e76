/*
 * Sends calls to the server through one shared client and turns their outcome into logs, toasts
 * and a plain return value. A request first waits for the session in the store, then receives the
 * base address, fixed headers and session query, and is stamped with the session it uses. The
 * answer passes the checks for a demanded upgrade and an expired session before the caller gets
 * its data. The address must be set from outside, and until then failures raise no toast.
 */
import { Logout } from '#/bridge/nativeHelpers';
import { type BaseQuery, useAppStore } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';
import { messageText } from './answers';
import {
  type ApiEnvelope,
  AppUpgradeRequiredError,
  interceptAppUpgradeRequired,
  markSessionExpiryHandled,
  SESSION_EXPIRED,
} from './envelope';
import { formUrlEncoded, isFileValue, multipartForm } from './formEncoding';
import {
  createTransport,
  FIXED_HEADERS,
  isAbsoluteUrl,
  joinUrl,
  type Transport,
  type TransportRequest,
  type TransportSettings,
} from './transport';

export type { ApiEnvelope };
export { AppUpgradeRequiredError, interceptAppUpgradeRequired, markSessionExpiryHandled };

const TIMEOUT = 50_000;
/**
 * Milliseconds, measured against the clock in sessionReady.
 */
const SESSION_WAIT = 500;

/**
 * Address, method and body are left out because each of the client's methods supplies them itself.
 */
export interface HttpRequestOptions extends Omit<TransportSettings, 'url' | 'method' | 'data'> {
  showLoading?: boolean;
  loadingMessage?: string;
  /** "delete" selects the loading text. */
  type?: 'delete';
  /** False silences failure toasts, and network toasts unless `networkToast` is true. */
  showToast?: boolean;
  networkToast?: boolean;
  logError?: boolean;
  /** How `post` sends a record: form-urlencoded, as JSON, or (the default) as a multipart form. */
  usePostHeader?: boolean;
  /**
   * Looked at only if usePostHeader is not set, which wins over it.
   */
  useJson?: boolean;
  /**
   * Only an explicit false sends the body as given; left out, it means multipart.
   */
  useFormData?: boolean;
  /** False: the session query stays away. */
  injectSession?: boolean;
}

interface SessionStamp {
  requestSessionId: string;
  requestBaseQuery?: BaseQuery;
}

/** Which session a request went out with, to tell a late 999 of a former session from the current one's. */
const sessionStamps = new WeakMap<object, SessionStamp>();

/**
 * The road to the business server. A failed call resolves with the caught error: callers test `status`. Only
 * an answer that demands an upgrade rejects.
 */
export class HttpClient {
  /**
   * Empty until refreshBaseURL has run.
   */
  private baseURL = '';
  private readonly transport: Transport = createTransport(TIMEOUT);

  constructor() {
    this.transport.interceptors.request.use(request => this.prepare(request));
    this.transport.interceptors.response.use(
      answer => {
        const upgrade = interceptAppUpgradeRequired(answer);
        // Thrown so that request can recognise it and reject.
        if (upgrade) throw upgrade;
        // Expiry comes inside an answer that succeeded as HTTP. The answer is still returned, and
        // the caller sees its status.
        if (isRecord(answer.data) && answer.data.status === SESSION_EXPIRED) {
          // Must be the very object that prepare stamped: the stamps are found by identity, and
          // without one nobody is logged out.
          logOutOnce(answer.config, answer.data.info);
        }
        return answer;
      },
      error => {
        console.warn('请求异常error', error?.config?.method, pathOf(error?.config?.url), errorText(error));
        throw error;
      },
    );
  }

  setBaseURL(url: string): void {
    this.baseURL = url;
  }

  resolveURL(url: string): string {
    return joinUrl(this.baseURL, url);
  }

  /**
   * Options are spread first, so they cannot replace the method, address or parameters.
   */
  get<Answer = ApiEnvelope>(url: string, params?: object, options?: HttpRequestOptions): Promise<Answer> {
    return this.request({ ...options, method: 'GET', url, params });
  }

  delete<Answer = ApiEnvelope>(url: string, params?: object, options?: HttpRequestOptions): Promise<Answer> {
    return this.request({ ...options, method: 'DELETE', url, params });
  }

  /**
   * The encoded part comes last and its headers replace those of the options as a whole, which is
   * why encodedBody merges them itself.
   */
  post<Answer = ApiEnvelope>(url: string, body?: unknown, options: HttpRequestOptions = {}): Promise<Answer> {
    return this.request({ ...options, method: 'POST', url, ...encodedBody(url, body, options) });
  }

  /**
   * The body does not pass through encodedBody, so the switches for forms and JSON do not convert
   * it; patch does the same.
   */
  put<Answer = ApiEnvelope>(url: string, body?: unknown, options?: HttpRequestOptions): Promise<Answer> {
    return this.request({ ...options, method: 'PUT', url, data: body });
  }

  patch<Answer = ApiEnvelope>(url: string, body?: unknown, options?: HttpRequestOptions): Promise<Answer> {
    return this.request({ ...options, method: 'PATCH', url, data: body });
  }

  private async request<Answer>(request: HttpRequestOptions & TransportSettings): Promise<Answer> {
    const { actions } = useAppStore.getState();
    if (request.showLoading === true) actions.showLoadingToast(loadingText(request));
    // Touches the toast only if this request put up a loading one.
    const hideOwnLoading = () => {
      if (request.showLoading === true) actions.hideToast();
    };
    try {
      const answer = await this.transport.request(request);
      // Before the refusal's toast, which it would otherwise take away at once.
      hideOwnLoading();
      toastRefusal(answer.data, request);
      // Callers read members of it.
      return answer.data ?? {};
    } catch (error) {
      if (error instanceof AppUpgradeRequiredError) {
        hideOwnLoading();
        throw error;
      }
      if (request.logError !== false) {
        console.error('HTTP Error:', request.method, pathOf(request.url), errorText(error));
      }
      // Without an address only the loading toast is cleared; otherwise toastFailure does the
      // clearing.
      if (this.baseURL === '') hideOwnLoading();
      else toastFailure(error, request);
      return error as Answer;
    }
  }

  private async prepare(request: TransportRequest): Promise<TransportRequest> {
    // Comes first, because the address and the query are read from what the wait brings. Requests
    // without the session query wait as well, and a wait that runs out rejects into the catch of
    // request.
    await sessionReady();
    request.baseURL ||= this.baseURL;
    for (const [name, value] of Object.entries(FIXED_HEADERS)) request.headers.set(name, value);
    // An absolute address may belong to another server, which must not receive the session.
    const usesSession =
      (request as HttpRequestOptions).injectSession !== false && !isAbsoluteUrl(request.url ?? '');
    const baseQuery = usesSession ? useAppStore.getState().settings.baseQuery : undefined;
    // Later entries win: the session query overrides the caller's parameters, and both override
    // is_android.
    request.params = { is_android: 1, ...request.params, ...baseQuery };
    sessionStamps.set(request, {
      requestSessionId: String(baseQuery?.session_id ?? ''),
      requestBaseQuery: baseQuery,
    });
    return request;
  }
}

export const httpClient = new HttpClient();

export function refreshBaseURL(url: string): void {
  httpClient.setBaseURL(url);
  console.log('✅ HttpClient: 初始化 baseURL:', url.split('?')[0]);
}

/** No connection or a time-out, as an error or as its text. */
export function isNetworkRequestError(value: unknown): boolean {
  const { message, code } = failureParts(value);
  return message === 'Network Error' || code === 'ERR_NETWORK' || isTimeoutRequestError(value);
}

/**
 * Takes an error or a text: 'timeout of 50000ms exceeded' matches by its words, an error also by
 * its code.
 */
export function isTimeoutRequestError(value: unknown): boolean {
  const { message, code } = failureParts(value);
  return /timeout|timed out/i.test(message) || code === 'ECONNABORTED';
}

export function objectToFormUrlEncoded(value: unknown): string {
  return formUrlEncoded(value, { keepsEmptyLists: true });
}

export function objectToFormData(value: unknown): FormData {
  return multipartForm(value, { keepsMissingElements: true, isFile: isFileValue });
}

/** The host hands the session over at start; a request made before that waits for it. */
async function sessionReady(): Promise<void> {
  const since = Date.now();
  while (!hasSession()) {
    // Looked at between frames, so the wait lasts slightly longer than the limit before it fails.
    if (Date.now() - since > SESSION_WAIT) throw new Error('Session/apiUrl not ready');
    await nextFrame();
  }
}

/**
 * Both the session id, as a text that is not blank, and the address are needed.
 */
function hasSession(): boolean {
  const { apiUrl, baseQuery } = useAppStore.getState().settings;
  const sessionId: unknown = baseQuery?.session_id;
  return typeof sessionId === 'string' && sessionId.trim() !== '' && apiUrl.trim() !== '';
}

/** A page in the background draws no frames, but its requests go on. */
function nextFrame(): Promise<void> {
  return new Promise(resolve => {
    // Whichever comes first ends the wait; a frame cancels the timer, and a frame after the timer
    // resolves a promise that is already settled, which has no effect.
    const timer = setTimeout(resolve, 50);
    requestAnimationFrame(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}

function logOutOnce(request: object, info: unknown): void {
  const stamp = sessionStamps.get(request);
  const current = useAppStore.getState().settings.baseQuery;
  // Compared by identity: once the store holds another query object, an expiry reported for the
  // former one is ignored. A request sent without the session query has nothing to compare and
  // stops here too.
  if (!stamp?.requestBaseQuery || stamp.requestBaseQuery !== current) return;
  // The id is compared as well, in case the same object has come to hold another.
  if (stamp.requestSessionId === '' || stamp.requestSessionId !== String(current.session_id)) return;
  if (markSessionExpiryHandled(current)) void Logout(typeof info === 'string' ? info : undefined);
}

function encodedBody(url: string, body: unknown, options: HttpRequestOptions): TransportSettings {
  const { headers } = options;
  // Texts, missing bodies and calls to absolute addresses go out unconverted.
  if (typeof body !== 'object' || body === null || isAbsoluteUrl(url)) return { data: body };
  if (options.usePostHeader) {
    const type = 'application/x-www-form-urlencoded;charset=utf-8';
    // Here the content type overrides the caller's; in the JSON case below the caller's headers
    // win.
    return { data: objectToFormUrlEncoded(body), headers: { ...headers, 'Content-Type': type } };
  }
  if (options.useJson) {
    return { data: JSON.stringify(body), headers: { 'Content-Type': 'application/json', ...headers } };
  }
  return { data: options.useFormData === false ? body : objectToFormData(body) };
}

function loadingText({ loadingMessage, type }: HttpRequestOptions): string {
  return loadingMessage || t(type === 'delete' ? 'Deleting please wait' : 'Loading');
}

function toastRefusal(body: unknown, options: HttpRequestOptions): void {
  // Even an answer that arrived can carry a network failure as its text or message.
  if (isNetworkRequestError(body)) {
    if (allowsNetworkToast(options)) toast(networkFailureText(body));
    return;
  }
  // A body without a status makes no claim of failure. Expiry stays silent because logging out
  // deals with it.
  if (!isRecord(body) || body.status == null || body.status === 1 || body.status === SESSION_EXPIRED) return;
  if (options.showToast !== false) toast(refusalText(body));
}

function toastFailure(error: unknown, options: HttpRequestOptions): void {
  // Clears whatever toast is up, this request's loading one included.
  useAppStore.getState().actions.hideToast();
  const { message } = failureParts(error);
  // A cancelled request is no failure to tell the user about.
  if (message.includes('cancel')) return;
  if (isNetworkRequestError(error)) {
    if (allowsNetworkToast(options)) toast(networkFailureText(error));
    return;
  }
  if (options.showToast === false) return;
  // The server's own explanation goes before the error's message.
  const body = (error as { response?: { data?: unknown } }).response?.data;
  toast(body ? refusalText(body) : message);
}

/**
 * With showToast false, networkToast true still lets network failures through; networkToast false
 * on its own silences nothing.
 */
function allowsNetworkToast({ networkToast, showToast }: HttpRequestOptions): boolean {
  return networkToast === true || showToast !== false;
}

function networkFailureText(failure: unknown): string {
  return t(isTimeoutRequestError(failure) ? 'Request timed out' : 'network_error_check_network');
}

function refusalText(body: unknown): string {
  const { info, message, msg }: ApiEnvelope = isRecord(body) ? body : {};
  // The first of the three that holds a text wins, in this order.
  const told = [info, message, msg].map(messageText).find(text => text !== '');
  return told ?? t('Sorry, something went wrong.Please wait');
}

function toast(message: string): void {
  useAppStore.getState().actions.showToast({ message });
}

/**
 * Brings texts, errors and anything else into one shape; the message is always a text, so callers
 * can search it without a check.
 */
function failureParts(value: unknown): { message: string; code?: unknown } {
  if (typeof value === 'string') return { message: value };
  if (typeof value !== 'object' || value === null) return { message: '' };
  const { message, code } = value as { message?: unknown; code?: unknown };
  return { message: typeof message === 'string' ? message : '', code };
}

function errorText(error: unknown): string {
  const { message } = failureParts(error);
  // Present only if the server answered: status 500 with the message 'x' reads '500 x', without an
  // answer just 'x'.
  const status = (error as { response?: { status?: number } } | null)?.response?.status;
  return status === undefined ? message : `${status} ${message}`;
}

/**
 * Cuts the query off, so that parameters in the address stay out of the log.
 */
function pathOf(url = ''): string {
  return url.split('?')[0] ?? '';
}
