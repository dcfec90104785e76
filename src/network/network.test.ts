import { inspect } from 'node:util';
import { useAppStore } from '#/store/useAppStore';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { actions } from '#standin/server/actions';
import { failureText } from './answers';
import { failureMessage } from './failureMessage';
import { type ApiEnvelope, httpClient, objectToFormUrlEncoded, refreshBaseURL } from './HttpClient';
import { apiUrlFromVisitServerUrl, Network } from './Network';

const company = withSampleCompany();
const toast = () => useAppStore.getState().ui.toast?.message;
const logouts = () => company.host.calls.filter(({ method }) => method === 'loginOut');

/** Answers what arrived. */
actions['/Test/echo'] = ({ query, body }) => ({ query, body });

/**
 * Opens a session on the server and puts it where the clients look for it; HttpClient is told the
 * address separately. Called again within a test, it stands for a new login.
 */
function signIn() {
  const { server } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery: server.logIn() });
  refreshBaseURL(server.apiUrl);
}

beforeEach(() => {
  // Silenced, but still recording: the test on the session id reads these calls.
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  setTestConfig({});
  signIn();
  // Emptied after signing in, so that later counts cover the calls of the test alone.
  company.host.calls.length = 0;
  useAppStore.getState().actions.hideToast();
});
afterEach(() => {
  company.server.behave('/Client/index');
  jest.restoreAllMocks();
});

/** Each client's own way of telling how a call went. */
const clients = {
  // HttpClient resolves with the body itself, so success has to be read from a numeric status. Its
  // own errors tell their text in `message`, the server in `info`.
  async HttpClient() {
    const { status, info, message } = await httpClient.post<ApiEnvelope>('/Client/index', { page: 1 });
    return { ok: status === 1, text: info ?? message };
  },
  async Network() {
    const { ok, info } = await Network.session.post('/Client/index', { body: { page: 1 } });
    return { ok, text: info };
  },
};

describe.each(Object.entries(clients))('%s', (name, call) => {
  test('brings the server’s answer', async () => {
    await expect(call()).resolves.toMatchObject({ ok: true });
    expect(toast()).toBeUndefined();
  });

  test('shows the server’s words when it refuses', async () => {
    company.server.behave('/Client/index', { status: 0, info: 'Closed for stocktaking.' });
    await expect(call()).resolves.toEqual({ ok: false, text: 'Closed for stocktaking.' });
    expect(toast()).toBe('Closed for stocktaking.');
  });

  test('resolves when the connection breaks, and tells so', async () => {
    company.server.behave('/Client/index', { disconnect: 'after' });
    await expect(call()).resolves.toMatchObject({ ok: false });
    // The same broken connection is told under a different text key by each client.
    expect(toast()).toBe(t(name === 'Network' ? 'No Network' : 'network_error_check_network'));
  });

  test('logs out once for all answers of an expired session', async () => {
    company.server.sessions.clear();
    // Both calls are under way before either answer is in, so both come back as expired, yet one
    // logout is expected.
    await Promise.all([call(), call()]);
    // One more turn of the microtask queue, for a logout that starts just behind the answers.
    await Promise.resolve();
    expect(logouts()).toHaveLength(1);
  });

  test('does not log a new session out for a late answer of the former one', async () => {
    company.server.behave('/Client/index', { delay: 100, status: 999, info: 'Expired' });
    const late = call();
    // The pause has to be long enough for the request to leave with the former session, and
    // shorter than the delay of 100 ms, so that the 999 arrives when the new session is in place.
    await new Promise(resolve => setTimeout(resolve, 50));
    signIn();
    await late;
    expect(logouts()).toHaveLength(0);
  });
});

// A caller of HttpClient has to catch this case, while a caller of Network finds `ok` false.
// Unlike logouts, prompts are not limited to one: two calls make two.
test('an answer that demands an upgrade asks the host, and only HttpClient rejects', async () => {
  company.server.behave('/Client/index', { status: 997, info: 'Please update.' });
  await expect(clients.HttpClient()).rejects.toThrow('Please update.');
  await expect(clients.Network()).resolves.toMatchObject({ ok: false });
  const prompts = company.host.calls.filter(({ method }) => method === 'showAppUpgradeRequired');
  expect(prompts).toHaveLength(2);
});

test.each([
  [new Error('Network Error'), 'No Network'],
  ['timeout of 10000ms exceeded', 'Request timed out'],
  [new Error('Request failed with status code 502'), 'request_failed'],
  [{ status: 0, info: ' The books are closed. ' }, 'The books are closed.'],
  [new Error('The books are closed.'), 'The books are closed.'],
  [undefined, 'request_failed'],
])('of the failure %s people read %j, in their language', (failure, text) => {
  // The transport's texts give way to the app's, whether they come as an error or as a bare
  // string; a server's words are kept, but trimmed. The expected text passes through `t` too, so a
  // row may hold a key or plain words.
  expect(failureMessage(failure, 'request_failed')).toBe(t(text));
});

test.each([
  [{ info: { line: 3 }, message: 'Line 3 is empty.' }, 'Line 3 is empty.'],
  [{ info: ['No colour.', 'No size.'] }, 'No colour.,No size.'],
  [{ info: [] }, undefined],
  [{ info: '  ' }, undefined],
])('of the refusal %j people read %j', async (refusal, text) => {
  // A record as `info` yields no text, so `message` is used; a list is joined by commas. An empty
  // list or blanks leave nothing, and then the toast and `failureText` each use their own
  // fallback.
  actions['/Test/refuse'] = () => ({ status: 0, ...(refusal as object) });
  const answer = await httpClient.post('/Test/refuse');
  expect(toast()).toBe(text ?? t('Sorry, something went wrong.Please wait'));
  expect(failureText(answer, 'Not saved')).toBe(text ?? 'Not saved');
  // Without this, the toast left by HttpClient would satisfy the last expectation even if Network
  // showed nothing.
  useAppStore.getState().actions.hideToast();
  await Network.session.post('/Test/refuse');
  expect(toast()).toBe(text ?? t('Sorry, something went wrong.Please wait'));
});

test('a slow server ends in a time-out', async () => {
  company.server.behave('/Client/index', { delay: 400 });
  // The client gives up after 100 ms, well before the answer at 400, and the user reads of the
  // time-out instead of a missing network.
  const { ok, info } = await Network.session.get('/Client/index', { timeout: 100 });
  expect([ok, info]).toEqual([false, t('Request timed out')]);
});

test('a submission repeated with its token is stored once', async () => {
  const address = { id: '3', type: '0', api_token: 'token-1', addition: { contact: "Rosa d'Angelo" } };
  const save = () => httpClient.post('/Ajax/saveClientDeliverAddress', address);
  // The server stores the address and then breaks the connection, but only once. The second call
  // carries the same token and gets its answer.
  company.server.behave('/Ajax/saveClientDeliverAddress', { disconnect: 'after', times: 1 });
  expect((await save()).status).not.toBe(1);
  await expect(save()).resolves.toMatchObject({ status: 1, is_request_repeat: 1 });
  // The contact is bound as a parameter, since its apostrophe would end a quoted SQL text.
  const stored = company.server.rows('SELECT id FROM client_delivery_address WHERE contact = :contact', {
    contact: "Rosa d'Angelo",
  });
  expect(stored).toHaveLength(1);
});

test('neither the console nor a printed result shows the session id', async () => {
  const sessionId = String(useAppStore.getState().settings.baseQuery?.session_id);
  company.server.behave('/Client/index', { httpStatus: 500, status: 0, info: 'Broken' });
  const failure = await httpClient.post('/Client/index', { page: 1 });
  // Printed both as an object and as JSON, because the two can show different members of a
  // failure.
  console.error(failure, JSON.stringify(failure));
  // Only the server's own word is a refusal, after which a record may be sent anew.
  expect(failure.status).toBeUndefined();
  await clients.Network();
  const lines = [console.log, console.warn, console.error].flatMap(spy => jest.mocked(spy).mock.calls);
  // More than the one line written above, or the absence of the id would prove little about the
  // clients' own logging.
  expect(lines.length).toBeGreaterThan(3);
  // By default `inspect` stops after two levels and prints [Object], which could hide an id
  // further down.
  expect(inspect(lines, { depth: 10 })).not.toContain(sessionId);
});

describe('bodies', () => {
  const photo = { uri: `data:image/png;base64,${btoa('pixels')}`, name: 'photo.png', type: 'image/png' };
  // The JSON form of a Buffer, in which the echo returns the bytes of an uploaded file.
  const pixels = { type: 'Buffer', data: [...Buffer.from('pixels')] };
  // Gathers what the formats treat differently: a null, an empty list, a record within a list,
  // text beyond ASCII and a list with a gap.
  const order = {
    none: null,
    list: [],
    detail: [{ product_id: 12, note: 'Größe & 🧵' }],
    sizes: [null, 'M'],
  };
  // Forms carry nothing but text, so the number 12 comes back as '12'.
  const detail = [{ product_id: '12', note: 'Größe & 🧵' }];
  const post = (options: object) => httpClient.post('/Test/echo', order, options);
  const send = (bodyFormat?: 'json' | 'multipart', body: object = order) =>
    Network.session
      .post('/Test/echo', { body, bodyFormat })
      .then(({ body: answer }) => answer as ApiEnvelope);

  // Outside JSON `none` disappears. HttpClient's form writes the gap in `sizes` as the text
  // 'null'; the others leave it out but keep the index, so "sizes[1]=M" arrives as { 1: 'M' }. The
  // empty list survives in HttpClient's text as "list[]=", and in JSON.
  test.each<[string, () => Promise<ApiEnvelope>, unknown]>([
    ['HttpClient, form', () => post({}), { detail, sizes: ['null', 'M'] }],
    ['HttpClient, text', () => post({ usePostHeader: true }), { list: [''], detail, sizes: { 1: 'M' } }],
    ['HttpClient, JSON', () => post({ useJson: true }), order],
    ['Network, text', () => send(), { detail, sizes: { 1: 'M' } }],
    ['Network, form', () => send('multipart'), { detail, sizes: { 1: 'M' } }],
    ['Network, JSON', () => send('json'), order],
    ['Network, file', () => send('multipart', { list: [{ file: photo }] }), { list: [{ file: pixels }] }],
  ])('%s', async (_, call, expected) => {
    expect((await call()).body).toEqual(expected);
  });

  test('a text cut inside an emoji is sent all the same', () => {
    // The emoji takes two UTF-16 units and the slice keeps the first, on which encodeURIComponent
    // would throw. It goes out as the replacement character U+FFFD, which is EF BF BD in UTF-8.
    expect(objectToFormUrlEncoded({ note: '🧵'.slice(0, 1) })).toBe('note=%EF%BF%BD');
  });
});

describe('query', () => {
  const query = { l: 'zh', client_id: 3 };

  // Only `l` is in dispute: the session's 'en' replaces the caller's 'zh' in HttpClient, and gives
  // way to it in Network.
  test('HttpClient’s session wins over the caller, Network’s caller over the session', async () => {
    const { session_id, sys_id } = useAppStore.getState().settings.baseQuery ?? {};
    const usual = { is_android: '1', session_id, sys_id, client_id: '3' };
    expect((await httpClient.get('/Test/echo', query)).query).toMatchObject({ ...usual, l: 'en' });
    const { body } = await Network.session.get('/Test/echo', { query });
    expect(body).toMatchObject({ query: { ...usual, l: 'zh' } });
  });

  test('no session goes to absolute addresses, but HttpClient still names its platform', async () => {
    // This address does lead to the company's server; being written in full is enough to keep the
    // session out of the query.
    const address = `${company.server.apiUrl}/Test/echo`;
    await httpClient.get(address, query);
    await Network.session.get(address, { query });
    const lines = company.host.calls
      .filter(({ module }) => module === 'AppLogger')
      .map(({ args }) => args[1]);
    expect(lines).toEqual([
      expect.stringContaining(`url=${address}?is_android=1&l=zh&client_id=3 method=GET`),
      expect.stringContaining(`url=${address}?l=zh&client_id=3 method=GET`),
    ]);
    // The pattern fits only a duration below one, written with three decimals.
    expect(lines[0]).toMatch(/responseLength=\d+ .* duration=0\.\d{3} /);
  });

  test('a path with two slashes stays on the company’s server', async () => {
    // Resolved as a URL, this would name a host called Test instead of a path.
    expect((await httpClient.get('//Test/echo')).status).toBe(1);
  });
});

describe('HttpClient waits for the session', () => {
  const call = () => httpClient.get('/Client/index');
  const signOut = () => useAppStore.getState().actions.updateSettings({ baseQuery: {} });

  test('that comes in time, even while the phone draws no frames', async () => {
    signOut();
    // The callback is dropped, so a wait that relied on frames would not end.
    jest.spyOn(globalThis, 'requestAnimationFrame').mockReturnValue(0);
    const answer = call();
    // The call is already waiting when the session arrives, and has to pick it up without being
    // made again.
    setTimeout(signIn, 100);
    expect((await answer).status).toBe(1);
  });

  test('that never comes, and says so', async () => {
    signOut();
    await expect(call()).resolves.toMatchObject({ message: 'Session/apiUrl not ready' });
    expect(toast()).toBe('Session/apiUrl not ready');
  });
});

test('a cancelled HttpClient call shows nothing', async () => {
  company.server.behave('/Client/index', { delay: 200 });
  const controller = new AbortController();
  const call = httpClient.get('/Client/index', {}, { signal: controller.signal, showLoading: true });
  // The abort comes before the answer at 200 ms. The call still resolves, with a message for the
  // caller but no toast for the user.
  setTimeout(() => controller.abort(), 50);
  await expect(call).resolves.toMatchObject({ message: expect.stringContaining('cancel') });
  expect(toast()).toBeUndefined();
});

test('only Network takes a status written as text', async () => {
  company.server.behave('/Client/index', { status: '1', info: 'Done' });
  expect((await clients.Network()).ok).toBe(true);
  expect(toast()).toBeUndefined();
  // HttpClient takes the text '1' for a failure, and so shows 'Done' although it is the word of a
  // success.
  await clients.HttpClient();
  expect(toast()).toBe('Done');
});

test('only Network logs out for an expired session behind an HTTP failure', async () => {
  company.server.behave('/Client/index', { httpStatus: 500, status: 999, info: 'Expired' });
  await clients.HttpClient();
  expect(logouts()).toHaveLength(0);
  // The count runs on from the 0 above, so the one logout belongs to Network, and again two
  // answers cause just one.
  await Promise.all([clients.Network(), clients.Network()]);
  expect(logouts()).toHaveLength(1);
});

describe('Network without a session of the host', () => {
  /** A login that only the configuration knows. */
  function configure(): string {
    const { session_id } = company.server.logIn();
    // The two places hold different session ids, and the one of `login_user` is expected to win
    // over 'older'. The trailing slash has to go when the entry address is made from this one.
    setTestConfig({
      login_data: { visit_server_url: `${company.server.url}/`, session_id: 'older' },
      login_user: { session_id },
    });
    return String(session_id);
  }
  // Runs after the outer `beforeEach`, and so takes away the session that `signIn` has just put
  // into the store.
  beforeEach(() => useAppStore.getState().actions.updateSettings({ apiUrl: '', baseQuery: {} }));

  test('takes address and session from the configuration', async () => {
    const session_id = configure();
    const { body } = await Network.session.get('/Test/echo');
    expect(body).toMatchObject({ query: { session_id, is_android: '1' } });
  });

  test('logs each login out once', async () => {
    for (const logins of [1, 2]) {
      configure();
      company.server.sessions.clear();
      await Promise.all([clients.Network(), clients.Network()]);
      // The calls add up over both rounds: 1 after the first login and 2 after the second, which a
      // mark left by the first must not swallow.
      expect(logouts()).toHaveLength(logins);
    }
  });

  test.each([
    ['apiUrl not ready', {}, {}],
    ['session_id not ready', { login_data: { visit_server_url: 'http://company' } }, {}],
    ['session_id not ready', undefined, { session_id: '' }],
  ])('sends nothing: %s', async (info, config, query) => {
    // A row without a configuration gets the complete one. There the caller's empty `session_id`
    // overrides the configured one, which leaves no session to send.
    if (config) setTestConfig(config);
    else configure();
    company.host.calls.length = 0;
    await expect(Network.session.get('/Test/echo', { query })).resolves.toMatchObject({ ok: false, info });
    expect(toast()).toBe(info);
    // Requests are logged through the host, so an empty list also shows that none was written to
    // the log.
    expect(company.host.calls).toEqual([]);
  });
});

test.each([
  [' https://company.com// ', 'https://company.com/api.php'],
  ['https://company.com/API.PHP/', 'https://company.com/API.PHP'],
  [null, ''],
])('the server visited at %p has its entry at %p', (address, entry) => {
  // Blanks and closing slashes are cut before "/api.php" is added. An address that ends in it
  // already, in whatever case, keeps its spelling, and null gives an empty text.
  expect(apiUrlFromVisitServerUrl(address)).toBe(entry);
});
