import axios, {
  type AxiosError,
  type AxiosInstance,
  type AxiosRequestConfig,
  type InternalAxiosRequestConfig,
} from 'axios';
import { formUrlEncoded } from './formEncoding';
import { logHttpError, logHttpResponse, markHttpRequestStart } from './networkLog';

/** Sent with every request, whatever the caller says. */
export const FIXED_HEADERS = {
  'CustomHeader-Api-Platform': 'Quorvex',
  'CustomHeader-Api-Device': 'Android',
};

export type Transport = AxiosInstance;
export type TransportSettings = AxiosRequestConfig;
export type TransportRequest = InternalAxiosRequestConfig;

/** Sends what either client has prepared, hands over answers parsed from JSON, and logs every exchange. */
export function createTransport(timeout: number): Transport {
  const transport = axios.create({
    timeout,
    responseType: 'text',
    transformResponse: parsedAnswer,
    paramsSerializer: { serialize: params => formUrlEncoded(params, { keepsEmptyLists: false }) },
  });
  // The first interceptor of requests runs last: here all is ready to go.
  transport.interceptors.request.use(request => {
    // Else "//path" would go to another host, with the session.
    request.allowAbsoluteUrls = isAbsoluteUrl(request.url ?? '');
    // The platform's own type comes with the boundary.
    if (request.data instanceof FormData) request.headers.setContentType(false);
    markHttpRequestStart(request);
    return request;
  });
  transport.interceptors.response.use(
    answer => {
      logHttpResponse(answer);
      return answer;
    },
    error => {
      // Where fetch stands in for XMLHttpRequest, axios tells these two otherwise.
      if (axios.isCancel(error)) error.message = 'canceled';
      else if (error.code === 'ETIMEDOUT') error.code = 'ECONNABORTED';
      else if (isUnflaggedTimeout(error)) {
        error.code = 'ECONNABORTED';
        error.message = `timeout of ${error.config?.timeout}ms exceeded`;
      }
      logHttpError(error);
      hideExchange(error);
      throw error;
    },
  );
  return transport;
}

export function isAbsoluteUrl(url: string): boolean {
  return /^https?:\/\//i.test(url);
}

export function joinUrl(baseURL: string, path: string): string {
  if (isAbsoluteUrl(path) || baseURL === '') return path;
  return `${baseURL.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`;
}

function parsedAnswer(this: object, body: unknown): unknown {
  if (typeof body !== 'string') return body;
  Object.assign(this, { answerText: body });
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}

/** Android ends a call that takes too long as any other that is lost; only the text that it gives as answer tells. */
function isUnflaggedTimeout({ code, request }: AxiosError): boolean {
  return code === 'ERR_NETWORK' && request?._response === 'timeout';
}

/**
 * Callers get the error as their result: printed to a console or written as JSON, it must not show the session it
 * went with.
 */
function hideExchange(error: AxiosError): void {
  for (const name of ['config', 'request', 'response', 'event']) {
    if (Object.hasOwn(error, name)) Object.defineProperty(error, name, { enumerable: false });
  }
  Object.defineProperty(error, 'toJSON', { value: undefined });
  // That of HTTP: callers would take it for the server's refusal, and send the record again as a new one.
  delete error.status;
}
