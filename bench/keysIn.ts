import type { Page } from '@playwright/test';
import { median } from './Row';

const KEYS = 12;
const PAUSE = 600;
/** The browser tells of no faster keys. */
const LEAST = 16;

/**
 * Milliseconds from a key until the frame that shows it, as the browser itself measures them, in steps of 8. `before` is
 * typed first, where an emptied field would get a text of its own.
 */
export async function keysIn(page: Page, label: string, before = ''): Promise<number> {
  await page.getByRole('textbox', { name: label }).tap();
  await page.waitForTimeout(2000);
  await page.keyboard.type(before);
  await page.evaluate(least => {
    const keys = { arrived: 0, taken: [] as number[] };
    Object.assign(window, { keys });
    addEventListener('input', () => (keys.arrived += 1), { capture: true });
    new PerformanceObserver(list => {
      for (const { name, duration } of list.getEntries()) if (name === 'input') keys.taken.push(duration);
    }).observe({ type: 'event', durationThreshold: least } as PerformanceObserverInit);
  }, LEAST);
  for (let key = 0; key < KEYS; key += 1) {
    await page.keyboard.press(key % 2 ? 'Backspace' : '5');
    await page.waitForTimeout(PAUSE);
  }
  const { arrived, taken } = await page.evaluate(
    () => (window as unknown as { keys: { arrived: number; taken: number[] } }).keys,
  );
  if (arrived < KEYS) throw new Error(`Only ${arrived} keys arrived`);
  const fast = new Array<number>(Math.max(0, KEYS - taken.length)).fill(LEAST);
  return median([...fast, ...taken]);
}
