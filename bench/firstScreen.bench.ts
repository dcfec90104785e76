import type { Page } from '@playwright/test';
import { type Bench, median, type Row } from './Row';

const ROUNDS = 7;
/**
 * Of the page with one text. Most of it is libraries being loaded and React's first drawing; screens load later. The same
 * build needs 2.1 times as long on one machine, 2.6 times on another.
 */
const MOST = 3;

/** From opening the page until the customer list stands there, beside a page that only draws a text. */
export async function measure(bench: Bench): Promise<Row[]> {
  const app = await bench.serveApp();
  const oneText = await bench.serveApp({ entry: 'bench/oneText.ts' });
  const times = { oneText: [] as number[], screen: [] as number[], customers: [] as number[] };
  // In turns, so that a busy moment of the machine meets both.
  for (let round = 0; round < ROUNDS; round += 1) {
    await bench.onSlowPhone(async page => {
      await page.goto(oneText.address);
      times.oneText.push(await drawnAt(page, 'One text'));
    });
    await bench.onSlowPhone(async page => {
      await page.goto(`${app.address}/?route=ClientList`);
      times.screen.push(await drawnAt(page, 'Customers'));
      times.customers.push(await drawnAt(page, 'Abbigliamento'));
    });
  }
  const screen = median(times.screen);
  return [
    { what: 'First screen: customer list', figure: screen, unit: 'ms' },
    {
      what: 'First screen, compared with one text and the same libraries',
      figure: screen / median(times.oneText),
      unit: 'times',
      limit: MOST,
    },
    { what: 'Its first customers', figure: median(times.customers), unit: 'ms' },
  ];
}

/** Milliseconds from opening the page until the frame with this text. */
async function drawnAt(page: Page, text: string): Promise<number> {
  const drawn = await page.waitForFunction(
    wanted => document.getElementById('root')?.textContent?.includes(wanted) && performance.now(),
    text,
    { polling: 'raf' },
  );
  return Number(await drawn.jsonValue());
}
