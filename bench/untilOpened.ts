import type { Page } from '@playwright/test';
import { untilDrawn } from './untilDrawn';

interface StandIn {
  standin: { startRoot(route: string): void; sql(statement: string): Promise<unknown> };
}

/**
 * Milliseconds from the host's opening a screen until it shows this text. The host starts the app ahead of time: what a
 * user opens finds it running, and the database open.
 */
export async function untilOpened(page: Page, address: string, route: string, text: string): Promise<number> {
  await page.goto(`${address}/?route=RNPreloadScreen`);
  await page.waitForFunction(() => 'standin' in window);
  await page.evaluate(() => (window as unknown as StandIn).standin.sql('SELECT 1'));
  await page.waitForTimeout(3000);
  const opening = untilDrawn(page, 'open', text);
  await page.evaluate(name => {
    dispatchEvent(new Event('open'));
    (window as unknown as StandIn).standin.startRoot(name);
  }, route);
  return opening;
}
