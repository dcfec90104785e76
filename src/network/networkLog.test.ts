import { appLogger } from '#/bridge/platform';
import {
  formatRequestStartTime,
  type LoggedRequest,
  type LoggedResponse,
  logHttpError,
  logHttpResponse,
} from './networkLog';

const network = jest.spyOn(appLogger, 'network').mockImplementation();
const form = { 'Content-Type': 'application/x-www-form-urlencoded;charset=utf-8' };
const request = (settings?: LoggedRequest): LoggedRequest => ({
  method: 'post',
  baseURL: 'https://ann:secret@company.com/api.php',
  url: '/Order/save',
  ...settings,
});

/** The line of one exchange, its parts by name. */
function logged(log: () => void) {
  network.mockClear();
  log();
  const [level, line = '', host, fixedLength] = network.mock.calls[0] ?? [];
  const rest = line.slice(fixedLength).trim();
  return { level, host, fixed: line.slice(0, fixedLength), rest };
}
const answered = (data: unknown, settings?: LoggedRequest, answer?: LoggedResponse) =>
  logged(() => logHttpResponse({ status: 200, data, config: request(settings), ...answer }));

test('a line tells what was asked and how it ended', () => {
  const headers = { 'content-length': '57' };
  const answer = { status: '1', info: 'Saved\nerror', id: 7 };
  const { level, host, fixed, rest } = answered(answer, {}, { headers });
  expect([level, host, rest]).toEqual(['info', 'https://company.com', 'responseIds=[id=7]']);
  expect(fixed).toBe(
    'url=https://company.com/api.php/Order/save method=POST statusCode=200 errorCode=1 msg=Saved\\nerror ' +
      'responseLength=57 success=YES requestStartTime= duration= ip=',
  );
});

test.each<[string, () => ReturnType<typeof logged>, string, string, string]>([
  ['no status is a success', () => answered({ rs: [] }), 'errorCode=0', 'success=YES', ''],
  ['an expired session shows no bodies', () => answered({ status: 999 }), 'errorCode=999', 'success=NO', ''],
  [
    'a refused form shows its ids, and what it held without its secrets',
    () => answered({ status: 0 }, { data: 'a=1&detail[0][product_id]=12&session_id=x', headers: form }),
    'errorCode=0',
    'success=NO',
    'requestIds=[detail[0][product_id]=12] ' +
      'requestBody=a=1&detail[0][product_id]=12&session_id=<redacted> responseBody={"status":0}',
  ],
  [
    'a refused record too, one level deep',
    () => {
      const data = JSON.stringify({ id: 1, user: { user_id: 2, Password: 'x', more: { deep_id: 3 } } });
      return answered({ status: false, token: 'y' }, { data });
    },
    'errorCode=0',
    'success=NO',
    'requestIds=[id=1,user_id=2] requestBody={"id":1,"user":{"user_id":2,"Password":"<redacted>",' +
      '"more":{"deep_id":3}}} responseBody={"status":false,"token":"<redacted>"}',
  ],
  [
    'a multipart form is not written out',
    () => answered({ status: 0 }, { data: new FormData() }),
    'errorCode=0',
    'success=NO',
    'requestBody=<HTTPBodyStream> responseBody={"status":0}',
  ],
  [
    'a lost connection has no answer',
    () => logged(() => logHttpError({ message: 'Network Error', code: 'ERR_NETWORK', config: request() })),
    'statusCode=0 errorCode=ERR_NETWORK msg=Network Error responseLength= success=NO',
    '',
    '',
  ],
  [
    'a request refused before it was sent has no address',
    () => logged(() => logHttpError(new Error('Session/apiUrl not ready'))),
    'url= method= statusCode=0 errorCode=0 msg=Session/apiUrl not ready',
    'success=NO',
    '',
  ],
])('%s', (_, log, outcome, success, rest) => {
  const line = log();
  expect(line.fixed).toContain(outcome);
  expect(line.fixed).toContain(success);
  expect(line.rest).toBe(rest);
  expect(line.level).toBe(line.fixed.includes('success=YES') ? 'info' : 'error');
});

test('secrets of the address are redacted, its fragment is dropped', () => {
  const url = '/Order/save?user%5Bpassword%5D=x&l=en&flag#part';
  const { fixed } = answered({}, { url, params: { session_id: 's1' }, paramsSerializer: undefined });
  expect(fixed).toContain('/Order/save?user%5Bpassword%5D=<redacted>&l=en&flag&session_id=<redacted> method');
});

test('a huge exchange leaves a short line', () => {
  const data = `note=${'x'.repeat(300_000)}&order_id=1`;
  const { fixed, rest } = answered(
    {
      status: 0,
      info: 'x'.repeat(5000),
      ids: Object.fromEntries([...Array(500)].map((_, at) => [`${at}_id`, at])),
    },
    { data, headers: form },
  );
  expect(rest).toContain('requestBody=<omitted: body too large>');
  expect(fixed.length + rest.length).toBeLessThan(5000);
});

test('an answer without a declared length is told by its bytes, however its characters fall', () => {
  for (const start of ['', 'x', 'xx']) {
    const answerText = start + '😀é'.repeat(30_000);
    expect(answered({}, { answerText }).fixed).toContain(` responseLength=${start.length + 6 * 30_000} `);
  }
});

test('the start is told in local time with its offset', () => {
  expect(formatRequestStartTime(new Date(2026, 2, 1, 9, 5, 3, 12))).toBe('2026-03-01 09:05:03.012 -0500');
});
