import type { Page } from '@playwright/test';
import { showPhotos } from './photos';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

const SEARCH_PAUSE = 300;
const FIRST = 'C26003';
const SEARCHED = 'N42640';

/** The products of a company that has 20,000 of them, as a sales order lists them. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp({ large: true });
  const rows = await bench.onSlowPhone(async page => {
    await waitForDatabase(page, `${address}/?route=UiKit`);
    const opening = untilDrawn(page, 'click', FIRST);
    await page.getByText('Product list', { exact: true }).tap();
    const opened = await opening;

    await page.waitForTimeout(1000);
    const searching = untilDrawn(page, 'input', SEARCHED);
    // Not the whole number: that would open the product.
    await page.getByPlaceholder('Product number or name').fill(SEARCHED.slice(0, -1));
    const found = (await searching) - SEARCH_PAUSE;

    await page.getByLabel('product-list-search-clear').tap();
    const card = page.getByText(FIRST, { exact: true }).first();
    await card.waitFor();
    await page.waitForTimeout(1000);
    return [
      { what: 'Product list: first rows after opening', figure: opened, unit: 'ms' },
      { what: 'Product list: rows of a search', figure: found, unit: 'ms' },
      await bench.scrolling('Product list', card),
    ];
  });
  rows.push(
    await bench.onSlowPhone(async page => {
      await waitForDatabase(page, `${address}/?route=UiKit`);
      await page.getByText('Product list', { exact: true }).tap();
      const times = await pageTimes(page);
      return {
        what: 'Product list: hundredth page, compared with the second',
        // Of their neighbours too: a single page tells more of the machine.
        figure: median(times.slice(-5)) / median(times.slice(0, 5)),
        unit: 'times',
        limit: 2,
      };
    }),
  );
  return rows;
}

async function waitForDatabase(page: Page, address: string): Promise<void> {
  await showPhotos(page);
  await page.goto(address);
  await page.waitForFunction(() => 'standin' in window);
  await page.evaluate(() => (window as unknown as StandIn).standin.sql('SELECT 1'));
  await page.waitForTimeout(3000);
}

/** Milliseconds from reaching the list's end until further products are below it, page by page from the second. */
async function pageTimes(page: Page): Promise<number[]> {
  const card = page.getByText(FIRST, { exact: true }).first();
  await card.waitFor();
  await page.waitForTimeout(1000);
  return card.evaluate(async (element, last) => {
    let list: Element = element;
    while (list.parentElement && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
    const times: number[] = [];
    for (let at = 2; at <= last; at += 1) {
      const height = list.scrollHeight;
      const since = performance.now();
      list.scrollTop = height;
      // Half a page may be estimated anew meanwhile.
      while (list.scrollHeight < height + 1000) await new Promise(requestAnimationFrame);
      times.push(performance.now() - since);
      await new Promise(resolve => setTimeout(resolve, 200));
    }
    return times;
  }, 100);
}

interface StandIn {
  standin: { sql(statement: string): Promise<unknown> };
}
