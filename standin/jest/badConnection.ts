import { HttpClient, httpClient, refreshBaseURL } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import type { Random } from '../company/random';
import type { withSampleCompany } from './host';

/** Requests of this file's tests go to the company's server, without a screen; the console is quiet. */
export function callServerOf(company: ReturnType<typeof withSampleCompany>): void {
  beforeAll(() => {
    const { apiUrl } = company.server;
    useAppStore.getState().actions.updateSettings({ apiUrl, baseQuery: company.baseQuery });
    refreshBaseURL(apiUrl);
  });
  beforeEach(() => {
    for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  });
  afterEach(() => jest.restoreAllMocks());
}

const BAD_TRIES = 5;
/** From then on everything works; what someone else has changed may still have to be told. */
const MOST_TRIES = BAD_TRIES + 2;

/** Requests and answers get lost, come late or as a web page; the server is too busy. */
export function playBadConnection(random: Random) {
  let isSteady = true;
  const underWay = new Set<Promise<unknown>>();
  const follow = <Answer>(request: Promise<Answer>) => {
    underWay.add(request);
    void request.finally(() => underWay.delete(request));
    return request;
  };

  for (const method of ['get', 'post'] as const) {
    const send = HttpClient.prototype[method].bind(httpClient) as (...request: unknown[]) => Promise<unknown>;
    const play = async (...request: unknown[]) => {
      const lost = new Error('Network Error');
      const fate = isSteady
        ? 'answered'
        : random.pick(['answered', 'lost', 'unheard', 'late', 'page', 'refused']);
      if (fate === 'lost') return lost;
      if (fate === 'refused') return { status: 0, info: 'Too busy' };
      if (fate === 'late') {
        const delay = random.integer(0, 20);
        void follow(new Promise(resolve => setTimeout(resolve, delay)).then(() => send(...request)));
        return lost;
      }
      const answer = await send(...request);
      if (fate === 'unheard') return lost;
      return fate === 'page' ? '<html>Bad gateway</html>' : answer;
    };
    jest.spyOn(httpClient, method).mockImplementation((...request) => follow(play(...request)) as never);
  }

  /** Until nothing is on its way, nor what follows from it. */
  async function untilQuiet(): Promise<void> {
    do {
      await Promise.all(underWay);
      await new Promise(resolve => setTimeout(resolve));
    } while (underWay.size > 0);
  }

  return {
    untilQuiet,
    /** Presses a button until it has worked, each time after a look at what the last press has done. */
    async insist(press: (attempt: number) => Promise<boolean>): Promise<void> {
      for (let attempt = 0; attempt < MOST_TRIES; attempt += 1) {
        isSteady = attempt >= BAD_TRIES;
        const isDone = await press(attempt).catch(() => false);
        await untilQuiet();
        if (isDone) {
          isSteady = true;
          return;
        }
      }
      throw new Error('Nothing helps');
    },
  };
}
