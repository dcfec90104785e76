import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import type { Bench, Row } from './Row';

/** Totals, SKU rows and name orders: arithmetic alone, so not slowed. */
export async function measure(bench: Bench): Promise<Row[]> {
  await buildForBrowser('build/bench/orderLines', 'bench/orderLinesPage.ts');
  const { http } = await serve({ port: 0, build: 'build/bench/orderLines' });
  const rows = await bench.onSlowPhone(async slowPage => {
    const page = await slowPage.context().browser()?.newPage();
    await page?.goto(`http://localhost:${(http.address() as AddressInfo).port}`);
    const measured = await page?.evaluate(() =>
      (window as unknown as { measureOrderLines(): Row[] }).measureOrderLines(),
    );
    await page?.close();
    return measured ?? [];
  });
  http.closeAllConnections();
  http.close();
  return rows;
}
