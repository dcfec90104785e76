import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { framesWhile } from './framesWhile';
import type { Bench, Row } from './Row';

const SEARCH_PAUSE = 300;

/** The customer list of a company with 5,000 customers. */
export async function measure(bench: Bench): Promise<Row[]> {
  await buildForBrowser('build/bench/app');
  const { http } = await serve({ port: 0, build: 'build/bench/app', large: true });
  const address = `http://localhost:${(http.address() as AddressInfo).port}/?route=ClientList`;
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(address);
    const first = page.getByText('Abbigliamento Conti', { exact: true }).first();
    await first.waitFor();
    const opened = await page.evaluate(
      () => performance.now() - (performance.getEntriesByName('app-start')[0]?.startTime ?? 0),
    );

    await page.getByPlaceholder('Name, phone or tax number').fill("d'aubigné 2");
    const since = Date.now();
    await page.getByText("d'Aubigné 2").first().waitFor();
    const searched = Date.now() - since - SEARCH_PAUSE;
    await page.getByRole('button', { name: 'Reset' }).first().click();
    await first.waitFor();

    await page.mouse.move(180, 400);
    const scrolling = await framesWhile(page, async () => {
      for (let turn = 0; turn < 160; turn += 1) {
        await page.mouse.wheel(0, 800);
        await page.waitForTimeout(16);
      }
    });
    return [
      { what: 'Customer list: first rows after the app’s start', figure: opened, unit: 'ms', limit: 1000 },
      { what: 'Customer list: rows of a search', figure: searched, unit: 'ms', limit: 500 },
      {
        what: 'Customer list: frames above 33 ms, scrolling',
        figure: scrolling.slowShare,
        unit: '%',
        limit: 5,
      },
    ];
  });
  http.closeAllConnections();
  http.close();
  return rows;
}
