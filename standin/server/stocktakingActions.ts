/*
 * Keeps track of who is counting which product and writes finished counts into the stock tables. A
 * product has to be locked by the user before a count of it is accepted, so the lock action comes
 * before the insert. An accepted count replaces rows in storage, after which the totals in
 * sale_storage are worked out again from them. The remaining functions let other code read the
 * locks and stock, or act as the colleague.
 */
import type { Action, ServerState } from './businessServer';
import { keptBeside, refusal } from './records';
import type { Fields } from './requestBody';
import { rowsOf } from './saleOrderStock';

interface Lock {
  userId: string;
  name: string;
}

/**
 * The requests carry no user of their own here: whatever comes in through the actions is done as
 * this one.
 */
const USER: Lock = { userId: '7', name: 'Anna Conti' };
const COLLEAGUE: Lock = { userId: '9', name: 'Marco Bruni' };

/** A colleague counts these. */
export const COLLEAGUES_PRODUCTS = ['12', '14'];

/** Who counts a product, by its id. */
const locksOf = keptBeside(() => new Map(COLLEAGUES_PRODUCTS.map(id => [id, COLLEAGUE])));

/** The stored counts, as they were sent. */
export const adjustmentsOf = keptBeside((): Fields[] => []);

export const stocktakingActions: Record<string, Action> = {
  '/App/appProductLock'({ body, server }) {
    // Splitting an empty text gives one empty entry, which the filter removes so that it is never
    // locked as a product.
    const ids = String(body.product_id ?? '')
      .split(',')
      .filter(Boolean);
    const locks = locksOf(server);
    // A product that nobody counts is treated as the user's, so it is free to be locked; only
    // another person's id makes it someone else's.
    const isOthers = (id: string) => (locks.get(id) ?? USER).userId !== USER.userId;
    const own = ids.filter(id => !isOthers(id));
    if (body.oper_type === 'unlock') {
      // Only the user's own locks are released; ids held by the colleague are passed over without
      // an error.
      for (const id of own) locks.delete(id);
      return {};
    }
    for (const id of own) locks.set(id, USER);
    return {
      data: {
        lock: own,
        locked_by_others: { list: lockRecords(server).filter(isAskedOf(ids.filter(isOthers))) },
      },
    };
  },

  '/Adjust/insert'({ body, server }) {
    const rows = rowsOf(body.detail);
    const locks = locksOf(server);
    if (rows.length === 0) return refusal('Nothing was counted.');
    // All rows are checked before the first write, so a refused count changes nothing. A product
    // without any lock is refused too, as its missing user id differs from the user's.
    if (rows.some(({ product_id }) => locks.get(String(product_id))?.userId !== USER.userId)) {
      return refusal('Someone else counts one of the products.');
    }
    // Zeroing must come before the counted rows are written, or it would wipe them out again. The
    // totals are summed last, since they read what both steps leave in storage.
    if (body.adjust_replenish_product === '1') emptyProducts(server, rows);
    for (const row of rows) setStock(server, row);
    sumUpStock(server);
    adjustmentsOf(server).push(body);
    // The id is the position in the list, counted from 1, so it stays unique only while stored
    // counts are not removed.
    return { id: String(adjustmentsOf(server).length) };
  },
};

/** As the host hands them to the screen. */
export function lockRecords(server: ServerState) {
  return [...locksOf(server)].map(([product_id, { userId, name }]) => ({
    product_id,
    user_id: userId,
    add_real_name: name,
  }));
}

/** The user counted them some other day, and never gave them back. */
export function leaveLocked(server: ServerState, ...productIds: string[]): void {
  // This sets the lock whoever holds it, unlike the lock action, which leaves a colleague's
  // product alone.
  for (const id of productIds) locksOf(server).set(id, USER);
}

/** A colleague begins to count a product, unless the user does, or has ended it. */
export function countElsewhere(server: ServerState, productId: string, begins = true): void {
  const locks = locksOf(server);
  const owner = locks.get(productId);
  if (begins && !owner) locks.set(productId, COLLEAGUE);
  // The comparison is by object identity, which works because the colleague's locks all hold this
  // one constant. A copy of it would never be released here.
  if (!begins && owner === COLLEAGUE) locks.delete(productId);
}

/** The stock of a product's colour and size. */
export function stockOf(
  server: ServerState,
  { product_id, color_id, size_id, warehouse_id }: Fields,
): number {
  // An empty warehouse adds up all warehouses. The sum over no rows would be null, so COALESCE
  // turns unknown goods into 0.
  const [stock] = server.rows(
    `SELECT COALESCE(SUM(quantity), 0) AS quantity FROM storage WHERE product_id = :product AND color_id = :color
       AND size_id = :size AND (:warehouse = '' OR warehouse_id = :warehouse)`,
    {
      product: String(product_id),
      color: String(color_id),
      size: String(size_id),
      warehouse: String(warehouse_id ?? ''),
    },
  );
  return Number(stock?.quantity);
}

function isAskedOf(ids: readonly string[]) {
  return ({ product_id }: { product_id: string }) => ids.includes(product_id);
}

/** Colours and sizes of the counted products of which no piece was found. */
function emptyProducts(server: ServerState, rows: readonly Fields[]): void {
  // Without a warehouse the product is zeroed everywhere. Rows are kept and not deleted, and a
  // product that occurs in several rows is merely zeroed again.
  for (const { product_id, warehouse_id } of rows) {
    server.run(
      `UPDATE storage SET quantity = 0 WHERE product_id = :product AND (:warehouse = '' OR warehouse_id = :warehouse)`,
      { product: String(product_id), warehouse: String(warehouse_id ?? '') },
    );
  }
}

/** Several rows may hold the same goods: one takes the counted stock, the others go. */
function setStock(server: ServerState, row: Fields): void {
  const goods = {
    product: String(row.product_id),
    color: String(row.color_id),
    size: String(row.size_id),
    warehouse: String(row.warehouse_id ?? ''),
  };
  // Deleting first means the counted quantity replaces the old stock instead of adding to it: rows
  // of 5 and 3 with a count of 6 leave one row of 6. If one count names the same goods twice, the
  // later row wins.
  server.run(
    `DELETE FROM storage WHERE product_id = :product AND color_id = :color AND size_id = :size
       AND (:warehouse = '' OR warehouse_id = :warehouse)`,
    goods,
  );
  // Without a warehouse the delete has cleared these goods in all of them, and the new row goes to
  // warehouse 1. A capability of 1 makes the quantity a number of single pieces.
  server.run(
    `INSERT INTO storage (product_id, warehouse_id, color_id, size_id, quantity, capability, dozen, mantissa)
     VALUES (:product, COALESCE(NULLIF(:warehouse, ''), 1), :color, :size, :quantity, 1, 1, 1)`,
    { ...goods, quantity: String(row.quantity) },
  );
}

/**
 * Every product's total is renewed, not just the counted ones. Only warehouses with to_hide = 1
 * are included, and a product with no stock in them gets 0.
 */
function sumUpStock(server: ServerState): void {
  server.run(
    `UPDATE sale_storage SET quantity = (
       SELECT COALESCE(SUM(s.quantity), 0) FROM storage s JOIN warehouse w ON w.id = s.warehouse_id AND w.to_hide = 1
       WHERE s.product_id = sale_storage.product_id)`,
  );
}
