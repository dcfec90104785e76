/*
 * Checks `ServerEventSource` against React Native's real request class, with only the native
 * module below it mocked. `openStream` starts a source, catches its request and answers with
 * functions that emit native network events for it. The tests then compare what the listeners
 * heard and how many requests went out.
 */
import { DeviceEventEmitter, NativeModules } from 'react-native';
import { ServerEventSource } from './ServerEventSource';

// On the phone streams run through React Native's own class.
const phoneClass = (path: string) => require(path).default;
// Has to be in place before a source connects, as the package takes the class from the global
// scope.
globalThis.XMLHttpRequest = phoneClass('react-native/Libraries/Network/XMLHttpRequest');

type Tell = (event: string, ...args: unknown[]) => void;

/** The test plays what the phone's network tells. */
async function openStream() {
  const heard: unknown[] = [];
  const source = new ServerEventSource('http://company/api.php/App/follow', {});
  source.addEventListener('message', ({ data }) => heard.push(data));
  source.addEventListener('error', ({ type }) => {
    heard.push(type);
    // As its owner does.
    source.close();
  });
  const { sendRequest } = NativeModules.Networking;
  // The mock is shared by all streams, so the count has to start from zero for each.
  sendRequest.mockClear();
  // The executor runs at once, so the mock is set before anything is awaited. The answer comes
  // from a timer, after `sendRequest` has returned, and carries the request's id, by which the
  // class knows its own events.
  const tell = await new Promise<Tell>(resolve => {
    sendRequest.mockImplementation((_method: string, url: string, id: number) => {
      const tell: Tell = (event, ...args) => DeviceEventEmitter.emit(event, [id, ...args]);
      setTimeout(() => {
        tell('didReceiveNetworkResponse', 200, { 'Content-Type': 'text/event-stream' }, url);
        resolve(tell);
      });
    });
  });
  return {
    source,
    heard,
    sendRequest,
    send: (text: string) => tell('didReceiveNetworkIncrementalData', text, 0, 0),
    end: (error = '') => tell('didCompleteNetworkResponse', error, false),
  };
}

const pause = () => new Promise(resolve => setTimeout(resolve, 20));

test('messages arrive one by one, and the end of the stream is an error', async () => {
  const { heard, sendRequest, send, end } = await openStream();
  // The chunk breaks off inside the word "data", so the second message must be put together from
  // two chunks. `retry: 5` asks for a reconnection after 5 ms, well within the 20 ms of `pause`.
  send('retry: 5\ndata: {"created":1}\n\nda');
  expect(heard).toEqual(['{"created":1}']);
  send('ta: {"created":2}\n\n');
  expect(heard).toEqual(['{"created":1}', '{"created":2}']);
  end();
  await pause();
  expect(heard.slice(2)).toEqual(['error']);
  // Still one request: the end was told and not followed by a silent reconnection.
  expect(sendRequest).toHaveBeenCalledTimes(1);
});

test('a broken line is told once, and a closed stream is silent', async () => {
  const broken = await openStream();
  // An error text makes this a broken connection; `end()` without one is an ordinary end.
  broken.end('unexpected end of stream');
  await pause();
  expect(broken.heard).toEqual(['error']);

  const closed = await openStream();
  closed.source.close();
  closed.end();
  await pause();
  expect([closed.heard, closed.sendRequest.mock.calls.length]).toEqual([[], 1]);
});
