import type { AddressInfo } from 'node:net';
import type { Locator, Page } from '@playwright/test';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { slowShareOfFlings } from './fling';
import { showPhotos } from './photos';
import type { Bench, Row } from './Row';

/** Of ten orders. */
const PAGES = 50;
/** Far enough from the end that no further page comes meanwhile. */
const KEPT_FROM_END = 3000;

/** Both lists of production orders once the user has gone through 500 of them. */
export async function measure(bench: Bench): Promise<Row[]> {
  const build = process.env.WEB_BUILD ?? 'build/bench/app';
  if (!process.env.WEB_BUILD) await buildForBrowser(build);
  const { http } = await serve({ port: 0, build, large: true });
  const address = `http://localhost:${(http.address() as AddressInfo).port}/?route=ProductList`;
  const rows: Row[] = [];
  for (const [kind, params] of [
    ['yarn production orders', '{"isYarn":"1"}'],
    ['production orders', '{}'],
  ] as const) {
    const figure = await bench.onSlowPhone(async page => {
      const answers = countAnswers(page);
      await showPhotos(page);
      await page.goto(`${address}&params=${params}`);
      const first = page.getByRole('button', { name: /^S[ZC]\d/ }).first();
      await first.waitFor();
      while (answers.count < PAGES) await pullToEnd(first);
      await page.waitForTimeout(2000);
      return slowShareOfFlings(page, first, (await pullToEnd(first, 0)) - KEPT_FROM_END);
    });
    rows.push({ what: `List of 500 ${kind}: frames above 33 ms, scrolling`, figure, unit: '%', limit: 5 });
  }
  http.closeAllConnections();
  http.close();
  return rows;
}

function countAnswers(page: Page): { count: number } {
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
