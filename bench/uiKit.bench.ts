/*
 * Measures three parts of the UI kit, each in a slow-phone run of its own: two that are opened ten
 * times, and a list row that is swiped. Frames are watched while the actions run, and for the
 * openings the time to the first frame with the content is taken as well. Both ways end in the
 * same pair of frame figures, so their rows can be compared.
 */
import type { Page } from '@playwright/test';
import { type Frames, framesWhile } from './framesWhile';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

/** The drawer with ten fields, the date picker, and a row dragged in a list of 1,000. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp();
  const onPart = (part: string, use: (page: Page) => Promise<Row[]>) =>
    bench.onSlowPhone(async page => {
      await page.goto(`${address}/?route=UiKit`);
      await page.getByText(part, { exact: true }).click();
      await page.waitForTimeout(1000);
      return use(page);
    });
  const rows = [
    ...(await onPart('Filter drawer', page =>
      openings(page, 'Filter drawer', 'Open the filter drawer', 'Filter'),
    )),
    ...(await onPart('Date and time', page => openings(page, 'Date picker', 'Date range', 'Start'))),
    ...(await onPart('Swipe list', swipeRow)),
  ];
  return rows;
}

async function openings(page: Page, what: string, button: string, content: string): Promise<Row[]> {
  const frames: Frames[] = [];
  const opened: number[] = [];
  for (let turn = 0; turn < 10; turn += 1) {
    // Covers the press, the opening and half a second after it; closing with Escape comes later
    // and stays out of the frame figures.
    frames.push(
      await framesWhile(page, async () => {
        // The mouseup event comes before the click, so the work of the click handler is within the
        // time.
        const opening = untilDrawn(page, 'mouseup', content);
        await page.getByText(button, { exact: true }).click();
        opened.push(await opening);
        await page.waitForTimeout(500);
      }),
    );
    await page.keyboard.press('Escape');
    await page.waitForTimeout(500);
  }
  return [
    { what: `${what}: first frame`, figure: median(opened), unit: 'ms' },
    {
      what: `${what}: tenth opening`,
      figure: opened[9] ?? 0,
      unit: 'ms',
    },
    ...frameRows(what, {
      longest: median(frames.map(({ longest }) => longest)),
      slowShare: median(frames.map(({ slowShare }) => slowShare)),
    }),
  ];
}

async function swipeRow(page: Page): Promise<Row[]> {
  // One watch over all six swipes, so the pauses between them count among the frames too.
  const frames = await framesWhile(page, async () => {
    for (let turn = 0; turn < 6; turn += 1) {
      await page.mouse.move(320, 180);
      await page.mouse.down();
      // Runs from 320 down to 128 in 25 moves of 8 pixels, with 8 ms after each, so a swipe lasts
      // at least 200 ms.
      for (let x = 320; x > 120; x -= 8) {
        await page.mouse.move(x, 181);
        await page.waitForTimeout(8);
      }
      await page.mouse.up();
      await page.waitForTimeout(200);
    }
  });
  return frameRows('Swipe row', frames);
}

function frameRows(what: string, { longest, slowShare }: Frames): Row[] {
  return [
    { what: `${what}: frames above 33 ms`, figure: slowShare, unit: '%' },
    { what: `${what}: longest frame`, figure: longest, unit: 'ms' },
  ];
}
