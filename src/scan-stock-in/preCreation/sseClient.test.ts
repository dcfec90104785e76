/*
 * Drives subscribeSse and buildSseUrl against a mocked connection class, with fake time and a
 * settable app state. Each connection the client opens lands in mockConnections, so a test can
 * speak for the newest one with tell and count how many were opened. The client reads the app
 * state and the store settings when it subscribes or connects, so beforeEach must set both before
 * a test calls subscribe. Time then moves only through jest.advanceTimersByTime, which runs the
 * retry timer and the silence check.
 */
import { AppState } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { buildSseUrl, SSE_IDLE_TIMEOUT_MS, subscribeSse } from './sseClient';

interface Connection {
  isOpen: boolean;
  tell(type: 'open' | 'message' | 'error', data?: string): void;
}

/**
 * Jest lifts the mock above the imports and lets its factory use outer names only when they begin
 * with "mock". The array is touched in the constructor alone, by which time it exists.
 */
const mockConnections: Connection[] = [];
jest.mock('./ServerEventSource', () => ({
  ServerEventSource: class {
    isOpen = true;
    listeners: Record<string, (event: object) => void> = {};
    constructor() {
      mockConnections.push(this as never);
    }
    addEventListener(type: string, listener: (event: object) => void) {
      this.listeners[type] = listener;
    }
    /**
     * Does nothing, so a dropped connection can still reach its old listeners. That is how the
     * tests show that the client itself ignores a stale one.
     */
    removeAllEventListeners() {}
    close() {
      this.isOpen = false;
    }
    tell(type: string, data?: string) {
      this.listeners[type]?.({ type, data });
    }
  },
}));

const appState = AppState as { currentState: string };
let onAppState: (state: string) => void;
const newest = () => mockConnections.at(-1) as Connection;

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation();
  mockConnections.length = 0;
  appState.currentState = 'active';
  // Keeps the listener of the latest subscription only; an earlier one can no longer be told of a
  // change.
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    onAppState = listener as typeof onAppState;
    return { remove: jest.fn() } as never;
  });
  const { updateSettings } = useAppStore.getState().actions;
  // The trailing slash, the space and the "0" are there to be changed: the address must come out
  // with one slash, "s%201" and is_android=1.
  updateSettings({ apiUrl: 'http://company/api.php/', baseQuery: { session_id: 's 1', is_android: '0' } });
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

function subscribe(options: { idleTimeoutMs?: number } = {}) {
  const heard = { messages: [] as unknown[], onError: jest.fn() };
  const subscription = subscribeSse({
    path: '/App/follow',
    onMessage: message => heard.messages.push(message),
    onError: heard.onError,
    ...options,
  });
  return { ...heard, ...subscription };
}

test('each connection goes with the session of the moment; what is missing is left out', () => {
  expect(buildSseUrl('App/follow', { page: 2, none: null, gone: undefined })).toBe(
    'http://company/api.php/App/follow?session_id=s%201&is_android=1&page=2',
  );
  useAppStore.getState().actions.updateSettings({ apiUrl: '' });
  expect(() => buildSseUrl('/App/follow')).toThrow('API URL is unavailable');
  const { onError } = subscribe();
  // Building the address fails before any connection exists, yet it counts like a broken stream:
  // retries after 1, 2, 4, 8 and 15 seconds make the sixth failure at 30 seconds.
  jest.advanceTimersByTime(31_000);
  expect([mockConnections.length, onError.mock.calls.length]).toEqual([0, 1]);
});

test('a broken stream is opened again, ever later, and given up after the sixth failure in a row', () => {
  const { messages, onError } = subscribe();
  for (let count = 1; count <= 4; count += 1) {
    newest().tell('error');
    jest.advanceTimersByTime(1000 * 2 ** (count - 1));
  }
  // An empty message is dropped and leaves the count at four. The next one sets it back to zero,
  // so five more failures are allowed.
  newest().tell('message', '');
  newest().tell('message', '{"created":1}');
  expect(messages).toEqual([{ created: 1 }]);

  for (const delay of [1000, 2000, 4000, 8000, 15_000]) {
    const failed = newest();
    failed.tell('error');
    expect(failed.isOpen).toBe(false);
    // What it still has to say no longer counts.
    failed.tell('error');
    failed.tell('message', '{"created":9}');
    jest.advanceTimersByTime(delay - 1);
    expect(newest()).toBe(failed);
    jest.advanceTimersByTime(1);
    expect(newest()).not.toBe(failed);
  }
  expect(onError).not.toHaveBeenCalled();
  newest().tell('error');
  expect(onError).toHaveBeenCalledTimes(1);
  jest.advanceTimersByTime(100_000);
  // One first connection, four after the first failures and five after the later ones make ten.
  expect([messages.length, mockConnections.length]).toEqual([1, 10]);
});

// Silence is looked for at a third of the timeout, held between 5 and 15 seconds. For 9000 that is
// every 5000 ms, so the check at 5000 is too early and the one at 10,000 notices.
test.each([
  [SSE_IDLE_TIMEOUT_MS, 45_000],
  [9000, 10_000],
  [30_000, 30_000],
])('a stream that is silent for %i ms is replaced', (idleTimeoutMs, noticed) => {
  const { close } = subscribe({ idleTimeoutMs });
  jest.advanceTimersByTime(noticed - 1);
  expect(newest().isOpen).toBe(true);
  // One millisecond reaches the check, and the other 1000 are the first retry delay.
  jest.advanceTimersByTime(1001);
  expect([mockConnections[0]?.isOpen, mockConnections.length]).toEqual([false, 2]);
  close();
});

test('nothing is connected in the background; back in front it begins at once with a clean slate', () => {
  appState.currentState = 'background';
  const { onError, close } = subscribe();
  jest.advanceTimersByTime(60_000);
  expect(mockConnections).toEqual([]);
  onAppState('active');
  // Five failures, each followed by a return to the front. Without the reset there, the sixth
  // error below would end the subscription.
  for (const _ of '12345') {
    newest().tell('error');
    onAppState('background');
    onAppState('active');
  }
  newest().tell('error');
  expect([mockConnections.length, onError.mock.calls.length]).toEqual([6, 0]);
  close();
  close();
  jest.advanceTimersByTime(60_000);
  onAppState('active');
  expect([mockConnections.length, onError.mock.calls.length]).toEqual([6, 0]);
});

test('what is no JSON, or fails its reader, ends the subscription', () => {
  const garbled = subscribe();
  newest().tell('message', '<html>');
  const failing = jest.fn();
  subscribeSse({
    path: 'App/follow',
    onMessage() {
      throw new Error('Not expected');
    },
    onError: failing,
  });
  // Valid JSON this time, so it is the reader's own exception that ends it.
  newest().tell('message', '{}');
  jest.advanceTimersByTime(60_000);
  expect([garbled.onError, failing].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  expect(mockConnections.map(({ isOpen }) => isOpen)).toEqual([false, false]);
});
