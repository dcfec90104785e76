/*
 * Holds the yarn orders of a server and the small readers that the order actions share. The first
 * orders are generated from the database's products, colours and brands, and the actions then add
 * to, change and remove from that same array. readDay and entriesOf bring form values into one
 * shape before they are compared or stored.
 */
import type { YarnColor, YarnOrder } from '../company/yarnOrderFlow';
import { createYarnOrder } from '../company/yarnOrders';
import type { ServerState } from './businessServer';
import { keptBeside } from './records';

/** Sales are made of the first forty; a large company has as many as a long list takes. */
const ORDERS = 40;
const MANY_ORDERS = 600;

/**
 * The order at position 0 is number 1 and takes its colours from product 1 and its brand from
 * client 1, and so on. A client without a brand leaves brand_name empty.
 */
export const yarnOrdersOf = keptBeside((server): YarnOrder[] => {
  const count = orderCount(server);
  return Array.from({ length: count }, (_, at) =>
    createYarnOrder(at + 1, count, {
      colors: colorsOfProduct(server, at + 1),
      brand_name: String(
        server.rows('SELECT brand_name FROM client_brand_name WHERE client_id = :id ORDER BY id', {
          id: at + 1,
        })[0]?.brand_name ?? '',
      ),
    }),
  );
});

/**
 * More than 1000 products mark a large company, which gets 600 orders; 1000 or fewer give 40.
 */
export function orderCount({ rows }: ServerState): number {
  return Number(rows('SELECT COUNT(*) AS count FROM product')[0]?.count) > 1000 ? MANY_ORDERS : ORDERS;
}

export function findYarnOrder(server: ServerState, id: unknown): YarnOrder | undefined {
  return yarnOrdersOf(server).find(order => order.id === String(id));
}

export function colorsOfProduct({ rows }: ServerState, productId: unknown): YarnColor[] {
  // Sorting by colour id keeps the rows in the same order at each call, which matters because
  // yarns and quantities refer to a row by its position.
  const colors = rows(
    `SELECT c.id AS color_id, c.color_no, c.color_name FROM product_color pc JOIN color c ON c.id = pc.color_id
     WHERE pc.product_id = :productId ORDER BY c.id`,
    { productId: String(productId) },
  );
  return colors.map(({ color_id, color_no, color_name }) => ({
    color_id: String(color_id),
    color_no: String(color_no),
    color_name: String(color_name),
  }));
}

/** "21/12/26" and "2026-12-21" as the latter; today in place of none. */
export function readDay(value: unknown): string {
  const text = String(value ?? '');
  const [, day, month, year] = text.match(/^(\d\d)\/(\d\d)\/(\d\d)$/) ?? [];
  // A text that isn't in the short form is cut to ten characters, which drops a time: "2026-12-21
  // 08:42" gives "2026-12-21". Today is the day in UTC.
  return (day ? `20${year}-${month}-${day}` : text.slice(0, 10)) || new Date().toISOString().slice(0, 10);
}

/** Lists come as records, too, with gaps. */
export function entriesOf(list: unknown): Record<string, unknown>[] {
  // Keys are dropped and gaps close up: { 0: a, 2: b } gives [a, b]. Anything that isn't an object
  // gives an empty list, so callers can loop without checking.
  return typeof list === 'object' && list !== null ? (Object.values(list) as Record<string, unknown>[]) : [];
}
