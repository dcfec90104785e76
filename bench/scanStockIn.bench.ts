/*
 * Takes a scanned supplier's order through linking into a new stock-in, then times a supplier
 * selection with 3,000 added companies. Two turns, each in its own slow-phone run, fill arrays
 * that are turned into medians at the end: scrolling is measured in the first turn, price typing
 * in the second, scanning, colours and the new stock-in in both. The suppliers are inserted after
 * these turns, so the figures of the scanned order are taken without them.
 */
import type { Page } from '@playwright/test';
import { codeOfOrder, supplierOrders } from '../standin/company/supplierOrders';
import type { BusinessServer } from '../standin/server/businessServer';
import { keysIn } from './keysIn';
import { showPhotos } from './photos';
import { type Bench, median, type Row } from './Row';
import { ANSWERED, tellAnswer } from './tellAnswer';
import { untilDrawn } from './untilDrawn';
import { untilOpened } from './untilOpened';

const NAME = 'Scanned order of 4,800 lines';
const ORDER = '100 products, 4,800 lines';
const FIRST = 'S701001';
/** As only the new stock-in writes it. */
const FIRST_AMOUNT = '1,704.00';
const COLORS = ['Black', 'Green', 'Navy'];
const SUPPLIERS = 3000;
const FIRST_SUPPLIER = 'Aa Tessuti';

interface StandIn {
  standin: { infrared: { read(code: string): boolean } };
}

/** A supplier's order of 100 products in 8 colours and 6 sizes, from the scanner to the new stock-in. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address, business } = await bench.serveApp();
  const linking: number[] = [];
  const taking: number[] = [];
  const choosing: number[] = [];
  const typing: number[] = [];
  const suppliers: number[] = [];
  const scrolling: Row[] = [];
  for (let turn = 0; turn < 2; turn += 1) {
    await bench.onSlowPhone(async page => {
      linking.push(await scan(page, address));
      await page.waitForTimeout(2000);
      if (turn === 0) {
        scrolling.push(await bench.scrolling(NAME, page.getByText(FIRST, { exact: true }).first()));
        // Loads the page and scans anew, so that the colours are chosen in a fresh list after the
        // scrolling. This scan's time is not kept.
        await scan(page, address);
      } else {
        await page.getByRole('button', { name: 'Purchase' }).first().tap();
        typing.push(await keysIn(page, 'Purchase', '1'));
      }
      // C1911, C1912 and C1913 are linked to Black, Green and Navy. Two turns of three colours
      // give six times for the median.
      for (const [at, color] of COLORS.entries())
        choosing.push(await chooseColor(page, `C191${at + 1}`, color));

      const opening = untilDrawn(page, 'click', FIRST_AMOUNT);
      await page.getByRole('button', { name: 'Next', exact: true }).tap();
      taking.push(await opening);
      await page.waitForTimeout(2000);
      if (turn === 0) {
        const first = page.getByText(FIRST_AMOUNT, { exact: true }).first();
        scrolling.push(await bench.scrolling('Its new stock-in', first));
      }
    });
  }
  addSuppliers(business);
  for (let turn = 0; turn < 3; turn += 1) {
    suppliers.push(
      await bench.onSlowPhone(page => untilOpened(page, address, 'SelectSupplier', FIRST_SUPPLIER)),
    );
  }
  return [
    {
      what: `${NAME}: first rows to link after its answer`,
      figure: median(linking),
      unit: 'ms',
    },
    { what: `${NAME}: a chosen colour`, figure: median(choosing), unit: 'ms' },
    { what: `${NAME}: a typed price`, figure: median(typing), unit: 'ms' },
    { what: 'Its new stock-in: first rows after the press', figure: median(taking), unit: 'ms' },
    ...scrolling,
    { what: '3,000 suppliers: first rows after opening', figure: median(suppliers), unit: 'ms' },
  ];
}

/** The time begins with the server's answer. */
async function scan(page: Page, address: string): Promise<number> {
  const order = supplierOrders.find(({ title }) => title === ORDER);
  if (!order) throw new Error(`No order ${ORDER}`);
  await showPhotos(page);
  // Has to come before goto: it adds an init script, which works only in documents loaded
  // afterwards.
  await tellAnswer(page, 'getSaleOrder');
  const company = JSON.stringify({ instock_logistics_funds: '0', instock: { instock_logistics_funds: '0' } });
  // Not by the camera, whose pictures the browser would search in the app's own thread.
  const query = new URLSearchParams({ route: 'CodeScanner', scanner: 'infrared', company });
  await page.goto(`${address}/?${query}`);
  await page.getByText('press the trigger').waitFor();
  await page.waitForTimeout(3000);
  // Listens before the code is read; a quick answer could otherwise pass unheard.
  const opening = untilDrawn(page, ANSWERED, FIRST);
  await page.evaluate(code => (window as unknown as StandIn).standin.infrared.read(code), codeOfOrder(order));
  return opening;
}

/** Milliseconds from the press on the colour until its field shows it. */
async function chooseColor(page: Page, theirs: string, color: string): Promise<number> {
  await page
    .getByRole('combobox', { name: `Colour ${theirs}` })
    .first()
    .tap();
  // A locator is looked up at each use, so it can be made before the menu is open.
  const option = page.getByRole('menuitem', { name: color, exact: true });
  await page.getByRole('menu').waitFor();
  await page.keyboard.type(color, { delay: 50 });
  await option.waitFor();
  await page.waitForTimeout(1000);
  // The menu item bears the same name as the chosen colour. Without the limit to comboboxes, the
  // item itself could end the timing before the field has changed.
  const choosing = untilDrawn(page, 'click', color, '[role=combobox]');
  await option.tap();
  const chosen = await choosing;
  await page.waitForTimeout(1000);
  return chosen;
}

/** Half of them have Chinese names, whose letters have to be looked up. */
function addSuppliers({ run }: BusinessServer): void {
  const firstId = 500_000;
  const signs = '华丽宏达金龙新美东方天海春秋红星长江明珠';
  // SQL for one character: the remainder runs from 0 to 19 for the 20 signs, and 1 is added
  // because substr counts from 1. For at = 50, at / 2 gives sign 6, and at / 40, which is 1 in
  // whole numbers, gives sign 2.
  const sign = (at: string) => `substr('${signs}', 1 + (${at}) % ${signs.length}, 1)`;
  // The recursion stops by itself at 3,000. Odd numbers get a Latin name, such as "Dori Knit 3"
  // from char(65 + 3), and even ones two signs with a common ending; the number at the end keeps
  // the names distinct.
  run(`WITH RECURSIVE numbers(at) AS (SELECT 1 UNION ALL SELECT at + 1 FROM numbers WHERE at < ${SUPPLIERS})
    INSERT INTO company (id, comp_name, comp_type, currency_id, to_hide)
    SELECT ${firstId} + at, CASE WHEN at % 2 THEN char(65 + at % 26) || 'ori Knit ' || at
      ELSE ${sign('at / 2')} || ${sign('at / 40')} || '制衣厂 ' || at END, 2, 1, 1 FROM numbers`);
  // The row that was "Bori Knit 1" gets the name whose appearance is timed. "Aa" sorts ahead of
  // the other Latin names made above.
  run(`UPDATE company SET comp_name = '${FIRST_SUPPLIER}' WHERE id = ${firstId} + 1`);
  // Finds the new companies by their id alone, so ids above 500,000 have to be free before this
  // function runs.
  run(
    `INSERT INTO factory_class_info (factory_id, factory_class_id) SELECT id, 1 FROM company WHERE id > ${firstId}`,
  );
}
