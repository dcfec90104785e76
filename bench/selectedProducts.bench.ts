/*
 * Drives the kit's list of selected products through its option buttons and measures the first
 * rows, the work for one changed line, and scrolling under headings. The order of the presses
 * matters: "empty" is pressed once while the list is being set up and again as the click that
 * starts the clock, and the options for the headings are pressed only after the changed lines have
 * been measured.
 */
import type { Page } from '@playwright/test';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

/** The list of an order of 2,000 lines in 100 products: opened, changed and scrolled. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp();
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`${address}/?route=UiKit`);
    await page.getByText('Selected products', { exact: true }).tap();
    for (const name of ['QUANTITY_COLOR_SIZE', 'long', 'edit', 'empty']) await choose(page, name);
    await page.waitForTimeout(2000);
    const opening = untilDrawn(page, 'click', 'Nero');
    await choose(page, 'empty');
    const opened = await opening;

    await page.waitForTimeout(1000);
    for (let turn = 0; turn < 15; turn += 1) {
      await page.getByLabel('order-selected-product-sku-line-0', { exact: true }).tap();
      await page.waitForTimeout(100);
    }
    // The durations come from the page's own "regroup" entries, not from the time around the taps.
    // Such entries made before the taps would be counted as well.
    const regrouped = await page.evaluate(() =>
      performance.getEntriesByName('regroup').map(({ duration }) => duration),
    );

    await choose(page, 'edit');
    await choose(page, 'fast');
    await choose(page, 'stock-in-order');
    await page.waitForTimeout(2000);
    const first = page.getByText('Nero', { exact: true }).first();
    return [
      { what: 'Order of 2,000 lines: first rows', figure: opened, unit: 'ms' },
      { what: 'One changed line of 2,000', figure: median(regrouped), unit: 'ms', limit: 5 },
      await bench.scrolling('Supplier and product headings', first),
    ];
  });
  return rows;
}

async function choose(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name, exact: true }).tap();
}
