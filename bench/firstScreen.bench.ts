import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from '@playwright/test';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { type Bench, median, type Row } from './Row';

const ROUNDS = 7;
/** Of the page with one text. Most of it is libraries being loaded and React's first drawing; screens load later. */
const MOST = 2.2;

/** From opening the page until the customer list stands there, beside a page that only draws a text. */
export async function measure(bench: Bench): Promise<Row[]> {
  await buildForBrowser('build/bench/app');
  await buildForBrowser('build/bench/oneText', 'bench/oneText.ts');
  const app = await serve({ port: 0, build: 'build/bench/app' });
  const oneText = await serve({ port: 0, build: 'build/bench/oneText' });
  const times = { oneText: [] as number[], screen: [] as number[], customers: [] as number[] };
  // In turns, so that a busy moment of the machine meets both.
  for (let round = 0; round < ROUNDS; round += 1) {
    await bench.onSlowPhone(async page => {
      await page.goto(address(oneText.http));
      times.oneText.push(await drawnAt(page, 'One text'));
    });
    await bench.onSlowPhone(async page => {
      await page.goto(`${address(app.http)}/?route=ClientList`);
      times.screen.push(await drawnAt(page, 'Customers'));
      times.customers.push(await drawnAt(page, 'Abbigliamento'));
    });
  }
  for (const { http } of [app, oneText]) {
    http.closeAllConnections();
    http.close();
  }
  const bare = median(times.oneText);
  return [
    { what: 'One text with the same libraries', figure: bare, unit: 'ms' },
    { what: 'First screen: customer list', figure: median(times.screen), unit: 'ms', limit: MOST * bare },
    { what: 'Its first customers', figure: median(times.customers), unit: 'ms' },
  ];
}

function address(http: Server): string {
  return `http://localhost:${(http.address() as AddressInfo).port}`;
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
