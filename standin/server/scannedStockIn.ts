/*
 * Handles what a supplier's scanned order adds to a stock-in: it is let in once, its lines are
 * given the supplier's names, and its prices are kept. Product stock-ins use these three functions
 * from outside; accessories and cloth have their stores here, made by one function. For them
 * insertMaterials refuses or names first, and the store's onChange then finds or creates the
 * material, links it to the supplier's number and keeps its price.
 */
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { createOrderStore, type StoredOrder } from './orderStore';
import type { Fields } from './requestBody';
import { rowsOf } from './saleOrderStock';
import { settledId } from './supplierGoods';
import { materialLinks, supplierNames } from './supplierRows';

/** What is special about goods that come in with a supplier's scanned sale order. */

const IS_IN_ALREADY = -1;

/** A supplier's order comes in once. */
export function refusalOfSecond({ body }: ActionCall, orders: readonly StoredOrder[]): Answer | undefined {
  // Both ids must be there, so orders that were typed by hand never match one another. Only
  // inserts ask this: an update would find itself.
  const { sys_id, sale_order_id } = body;
  const earlier = orders.find(
    ({ document }) =>
      sys_id && sale_order_id && document.sys_id === sys_id && document.sale_order_id === sale_order_id,
  );
  return earlier && { status: IS_IN_ALREADY, info: `This order is in already: ${earlier.order_no}` };
}

/** The app sends the supplier's numbers alone; his order has the names, under which missing goods are created. */
export function namedBySupplier(line: Fields): Fields {
  if (!line.order_product_id) return line;
  const { order_product_id, order_color_id, order_size_id } = line;
  const [product = 0, color = 0, size = 0] = [order_product_id, order_color_id, order_size_id].map(Number);
  const { is_related: _, ...names } = supplierNames({ product, color, size }, {});
  // What the line itself says wins over the supplier's names. is_related is left out, as it is no
  // name.
  return { ...names, ...line };
}

/** What the item costs from now on. */
export function keepPrices(server: ServerState, kind: 'product' | 'accessory' | 'cloth', line: Fields): void {
  const id = String(line[`${kind}_id`]);
  for (const { type, client_type = 0, currency_id = 0, price } of rowsOf(line.price_list)) {
    // An empty price leaves the kept one alone, while 0 is written like any other.
    if (price === '' || price === undefined) continue;
    // Accessories and cloth have a single price, so the last one in the list stays.
    if (kind !== 'product') {
      server.run(`UPDATE ${kind} SET price = :price WHERE id = :id`, { id, price: String(price) });
      continue;
    }
    const place = {
      id,
      type: String(type),
      client_type: String(client_type),
      currency_id: String(currency_id || 0),
    };
    const condition =
      'product_id = :id AND type = :type AND client_type = :client_type AND currency_id = :currency_id';
    // Deleting first leaves one row for each type, client type and currency, where inserting alone
    // would pile them up. In the other order the new row would be deleted as well.
    server.run(`DELETE FROM product_price_extend WHERE ${condition}`, place);
    server.run(
      `INSERT INTO product_price_extend (id, product_id, type, client_type, currency_id, price)
       SELECT MAX(id) + 1, :id, :type, :client_type, :currency_id, :price FROM product_price_extend`,
      { ...place, price: String(price) },
    );
  }
}

export const accessoryStore = createMaterialStore('accessory', '/AccessoryInstock', 'FL');
const clothStore = createMaterialStore('cloth', '/ClothInstock', 'BL');

export const materialStockInActions: Record<string, Action> = {
  '/AccessoryInstock/insert': call => insertMaterials(accessoryStore, '/AccessoryInstock/insert', call),
  '/ClothInstock/insert': call => insertMaterials(clothStore, '/ClothInstock/insert', call),
};

type MaterialStore = ReturnType<typeof createMaterialStore>;

function insertMaterials(store: MaterialStore, name: string, call: ActionCall): Answer | Promise<Answer> {
  // The names must be there before the store sees the lines, because materialId may create goods
  // under them. The call's own body isn't changed.
  const detail = rowsOf(call.body.detail).map(namedBySupplier);
  // The refusal comes first, so a second arrival of the same order never reaches the store and
  // changes no prices.
  return (
    refusalOfSecond(call, store.ordersOf(call.server)) ??
    store.actions[name]?.({ ...call, body: { ...call.body, detail } }) ??
    {}
  );
}

/** Their stock isn't on the phone. */
function createMaterialStore(kind: 'accessory' | 'cloth', controller: string, numberPrefix: string) {
  return createOrderStore({
    controller,
    idName: `${kind}_instock_id`,
    numberName: `${kind}_instock_no`,
    numberPrefix,
    check({ detail }) {
      const lines = rowsOf(detail);
      if (lines.length === 0) return 'The order has no goods.';
      // Text that is no number fails the comparison and is refused like 0.
      return lines.every(({ quantity }) => Number(quantity) > 0) ? undefined : 'A line has no quantity.';
    },
    onChange(server, document) {
      for (const line of rowsOf(document?.detail)) {
        // The id has to be settled first, since the link and keepPrices both read it from the
        // line. A deleted order has no document, so its links and prices stay.
        line[`${kind}_id`] = String(line[`${kind}_id`] || '') || materialId(server, kind, line);
        materialLinks(server)[kind].set(String(line.order_product_id), String(line[`${kind}_id`]));
        for (const part of ['color', 'size'] as const) line[`${part}_id`] = settledId(server, part, line);
        keepPrices(server, kind, line);
      }
    },
  });
}

/** By the name that the user typed, else that of the supplier, under which it may have to be created. */
function materialId(server: ServerState, kind: 'accessory' | 'cloth', line: Fields): string {
  // A typed name goes before the link, which lets the user tie the supplier's number to another
  // material. Blanks alone count as not typed.
  const typed = String(line[`${kind}_name`] ?? '').trim();
  const linked = materialLinks(server)[kind].get(String(line.order_product_id));
  if (typed === '' && linked) return linked;
  const name = typed || String(line.order_product_no);
  const find = () => server.rows(`SELECT id FROM ${kind} WHERE ${kind}_name = :name LIMIT 1`, { name })[0];
  if (!find()) {
    server.run(`INSERT INTO ${kind} (id, ${kind}_name, to_hide) SELECT MAX(id) + 1, :name, 1 FROM ${kind}`, {
      name,
    });
  }
  // Read once more, because a material that was just inserted got its id inside the SQL. If
  // several share the name, one of them is taken.
  return String(find()?.id);
}
