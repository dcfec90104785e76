/*
 * Measures scrolling in two lists of production orders, each in its own slow-phone run. The list
 * is pulled to its end again and again while a listener counts the index responses; at 50 of them
 * it rests, goes back to the top and is handed to the bench's scrolling measurement.
 */
import type { Locator, Page } from '@playwright/test';
import { showPhotos } from './photos';
import type { Bench, Row } from './Row';

/** Of ten orders. */
const PAGES = 50;

/** Both lists of production orders once the user has gone through 500 of them. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp({ large: true });
  const rows: Row[] = [];
  for (const [kind, params] of [
    ['yarn production orders', '{"isYarn":"1"}'],
    ['production orders', '{}'],
  ] as const) {
    const row = await bench.onSlowPhone(async page => {
      // Attached before the page is opened, so that the answer with the first ten orders counts
      // too.
      const answers = countAnswers(page);
      await showPhotos(page);
      await page.goto(`${address}/?route=ProductList&params=${params}`);
      const first = page.getByRole('button', { name: /^S[ZC]\d/ }).first();
      await first.waitFor();
      while (answers.count < PAGES) await pullToEnd(first);
      await page.waitForTimeout(2000);
      await pullToEnd(first, 0);
      return bench.scrolling(`List of 500 ${kind}`, first);
    });
    rows.push(row);
  }
  return rows;
}

function countAnswers(page: Page): { count: number } {
  // An object rather than a number: the listener goes on raising the count after the return, and
  // the caller's loop reads it there.
  const answers = { count: 0 };
  page.on('response', response => {
    if (/\/(Yarn)?Production(Order)?\/index/.test(response.url())) answers.count += 1;
  });
  return answers;
}

/** Answers the whole height of the list. */
function pullToEnd(row: Locator, share = 1): Promise<number> {
  return row.evaluate(async (element, to) => {
    let list = element.parentElement;
    while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
    if (!list) return 0;
    list.scrollTop = list.scrollHeight * to;
    await new Promise(resolve => setTimeout(resolve, 50));
    return list.scrollHeight;
  }, share);
}
