import type { Bench, Row } from './Row';

/** From the press of the save button to the bytes of the request. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp({ entry: 'bench/salesOrderRequestPage.ts' });
  const figure = await bench.onSlowPhone(async page => {
    await page.goto(address);
    return page.evaluate(() =>
      (window as unknown as { measureSalesOrderRequest(): number }).measureSalesOrderRequest(),
    );
  });
  return [{ what: 'Request of a sales order of 2,000 lines', figure, limit: 100, unit: 'ms' }];
}
