import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { fling } from './fling';
import { framesWhile } from './framesWhile';
import type { Bench, Row } from './Row';
import { untilDrawn } from './untilDrawn';
import { untilOpened } from './untilOpened';

const SEARCH_PAUSE = 300;
const ROW_HEIGHT = 64;

/** The customer list of a company with 5,000 customers. */
export async function measure(bench: Bench): Promise<Row[]> {
  const build = process.env.WEB_BUILD ?? 'build/bench/app';
  if (!process.env.WEB_BUILD) await buildForBrowser(build);
  const { http } = await serve({ port: 0, build, large: true });
  const address = `http://localhost:${(http.address() as AddressInfo).port}`;
  const rows = await bench.onSlowPhone(async page => {
    const opened = await untilOpened(page, address, 'ClientList', 'Abbigliamento Conti');

    await page.waitForTimeout(1000);
    const searching = untilDrawn(page, 'input', "d'Aubigné 2");
    await page.getByPlaceholder('Name, phone or tax number').fill("d'aubigné 2");
    const searched = (await searching) - SEARCH_PAUSE;
    const first = page.getByText('Abbigliamento Conti', { exact: true }).first();
    await page.getByRole('button', { name: 'Reset' }).first().tap();
    await first.waitFor();

    const scrolling = await framesWhile(page, () => fling(page, first, 2000 * ROW_HEIGHT));
    return [
      { what: 'Customer list: first rows after opening', figure: opened, unit: 'ms', limit: 1000 },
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
