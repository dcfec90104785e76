/*
 * Keeps storage in step with orders. moveStock goes through a document's lines, changeStorage
 * alters the storage row of each place, and sale_storage is then worked out anew for the products
 * concerned. Sales call it with 1 and stock-ins with -1; the opposite direction undoes either.
 */
import type { ServerState } from './businessServer';
import type { Fields } from './requestBody';

/** What an order's lines take out of the storage, or put back, and the cartons that lines have opened for it. */
export function moveStock(
  server: ServerState,
  document: Fields | undefined,
  direction: 1 | -1,
  opening: readonly Fields[] = [],
): void {
  const lines = rowsOf(document?.detail);
  // The skip holds in both directions, so undoing doesn't take out what never came in. A returned
  // quantity of -2 with direction 1 adds 2.
  for (const line of lines) {
    // Goods that can't be sold again never come back into stock.
    if (line.is_use !== '2') changeStorage(server, line, line, -direction * Number(line.quantity));
  }
  for (const line of opening) {
    // The record is nested two deep. Opened pieces go against the line's own direction: a sale
    // adds them to storage.
    for (const opened of rowsOf(line.devanning_detail).flatMap(rowsOf)) {
      changeStorage(server, line, opened, direction * Number(opened.quantity));
    }
  }
  // This must follow the changes above, as it sums up storage. The set spares repeated work for a
  // product on several lines.
  const products = new Set([...lines, ...opening].map(({ product_id }) => String(product_id)));
  for (const product_id of products) {
    server.run(
      `UPDATE sale_storage SET quantity = (
         SELECT COALESCE(SUM(s.quantity), 0) FROM storage s JOIN warehouse w ON w.id = s.warehouse_id AND w.to_hide = 1
         WHERE s.product_id = sale_storage.product_id) WHERE product_id = :product_id`,
      { product_id },
    );
  }
}

/** The rows of a form's numbered record. */
export function rowsOf(record: unknown): Fields[] {
  // Arrays and objects both work, and null or undefined gives no rows. Keys that are whole numbers
  // come in ascending order, however they were posted.
  return Object.values((record ?? {}) as Record<string, Fields>);
}

function changeStorage(server: ServerState, goods: Fields, carton: Fields, quantity: number): void {
  // Capability and mantissa come from the carton, the rest from the goods. These seven values
  // together tell one storage row from another.
  const place = {
    product_id: String(goods.product_id),
    warehouse_id: String(goods.warehouse_id ?? '1'),
    color_id: String(goods.color_id ?? '0'),
    size_id: String(goods.size_id ?? '0'),
    capability: String(carton.capability || 1),
    dozen: String(goods.dozen || 1),
    mantissa: String(carton.mantissa || goods.mantissa || 1),
  };
  const columns = Object.keys(place);
  const condition = columns.map(column => `${column} = :${column}`).join(' AND ');
  const [held] = server.rows(`SELECT rowid FROM storage WHERE ${condition} LIMIT 1`, place);
  if (held) {
    server.run('UPDATE storage SET quantity = quantity + :quantity WHERE rowid = :rowid', {
      quantity,
      rowid: held.rowid,
    });
    return;
  }
  // A place that storage doesn't know yet gets its own row, even with a quantity below zero.
  server.run(
    `INSERT INTO storage (${columns.join(', ')}, quantity) VALUES (${columns.map(column => `:${column}`).join(', ')}, :quantity)`,
    { ...place, quantity },
  );
}
