/*
 * Opens a long sales order from the UI kit, then measures on that one page how soon its lines are
 * drawn, how evenly it draws while tabs and header move, and how fast a form field takes keys.
 * Both tabs are opened once before the recording, so that building them stays out of it. openTab
 * and drag each end with a pause of 600 ms, which lets one movement settle before the next.
 */
import type { Page } from '@playwright/test';
import { framesWhile } from './framesWhile';
import { keysIn } from './keysIn';
import type { Bench, Row } from './Row';
import { untilDrawn } from './untilDrawn';

const PAUSE = 600;

/** The page of a sales order with 200 lines: opened, its tabs changed, its header pushed away, a field typed in. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp();
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`${address}/?route=UiKit`);
    await page.getByText('Order page', { exact: true }).tap();
    await page.getByText('Long', { exact: true }).tap();
    await page.waitForTimeout(2000);
    const opening = untilDrawn(page, 'click', 'Nero');
    await page.getByText('sales-order', { exact: true }).tap();
    const opened = await opening;

    // Its first opening builds the form.
    await openTab(page, 'More');
    await openTab(page, 'Selected');
    await page.waitForTimeout(3000);
    // Frames of the pauses are recorded too, so the share is of quiet and busy frames together.
    const moving = await framesWhile(page, async () => {
      for (let turn = 0; turn < 3; turn += 1) {
        await openTab(page, 'More');
        await openTab(page, 'Selected');
        // The finger goes 80 pixels up, then the same way back, so that each turn repeats the same
        // movements.
        await drag(page, 420, 340);
        await drag(page, 340, 420);
      }
    });

    await openTab(page, 'More');
    const typed = await keysIn(page, 'Discount');
    return [
      { what: 'Order page, 200 lines: drawn after the press', figure: opened, unit: 'ms' },
      {
        what: 'Order page: frames above 33 ms, tabs and collapse',
        figure: moving.slowShare,
        unit: '%',
      },
      { what: 'Order page: a key in a field of the form', figure: typed, unit: 'ms' },
    ];
  });
  return rows;
}

async function openTab(page: Page, name: string): Promise<void> {
  await page.getByRole('tab', { name }).tap();
  await page.waitForTimeout(PAUSE);
}

async function drag(page: Page, from: number, to: number): Promise<void> {
  const touch = await page.context().newCDPSession(page);
  const steps = 10;
  // Evenly spaced points: from 420 to 340, step 4 lies at 388.
  const at = (step: number) => [{ x: 200, y: from + ((to - from) * step) / steps }];
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
  for (let step = 1; step <= steps; step += 1) {
    // About a frame between moves, so the drag takes at least 160 ms; without it the moves would
    // come as one jump.
    await page.waitForTimeout(16);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(step) });
  }
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await touch.detach();
  await page.waitForTimeout(PAUSE);
}
