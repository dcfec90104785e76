import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from '@playwright/test';
import { serve } from '../standin/serve';
import { buildForPhone, PHONE_SCRIPT } from './buildApp';
import { findChromium } from './findChromium';

const SETTLED = 700;

process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'standin';

interface Start {
  route: string;
  params: string;
  lang: 'en' | 'zh';
  /** The folder of a finished build. */
  build?: string;
}

/** Shows what such a step brings. */
type Take = (step: string) => Promise<void>;

/**
 * `npm run look -- ClientList` takes a picture of that route, and `… Filter "In use" back` one after each of these
 * taps. A record in JSON is the route's parameters, `Name=Conti` types into a field, `--zh` is the language, and
 * `--phone` draws the page as a phone lays it out.
 */
async function main(words: string[]): Promise<void> {
  const build = words.find(word => word.startsWith('--build='))?.slice('--build='.length);
  const lang = words.includes('--zh') ? 'zh' : 'en';
  const params = words.find(word => word.startsWith('{')) ?? '{}';
  const [route = 'ClientList', ...steps] = words.filter(word => !/^(--|\{)/.test(word));
  const show = words.includes('--phone') ? showOnPhone : showInBrowser;

  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage({ viewport: { width: 360, height: 640 }, hasTouch: true });
  const folder = `build/look/${process.pid}`;
  mkdirSync(folder, { recursive: true });
  const takePicture = async (name: string) => {
    const file = `${folder}/${name.replace(/[^\p{L}\p{N}]+/gu, '-')}.png`;
    await page.screenshot({ path: file });
    console.log(file);
  };
  const take = await show(page, { route, params, lang, build });
  await takePicture(`0 ${route}`);
  for (const [at, step] of steps.entries()) {
    await take(step);
    await takePicture(`${at + 1} ${step}`);
  }
}

async function showInBrowser(page: Page, { route, params, lang, build }: Start): Promise<Take> {
  page.on('pageerror', error => console.error(error.stack));
  page.on('console', message => {
    if (message.type() === 'error') console.error(message.text());
  });
  const { http } = await serve({ port: 0, build });
  const query = new URLSearchParams({ route, lang, params });
  await page.goto(`http://localhost:${(http.address() as AddressInfo).port}/?${query}`, {
    waitUntil: 'networkidle',
  });
  await page.waitForTimeout(SETTLED);
  return async step => {
    const { name, text } = partsOf(step);
    if (step === 'back') await page.keyboard.press('Escape');
    else {
      await page
        .getByRole('button', { name, exact: true })
        .or(page.getByLabel(name, { exact: true }))
        .or(page.getByPlaceholder(name, { exact: true }))
        .or(page.getByText(name, { exact: true }))
        .filter({ visible: true })
        .first()
        .tap({ timeout: 5000 });
      if (text !== undefined) await page.keyboard.type(text);
    }
    await page.waitForTimeout(SETTLED);
  };
}

async function showOnPhone(page: Page, { route, params, lang, build }: Start): Promise<Take> {
  const folder = build ?? (await phoneBuild());
  const { startPhone } = await import('../standin/phone/startPhone');
  const { drawPhone } = await import('../standin/phone/drawPhone');
  const phone = await startPhone({ bundle: `${folder}/${PHONE_SCRIPT}`, locale: lang });
  let told = 0;
  const draw = async () => {
    // The scanner never rests.
    await phone.settled({ timeout: 5000, orElseGoOn: true });
    for (const error of phone.errors.slice(told)) console.error(error);
    told = phone.errors.length;
    await drawPhone(page, phone.drawing(), folder);
  };
  phone.open(route, { params: JSON.parse(params) });
  await draw();
  return async step => {
    const { name, text } = partsOf(step);
    if (step === 'back') await phone.back();
    else await phone.tap(name);
    if (text !== undefined) await phone.type(text);
    await draw();
  };
}

/** The one that the tests left, or one of its own; a new one where the app has changed since. */
async function phoneBuild(): Promise<string> {
  const changed = Math.max(
    ...readdirSync('src', { recursive: true, encoding: 'utf8' }).map(file => statSync(`src/${file}`).mtimeMs),
  );
  const isFresh = (folder: string) => {
    const script = `${folder}/${PHONE_SCRIPT}`;
    return existsSync(script) && statSync(script).mtimeMs >= changed;
  };
  const folder = 'build/phone';
  const fresh = ['build/android', folder].find(isFresh);
  if (fresh) return fresh;
  console.log('Building the app for Android …');
  // A hook that isn't finished is no reason to see nothing. Of what an area's tests have compiled, all can be used.
  Object.assign(process.env, { REACT_COMPILER_LENIENT: '1', APP_STORAGE_ENCRYPTION_KEY: 'testing' });
  // Others may look at the former one meanwhile.
  const next = `${folder}-${process.pid}`;
  await buildForPhone(next);
  rmSync(folder, { recursive: true, force: true });
  renameSync(next, folder);
  return folder;
}

function partsOf(step: string): { name: string; text?: string } {
  const [, name = step, text] = /^([^=]+)=(.*)$/.exec(step) ?? [];
  return { name, text };
}

main(process.argv.slice(2)).then(
  () => process.exit(),
  error => {
    console.error(error instanceof Error ? error.message : error);
    process.exit(1);
  },
);
