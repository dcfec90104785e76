import { COLLEAGUES_PRODUCTS, countElsewhere } from '../standin/server/stocktakingActions';
import { framesWhile } from './framesWhile';
import type { Bench, Row } from './Row';

const SPECIFICATIONS = 500;
const PIECES = 100;
const READS_PER_SECOND = 2000;

interface Reader {
  carton(specifications: number, pieces: number): Promise<string[]>;
  layTags(epcs: string[], reading: { readsPerSecond: number; repeats: number }): Promise<{ reads: number }>;
}
type WithReader = { standin: { rfid: Reader }; tags: string[] };

/** A whole shop is counted, as fast as a reader can. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address, business } = await bench.serveApp();
  // Theirs are no part of the sum that tells when all are counted.
  for (const id of COLLEAGUES_PRODUCTS) countElsewhere(business, id, false);
  const params = JSON.stringify({ defaultWarehouseJson: '{"id":"1","value":"Main"}' });
  const query = new URLSearchParams({ route: 'Stocktaking', params, rfid: 'xinda' });
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`${address}/?${query}`);
    await page.getByRole('button', { name: 'Scan RFID' }).tap();
    await page.getByRole('button', { name: 'Stop scanning' }).waitFor();
    await page.evaluate(
      async ([specifications, pieces]) => {
        const tags = await (window as unknown as WithReader).standin.rfid.carton(specifications, pieces);
        Object.assign(window, { tags });
      },
      [SPECIFICATIONS, PIECES] as const,
    );
    await page.waitForTimeout(3000);
    let late = 0;
    const { longest, slowShare } = await framesWhile(page, async () => {
      await page.evaluate(async readsPerSecond => {
        const { standin, tags } = window as unknown as WithReader;
        await standin.rfid.layTags(tags, { readsPerSecond, repeats: 0 });
      }, READS_PER_SECOND);
      // Reached once layTags has resolved, so the reading itself is not in the figure; at 2,000
      // reads a second, 50,000 single reads alone would take 25 seconds. What remains is the wait
      // until the page shows 500 × 100 = 50000, for which the timeout allows two minutes.
      const last = Date.now();
      await page.getByText(`→${SPECIFICATIONS * PIECES}`).waitFor({ timeout: 120_000 });
      late = Date.now() - last;
    });
    return [
      {
        what: 'Stocktaking, 50,000 tags: counted after the last read',
        figure: late,
        unit: 'ms',
      },
      { what: 'Stocktaking: longest frame', figure: longest, unit: 'ms' },
      { what: 'Stocktaking: frames above 33 ms', figure: slowShare, unit: '%' },
    ];
  });
  return rows;
}
