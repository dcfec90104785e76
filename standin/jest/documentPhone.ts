import { AsyncLocalStorage } from 'node:async_hooks';
import { httpClient } from '#/network/HttpClient';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { useAppStore } from '#/store/useAppStore';
import { fixedConfiguration } from '../company/configuration';
import type { Random } from '../company/random';
import type { Behaviour } from '../server/businessServer';
import { setTestConfig } from './fixedConfig';
import type { withSampleCompany } from './host';
import { createPhone, type WhileRunning } from './orderPhone';

/** Long enough for a busy machine: else no save would ever arrive. */
const TIMEOUT = 150;

const troubles: readonly Behaviour[] = [
  {},
  {},
  {},
  { disconnect: 'before' },
  { disconnect: 'after' },
  { delay: TIMEOUT + 20 },
  // The order is stored, but something on the way spoils the answer.
  { httpStatus: 502 },
  { status: 999, info: 'Please sign in again' },
  { status: 1101, info: 'Busy' },
];

/** Phones that save whole documents on the sample company's server, for the tests of a file. */
export function withDocumentPhone(company: ReturnType<typeof withSampleCompany>, controller: string) {
  const saves = [`${controller}/insert`, `${controller}/update`];
  /** Which start of the app a step belongs to: what an ended app had under way stays undone. */
  const startOf = new AsyncLocalStorage<WhileRunning>();

  beforeAll(() => {
    const { server, baseQuery } = company;
    setTestConfig(fixedConfiguration({ serverUrl: server.url, sessionId: '', locale: 'en' }));
    useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
    httpClient.setBaseURL(server.apiUrl);
  });
  beforeEach(() => {
    for (const method of ['error', 'warn', 'debug'] as const)
      jest.spyOn(console, method).mockImplementation();
    const post = httpClient.post.bind(httpClient) as typeof httpClient.post<never>;
    jest.spyOn(httpClient, 'post').mockImplementation(async (path, body, options) => {
      const whileRunning: WhileRunning = startOf.getStore() ?? (async value => value);
      await whileRunning(undefined);
      const timeout = saves.includes(path) ? TIMEOUT : undefined;
      return whileRunning(await post(path, body, { ...options, timeout }));
    });
  });
  afterEach(() => jest.restoreAllMocks());

  /** By the server itself, which first looks whether it has the order already. */
  function refuseSaves(refuses: boolean): void {
    company.server.run('UPDATE company SET comp_type = :type WHERE id < 10', { type: refuses ? 3 : 1 });
  }

  return {
    createDocumentPhone: (config: OrderWorkflowConfig) =>
      createPhone(whileRunning => ({
        ...config,
        submit: args => startOf.run(whileRunning, async () => config.submit?.(args)),
      })),
    /** At the next save, for the first nine customers. */
    meetSaveTrouble({ pick, chance }: Random): void {
      const trouble = pick(troubles);
      for (const action of saves) company.server.behave(action, { ...trouble, times: 1 });
      refuseSaves(chance(0.15));
    },
    endSaveTrouble(): void {
      for (const action of saves) company.server.behave(action);
      refuseSaves(false);
    },
  };
}
