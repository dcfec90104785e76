import { DeviceEventEmitter, NativeModules } from 'react-native';
import { useAppStore } from '#/store/useAppStore';

// On the phone requests leave through React Native's own classes, which axios looks for when it loads.
const phoneClass = (path: string) => require(path).default;
Object.assign(globalThis, {
  XMLHttpRequest: phoneClass('react-native/Libraries/Network/XMLHttpRequest'),
  FormData: phoneClass('react-native/Libraries/Network/FormData'),
});
const { httpClient, refreshBaseURL, isTimeoutRequestError } =
  require('./HttpClient') as typeof import('./HttpClient');
const { Network } = require('./Network') as typeof import('./Network');

interface SentRequest {
  url: string;
  headers: Record<string, string>;
  body: { string?: string; formData?: Record<string, unknown>[] };
}

let sent: SentRequest;
let failure: { error: string; isFlagged: boolean } | undefined;
let answer: string;

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation();
  NativeModules.Networking.sendRequest.mockImplementation(
    (_method: string, url: string, id: number, headers: [string, string][], body: SentRequest['body']) => {
      sent = { url, headers: Object.fromEntries(headers), body };
      setTimeout(() => {
        const tell = (event: string, ...args: unknown[]) => DeviceEventEmitter.emit(event, [id, ...args]);
        if (!failure) {
          tell('didReceiveNetworkResponse', 200, { 'Content-Type': 'application/json' }, url);
          tell('didReceiveNetworkData', answer);
        }
        tell('didCompleteNetworkResponse', failure?.error, ...(failure?.isFlagged ? [true] : []));
      });
    },
  );
  refreshBaseURL('http://company/api.php');
  useAppStore
    .getState()
    .actions.updateSettings({ apiUrl: 'http://company/api.php', baseQuery: { session_id: 's1' } });
});

beforeEach(() => {
  failure = undefined;
  answer = '{"status":1,"info":"Saved"}';
  for (const method of ['warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
});

const photo = { uri: 'file:///photo.jpg', name: 'photo.jpg', type: 'image/jpeg' };

test.each([
  [
    'HttpClient',
    () => {
      const form = new FormData();
      form.append('list[0][file]', photo as unknown as string);
      form.append('list[0][id]', '1');
      const headers = { 'Content-Type': 'multipart/form-data' };
      return httpClient.post('/Gallery/upload', form, { useFormData: false, headers });
    },
  ],
  [
    'Network',
    () =>
      Network.session.post('/Gallery/upload', {
        body: { list: [{ file: photo, id: 1 }] },
        bodyFormat: 'multipart',
      }),
  ],
])('%s sends a picture of the phone as a part of the form', async (_, upload) => {
  await expect(upload()).resolves.toMatchObject({ status: 1 });
  expect(sent.body.formData).toMatchObject([
    { fieldName: 'list[0][file]', uri: photo.uri },
    { fieldName: 'list[0][id]', string: '1' },
  ]);
  // The native side writes the type with its boundary unless another is given.
  expect(sent.headers).not.toHaveProperty('content-type');
  expect(sent.headers).toMatchObject({
    'customheader-api-platform': 'Quorvex',
    'customheader-api-device': 'Android',
  });
});

test('a form text goes with its type', async () => {
  await httpClient.post('/Order/insert', { detail: [{ product_id: 12 }] }, { usePostHeader: true });
  expect(sent.body.string).toBe('detail%5B0%5D%5Bproduct_id%5D=12');
  expect(sent.headers['content-type']).toBe('application/x-www-form-urlencoded;charset=utf-8');
});

test('callers can read members of an answer without a body', async () => {
  answer = 'null';
  expect(await httpClient.get('/Client/index')).toEqual({});
});

test.each([
  { error: 'SSL handshake timed out', isFlagged: true, isTimeout: true, toast: 'Request timed out' },
  // The whole call took too long, which Android doesn't flag.
  { error: 'timeout', isFlagged: false, isTimeout: true, toast: 'Request timed out' },
  {
    error: 'Unable to resolve host',
    isFlagged: false,
    isTimeout: false,
    toast: 'network_error_check_network',
  },
])('"$error" of the phone is told as what it is', async ({ error, isFlagged, isTimeout, toast }) => {
  failure = { error, isFlagged };
  const result = await httpClient.get('/Client/index');
  expect(isTimeoutRequestError(result)).toBe(isTimeout);
  expect(isTimeoutRequestError((result as unknown as Error).message)).toBe(isTimeout);
  expect(useAppStore.getState().ui.toast?.message).toBe(t(toast));
  const { info } = await Network.session.get('/Client/index', { showToast: false });
  expect(info).toBe(t(isTimeout ? 'Request timed out' : 'No Network'));
});
