/*
 * Opens the batch page on the slow phone, ticks and unticks "Select all" seven times and reports
 * the median time until the tick is drawn.
 */
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

const TURNS = 7;

/** All of 2,000 lines chosen at once, by SKU. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp();
  const rows = await bench.onSlowPhone(async page => {
    const params = encodeURIComponent(JSON.stringify({ productPayloadKey: '2000' }));
    await page.goto(`${address}/?route=BatchOperationRN&params=${params}`);
    await page.getByRole('tab', { name: 'By SKU' }).tap();
    const selectAll = page.getByRole('checkbox', { name: 'Select all' });
    const taken: number[] = [];
    for (let turn = 0; turn < TURNS; turn += 1) {
      await page.waitForTimeout(1000);
      // Started before the tap and awaited after it: awaited here, it would hold back the click it
      // waits for.
      const ticked = untilDrawn(page, 'click', '✓');
      await selectAll.tap();
      taken.push(await ticked);
      await page.waitForTimeout(500);
      // Clears the tick, so the next turn waits for a new one.
      await selectAll.tap();
    }
    return [{ what: '"Select all" over 2,000 batch lines', figure: median(taken), unit: 'ms' }];
  });
  return rows;
}
