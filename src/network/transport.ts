import axios, {
  type AxiosInstance,
  type AxiosRequestConfig,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
} from 'axios';
import { setLoggedUrlBuilder } from './networkLog';

/** Sent with every request, whatever the caller says. */
export const FIXED_HEADERS = {
  'CustomHeader-Api-Platform': 'Quorvex',
  'CustomHeader-Api-Device': 'Android',
};

export type Transport = AxiosInstance;
export type TransportSettings = AxiosRequestConfig;
export type TransportRequest = InternalAxiosRequestConfig;
/** The body parsed where it is JSON, and the text that it came as. */
export type TransportAnswer = AxiosResponse & { rawText?: string };

const rawTexts = new WeakMap<object, string>();

export function createTransport(timeout: number): Transport {
  const transport = axios.create({
    timeout,
    responseType: 'text',
    transformResponse: [parseAnswer],
    // Names come as the server wants them, brackets included.
    paramsSerializer: { serialize: queryText },
  });
  // Without a type of its own a form gets one with its boundary from the platform.
  delete transport.defaults.headers.post['Content-Type'];
  delete transport.defaults.headers.put['Content-Type'];
  delete transport.defaults.headers.patch['Content-Type'];
  transport.interceptors.request.use(request => {
    // The phone adds the boundary to a given type, every other platform only to one of its own.
    if (request.data instanceof FormData && !('getParts' in request.data))
      // False, not absent: axios would put its own in an empty place.
      request.headers.setContentType(false);
    return request;
  });
  return transport;
}

export function withRawText(answer: AxiosResponse): TransportAnswer {
  const rawText = typeof answer.data === 'object' && answer.data ? rawTexts.get(answer.data) : undefined;
  return Object.assign(answer, { rawText });
}

export function isAbsoluteUrl(url: string): boolean {
  return /^https?:\/\//i.test(url);
}

export function joinUrl(baseURL: string, path: string): string {
  if (isAbsoluteUrl(path) || baseURL === '') return path;
  return `${baseURL.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`;
}

setLoggedUrlBuilder(request => {
  const query = queryText((request as TransportSettings).params ?? {});
  const url = joinUrl(request.baseURL ?? '', request.url ?? '');
  return query === '' ? url : `${url}${url.includes('?') ? '&' : '?'}${query}`;
});

function parseAnswer(text: unknown): unknown {
  if (typeof text !== 'string') return text;
  try {
    const body: unknown = JSON.parse(text);
    if (typeof body === 'object' && body) rawTexts.set(body, text);
    return body;
  } catch {
    return text;
  }
}

function queryText(params: Record<string, unknown>): string {
  return Object.entries(params)
    .filter(([, value]) => value != null)
    .flatMap(([name, value]) =>
      Array.isArray(value) ? value.map((element, at) => [`${name}[${at}]`, element]) : [[name, value]],
    )
    .map(([name, value]) => `${encodeURIComponent(String(name))}=${encodeURIComponent(String(value))}`)
    .join('&');
}
