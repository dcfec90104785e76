/*
 * Opens the customer list on the slow phone, searches it for one name, resets the search and
 * scrolls, each step on the page as the former one left it.
 */
import type { Bench, Row } from './Row';
import { untilDrawn } from './untilDrawn';
import { untilOpened } from './untilOpened';

const SEARCH_PAUSE = 300;

/** The customer list of a company with 5,000 customers. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address } = await bench.serveApp({ large: true });
  const rows = await bench.onSlowPhone(async page => {
    const opened = await untilOpened(page, address, 'ClientList', 'Abbigliamento Conti');

    await page.waitForTimeout(1000);
    const searching = untilDrawn(page, 'input', "d'Aubigné 2");
    await page.getByPlaceholder('Name, phone or tax number').fill("d'aubigné 2");
    // The 300 ms of SEARCH_PAUSE are taken off: rows drawn 850 ms after the input count as 550.
    const searched = (await searching) - SEARCH_PAUSE;
    const first = page.getByText('Abbigliamento Conti', { exact: true }).first();
    await page.getByRole('button', { name: 'Reset' }).first().tap();
    // Scrolling is measured around this row, which has to be back after the search.
    await first.waitFor();

    return [
      { what: 'Customer list: first rows after opening', figure: opened, unit: 'ms' },
      { what: 'Customer list: rows of a search', figure: searched, unit: 'ms' },
      await bench.scrolling('Customer list', first),
    ];
  });
  return rows;
}
