/*
 * Serves the app locally, drives a phone-sized Chromium page through the UiKit route's selection
 * controls, and saves a screenshot of the result.
 */
import { chromium } from '@playwright/test';
import { findChromium } from './scripts/findChromium';
import { serve } from './standin/serve';
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'x';
(async () => {
  const { http } = await serve({ port: 0 });
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage({ viewport: { width: 360, height: 1100 }, hasTouch: true });
  // Port 0 lets the system pick a free port, so the real one is read back here.
  await page.goto('http://localhost:' + (http.address() as any).port + '/?route=UiKit&lang=en', { timeout: 150000 });
  await page.getByText('Selected products', { exact: true }).click();
  for (const name of ['CARTON', 'warehouses', 'edit', 'return-order']) await page.getByRole('button', { name, exact: true }).click();
  await page.waitForTimeout(800);
  // 680 + 420 = 1100, so the clip ends exactly at the viewport's bottom edge.
  await page.screenshot({ path: '/tmp/shots/carton-sel.png', clip: { x: 0, y: 680, width: 360, height: 420 } });
  // Exits explicitly because the open server and browser would keep the process alive.
  process.exit(0);
})().catch(error => { console.error(String(error).slice(0, 300)); process.exit(1); });
