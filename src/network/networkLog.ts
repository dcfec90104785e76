import axios, { type AxiosRequestConfig } from 'axios';
import { appLogger } from '#/bridge/platform';
import { isRecord } from '#/utils/isRecord';
import { envelopeMessage, SESSION_EXPIRED } from './envelope';

/** One line for every exchange with the server, in the host's log, without what must stay secret. */

const LARGEST_BODY = 262_144;
const MOST_IDS = 100;
const LONGEST_ID = 256;
const LONGEST_TEXT = 2048;
const LONGEST_BODY_TEXT = 1024;
const LONGEST_ID_LIST = 768;
const REDACTED = '<redacted>';
/** Characters. */
const PIECE = 16_384;

const sensitiveNames = new Set([
  'password',
  'user_password',
  'user_password_confirm',
  'session_id',
  'login_user_key',
  'token',
  'access_token',
  'refresh_token',
  'authorization',
  'cookie',
  'set-cookie',
  'api_key',
]);
const idsThatNameNoRecord = new Set(['request_id', 'sys_id', 'session_id']);
const binaryContent = /^(?:multipart\/|image\/|audio\/|video\/|application\/(?:octet-stream|pdf|zip|gzip))/;

export interface LoggedRequest extends Omit<AxiosRequestConfig, 'headers'> {
  headers?: object;
  /** The answer as it came, before it was parsed. */
  answerText?: string;
}

export interface LoggedResponse {
  status?: number;
  data?: unknown;
  headers?: object;
  config?: LoggedRequest;
}

interface LoggedError {
  message?: unknown;
  code?: unknown;
  config?: LoggedRequest;
  response?: LoggedResponse;
}

interface RequestStart {
  startTime: number;
  requestStartTime: string;
}

/** Beside the requests, so that nothing that copies or sends their settings meets it. */
const starts = new WeakMap<object, RequestStart>();

export function markHttpRequestStart(request: LoggedRequest): void {
  quietly(() => {
    const startTime = Date.now();
    starts.set(request, { startTime, requestStartTime: formatRequestStartTime(new Date(startTime)) });
  });
}

export function logHttpResponse(answer: LoggedResponse): void {
  quietly(() => logNetworkResult(answer.config, answer, undefined));
}

export function logHttpError(error: unknown): void {
  quietly(() => {
    const failure = (error ?? {}) as LoggedError;
    logNetworkResult(failure.config ?? failure.response?.config, failure.response, failure);
  });
}

/** Local time with its offset from UTC, such as "2026-03-01 09:05:03.120 +0100". */
export function formatRequestStartTime(date: Date): string {
  const pad = (number: number, length = 2) => String(number).padStart(length, '0');
  const day = [date.getFullYear(), pad(date.getMonth() + 1), pad(date.getDate())].join('-');
  const time = [pad(date.getHours()), pad(date.getMinutes()), pad(date.getSeconds())].join(':');
  const offset = -date.getTimezoneOffset();
  const hours = pad(Math.floor(Math.abs(offset) / 60));
  const minutes = pad(Math.abs(offset) % 60);
  return `${day} ${time}.${pad(date.getMilliseconds(), 3)} ${offset >= 0 ? '+' : '-'}${hours}${minutes}`;
}

/** True for names such as "user[password]" too. */
export function isSensitiveName(name: string): boolean {
  return name.split(/[.[\]]+/).some(segment => sensitiveNames.has(segment.toLowerCase()));
}

function logNetworkResult(
  request: LoggedRequest = {},
  answer: LoggedResponse | undefined,
  error: LoggedError | undefined,
): void {
  const body = answerBody(answer);
  const status = envelopeStatus(body);
  const envelopeFailed = status !== undefined && status.value !== 1;
  const httpStatus = answer?.status ?? 0;
  const succeeded = !error && httpStatus >= 200 && httpStatus < 300 && !envelopeFailed;
  const url = request.url === undefined ? '' : loggedUrl(axios.getUri(request as AxiosRequestConfig));
  const start = starts.get(request);

  const fixed = [
    ['url', url],
    ['method', (request.method ?? '').toUpperCase()],
    ['statusCode', httpStatus],
    ['errorCode', status?.valid ? status.value : (error?.code ?? status?.value ?? 0)],
    ['msg', loggedMessage(body, error)],
    ['responseLength', responseLength(answer, request.answerText)],
    ['success', succeeded ? 'YES' : 'NO'],
    ['requestStartTime', start?.requestStartTime ?? ''],
    ['duration', start ? ((Date.now() - start.startTime) / 1000).toFixed(3) : ''],
    ['ip', ''],
  ]
    .map(([name, value]) => `${name}=${value}`)
    .join(' ');

  const contentType = contentTypeOf(request);
  const requestIds = idsOfRequest(request.data, contentType);
  const responseIds = isRecord(body) ? idsOfRecord(body) : [];
  let line = fixed;
  if (requestIds.length > 0) line += ` requestIds=${idList(requestIds)}`;
  if (responseIds.length > 0) line += ` responseIds=${idList(responseIds)}`;
  if (envelopeFailed && status.value !== SESSION_EXPIRED) {
    line += ` requestBody=${loggedRequestBody(request.data, contentType)} responseBody=${jsonText(body)}`;
  }
  const host = url.match(/^[a-z][a-z\d+.-]*:\/\/[^/?#]*/i)?.[0] ?? '';
  appLogger.network(succeeded ? 'info' : 'error', line, host, fixed.length);
}

function answerBody(answer: LoggedResponse | undefined): unknown {
  const body = answer?.data;
  if (typeof body !== 'string') return body;
  return isTooLarge(body) ? undefined : parsedJson(body);
}

/** Undefined without a status; one of a strange kind is there, but not valid. */
function envelopeStatus(body: unknown): { value: number; valid: boolean } | undefined {
  const status = isRecord(body) ? body.status : undefined;
  if (status == null) return undefined;
  if (typeof status === 'number')
    return { value: Number.isFinite(status) ? Math.trunc(status) : 0, valid: true };
  if (typeof status === 'boolean') return { value: Number(status), valid: true };
  if (typeof status === 'string') return { value: Number.parseInt(status, 10) || 0, valid: true };
  return { value: 0, valid: false };
}

function loggedMessage(body: unknown, error: LoggedError | undefined): string {
  return onOneLine(String(envelopeMessage(body) ?? error?.message ?? '')).slice(0, LONGEST_TEXT);
}

/** Else a text of the server could pass for a line of the log. */
function onOneLine(text: string): string {
  return text.replace(/\r/g, '\\r').replace(/\n/g, '\\n');
}

function responseLength(answer: LoggedResponse | undefined, answerText: string | undefined): string {
  if (!answer) return '';
  const declared = headerOf(answer.headers, 'content-length');
  if (declared) return declared;
  const text = answerText || (typeof answer.data === 'string' ? answer.data : '');
  return text === '' ? '' : String(utf8Length(text));
}

function loggedUrl(url: string): string {
  const [address = ''] = url.split('#');
  const at = address.indexOf('?');
  const path = at < 0 ? address : address.slice(0, at);
  const query = at < 0 ? '' : `?${redactedPairs(address.slice(at + 1))}`;
  return (path.replace(/^([a-z][a-z\d+.-]*:\/\/)[^/]*@/i, '$1') + query).slice(0, LONGEST_TEXT);
}

function redactedPairs(pairs: string): string {
  return pairs
    .split('&')
    .map(pair => {
      const at = pair.indexOf('=');
      return at >= 0 && isSensitiveName(decoded(pair.slice(0, at)))
        ? `${pair.slice(0, at)}=${REDACTED}`
        : pair;
    })
    .join('&');
}

function loggedRequestBody(body: unknown, contentType: string): string {
  if (body == null || body === '') return '';
  if (typeof body !== 'string' || binaryContent.test(contentType)) return '<HTTPBodyStream>';
  if (isTooLarge(body)) return '<omitted: body too large>';
  const json = parsedJson(body);
  if (json !== undefined) return jsonText(json);
  if (contentType.startsWith('application/x-www-form-urlencoded')) {
    return redactedPairs(body).slice(0, LONGEST_BODY_TEXT);
  }
  return '<omitted: unstructured body>';
}

function jsonText(value: unknown): string {
  if (value == null) return '';
  try {
    const text = JSON.stringify(value, (name, member) => (isSensitiveName(name) ? REDACTED : member));
    return text.slice(0, LONGEST_BODY_TEXT);
  } catch {
    return '<omitted: unreadable body>';
  }
}

/** The record ids that travelled, as "name=value". */
function idsOfRequest(body: unknown, contentType: string): string[] {
  if (typeof body !== 'string' || binaryContent.test(contentType) || isTooLarge(body)) return [];
  const json = parsedJson(body);
  if (isRecord(json)) return idsOfRecord(json);
  return collectIds(
    body.split('&').map(pair => {
      const at = pair.indexOf('=');
      return at < 0 ? [decoded(pair), ''] : [decoded(pair.slice(0, at)), decoded(pair.slice(at + 1))];
    }),
  );
}

/** One level deep: lists of lines would drown the record itself. */
function idsOfRecord(record: Record<string, unknown>): string[] {
  return collectIds(
    Object.entries(record).flatMap(([name, value]) => [
      [name, value] as [string, unknown],
      ...(isRecord(value) ? Object.entries(value) : []),
    ]),
  );
}

function collectIds(fields: Iterable<readonly unknown[]>): string[] {
  const ids = new Set<string>();
  for (const [name, value] of fields) {
    if (ids.size >= MOST_IDS) break;
    if ((typeof value !== 'string' && typeof value !== 'number') || !isIdName(String(name))) continue;
    const text = onOneLine(String(value));
    if (text !== '') ids.add(`${name}=${text.slice(0, LONGEST_ID)}`);
  }
  return [...ids];
}

function isIdName(name: string): boolean {
  const last =
    name
      .split(/[.[\]]+/)
      .findLast(segment => segment !== '')
      ?.toLowerCase() ?? '';
  return (last === 'id' || last.endsWith('_id')) && !idsThatNameNoRecord.has(last);
}

function idList(ids: string[]): string {
  const joined = ids.join(',');
  return `[${joined.length > LONGEST_ID_LIST ? `${joined.slice(0, LONGEST_ID_LIST)}…` : joined}]`;
}

function contentTypeOf(request: LoggedRequest): string {
  return headerOf(request.headers, 'content-type').toLowerCase();
}

function headerOf(headers: object | undefined, name: string): string {
  const found = Object.entries(headers ?? {}).find(([header]) => header.toLowerCase() === name)?.[1];
  return found == null || found === false ? '' : String(found);
}

/** A text has at least as many bytes as characters, so that a huge one need not be counted. */
function isTooLarge(body: string): boolean {
  return body.length > LARGEST_BODY || utf8Length(body) > LARGEST_BODY;
}

/** Piece by piece into the same few bytes: those of a huge text at once take eight times as long. */
function utf8Length(text: string): number {
  const encoder = new TextEncoder();
  const bytes = new Uint8Array(3 * Math.min(text.length, PIECE + 1));
  let length = 0;
  for (let at = 0; at < text.length; ) {
    const last = at + PIECE - 1;
    // Two halves of one character stay together.
    const end = last + ((text.codePointAt(last) ?? 0) > 0xffff ? 2 : 1);
    length += encoder.encodeInto(text.slice(at, end), bytes).written;
    at = end;
  }
  return length;
}

function parsedJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text.replace(/\+/g, ' '));
  } catch {
    return text;
  }
}

/** A fault of the log must never reach a request. */
function quietly(log: () => void): void {
  try {
    log();
  } catch {
    // The line is dropped.
  }
}
