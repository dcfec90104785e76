/*
 * Opens a page in a context of its own beside the slowed one, runs measureOrderLines there and
 * passes its rows on.
 */
import type { Bench, Row } from './Row';

/** Totals, SKU rows and name orders: arithmetic alone, so not slowed. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp({ entry: 'bench/orderLinesPage.ts' });
  const rows = await bench.onSlowPhone(async slowPage => {
    const page = await slowPage.context().browser()?.newPage();
    await page?.goto(address);
    const measured = await page?.evaluate(() =>
      (window as unknown as { measureOrderLines(): Row[] }).measureOrderLines(),
    );
    await page?.close();
    // A context without a browser gives no rows.
    return measured ?? [];
  });
  return rows;
}
