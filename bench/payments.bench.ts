/*
 * Opens the payment popup five times on the slow phone and reports the median time from the click
 * to the first frame that shows "Bank transfer". The last opening is left unclosed, because the
 * typing measurement that follows works in the popup.
 */
import { keysIn } from './keysIn';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

const OPENINGS = 5;

/** The payment popup, which reads the phone's database each time it opens. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp();
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`${address}/?route=UiKit`);
    await page.getByText('Order payments', { exact: true }).click();
    await page.waitForTimeout(2000);
    const taken: number[] = [];
    for (let opening = 0; opening < OPENINGS; opening += 1) {
      // Started before the tap and awaited after it: the listener has to wait in the page already,
      // or this click would be missed.
      const drawn = untilDrawn(page, 'click', 'Bank transfer');
      await page.getByText('Payment', { exact: true }).tap();
      taken.push(await drawn);
      await page.waitForTimeout(1500);
      if (opening < OPENINGS - 1) await page.getByText('Close', { exact: true }).tap();
      await page.waitForTimeout(1500);
    }
    return [
      { what: 'Payment popup: drawn after the press', figure: median(taken), unit: 'ms' },
      {
        what: 'Payment popup: a typed amount with all sums',
        figure: await keysIn(page, 'Cash'),
        unit: 'ms',
      },
    ];
  });
  return rows;
}
