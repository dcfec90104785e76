// CPU time of the page's thread while a list is scrolled: the machine's load doesn't move it.
import { serve } from '../standin/serve';
import { chromium } from '@playwright/test';
async function main() {
  const [build, route, params, loads, rowName] = process.argv.slice(2);
  const { http } = await serve({ port: 0, build, large: true });
  const b = await chromium.launch({ executablePath: '/usr/bin/chromium' });
  const page = await b.newPage({ viewport: { width: 360, height: 640 }, hasTouch: true });
  // Functions given to `evaluate` reach the page as source text. Where that text calls `__name`,
  // the page needs one of its own, which hands its argument back.
  await page.addInitScript('globalThis.__name = marked => marked');
  const cdp = await page.context().newCDPSession(page);
  // With `threadTicks` the durations below count the thread's CPU time, not the time on the clock.
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
  await page.goto(`http://localhost:${(http.address() as any).port}/?route=${route}&params=${params}`);
  const first = page.getByRole('button', { name: new RegExp(rowName) }).first();
  await first.waitFor({ timeout: 120000 });
  const h = await first.evaluate(async (el, n) => {
    let list: any = el.parentElement;
    // Climbs from the row to the nearest ancestor that scrolls. It is kept on `window` because the
    // later `evaluate` calls share no variables with this one.
    while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
    (window as any).theList = list;
    for (let i = 0; i < n; i++) { list.scrollTop = list.scrollHeight; await new Promise(r => setTimeout(r, 60)); }
    list.scrollTop = 0;
    return list.scrollHeight;
  }, +loads);
  await page.waitForTimeout(1500);
  // The durations grow from the moment of enabling, so one reading says little: `per` takes the
  // difference of two.
  const metrics = async () => Object.fromEntries((await cdp.send('Performance.getMetrics')).metrics.map(m => [m.name, m.value]));
  const results: string[] = [];
  for (let r = 0; r < 3; r++) {
    await page.evaluate(() => { (window as any).theList.scrollTop = 0; });
    await page.waitForTimeout(800);
    const a = await metrics();
    const frames = 300;
    await page.evaluate(async n => {
      // The same steps as a fling, one for each frame whatever the machine does.
      const list = (window as any).theList;
      let t = 0;
      for (let i = 0; i < n; i++) {
        await new Promise(requestAnimationFrame);
        // Speed decays from 8 px per ms: the first frame moves about 127 px, the 38th about 19.
        // The 39th passes 650 ms, so `t` returns to 0 and a new fling begins at 134 px.
        t += 16.7; if (t > 650) t = 0;
        list.scrollTop += 8 * Math.exp(-t / 325) * 16.7;
      }
    }, frames);
    const z = await metrics();
    // Seconds become milliseconds for one frame: 0.9 s more over 300 frames gives 3.00.
    const per = (k: string) => ((z[k] - a[k]) * 1000 / frames).toFixed(2);
    results.push(`task ${per('TaskDuration')} script ${per('ScriptDuration')} layout ${per('LayoutDuration')} style ${per('RecalcStyleDuration')}`);
  }
  console.log(route, params, 'height', h, 'nodes', (await metrics()).Nodes, '\n ms CPU per frame:', results.join('\n   '));
  await b.close(); process.exit(0);
}
main();
