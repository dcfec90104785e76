import type { Page } from '@playwright/test';
import { type Bench, median, type Row } from './Row';
import { untilDrawn } from './untilDrawn';

const TAPS = 10;

interface StandIn {
  standin: {
    answer(module: string, method: string, fn: () => Promise<unknown>): void;
    startRoot(route: string): void;
  };
}

/** The print settings with all built-in options. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp();
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`${address}/?route=RNPreloadScreen`);
    await page.waitForFunction(() => 'standin' in window);
    await page.waitForTimeout(3000);
    const drawing = untilDrawn(page, 'answered', 'Sales and orders');
    await page.evaluate(() => {
      const { standin } = window as unknown as StandIn;
      // The last of the answers that the screen waits for.
      standin.answer('PrintSetting', 'getLocalPrintConfig', async () => {
        dispatchEvent(new Event('answered'));
      });
      standin.startRoot('PrintDynamicSetting');
    });
    const drawn = await drawing;
    await page.waitForTimeout(2000);
    return [
      { what: 'Print settings: drawn after the last answer', figure: drawn, unit: 'ms' },
      {
        what: 'Print settings: a tapped radio',
        figure: await taps(page, 'radio', ['Large', 'Standard']),
        unit: 'ms',
      },
      {
        what: 'Print settings: a tapped switch',
        figure: await taps(page, 'switch', ['Thermal paper']),
        unit: 'ms',
      },
    ];
  });
  return rows;
}

/** From the lifted finger until the control shows its new state. */
async function taps(page: Page, role: 'radio' | 'switch', names: readonly string[]): Promise<number> {
  const taken: number[] = [];
  for (let tap = 0; tap < TAPS; tap += 1) {
    // The names take turns: Large, Standard, Large and so on, while a lone switch is toggled each
    // time. Each tap has to change the state, so Large must not be chosen at the start, or the
    // wait below would not end.
    const control = page.getByRole(role, { name: names[tap % names.length], exact: true });
    const changing = control.evaluate(async element => {
      const before = element.getAttribute('aria-checked');
      const since = await new Promise<number>(resolve => {
        // Capturing on the window hears the lifted finger before the control's own handlers do, so
        // their work is part of the time.
        addEventListener('touchend', () => resolve(performance.now()), { once: true, capture: true });
      });
      while (element.getAttribute('aria-checked') === before) await new Promise(requestAnimationFrame);
      return performance.now() - since;
    });
    await control.tap();
    taken.push(await changing);
    await page.waitForTimeout(500);
  }
  return median(taken);
}
