import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { fling } from './fling';
import { framesWhile } from './framesWhile';
import type { Bench, Row } from './Row';
import { untilDrawn } from './untilDrawn';

const SEARCH_PAUSE = 300;
/** Two products stand side by side, in cards of this height. */
const CARD_HEIGHT = 238;
const SCROLLED_PRODUCTS = 2000;
const FIRST = 'C26003';
const SEARCHED = 'N42640';

/** The products of a company that has 20,000 of them, as a sales order lists them. */
export async function measure(bench: Bench): Promise<Row[]> {
  const build = process.env.WEB_BUILD ?? 'build/bench/app';
  if (!process.env.WEB_BUILD) await buildForBrowser(build);
  const { http } = await serve({ port: 0, build, large: true });
  const rows = await bench.onSlowPhone(async page => {
    // Photos are decoded beside the app; the sample company's drawings would be laid out in its own thread.
    await page.route('**/*.svg', route => route.fulfill({ path: 'src/assets/images/NO-PIC-BIG.png' }));
    await page.goto(`http://localhost:${(http.address() as AddressInfo).port}/?route=UiKit`);
    await page.waitForFunction(() => 'standin' in window);
    await page.evaluate(() => (window as unknown as StandIn).standin.sql('SELECT 1'));
    await page.waitForTimeout(3000);
    const opening = untilDrawn(page, 'click', FIRST);
    await page.getByText('Product list', { exact: true }).click();
    const opened = await opening;

    await page.waitForTimeout(1000);
    const searching = untilDrawn(page, 'input', SEARCHED);
    // Not the whole number: that would open the product.
    await page.getByPlaceholder('Product number or name').fill(SEARCHED.slice(0, -1));
    const found = (await searching) - SEARCH_PAUSE;

    await page.getByLabel('product-list-search-clear').click();
    const card = page.getByText(FIRST, { exact: true }).first();
    await card.waitFor();
    await page.waitForTimeout(1000);
    const distance = (SCROLLED_PRODUCTS / 2) * CARD_HEIGHT;
    const scrolling = await framesWhile(page, () => fling(page, card, distance));
    return [
      { what: 'Product list: first rows after opening', figure: opened, unit: 'ms', limit: 1000 },
      { what: 'Product list: rows of a search', figure: found, unit: 'ms', limit: 500 },
      {
        what: 'Product list: frames above 33 ms, scrolling',
        figure: scrolling.slowShare,
        unit: '%',
        limit: 5,
      },
    ];
  });
  http.closeAllConnections();
  http.close();
  return rows;
}

interface StandIn {
  standin: { sql(statement: string): Promise<unknown> };
}
