import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import type { Bench, Row } from './Row';

/** From the press of the save button to the bytes of the request. */
export async function measure(bench: Bench): Promise<Row[]> {
  const build = 'build/bench/salesOrderRequest';
  await buildForBrowser(build, 'bench/salesOrderRequestPage.ts');
  const { http } = await serve({ port: 0, build });
  const figure = await bench.onSlowPhone(async page => {
    await page.goto(`http://localhost:${(http.address() as AddressInfo).port}`);
    return page.evaluate(() =>
      (window as unknown as { measureSalesOrderRequest(): number }).measureSalesOrderRequest(),
    );
  });
  http.closeAllConnections();
  http.close();
  return [{ what: 'Request of a sales order of 2,000 lines', figure, limit: 100, unit: 'ms' }];
}
