import type { AddressInfo } from 'node:net';
import type { Page } from '@playwright/test';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { slowShareOfFlings } from './fling';
import { keysIn } from './keysIn';
import { showPhotos } from './photos';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

const FIRST = 'OM-4711';
const SCROLLED = 60_000;

/** The panel of a stock-in with 300 products to be linked, of ten colours and sizes each. */
export async function measure(bench: Bench): Promise<Row[]> {
  const build = process.env.WEB_BUILD ?? 'build/bench/app';
  if (!process.env.WEB_BUILD) await buildForBrowser(build);
  const { http } = await serve({ port: 0, build });
  const address = `http://localhost:${(http.address() as AddressInfo).port}/?route=UiKit`;
  const opened: number[] = [];
  const typed: number[] = [];
  let slowShare = 0;
  for (let turn = 0; turn < 3; turn += 1) {
    await bench.onSlowPhone(async page => {
      opened.push(await openPanel(page, address));
      await page.waitForTimeout(2000);
      if (turn === 0) {
        slowShare = await slowShareOfFlings(page, page.getByText(FIRST, { exact: true }), SCROLLED);
        return;
      }
      await page.getByRole('button', { name: `Purchase price ${FIRST}` }).tap();
      typed.push(await keysIn(page, `Purchase price ${FIRST}`, '1'));
    });
  }
  http.closeAllConnections();
  http.close();
  return [
    {
      what: '300 products to link: first rows after the press',
      figure: median(opened),
      unit: 'ms',
      limit: 1000,
    },
    { what: '300 products to link: a typed price', figure: median(typed), unit: 'ms', limit: 50 },
    { what: '300 products to link: frames above 33 ms, scrolling', figure: slowShare, unit: '%', limit: 5 },
  ];
}

async function openPanel(page: Page, address: string): Promise<number> {
  await showPhotos(page);
  await page.goto(address);
  await page.getByText('Import association', { exact: true }).tap();
  await page.getByRole('button', { name: '300 products' }).tap();
  await page.waitForTimeout(3000);
  const opening = untilDrawn(page, 'click', FIRST);
  await page.getByRole('button', { name: 'Import goods' }).tap();
  return opening;
}
