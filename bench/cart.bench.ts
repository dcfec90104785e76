/*
 * Taps its way from the UI kit to a sales order's cart, picks a warehouse and times the opening of
 * the large product until 4A is drawn. The open cart then serves for the rest: presses on a plus
 * in a size row, the same in a colour group, and scrolling. All of it happens on one page, so each
 * step needs the ones before it.
 */
import type { Page } from '@playwright/test';
import type { Bench, Row } from './Row';
import { untilDrawn } from './untilDrawn';

const PRESSES = 40;
const BETWEEN_PRESSES = 100;

/** A product of 60 colours by 20 sizes in the cart: opened, counted up and scrolled. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp();
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`${address}/?route=UiKit`);
    for (const name of ['Product cart', 'sales-order', 'Product 1']) {
      await page.getByText(name, { exact: true }).first().tap();
    }
    // The one that has the large product.
    await page.getByLabel('product-selection-cart-warehouse-dropdown').tap();
    await page.getByLabel('product-selection-cart-warehouse-option-Milano showroom').tap();
    await page.waitForTimeout(3000);
    const opening = untilDrawn(page, 'click', '4A');
    await page.getByText('Product 421', { exact: true }).tap();
    const opened = await opening;

    // Lets the work of opening run out, so that it isn't counted in the presses.
    await page.waitForTimeout(3000);
    const size = await stepsOf(page, 'product-selection-cart-sku-row-');
    const color = await stepsOf(page, 'product-selection-cart-color-group-');

    const first = page.getByText('8A', { exact: true }).first();
    return [
      { what: 'Cart, 1,200 rows: first rows after the press', figure: opened, unit: 'ms' },
      { what: 'Cart: plus on a size, ten times a second (95 %)', figure: size, unit: 'ms' },
      { what: 'Cart: plus on a colour of 20 sizes (95 %)', figure: color, unit: 'ms' },
      await bench.scrolling('Cart, under colours', first),
    ];
  });
  return rows;
}

/** Milliseconds from a press until its figure is drawn, which 95 of 100 presses stay under. */
async function stepsOf(page: Page, labelStart: string): Promise<number> {
  const steps = await page.evaluate(
    async ([start, presses, pause]) => {
      const rows = [...document.querySelectorAll(`[aria-label^="${start}"]`)];
      const row = rows.at(-1)?.closest(`[aria-label^="${start}"]`);
      const plus = [...(row?.querySelectorAll('[aria-label="product-selection-cart-plus"]') ?? [])].at(-1);
      if (!row || !plus) throw new Error(`Nothing to press: ${start}`);
      const taken: number[] = [];
      for (let press = 0; press < presses; press += 1) {
        // The pause begins once the former press has been drawn or given up, so presses don't pile
        // up.
        await new Promise(resolve => setTimeout(resolve, pause));
        // Any change of the row's text counts as the press being drawn, so the old text is taken
        // first.
        const before = row.textContent;
        const since = performance.now();
        (plus as HTMLElement).click();
        // Timers run once the frame that this callback belongs to has been drawn.
        do await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)));
        while (row.textContent === before && performance.now() - since < 2000);
        // A press that changes nothing is given up after 2 seconds and counted with that time,
        // instead of failing the bench.
        taken.push(performance.now() - since);
      }
      return taken;
    },
    [labelStart, PRESSES, BETWEEN_PRESSES] as const,
  );
  // Of 40 steps this takes place 38, counted from 0: the second longest. One freak press doesn't
  // set the figure, two do.
  return steps.sort((a, b) => a - b)[Math.floor(steps.length * 0.95)] ?? Number.NaN;
}
