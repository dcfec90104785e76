// The host's parts import React Native, which this file replaces.
import './hostEvents';
import { readFile } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';
import { APP_NAME } from '#/app/rootNames';
import { stockFormatOf } from '../company/configuration';
import { openDatabase } from '../database/openDatabase';
import { sqlParams } from '../database/sqlParams';
import { createHost } from '../host/createHost';
import { localDatabase } from '../host/localDatabase';
import { startBusinessServer } from '../server/businessServer';
import { connectHostEvents } from './hostEvents';
import type { Phone, PhoneSettings, SeenView } from './Phone';
import type { Fields } from './realm';
import { runApp } from './runApp';
import { screen } from './screen';

/** How often nothing may have changed before all counts as settled, and how long it waits in between. */
const LOOKS = 6;
const BETWEEN_LOOKS = 50;
const BETWEEN_KEYS = 30;
/**
 * In milliseconds, both for coming to rest and for finding a view by its name.
 */
const PATIENCE = 20_000;

/** The app on a phone with its host and a business server of its own. */
export async function startPhone({ bundle, company, locale = 'en' }: PhoneSettings): Promise<Phone> {
  const script = await readFile(bundle, 'utf8');
  const server = await startBusinessServer();
  const logIn = () => server.logIn(locale === 'zh' ? 'cn' : 'en');
  let baseQuery = logIn();
  server.countStock(stockFormatOf(company));
  const host = createHost({
    serverUrl: server.url,
    sessionId: baseQuery.session_id ?? '',
    company,
    locale,
    database: localDatabase(async () => {
      // The host works on a database opened from an export of the server's, not on the server's
      // own.
      const database = await openDatabase(server.database.export());
      return { exec: (sql, params) => database.exec(sql, sqlParams(params)) };
    }),
  });
  const app = await runApp(script, host.modules);
  // Host events need `emit`, which exists only once the script has been run.
  connectHostEvents(app.emit);

  let root: Fields = {};
  const views = () => app.views();
  async function settled({ timeout = PATIENCE, orElseGoOn = false } = {}): Promise<void> {
    const end = Date.now() + timeout;
    let before = '';
    // The first look has nothing to compare with and can't count as quiet, so coming to rest takes
    // at least seven pauses, 350 ms. One change sets the count back to 0.
    for (let quiet = 0; quiet < LOOKS; ) {
      if (Date.now() > end && orElseGoOn) return;
      if (Date.now() > end) throw new Error(`No rest in ${timeout} ms. ${app.errors.join('\n')}`);
      await pause(BETWEEN_LOOKS);
      const seen = JSON.stringify(views());
      // An empty list means that nothing has been drawn yet, which is no rest even if it lasts.
      const isQuiet = seen === before && seen !== '[]' && !app.isWorking();
      quiet = isQuiet ? quiet + 1 : 0;
      before = seen;
    }
  }

  async function find(name: string): Promise<SeenView> {
    // The time is checked after a look, so there is at least one look, and a view that is there
    // already is found without a pause.
    for (const end = Date.now() + PATIENCE; ; await pause(BETWEEN_LOOKS)) {
      const seen = views().filter(isOnScreen);
      // The whole string has to match: "Save" doesn't find "Save all". A placeholder counts while
      // its field is empty.
      const found = seen.filter(one => [shownText(one), one.label, one.testID].includes(name));
      // The same may lie beneath, or out of reach on another tab.
      const reached = found.filter(one => app.isReached(one.tag, ...middleOf(one)));
      // A view that shows the name goes before one that merely has it as label or test ID. Among
      // equals the last in the tree is taken.
      const view = reached.findLast(one => shownText(one) === name) ?? reached.at(-1);
      if (view) return view;
      if (Date.now() > end) {
        const texts = seen.map(shownText).filter(Boolean);
        const problem = found.length > 0 ? 'lies beneath something else' : 'is not on the screen';
        throw new Error(`"${name}" ${problem}; there is ${texts.join(' | ')}`);
      }
    }
  }

  async function tapAt(x: number, y: number): Promise<void> {
    await app.tap(x, y);
    await settled();
  }

  return {
    errors: app.errors,
    log: app.log,
    requests: app.requests,
    settled,
    views,
    tapAt,
    drawing: app.drawing,
    open(route, { params = {} } = {}) {
      // Kept so that `renewSession` can hand over the same properties again, with nothing but the
      // query changed.
      root = {
        baseUrl: server.apiUrl,
        baseQuery,
        initialRouteName: route,
        initialRouteParams: params,
        initialStatusBarHeight: screen.statusBar,
        navigationBarBottomInset: 0,
        appBridgeContext: { page: route },
      };
      app.open(APP_NAME, root);
    },
    renewSession() {
      baseQuery = logIn();
      root = { ...root, baseQuery };
      app.update(APP_NAME, root);
    },
    async tap(name) {
      await tapAt(...middleOf(await find(name)));
    },
    async type(text) {
      // Goes by whole characters, so an emoji made of two code units is typed as one. The pause
      // lets the app answer a letter before the next one comes.
      for (const letter of text) {
        app.type(letter);
        await pause(BETWEEN_KEYS);
      }
      await settled();
    },
    async back() {
      app.back();
      await settled();
    },
    // The app goes first, so that its timers and requests have ended when the server closes.
    async stop() {
      app.stop();
      await server.close();
    },
  };
}

const shownText = ({ text, placeholder = '' }: SeenView) => text || placeholder;

/** Where it is touched. */
const middleOf = ({ x, y, width, height }: SeenView): [x: number, y: number] => [
  x + width / 2,
  y + height / 2,
];

function isOnScreen(view: SeenView): boolean {
  const [x, y] = middleOf(view);
  // The middle decides, not the edges. The lowest row that counts is just above 760 - 48 = 712;
  // what lies behind the status bar counts as well.
  const isWithin = x >= 0 && x < screen.width && y >= 0 && y < screen.height - screen.navigationBar;
  return isWithin && view.width > 0 && view.height > 0;
}
