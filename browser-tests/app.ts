import path from 'node:path';
import { test as base, expect, type Locator, type Page } from '@playwright/test';
import { QUICK } from '#/ui/quickTaps';
import type { AlbumPhoto } from '#standin/host/album';
import { serve } from '#standin/serve';

type Server = Awaited<ReturnType<typeof serve>>['business'];

interface StartOptions {
  route: string;
  params?: Record<string, unknown>;
  lang?: 'en' | 'zh';
  /** What the company has otherwise than the sample company, such as {sale: {storage_format: "2"}}. */
  company?: Record<string, unknown>;
  /** The phone is a terminal with an RFID reader. */
  hasReader?: boolean;
  /** What reads codes; the camera alone when absent. */
  scanner?: 'infrared' | 'both' | 'none';
}

/** What a test may ask of the phone around the app. */
export interface Phone {
  start(options: StartOptions): Promise<void>;
  /** The hardware back button. */
  back(): Promise<void>;
  /** Taps a field and types with real keys over what it holds; `fill` would also reach a field that no user can. */
  type(field: Locator, text: string): Promise<void>;
  /** Holds a code before the camera until another one is held, or none; a "code-128" unless named otherwise. */
  holdCode(text?: string, format?: string): Promise<void>;
  /** Reads a code with the terminal's infrared scanner; false while the app doesn't listen. */
  readInfrared(text: string): Promise<boolean>;
  /** What the user picks in the album from now on; a `size` is in bytes. */
  layInAlbum(photo: AlbumPhoto): Promise<void>;
  /** Holds tags before the reader; false for those that the app doesn't hear of. */
  readTags(...epcs: string[]): Promise<boolean[]>;
  /** What the host was asked, in its order: "module.method". */
  calls(method: string): Promise<unknown[][]>;
  notify(name: string, payload: Record<string, unknown>): Promise<void>;
  /** A finger that goes down, moves and lifts; `hold` lets it rest before it lifts. */
  drag(from: Point, to: Point, options?: { hold?: boolean }): Promise<void>;
  /** Two fingers, one above the other, and how far apart they are before and after. */
  pinch(middle: Point, from: number, to: number): Promise<void>;
  /** Drags a row to the left, off its buttons, until they stand still. */
  swipe(row: Locator): Promise<void>;
  /** Picks a picture of an order up by a long press, and puts it down so far to the right. */
  carry(picture: Locator, distance: number): Promise<void>;
}

type Point = readonly [x: number, y: number];

interface Fixtures {
  served: Served;
  address: string;
  server: Server;
  phone: Phone;
  failures: undefined;
}

export const test = base.extend<Fixtures>({
  /** A company of its own for each test: what others sold or took back would decide what is in stock. */
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names from it
  served: async ({}, use) => {
    const { http, business } = await serve({
      port: 0,
      build: path.join(__dirname, '..', process.env.WEB_BUILD ?? 'build/web'),
    });
    // On a used connection the browser repeats by itself what got no answer, and a test could lose none.
    http.maxRequestsPerSocket = 1;
    const { port } = http.address() as { port: number };
    await use({ address: `http://localhost:${port}`, business });
    http.closeAllConnections();
    http.close();
  },
  address: async ({ served }, use) => use(served.address),
  server: async ({ served }, use) => use(served.business),

  /** No test passes while the app fails unseen. */
  failures: [
    async ({ page }, use) => {
      const errors: string[] = [];
      page.on('pageerror', error => errors.push(error.stack ?? String(error)));
      await use(undefined);
      if (errors.length > 0) throw new Error(`The page failed:\n${errors.join('\n')}`);
    },
    { auto: true },
  ],

  phone: async ({ page, address }, use) => use(phoneOf(page, address)),
});

export { expect };

/** A small phone's height without its keyboard. */
export const KEYBOARD_TOP = 640 - 260;

/** Where an element stands once it has come to rest. */
export async function placeOf(element: Locator) {
  await element.evaluate(async node => {
    let last = '';
    for (let still = 0; still < 8; ) {
      await new Promise(requestAnimationFrame);
      const now = JSON.stringify(node.getBoundingClientRect());
      still = now === last ? still + 1 : 0;
      last = now;
    }
  });
  const place = await element.boundingBox();
  if (!place) throw new Error(`${element} is not in sight`);
  return place;
}

/** Out of sight it lies below everything. */
export async function bottomOf(element: Locator): Promise<number> {
  const box = await element.boundingBox();
  return box ? box.y + box.height : Infinity;
}

/** People look before they tap once more at the same place: a quicker tap there counts as a bounce of the first. */
export const lookAgain = (page: Page) => page.waitForTimeout(QUICK + 50);

/** Types with real keys into the field that has the focus, once one has it. */
export async function write(page: Page, text: string): Promise<void> {
  await page.waitForFunction(() => document.activeElement?.matches('input, textarea'));
  await page.keyboard.type(text, { delay: 5 });
}

interface Served {
  address: string;
  business: Server;
}

interface StandIn {
  calls: { module: string; method: string; args: unknown[] }[];
  emit(name: string, payload: unknown): void;
  holdCode(text?: string, format?: string): void;
  rfid: { read(...epcs: string[]): boolean[] };
  infrared: { read(text: string): boolean };
  album: { lay(photo: AlbumPhoto): void };
}

function phoneOf(page: Page, address: string): Phone {
  const phone: Phone = {
    async start({ route, params = {}, lang = 'en', company = {}, hasReader, scanner }) {
      const query = new URLSearchParams({
        route,
        lang,
        params: JSON.stringify(params),
        company: JSON.stringify(company),
        ...(hasReader && { rfid: 'xinda' }),
        ...(scanner && { scanner }),
      });
      await page.goto(`${address}/?${query}`);
      await page.waitForFunction(() => 'standin' in window);
    },
    back: () => page.keyboard.press('Escape'),
    async type(field, text) {
      const [touched, before] = await Promise.all([
        field.elementHandle(),
        page.evaluateHandle(() => document.activeElement),
      ]);
      await field.click();
      // Some fields are there, or have the focus, only a moment after the touch; until then another one keeps it.
      await page.waitForFunction(
        ([own, former]) => {
          const focused = document.activeElement;
          return focused?.matches('input, textarea') && (focused !== former || own?.contains(focused));
        },
        [touched, before] as const,
      );
      await page.keyboard.press('Control+A');
      await page.keyboard.type(text, { delay: 5 });
    },
    holdCode: (text, format) =>
      page.evaluate(code => (window as unknown as { standin: StandIn }).standin.holdCode(...code), [
        text,
        format,
      ] as [string?, string?]),
    readInfrared: text =>
      page.evaluate(code => (window as unknown as { standin: StandIn }).standin.infrared.read(code), text),
    layInAlbum: photo =>
      page.evaluate(laid => (window as unknown as { standin: StandIn }).standin.album.lay(laid), photo),
    readTags: (...epcs) =>
      page.evaluate(tags => (window as unknown as { standin: StandIn }).standin.rfid.read(...tags), epcs),
    calls: method =>
      page.evaluate(name => {
        const { standin } = window as unknown as { standin: StandIn };
        return standin.calls.filter(call => `${call.module}.${call.method}` === name).map(call => call.args);
      }, method),
    notify: (name, payload) =>
      page.evaluate(
        ([event, content]) => {
          (window as unknown as { standin: StandIn }).standin.emit(event, content);
        },
        [name, payload] as const,
      ),
    drag: (from, to, { hold = true } = {}) => moveFingers(page, [from], [to], hold),
    pinch: ([x, y], from, to) => {
      const fingers = (distance: number): Point[] => [
        [x, y - distance / 2],
        [x, y + distance / 2],
      ];
      return moveFingers(page, fingers(from), fingers(to), false);
    },
    async swipe(row) {
      const { y, height } = await placeOf(row);
      const middle = y + height / 2;
      await phone.drag([320, middle], [120, middle]);
      await placeOf(row);
    },
    async carry(picture, distance) {
      // Pictures stand at a form's end, and what arrives above them may push them out of sight.
      await page.mouse.move(180, 400);
      await page.mouse.wheel(0, 1000);
      await expect(picture).toBeInViewport({ ratio: 1 });
      const { x, y } = await placeOf(picture);
      await page.mouse.move(x + 30, y + 30);
      await page.mouse.down();
      await page.waitForTimeout(800);
      await page.mouse.move(x + 30 + distance, y + 30, { steps: 8 });
      await page.mouse.up();
    },
  };
  return phone;
}

async function moveFingers(page: Page, from: Point[], to: Point[], hold: boolean): Promise<void> {
  const steps = 12;
  const touch = await page.context().newCDPSession(page);
  // As a finger that sees what it moves: a busy browser skips moves that come faster than it draws.
  const drawn = () => page.evaluate(() => new Promise(requestAnimationFrame));
  const at = (step: number) =>
    from.map(([fromX, fromY], finger) => {
      const [toX, toY] = to[finger] ?? [fromX, fromY];
      return {
        x: fromX + ((toX - fromX) * step) / steps,
        y: fromY + ((toY - fromY) * step) / steps,
        id: finger,
      };
    });
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
  for (let step = 1; step <= steps; step += 1) {
    await drawn();
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(step) });
  }
  if (hold) {
    await page.waitForTimeout(150);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(steps) });
  }
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await touch.detach();
}
