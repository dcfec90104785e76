import type { Page } from '@playwright/test';

/** Milliseconds from the next event of this name until a frame shows this text, or shows it in such an element. */
export async function untilDrawn(page: Page, eventName: string, text: string, inside = '*'): Promise<number> {
  return page.evaluate(
    async ([name, wanted, selector]) => {
      const isOnScreen = () => {
        const found = document.evaluate(`//*[text()="${wanted}"]`, document.body);
        for (let node = found.iterateNext(); node; node = found.iterateNext()) {
          const element = node as Element;
          const { left, top } = element.getBoundingClientRect();
          if (!element.closest(selector)) continue;
          if (element.checkVisibility() && left < innerWidth && top < innerHeight) return true;
        }
        return false;
      };
      const since = await new Promise<number>(resolve => {
        addEventListener(name, () => resolve(performance.now()), { once: true, capture: true });
      });
      while (!isOnScreen()) await new Promise(requestAnimationFrame);
      return performance.now() - since;
    },
    [eventName, text, inside] as const,
  );
}
