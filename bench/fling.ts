import type { Locator, Page } from '@playwright/test';

/** Pixels a millisecond: the phone lets no list fly faster. */
const FASTEST_FLING = 8;
/** Milliseconds in which a flying list loses two thirds of its speed. */
const SLOW_DOWN = 325;

/** Pushed on and on: each time the list flies off and slows down by itself. */
export async function fling(page: Page, row: Locator, distance: number): Promise<void> {
  const inList = await row.elementHandle();
  await page.evaluate(
    async ([element, whole, speed, slowDown]) => {
      let list = element?.parentElement;
      while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
      let last = performance.now();
      let pushed = last;
      for (let scrolled = 0; list && scrolled < whole; ) {
        const now = await new Promise(requestAnimationFrame);
        if (now - pushed > 2 * slowDown) pushed = now;
        const step = speed * Math.exp((pushed - now) / slowDown) * (now - last);
        list.scrollTop += step;
        scrolled += step;
        last = now;
      }
    },
    [inList, distance, FASTEST_FLING, SLOW_DOWN] as const,
  );
}
