import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

const TURNS = 7;

/** All of 2,000 lines chosen at once, by SKU. */
export async function measure(bench: Bench): Promise<Row[]> {
  const build = process.env.WEB_BUILD ?? 'build/bench/app';
  if (!process.env.WEB_BUILD) await buildForBrowser(build);
  const { http } = await serve({ port: 0, build });
  const rows = await bench.onSlowPhone(async page => {
    const params = encodeURIComponent(JSON.stringify({ productPayloadKey: '2000' }));
    const { port } = http.address() as AddressInfo;
    await page.goto(`http://localhost:${port}/?route=BatchOperationRN&params=${params}`);
    await page.getByRole('tab', { name: 'By SKU' }).tap();
    const selectAll = page.getByRole('checkbox', { name: 'Select all' });
    const taken: number[] = [];
    for (let turn = 0; turn < TURNS; turn += 1) {
      await page.waitForTimeout(1000);
      const ticked = untilDrawn(page, 'click', '✓');
      await selectAll.tap();
      taken.push(await ticked);
      await page.waitForTimeout(500);
      await selectAll.tap();
    }
    return [{ what: '"Select all" over 2,000 batch lines', figure: median(taken), unit: 'ms', limit: 100 }];
  });
  http.closeAllConnections();
  http.close();
  return rows;
}
