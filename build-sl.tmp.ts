/*
 * Prints how smoothly lists move in the browser build with the processor slowed down sixfold: the
 * swipe list first, then the selected products, with the time to open them and to regroup them. It
 * builds the app first unless the argument is `nobuild`, which takes what the folder already
 * holds. The second half starts on a freshly loaded page, and from there each step relies on the
 * chips chosen before it.
 */
import { chromium } from '@playwright/test';
import { buildForBrowser } from './scripts/buildApp';
import { serve } from './standin/serve';
import { fling } from './bench/fling';
import { framesWhile } from './bench/framesWhile';
import { untilDrawn } from './bench/untilDrawn';
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';
(async () => {
  if (process.argv[2] !== 'nobuild') await buildForBrowser('build/bench/sl');
  const { http } = await serve({ port: 0, build: 'build/bench/sl' });
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  const context = await browser.newContext({ viewport: { width: 360, height: 640 }, hasTouch: true });
  await context.addInitScript('globalThis.__name = marked => marked');
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  const choose = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.goto(`http://localhost:${(http.address() as any).port}/?route=UiKit`);
  await page.getByText('Swipe list', { exact: true }).click();
  await page.waitForTimeout(1000);
  console.log('swipe list rows', await framesWhile(page, () => fling(page, page.getByText('Row 3', { exact: true }).first(), 20_000)));
  await page.goto(`http://localhost:${(http.address() as any).port}/?route=UiKit`);
  await page.getByText('Selected products', { exact: true }).click();
  for (const name of ['QUANTITY_COLOR_SIZE', 'long', 'edit', 'empty']) await choose(name);
  await page.waitForTimeout(1500);
  // Begun before the click and awaited after it, so that the watching is already under way when
  // the click comes.
  const opening = untilDrawn(page, 'click', 'Nero');
  // Chosen a second time, "empty" is turned off again, and the products are drawn from nothing.
  await choose('empty');
  console.log('opened', await opening);
  await page.waitForTimeout(1500);
  for (let turn = 0; turn < 15; turn += 1) { await page.getByLabel('order-selected-product-sku-line-0', { exact: true }).click(); await page.waitForTimeout(100); }
  // These are the timings the page itself recorded under this name while the line was tapped, in
  // milliseconds with one decimal.
  console.log('regroup', await page.evaluate(() => performance.getEntriesByName('regroup').map(({ duration }) => +duration.toFixed(1))));
  // Turned off again, as the cases below are measured outside of editing.
  await choose('edit');
  for (const [what, ...chips] of [['sales'], ['sales fast', 'fast'], ['stock-in fast', 'stock-in-order'], ['stock-in', 'fast']]) {
    for (const c of chips) await choose(c);
    await page.waitForTimeout(1500);
    console.log(what, await framesWhile(page, () => fling(page, page.getByText('Nero', { exact: true }).first(), 40_000)));
  }
  await browser.close(); process.exit(0);
})().catch(e => { console.error(e); process.exit(1); });
