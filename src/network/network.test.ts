import { useAppStore } from '#/store/useAppStore';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { type ApiEnvelope, httpClient, refreshBaseURL } from './HttpClient';
import { Network } from './Network';

const company = withSampleCompany();
const toast = () => useAppStore.getState().ui.toast?.message;
const logouts = () => company.host.calls.filter(({ method }) => method === 'loginOut');

function signIn() {
  const { server } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery: server.logIn() });
  refreshBaseURL(server.apiUrl);
}

beforeEach(() => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  setTestConfig({});
  signIn();
  company.host.calls.length = 0;
  useAppStore.getState().actions.hideToast();
});
afterEach(() => {
  company.server.behave('/Client/index');
  jest.restoreAllMocks();
});

/** Each client's own way of telling how a call went. */
const clients = {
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
    expect(toast()).toBe(t(name === 'Network' ? 'No Network' : 'network_error_check_network'));
  });

  test('logs out once for all answers of an expired session', async () => {
    company.server.sessions.clear();
    await Promise.all([call(), call()]);
    await Promise.resolve();
    expect(logouts()).toHaveLength(1);
  });

  test('does not log a new session out for a late answer of the former one', async () => {
    company.server.behave('/Client/index', { delay: 100, status: 999, info: 'Expired' });
    const late = call();
    await new Promise(resolve => setTimeout(resolve, 50));
    signIn();
    await late;
    expect(logouts()).toHaveLength(0);
  });
});

test('an answer that demands an upgrade asks the host, and only HttpClient rejects', async () => {
  company.server.behave('/Client/index', { status: 997, info: 'Please update.' });
  await expect(clients.HttpClient()).rejects.toThrow('Please update.');
  await expect(clients.Network()).resolves.toMatchObject({ ok: false });
  const prompts = company.host.calls.filter(({ method }) => method === 'showAppUpgradeRequired');
  expect(prompts).toHaveLength(2);
});

test('a slow server ends in a time-out', async () => {
  company.server.behave('/Client/index', { delay: 400 });
  const { ok, info } = await Network.session.get('/Client/index', { timeout: 100 });
  expect([ok, info]).toEqual([false, t('Request timed out')]);
});

test('a submission repeated with its token is stored once', async () => {
  const address = { id: '3', type: '0', api_token: 'token-1', addition: { contact: "Rosa d'Angelo" } };
  const save = () => httpClient.post('/Ajax/saveClientDeliverAddress', address);
  company.server.behave('/Ajax/saveClientDeliverAddress', { disconnect: 'after', times: 1 });
  expect((await save()).status).not.toBe(1);
  await expect(save()).resolves.toMatchObject({ status: 1, is_request_repeat: 1 });
  const stored = company.server.rows('SELECT id FROM client_delivery_address WHERE contact = :contact', {
    contact: "Rosa d'Angelo",
  });
  expect(stored).toHaveLength(1);
});

test('no session id reaches the console', async () => {
  const sessionId = String(useAppStore.getState().settings.baseQuery?.session_id);
  company.server.behave('/Client/index', { httpStatus: 500, status: 0, info: 'Broken' });
  await clients.HttpClient();
  await clients.Network();
  const lines = [console.log, console.warn, console.error].flatMap(spy => jest.mocked(spy).mock.calls);
  expect(JSON.stringify(lines)).not.toContain(sessionId);
});
