import type { Page } from '@playwright/test';
import { keysIn } from './keysIn';
import { type Bench, median, type Row } from './Row';

/** Made in three yarns. */
const PRODUCT = '5';
const COLORS = 40;

/** The form of an order with 40 colour rows, 3 yarns and 6 processes: filled from a copy, then typed in. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address, business } = await bench.serveApp();
  business.run('DELETE FROM product_color WHERE product_id = :PRODUCT', { PRODUCT });
  business.run(
    'INSERT INTO product_color (product_id, color_id) SELECT :PRODUCT, id FROM color LIMIT :COLORS',
    {
      PRODUCT,
      COLORS,
    },
  );
  const params = JSON.stringify({ type: 'copy', id: PRODUCT });

  const opened: number[] = [];
  const typed: number[] = [];
  for (let turn = 0; turn < 3; turn += 1) {
    await bench.onSlowPhone(async page => {
      await page.goto(`${address}/?route=newProduct&params=${params}`);
      opened.push(await untilFilled(page));
      await page.waitForTimeout(3000);
      typed.push(await keysIn(page, '数量 7', '12'));
    });
  }
  return [
    {
      what: 'Yarn form, 40 colour rows: first rows after the answer',
      figure: median(opened),
      unit: 'ms',
    },
    { what: 'Yarn form: a typed quantity with all sums', figure: median(typed), unit: 'ms' },
  ];
}

/** Milliseconds from the server's answer until a frame shows the first colour. */
function untilFilled(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const isFilled = () => document.querySelector('[aria-label="颜色 1-1"]')?.textContent;
    while (!isFilled()) await new Promise(requestAnimationFrame);
    // The frame after this one shows what stands in the page now.
    await new Promise(requestAnimationFrame);
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const answer = requests.find(({ name }) => name.includes('/YarnProduction/add'));
    return performance.now() - (answer?.responseEnd ?? Number.NaN);
  });
}
