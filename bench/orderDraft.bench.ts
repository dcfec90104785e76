import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import type { Bench, Row } from './Row';

/** How long a large order's draft keeps the app busy, up to the store's own write. */
export async function measure(bench: Bench): Promise<Row[]> {
  await buildForBrowser('build/bench/orderDraft', 'bench/orderDraftPage.ts');
  const { http } = await serve({ port: 0, build: 'build/bench/orderDraft' });
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`http://localhost:${(http.address() as AddressInfo).port}`);
    return page.evaluate(() =>
      (window as unknown as { measureOrderDraft(): Promise<Row[]> }).measureOrderDraft(),
    );
  });
  http.closeAllConnections();
  http.close();
  return rows;
}
