/*
 * Opens an event stream, hands each parsed message to the subscriber and opens a new stream after
 * an error or a silence. All state lives in the closure of one subscribeSse call: connection is
 * the stream in use, reconnecting the pending retry, and failures counts since the last message or
 * return to the front. Errors and silences both go through disconnect and then countFailure, which
 * either plans the next connect or gives up.
 */
import { AppState } from 'react-native';
import { FIXED_HEADERS } from '#/network/transport';
import { useAppStore } from '#/store/useAppStore';
import { clamp } from '#/utils/clamp';
import { ServerEventSource } from './ServerEventSource';

/** A stream without any message for so long is replaced by a new connection. */
export const SSE_IDLE_TIMEOUT_MS = 45_000;
/** Failures in a row; the next one ends the subscription. */
export const SSE_MAX_RETRIES = 5;
export const SSE_MAX_RETRY_DELAY_MS = 15_000;

interface SseOptions {
  /** Under the API address. */
  path: string;
  params?: Record<string, unknown>;
  /** A failure that it raises at once ends the subscription. */
  onMessage(message: unknown): void;
  /** Once, when the subscription gives up. */
  onError(): void;
  idleTimeoutMs?: number;
  maxRetries?: number;
}

export interface SseSubscription {
  close(): void;
}

/** Keeps one event stream of the server open while the app is in front, through errors and silences. */
export function subscribeSse({
  path,
  params,
  onMessage,
  onError,
  idleTimeoutMs = SSE_IDLE_TIMEOUT_MS,
  maxRetries = SSE_MAX_RETRIES,
}: SseOptions): SseSubscription {
  let isClosed = false;
  let isInFront = AppState.currentState === 'active';
  let failures = 0;
  let lastActivity = Date.now();
  let connection: ServerEventSource | undefined;
  let reconnecting: ReturnType<typeof setTimeout> | undefined;

  // Silence is noticed at the first tick at or after the timeout, so up to one interval late.
  const watchdog = setInterval(watch, clamp(Math.floor(idleTimeoutMs / 3), 5000, 15_000));
  const appState = AppState.addEventListener('change', state => {
    isInFront = state === 'active';
    if (isInFront) {
      lastActivity = Date.now();
      failures = 0;
      connect();
    } else {
      stopReconnecting();
      disconnect();
    }
  });

  function connect(): void {
    // Keeps it to one stream at a time, whoever calls: the start, a retry or the return to the
    // front.
    if (isClosed || !isInFront || connection) return;
    let opened: ServerEventSource;
    try {
      opened = new ServerEventSource(buildSseUrl(path, params), { headers: FIXED_HEADERS });
    } catch (error) {
      console.warn('[sseClient] open stream failed:', error);
      countFailure();
      return;
    }
    connection = opened;
    lastActivity = Date.now();
    // Events of a stream that was replaced meanwhile must not touch the state of its successor.
    const isCurrent = () => connection === opened;
    opened.addEventListener('open', () => {
      if (isCurrent()) lastActivity = Date.now();
    });
    opened.addEventListener('message', ({ data }) => {
      if (isCurrent() && data) take(data);
    });
    opened.addEventListener('error', () => {
      if (!isCurrent()) return;
      disconnect();
      countFailure();
    });
  }

  function take(data: string): void {
    lastActivity = Date.now();
    failures = 0;
    try {
      onMessage(JSON.parse(data));
    } catch (error) {
      console.warn('[sseClient] message failed:', error);
      giveUp();
    }
  }

  function countFailure(): void {
    // While a retry is pending, further ticks of the watchdog add no failure.
    if (isClosed || !isInFront || reconnecting !== undefined) return;
    failures += 1;
    if (failures > maxRetries) {
      giveUp();
      return;
    }
    // 1, 2, 4 and 8 seconds, then 15 instead of 16.
    const delay = Math.min(1000 * 2 ** (failures - 1), SSE_MAX_RETRY_DELAY_MS);
    reconnecting = setTimeout(() => {
      // Cleared before connect, which can fail at once; countFailure would otherwise take the
      // retry for pending and plan no other.
      reconnecting = undefined;
      connect();
    }, delay);
  }

  function watch(): void {
    if (!isInFront || Date.now() - lastActivity < idleTimeoutMs) return;
    disconnect();
    countFailure();
  }

  function disconnect(): void {
    const dropped = connection;
    // Forgotten before it is closed, so that an event raised by closing is no longer current.
    connection = undefined;
    dropped?.removeAllEventListeners();
    dropped?.close();
  }

  function stopReconnecting(): void {
    clearTimeout(reconnecting);
    reconnecting = undefined;
  }

  function close(): void {
    isClosed = true;
    stopReconnecting();
    clearInterval(watchdog);
    appState.remove();
    disconnect();
  }

  function giveUp(): void {
    if (isClosed) return;
    // Closed first, so that onError finds the subscription ended and runs at most once.
    close();
    onError();
  }

  // Comes last because with maxRetries 0 a failure here closes at once, which needs watchdog and
  // appState.
  connect();
  return { close };
}

/** Made anew for each connection: the session may have changed. */
export function buildSseUrl(path: string, params: Record<string, unknown> = {}): string {
  const { apiUrl, baseQuery } = useAppStore.getState().settings;
  if (!apiUrl) throw new Error('API URL is unavailable');
  // Later entries win: params override the stored query, and is_android is 1 whatever either says.
  const query = Object.entries({ ...baseQuery, ...params, is_android: 1 })
    .filter(([, value]) => value != null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`);
  return `${apiUrl.replace(/\/+$/, '')}/${path.replace(/^\//, '')}?${query.join('&')}`;
}
