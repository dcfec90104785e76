import type { AddressInfo } from 'node:net';
import { buildForBrowser } from '../scripts/buildApp';
import { serve } from '../standin/serve';
import { saleOrderStore, someLinesOf } from '../standin/server/salesOrderActions';
import { slowShareOfFlings } from './fling';
import { showPhotos } from './photos';
import type { Bench, Row } from './Row';
import { ANSWERED, tellAnswer } from './tellAnswer';
import { untilDrawn } from './untilDrawn';

const LINES = 500;
/** Shorter than the list of so many lines. */
const SCROLLED = 20_000;

/** A large saved order in its older view. */
export async function measure(bench: Bench): Promise<Row[]> {
  await buildForBrowser('build/bench/app');
  const { http, business } = await serve({ port: 0, build: 'build/bench/app' });
  const orders = saleOrderStore.ordersOf(business);
  const products = business.rows('SELECT id FROM product ORDER BY id');
  const detail = products.flatMap(({ id }) => someLinesOf(business, Number(id))).slice(0, LINES);
  const [sample] = orders;
  if (!sample || detail.length < LINES) throw new Error(`The company sells only ${detail.length} goods.`);
  orders.push({ ...sample, id: '2', order_no: 'XS000002', document: { ...sample.document, detail } });

  const rows = await bench.onSlowPhone(async page => {
    await tellAnswer(page, '/SaleOrder/view');
    await showPhotos(page);
    // The app has come to rest by then.
    business.behave('/SaleOrder/view', { delay: 6000, times: 1 });
    const query = `route=SaleDetail&params=${encodeURIComponent('{"id":"2"}')}`;
    await page.goto(`http://localhost:${(http.address() as AddressInfo).port}/?${query}`);
    const drawn = await untilDrawn(page, ANSWERED, 'XS000002');
    await page.waitForTimeout(2000);
    const scrolling = await slowShareOfFlings(page, page.getByText('XS000002', { exact: true }), SCROLLED);
    return [
      {
        what: 'Older view of an order of 500 lines: first rows after the answer',
        figure: drawn,
        unit: 'ms',
        limit: 1500,
      },
      {
        what: 'Older view of an order: frames above 33 ms, scrolling',
        figure: scrolling,
        unit: '%',
        limit: 5,
      },
    ];
  });
  http.closeAllConnections();
  http.close();
  return rows;
}
