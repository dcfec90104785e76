import type { Page } from '@playwright/test';

export const ANSWERED = 'answered';

/**
 * The page hears of the answers to this request before the app does. The browser's tools, which slow it down, copy each
 * answer in the page's own time, a large one for 300 ms: the app gets it after that.
 */
export async function tellAnswer(page: Page, request: string): Promise<void> {
  await page.addInitScript(
    ([wanted, answered]) => {
      const { open } = XMLHttpRequest.prototype;
      XMLHttpRequest.prototype.open = function (this: XMLHttpRequest, ...settings: unknown[]) {
        if (String(settings[1]).includes(wanted)) {
          const hold = (event: Event) => {
            event.stopImmediatePropagation();
            setTimeout(() => {
              dispatchEvent(new Event(answered));
              this.dispatchEvent(new ProgressEvent('loadend'));
            });
          };
          this.addEventListener('loadend', hold, { once: true });
        }
        return open.apply(this, settings as Parameters<typeof open>);
      } as typeof open;
    },
    [request, ANSWERED] as const,
  );
}
