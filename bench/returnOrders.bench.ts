import type { Bench, Row } from './Row';

/** Of a thousand orders with their remarks and headings. */
const WHOLE_HEIGHT = 74_000;

/** The list of returns once the user has gone through a thousand of them. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp({ large: true });
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`${address}/?route=ReturnOrderList`);
    const first = page.getByRole('button', { name: /^TH/ }).first();
    await first.waitFor();
    await first.evaluate(async (row, height) => {
      let list = row.parentElement;
      while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
      while (list && list.scrollHeight < height) {
        list.scrollTop = list.scrollHeight;
        await new Promise(resolve => setTimeout(resolve, 50));
      }
      if (list) list.scrollTop = 0;
    }, WHOLE_HEIGHT);
    await page.waitForTimeout(2000);
    return [await bench.scrolling('List of 1,000 returns', first)];
  });
  return rows;
}
