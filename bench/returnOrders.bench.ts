import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { slowShareOfFlings } from './fling';
import type { Bench, Row } from './Row';

/** Of a thousand orders with their remarks and headings. */
const WHOLE_HEIGHT = 74_000;
/** Far enough from the end that no further page comes meanwhile. */
const SCROLLED = 66_000;

/** The list of returns once the user has gone through a thousand of them. */
export async function measure(bench: Bench): Promise<Row[]> {
  await buildForBrowser('build/bench/app');
  const { http } = await serve({ port: 0, build: 'build/bench/app', large: true });
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`http://localhost:${(http.address() as AddressInfo).port}/?route=ReturnOrderList`);
    const first = page.getByRole('button', { name: /^TH/ }).first();
    await first.waitFor();
    await first.evaluate(async (row, height) => {
      let list = row.parentElement;
      while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
      while (list && list.scrollHeight < height) {
        list.scrollTop = list.scrollHeight;
        await new Promise(resolve => setTimeout(resolve, 50));
      }
      if (list) list.scrollTop = 0;
    }, WHOLE_HEIGHT);
    await page.waitForTimeout(2000);
    const scrolling = await slowShareOfFlings(page, first, SCROLLED);
    return [
      {
        what: 'List of 1,000 returns: frames above 33 ms, scrolling',
        figure: scrolling,
        unit: '%',
        limit: 5,
      },
    ];
  });
  http.closeAllConnections();
  http.close();
  return rows;
}
