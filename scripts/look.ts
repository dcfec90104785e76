import { mkdirSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from '@playwright/test';
import { serve } from '../standin/serve';
import { findChromium } from './findChromium';

const SETTLED = 700;

process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'standin';

/**
 * `npm run look -- ClientList` takes a picture of that route, and `… Filter "In use" back` one after each of these
 * taps. A record in JSON is the route's parameters, `Name=Conti` types into a field, `--zh` is the language.
 */
async function main(words: string[]): Promise<void> {
  const build = words.find(word => word.startsWith('--build='))?.slice('--build='.length);
  const lang = words.includes('--zh') ? 'zh' : 'en';
  const params = words.find(word => word.startsWith('{')) ?? '{}';
  const [route = 'ClientList', ...steps] = words.filter(word => !/^(--|\{)/.test(word));

  const { http } = await serve({ port: 0, build });
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage({ viewport: { width: 360, height: 640 }, hasTouch: true });
  page.on('pageerror', error => console.error(error.stack));
  page.on('console', message => {
    if (message.type() === 'error') console.error(message.text());
  });

  const folder = `build/look/${process.pid}`;
  mkdirSync(folder, { recursive: true });
  const takePicture = async (name: string) => {
    await page.waitForTimeout(SETTLED);
    const file = `${folder}/${name.replace(/[^\p{L}\p{N}]+/gu, '-')}.png`;
    await page.screenshot({ path: file });
    console.log(file);
  };
  const query = new URLSearchParams({ route, lang, params });
  await page.goto(`http://localhost:${(http.address() as AddressInfo).port}/?${query}`, {
    waitUntil: 'networkidle',
  });
  await takePicture(`0 ${route}`);
  for (const [at, step] of steps.entries()) {
    await take(page, step);
    await takePicture(`${at + 1} ${step}`);
  }
}

async function take(page: Page, step: string): Promise<void> {
  const [, name = step, text] = /^([^=]+)=(.*)$/.exec(step) ?? [];
  if (step === 'back') return page.keyboard.press('Escape');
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

main(process.argv.slice(2)).then(
  () => process.exit(),
  error => {
    console.error(error instanceof Error ? error.message : error);
    process.exit(1);
  },
);
