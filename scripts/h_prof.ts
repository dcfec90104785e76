/*
 * Measures how long the web build takes to show its client list on a slowed processor, and records
 * a CPU profile of it. With the argument `build` it first makes the build that it then serves.
 * Each round has a new browser context, so nothing cached carries over.
 */
import { writeFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { serve } from '../standin/serve';
process.env.APP_STORAGE_ENCRYPTION_KEY = 'testing';
(async () => {
  if (process.argv[2] === 'build') { const { buildForBrowser } = await import('./h_build'); await buildForBrowser('/tmp/h_prof/app'); }
  const s = await serve({ port: 0, build: '/tmp/h_prof/app' });
  const b = await chromium.launch({ executablePath: '/usr/bin/chromium' });
  for (let i = 0; i < 2; i++) {
    const c = await b.newContext({ viewport: { width: 360, height: 640 }, hasTouch: true });
    const p = await c.newPage(); const d = await c.newCDPSession(p);
    await d.send('Emulation.setCPUThrottlingRate', { rate: 6 });
    // The interval is in microseconds: 500 takes a sample every half millisecond.
    await d.send('Profiler.enable'); await d.send('Profiler.setSamplingInterval', { interval: 500 });
    await d.send('Profiler.start');
    await p.goto(`http://localhost:${(s.http.address() as any).port}/?route=ClientList`);
    // The predicate gives the page's own clock once the text is there, so `at` is milliseconds
    // since navigation began.
    const at = await (await p.waitForFunction(() => document.getElementById('root')?.textContent?.includes('Customers') && performance.now(), null, { polling: 'raf' })).jsonValue();
    const { profile } = await d.send('Profiler.stop');
    // Each round writes the same path, so the second round's profile remains.
    writeFileSync('/tmp/h_prof/p.cpuprofile', JSON.stringify(profile));
    console.log(at, JSON.stringify(await p.evaluate(() => [...performance.getEntriesByType('resource'), ...performance.getEntriesByType('paint')].map((e: any) => [e.name.slice(-40), Math.round(e.startTime), Math.round(e.responseEnd ?? 0)]))));
    await c.close();
  }
  process.exit(0);
})();
