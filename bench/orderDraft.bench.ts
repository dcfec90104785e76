import type { Bench, Row } from './Row';

/** How long a large order's draft keeps the app busy, up to the store's own write. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp({ entry: 'bench/orderDraftPage.ts' });
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(address);
    return page.evaluate(() =>
      (window as unknown as { measureOrderDraft(): Promise<Row[]> }).measureOrderDraft(),
    );
  });
  return rows;
}
