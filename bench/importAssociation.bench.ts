/*
 * Opens the linking panel in three rounds, each on a slow phone of its own, and times every
 * opening. The first round then measures scrolling, the other two the typing of a price, so
 * neither disturbs the other. Openings and typing are reported as medians, scrolling as the one
 * row it gave.
 */
import type { Page } from '@playwright/test';
import { keysIn } from './keysIn';
import { showPhotos } from './photos';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

const FIRST = 'OM-4711';

/** The panel of a stock-in with 300 products to be linked, of ten colours and sizes each. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp();
  const opened: number[] = [];
  const typed: number[] = [];
  const scrolling: Row[] = [];
  for (let turn = 0; turn < 3; turn += 1) {
    await bench.onSlowPhone(async page => {
      opened.push(await openPanel(page, `${address}/?route=UiKit`));
      await page.waitForTimeout(2000);
      if (turn === 0) {
        scrolling.push(await bench.scrolling('300 products to link', page.getByText(FIRST, { exact: true })));
        // Ends this round alone; the loop goes on.
        return;
      }
      await page.getByRole('button', { name: `Purchase price ${FIRST}` }).tap();
      // The 1 typed first stays in the field, which goes from 1 to 15 and back, so no Backspace
      // empties it.
      typed.push(await keysIn(page, `Purchase price ${FIRST}`, '1'));
    });
  }
  // Only two rounds typed, and median takes the upper of two: 24 and 32 give 32.
  return [
    {
      what: '300 products to link: first rows after the press',
      figure: median(opened),
      unit: 'ms',
    },
    { what: '300 products to link: a typed price', figure: median(typed), unit: 'ms' },
    ...scrolling,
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
