import type { ElementHandle, Locator, Page } from '@playwright/test';
import { framesWhile } from './framesWhile';

/** Pixels a millisecond: the phone lets no list fly faster. */
const FASTEST_FLING = 8;
/** Milliseconds in which a flying list loses two thirds of its speed. */
const SLOW_DOWN = 325;
const FLIGHTS = 4;

/** Pushed on and on: each time the list flies off and slows down by itself. */
export async function fling(page: Page, row: Locator, distance: number): Promise<void> {
  await flingList(page, await listOf(row), distance);
}

/**
 * Per cent of slow frames in a list that has all its rows. What else the machine does can only add some, by a third of all
 * frames and for minutes: of a few flights the calmest tells most about the list.
 */
export async function slowShareOfFlings(page: Page, row: Locator, distance: number): Promise<number> {
  const list = await listOf(row);
  const shares: number[] = [];
  for (let flight = 0; flight < FLIGHTS; flight += 1) {
    await list.evaluate(element => element.scrollTo(0, 0));
    await page.waitForTimeout(1000);
    shares.push((await framesWhile(page, () => flingList(page, list, distance))).slowShare);
  }
  return Math.min(...shares);
}

async function listOf(row: Locator): Promise<ElementHandle<Element>> {
  const list = await row.evaluateHandle(element => {
    let parent = element.parentElement;
    while (parent && getComputedStyle(parent).overflowY !== 'auto') parent = parent.parentElement;
    return parent ?? element;
  });
  return list as ElementHandle<Element>;
}

async function flingList(page: Page, flown: ElementHandle<Element>, distance: number): Promise<void> {
  await page.evaluate(
    async ([list, whole, speed, slowDown]) => {
      let last = performance.now();
      let pushed = last;
      for (let scrolled = 0; scrolled < whole; ) {
        const now = await new Promise(requestAnimationFrame);
        if (now - pushed > 2 * slowDown) pushed = now;
        const step = speed * Math.exp((pushed - now) / slowDown) * (now - last);
        list.scrollTop += step;
        scrolled += step;
        last = now;
      }
    },
    [flown, distance, FASTEST_FLING, SLOW_DOWN] as const,
  );
}
