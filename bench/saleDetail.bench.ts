/*
 * Adds an order of 500 lines to the saved orders of the business, opens it in the older view, and
 * measures the first rows after the answer and then the scrolling. The order has to be in the
 * store before the page asks for it.
 */
import { saleOrderStore, someLinesOf } from '../standin/server/salesOrderActions';
import { showPhotos } from './photos';
import type { Bench, Row } from './Row';
import { ANSWERED, tellAnswer } from './tellAnswer';
import { untilDrawn } from './untilDrawn';

const LINES = 500;

/** A large saved order in its older view. */
export async function measure(bench: Bench): Promise<Row[]> {
  const { address, business } = await bench.serveApp();
  const orders = saleOrderStore.ordersOf(business);
  const products = business.rows('SELECT id FROM product ORDER BY id');
  const detail = products.flatMap(({ id }) => someLinesOf(business, Number(id))).slice(0, LINES);
  const [sample] = orders;
  if (!sample || detail.length < LINES) throw new Error(`The company sells only ${detail.length} goods.`);
  // Copies a saved order and changes only its id, number and lines, so that the other fields stay
  // as the store holds them.
  orders.push({ ...sample, id: '2', order_no: 'XS000002', document: { ...sample.document, detail } });

  const rows = await bench.onSlowPhone(async page => {
    await tellAnswer(page, '/SaleOrder/view');
    await showPhotos(page);
    // The app has come to rest by then.
    business.behave('/SaleOrder/view', { delay: 6000, times: 1 });
    const query = `route=SaleDetail&params=${encodeURIComponent('{"id":"2"}')}`;
    await page.goto(`${address}/?${query}`);
    // The listener goes in after the page has loaded; the answer, held back for six seconds,
    // leaves time for that.
    const drawn = await untilDrawn(page, ANSWERED, 'XS000002');
    await page.waitForTimeout(2000);
    return [
      {
        what: 'Older view of an order of 500 lines: first rows after the answer',
        figure: drawn,
        unit: 'ms',
      },
      await bench.scrolling('Older view of an order', page.getByText('XS000002', { exact: true })),
    ];
  });
  return rows;
}
