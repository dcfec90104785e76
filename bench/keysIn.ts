import type { Page } from '@playwright/test';
import { median } from './Row';

const KEYS = 20;
const PAUSE = 600;

/** Milliseconds from a key until the frame that shows it. */
export async function keysIn(page: Page, label: string): Promise<number> {
  await page.getByRole('textbox', { name: label }).tap();
  await page.waitForTimeout(2000);
  await page.evaluate(() => {
    const taken: number[] = [];
    Object.assign(window, { taken });
    const drawn = (since: number) => setTimeout(() => taken.push(performance.now() - since));
    addEventListener('input', ({ timeStamp }) => requestAnimationFrame(() => drawn(timeStamp)), {
      capture: true,
    });
  });
  for (let key = 0; key < KEYS; key += 1) {
    await page.keyboard.press(key % 2 ? 'Backspace' : '5');
    await page.waitForTimeout(PAUSE);
  }
  const taken = await page.evaluate(() => (window as unknown as { taken: number[] }).taken);
  if (taken.length < KEYS) throw new Error(`Only ${taken.length} keys arrived`);
  return median(taken);
}
