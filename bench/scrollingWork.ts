import type { CDPSession, ElementHandle, Locator, Page } from '@playwright/test';
import { median } from './Row';

/** Pixels a frame. */
const STEP = 60;
const FRAMES = 70;
const ROUNDS = 5;
const PAUSE = 400;

export interface ScrolledList {
  page: Page;
  list: ElementHandle<Element>;
  devtools: CDPSession;
}

/** The list around a row, ready to be measured: the browser has learnt its code, and the list its rows. */
export async function scrolledList(row: Locator): Promise<ScrolledList> {
  const page = row.page();
  const list = await row.evaluateHandle(element => {
    let parent = element.parentElement;
    while (parent && getComputedStyle(parent).overflowY !== 'auto') parent = parent.parentElement;
    return parent ?? element;
  });
  const devtools = await page.context().newCDPSession(page);
  // Of the page's own thread: what else the machine does counts for little.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const scrolled = { page, list: list as ElementHandle<Element>, devtools };
  for (let round = 0; round < 2; round += 1) await workOfScrolling(scrolled);
  return scrolled;
}

/** The work of both lists in milliseconds a frame. In turns, so that a busy moment of the machine meets both. */
export async function comparedWork(one: ScrolledList, other: ScrolledList): Promise<[number, number]> {
  const works: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round += 1) {
    works[0].push(await workOfScrolling(one));
    works[1].push(await workOfScrolling(other));
  }
  return [median(works[0]), median(works[1])];
}

async function workOfScrolling({ page, list, devtools }: ScrolledList): Promise<number> {
  await list.evaluate(element => element.scrollTo(0, 0));
  await page.waitForTimeout(PAUSE);
  const since = await taskTime(devtools);
  const scrolled = await list.evaluate(
    async (element, [step, frames]) => {
      for (let frame = 0; frame < frames; frame += 1) {
        await new Promise(requestAnimationFrame);
        element.scrollTop += step;
      }
      return element.scrollTop;
    },
    [STEP, FRAMES] as const,
  );
  // Rows that turn out taller or lower than estimated move it a little.
  if (scrolled < 0.9 * STEP * FRAMES) throw new Error(`The list ended after ${scrolled} pixels.`);
  return ((await taskTime(devtools)) - since) / FRAMES;
}

/** Milliseconds that the page has worked so far. */
export async function taskTime(devtools: CDPSession): Promise<number> {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0);
}
