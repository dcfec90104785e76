/*
 * Measures how much CPU time a frame of scrolling takes in the browser build, for the customer
 * list and for the selected products. `measure` reads Chromium's counters before and after a fixed
 * distance and divides the difference by the number of steps. Chips chosen for one case stay
 * chosen for the next, so the cases depend on their order. The first argument names the build's
 * folder; `only` as the second skips the customers.
 */
import { chromium } from '@playwright/test';
import { serve } from './standin/serve';
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';
(async () => {
  const { http } = await serve({ port: 0, build: process.argv[2] ?? 'build/bench/sl', large: true });
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  const context = await browser.newContext({ viewport: { width: 360, height: 640 }, hasTouch: true });
  await context.addInitScript('globalThis.__name = marked => marked');
  const page = await context.newPage();
  const cdp = await context.newCDPSession(page);
  // Thread time leaves out the time in which other processes hold the processor.
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
  const metrics = async () => Object.fromEntries((await cdp.send('Performance.getMetrics')).metrics.map(m => [m.name, m.value]));
  const measure = async (what: string, text: string, distance: number) => {
    const a = await metrics();
    // fixed steps, one per frame: the same work however busy the machine is
    await page.evaluate(async ([text, distance]) => {
      const found = document.evaluate(`//*[text()="${text}"]`, document.body).iterateNext() as Element;
      // Climbs from the text to the nearest ancestor that scrolls by itself.
      let list = found.parentElement; while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
      for (let y = 0; y < distance; y += 60) { list!.scrollTop += 60; await new Promise(requestAnimationFrame); }
    }, [text, distance] as const);
    const b = await metrics();
    const frames = distance / 60;
    // The counters are in seconds: 0.5 s more over 12,000 px, which is 200 frames, gives 2.5 ms.
    const ms = (n: string) => +(((b[n] ?? 0) - (a[n] ?? 0)) * 1000 / frames).toFixed(2);
    console.log(what.padEnd(20), 'ms cpu per frame: task', ms('TaskDuration'), 'script', ms('ScriptDuration'), 'layout', ms('LayoutDuration'), 'style', ms('RecalcStyleDuration'));
  };
  const url = `http://localhost:${(http.address() as any).port}`;
  const choose = (name: string) => page.getByRole('button', { name, exact: true }).click();
  if (process.argv[3] !== 'only') {
    await page.goto(`${url}/?route=ClientList`);
    await page.getByText('Abbigliamento Conti', { exact: true }).first().waitFor(); await page.waitForTimeout(1500);
    // The second run goes on where the first one stopped, so the text to start from is read anew.
    // A failed run is printed and doesn't end the rest.
    for (let i = 0; i < 2; i++) await measure('customers', (await page.getByText(/Abbigl|Moda|Bout/).first().textContent())!, 12_000).catch(e => console.log(String(e).slice(0, 100)));
  }
  await page.goto(`${url}/?route=UiKit`);
  await page.getByText('Selected products', { exact: true }).click();
  for (const name of ['QUANTITY_COLOR_SIZE', 'long']) await choose(name);
  // "fast" is chosen for the second case and again for the fourth, which turns it off.
  for (const [what, ...chips] of [['sales'], ['sales fast', 'fast'], ['stock-in fast', 'stock-in-order'], ['stock-in', 'fast'], ['edit', 'sales-order', 'edit']]) {
    for (const c of chips) await choose(c);
    await page.waitForTimeout(1500);
    await measure(what!, 'Nero', 12_000);
  }
  // The server is still listening and would keep the process alive.
  await browser.close(); process.exit(0);
})().catch(e => { console.error(e); process.exit(1); });
