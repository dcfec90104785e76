/*
 * Shows what the page spends its time on while a long list is flung. It serves the app, opens the
 * route, scrolls to the end several times so that the list grows, and flings once unmeasured. A
 * second fling is then recorded: as a sampled profile of JavaScript functions when the sixth
 * argument is `profile`, otherwise as a browser trace summed by event name. Both recordings use
 * the same `fling`, which relies on the list left on `window`.
 */
import { serve } from '../standin/serve';
import { chromium } from '@playwright/test';
import { readFileSync } from 'node:fs';
async function main() {
  const [build, route, params, loads, rowName, mode = 'trace'] = process.argv.slice(2) as string[];
  const { http } = await serve({ port: 0, build, large: true });
  const b = await chromium.launch({ executablePath: '/usr/bin/chromium' });
  const page = await b.newPage({ viewport: { width: 360, height: 640 }, hasTouch: true });
  await page.addInitScript('globalThis.__name = marked => marked');
  await page.goto(`http://localhost:${(http.address() as any).port}/?route=${route}&params=${params}`);
  const first = page.getByRole('button', { name: new RegExp(rowName!) }).first();
  await first.waitFor({ timeout: 120000 });
  const h = await first.evaluate(async (el, n) => {
    let list: any = el.parentElement;
    while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
    (window as any).theList = list;
    for (let i = 0; i < n; i++) { list.scrollTop = list.scrollHeight; await new Promise(r => setTimeout(r, 60)); }
    list.scrollTop = 0;
    return list.scrollHeight;
  }, +loads!);
  await page.waitForTimeout(1500);
  const fling = () => page.evaluate(async () => {
    const list = (window as any).theList;
    // Each run starts from the top, so both flings cover the same rows. The half second of rest
    // lies inside the recording, too.
    list.scrollTop = 0;
    await new Promise(r => setTimeout(r, 500));
    let t = 0;
    for (let i = 0; i < 300; i++) {
      await new Promise(requestAnimationFrame);
      t += 16.7; if (t > 650) t = 0;
      list.scrollTop += 8 * Math.exp(-t / 325) * 16.7;
    }
  });
  // What only a first pass costs stays out of the recorded one.
  await fling();
  if (mode === 'profile') {
    const cdp = await page.context().newCDPSession(page);
    // The interval is in microseconds, five samples to a millisecond, and has to be set before the
    // profiler starts.
    await cdp.send('Profiler.enable'); await cdp.send('Profiler.setSamplingInterval', { interval: 200 });
    await cdp.send('Profiler.start'); await fling();
    const { profile } = await cdp.send('Profiler.stop') as any;
    const self = new Map<string, number>(); const byId = new Map(profile.nodes.map((n: any) => [n.id, n]));
    // Each sample names the function on top of the stack, and its time goes to that function
    // alone, not to its callers. Line and column keep functions of the same name apart.
    profile.samples.forEach((id: number, i: number) => { const n: any = byId.get(id); const f = n.callFrame; const k = `${f.functionName}@${f.lineNumber}:${f.columnNumber}`; self.set(k, (self.get(k) ?? 0) + profile.timeDeltas[i]); });
    console.log([...self].sort((a, z) => z[1] - a[1]).slice(0, 45).map(([k, v]) => `${(v / 1000).toFixed(0)} ms ${k}`).join('\n'));
  } else {
    await b.startTracing(page, { categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline', 'v8', 'toplevel'] });
    await fling();
    const { traceEvents } = JSON.parse((await b.stopTracing()).toString());
    const main = traceEvents.filter((e: any) => e.name === 'thread_name' && e.args.name === 'CrRendererMain');
    const counts = new Map<number, number>();
    for (const e of traceEvents) if (e.name === 'FunctionCall') counts.set(e.tid, (counts.get(e.tid) ?? 0) + 1);
    // The thread with the most `FunctionCall` events is taken for the page's own.
    const tid = [...counts].sort((a, z) => z[1] - a[1])[0]?.[0];
    const sum = new Map<string, [number, number]>();
    // Only complete events (`X`) carry a duration. `tdur` is CPU time in microseconds, and counts
    // as 0 where it is absent. An event's time includes the events nested in it, so the sums
    // overlap and don't add up to a whole.
    for (const e of traceEvents) if (e.ph === 'X' && e.tid === tid) { const s = sum.get(e.name) ?? [0, 0]; s[0] += (e.tdur ?? 0) / 1000; s[1]++; sum.set(e.name, s); }
    console.log(route, params, [...sum].sort((a, z) => z[1][0] - a[1][0]).slice(0, 22).map(([k, [v, c]]) => `${(v / 300).toFixed(2)} ms/frame ${k} x${c}`).join('\n'));
  }
  await b.close(); process.exit(0);
}
main();
