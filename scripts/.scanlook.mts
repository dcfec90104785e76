/*
 * Takes pictures of the scanner in two languages and screen sizes, to be looked at by eye. `run`
 * opens a page of its own for each case, hands its steps the means to hold up a code and to take a
 * picture, and closes the page. Both cases share one server, where the stock of '67' is set to 0
 * before the first.
 */
import { chromium } from '/work/main/node_modules/@playwright/test/index.mjs';
import { createRequire } from 'node:module';
const require = createRequire('/work/main/scripts/x.js');
const { serve } = require('/work/main/standin/serve.ts');
const { setStock } = require('/work/main/standin/server/cartActions.ts');
const { http, business } = await serve({ port: 0, build: 'build/areas/scanner-look' });
setStock(business, '67', 0);
const port = http.address().port;
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium' });
async function run(lang, width, height, route, steps) {
  const page = await browser.newPage({ viewport: { width, height }, hasTouch: true });
  page.on('pageerror', e => console.log('ERR', e.stack?.slice(0,600)));
  // The code is passed as an argument because the function runs in the page, where `t` doesn't
  // exist.
  const hold = (t) => page.evaluate(x => window.standin.holdCode(x), t);
  const shot = n => page.screenshot({ path: `/tmp/s3-${lang}-${n}.png` });
  // A failed step is printed and pictured, and the next case still has its turn.
  try {
  await page.goto(`http://localhost:${port}/?route=${route}&lang=${lang}&params={}`, { waitUntil: 'networkidle' });
  await steps(page, hold, shot);
  } catch (e) { console.log(lang, String(e).slice(0,500)); await shot('fail'); }
  await page.close();
}
await run('zh', 412, 800, 'PreOrder', async (page, hold, shot) => {
  await page.getByLabel('扫码', { exact: true }).tap();
  await page.waitForTimeout(3500);
  await hold('C26067'); await page.waitForTimeout(700); await shot('soldout'); await hold();
});
await run('en', 360, 640, 'SalesOrder', async (page, hold, shot) => {
  await page.getByLabel('Scan', { exact: true }).tap();
  await page.waitForTimeout(800);
  // A fixed point, which fits only this case's screen of 360 by 640.
  await page.touchscreen.tap(250, 324); await page.waitForTimeout(1000); await shot('sales2');
  console.log(await page.evaluate(() => document.activeElement?.outerHTML.slice(0,300)));
});
await browser.close(); process.exit(0);
