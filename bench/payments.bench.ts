import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { keysIn } from './keysIn';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

const OPENINGS = 5;

/** The payment popup, which reads the phone's database each time it opens. */
export async function measure(bench: Bench): Promise<Row[]> {
  const build = process.env.WEB_BUILD ?? 'build/bench/app';
  if (!process.env.WEB_BUILD) await buildForBrowser(build);
  const { http } = await serve({ port: 0, build });
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`http://localhost:${(http.address() as AddressInfo).port}/?route=UiKit`);
    await page.getByText('Order payments', { exact: true }).click();
    await page.waitForTimeout(2000);
    const taken: number[] = [];
    for (let opening = 0; opening < OPENINGS; opening += 1) {
      const drawn = untilDrawn(page, 'click', 'Bank transfer');
      await page.getByText('Payment', { exact: true }).tap();
      taken.push(await drawn);
      await page.waitForTimeout(1500);
      if (opening < OPENINGS - 1) await page.getByText('Close', { exact: true }).tap();
      await page.waitForTimeout(1500);
    }
    return [
      { what: 'Payment popup: drawn after the press', figure: median(taken), unit: 'ms', limit: 250 },
      {
        what: 'Payment popup: a typed amount with all sums',
        figure: await keysIn(page, 'Cash'),
        unit: 'ms',
        limit: 50,
      },
    ];
  });
  http.closeAllConnections();
  http.close();
  return rows;
}
