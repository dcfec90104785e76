/*
 * Puts a stock-in of 500 lines into the store of the business and runs the shared carton
 * measurement on it in edit mode. The route parameters and the stored order use the same id, which
 * is how the screen can find it.
 */
import { stockInStore } from '../standin/server/stockInActions';
import { measureCarton } from './measureCarton';
import type { Bench } from './Row';

const LINES = 500;
const ID = '900';

/** The carton comes into an order that has many lines already. */
export const measure = (bench: Bench) =>
  measureCarton(bench, {
    name: 'Stock-in of 500 lines',
    route: 'StockInOrder',
    params: { mode: 'edit', id: ID },
    pieces: LINES,
    prepare(business) {
      const goods = business.rows(
        `SELECT p.id AS product_id, p.factory_id, s.currency_id, pc.color_id, ps.size_id FROM product p
         JOIN company s ON s.id = p.factory_id JOIN product_color pc ON pc.product_id = p.id
         JOIN product_size ps ON ps.product_id = p.id WHERE p.id > 60 AND p.to_hide = 1 ORDER BY p.id LIMIT ${LINES}`,
      );
      // Each database value becomes text, and the fixed fields are laid over them. A line's id is
      // its position plus one, so the first is "1".
      const detail = goods.map((line, at) => ({
        ...Object.fromEntries(Object.entries(line).map(([name, value]) => [name, String(value)])),
        id: String(at + 1),
        price: '10',
        quantity: '1',
        discount: '1',
        capability: '1',
        dozen: '1',
        mantissa: '1',
      }));
      stockInStore.ordersOf(business).push({
        id: ID,
        lock_version: '1',
        order_no: `RK${ID}`,
        document: { warehouse_id: '1', real_arrive_date: '2026-12-01', detail },
      });
    },
  });
