import type { Page } from '@playwright/test';

export interface Frames {
  /** Milliseconds. */
  longest: number;
  /** Per cent of the frames that took more than 33 ms. */
  slowShare: number;
}

/** How evenly the page draws while something happens. */
export async function framesWhile(page: Page, work: () => Promise<void>): Promise<Frames> {
  await page.evaluate(() => {
    const frames: number[] = [];
    Object.assign(window, { frames });
    const record = (time: number) => {
      frames.push(time);
      if ((window as unknown as { frames: number[] }).frames === frames) requestAnimationFrame(record);
    };
    requestAnimationFrame(record);
  });
  await work();
  const times = await page.evaluate(() => {
    const { frames } = window as unknown as { frames: number[] };
    Object.assign(window, { frames: [] });
    return frames;
  });
  const lengths = times.slice(1).map((time, at) => time - (times[at] ?? time));
  // A frame at 30 per second takes 33.3 ms.
  const slow = lengths.filter(length => length > 34).length;
  return { longest: Math.max(...lengths), slowShare: (100 * slow) / lengths.length };
}
