/*
 * Finds the company's own product, colour and size for a line of goods that may carry only a
 * supplier's ids or names. An id is settled for each kind by trying the line's own data first,
 * then earlier links in epc_relation, then the supplier's name, and goods are created where a name
 * is unknown. New links are stored on the way, so a later line with the same supplier ids is
 * recognised. Settling therefore writes to the tables, while looking up names only reads.
 */
import type { ServerState } from './businessServer';
import type { Fields } from './requestBody';

/** What products, colours and sizes are called by, here and in a supplier's system. */
const kinds = {
  product: { name: 'product_no', supplierName: 'order_product_no' },
  color: { name: 'color_name', supplierName: 'order_color_name' },
  size: { name: 'size_name', supplierName: 'order_size_name' },
} as const;
type Kind = keyof typeof kinds;

/**
 * The company's own goods for a line that may name them by the supplier's numbers alone. From then on the two are linked,
 * and what the company didn't have is created.
 */
export function settleGoods(server: ServerState, line: Fields): Fields {
  // A kind that can't be settled gets "0", so a line without a size may give product_id "12",
  // color_id "3" and size_id "0".
  const ids = Object.fromEntries(
    (Object.keys(kinds) as Kind[]).map(kind => [`${kind}_id`, settledId(server, kind, line)]),
  );
  // The product must be settled by now, as its id goes into these rows. They make the colour and
  // size belong to the product; NOT EXISTS keeps a repeated line from adding them twice.
  for (const kind of ['color', 'size'] as const) {
    if (ids[`${kind}_id`] === '0') continue;
    server.run(
      `INSERT INTO product_${kind} (product_id, ${kind}_id) SELECT :product_id, :id
       WHERE NOT EXISTS (SELECT 1 FROM product_${kind} WHERE product_id = :product_id AND ${kind}_id = :id)`,
      { product_id: ids.product_id, id: ids[`${kind}_id`] },
    );
  }
  return ids;
}

/**
 * An unknown product gives an empty record, but an unknown colour or size only leaves its own
 * names null, because those are left joins.
 */
export function namesOfGoods(server: ServerState, { product_id, color_id, size_id }: Fields): Fields {
  const [names] = server.rows(
    `SELECT p.product_no, p.product_name, c.color_name, c.color_no, z.size_name, z.size_no
     FROM product p LEFT JOIN color c ON c.id = :color_id LEFT JOIN size z ON z.id = :size_id WHERE p.id = :product_id`,
    { product_id: String(product_id), color_id: String(color_id ?? ''), size_id: String(size_id ?? '') },
  );
  return names ?? {};
}

/** What the user typed goes before what was linked earlier. */
export function settledId(server: ServerState, kind: Kind, line: Fields): string {
  const { name: column, supplierName } = kinds[kind];
  const theirs = idText(line[`order_${kind}_id`]);
  const linked = theirs && linkedId(server, kind, theirs);
  // An empty name must end here, or goods without a name would be created.
  const ofName = (text: unknown) => {
    const name = String(text ?? '').trim();
    // Where nothing is told apart by colour or size, the app names them so.
    if (name === '默认') return '';
    return name && (namedId(server, kind, name) || create(server, kind, name, line));
  };
  // The order matters for more than precedence: looking up a name may create goods, and the ||
  // chain stops that as soon as an earlier step has found an id.
  const id = idText(line[`${kind}_id`]) || ofName(line[column]) || linked || ofName(line[supplierName]);
  // A changed link is added as a new row and the old one stays. It takes effect because the lookup
  // picks the row with the highest id.
  if (theirs && id && id !== linked) {
    server.run(
      `INSERT INTO epc_relation (id, order_${kind}_id, ${kind}_id)
       SELECT MAX(id) + 1, :theirs, :id FROM epc_relation`,
      { theirs, id },
    );
  }
  return id || '0';
}

function linkedId(server: ServerState, kind: Kind, theirs: string): string {
  const [link] = server.rows(
    `SELECT ${kind}_id AS id FROM epc_relation WHERE order_${kind}_id = :theirs AND ${kind}_id > 0 ORDER BY id DESC LIMIT 1`,
    { theirs },
  );
  return idText(link?.id);
}

/**
 * Letter case is ignored, so a name typed as "red" finds "Red" instead of creating it again. Among
 * several matches the lowest to_hide goes first, then the lowest id.
 */
function namedId(server: ServerState, kind: Kind, name: string): string {
  const [row] = server.rows(
    `SELECT id FROM "${kind}" WHERE ${kinds[kind].name} = :name COLLATE NOCASE ORDER BY to_hide, id LIMIT 1`,
    { name },
  );
  return idText(row?.id);
}

function create(server: ServerState, kind: Kind, name: string, line: Fields): string {
  const id = String(server.rows(`SELECT MAX(id) + 1 AS id FROM "${kind}"`)[0]?.id);
  if (kind === 'product') {
    server.run(
      `INSERT INTO product (id, product_no, product_name, factory_id, lock_version, create_time, capability, dozen, to_hide)
       VALUES (:id, :name, :name, :factory_id, 1, datetime('now'), 1, 1, 1)`,
      { id, name, factory_id: idText(line.factory_id) || '0' },
    );
    // The line's price is kept as the new product's purchase price, type 1. Colours and sizes have
    // no price and get their id as their number.
    server.run(
      `INSERT INTO product_price_extend (id, product_id, price, type, client_type, currency_id)
       SELECT MAX(id) + 1, :id, :price, 1, 0, :currency_id FROM product_price_extend`,
      { id, price: String(line.price ?? ''), currency_id: idText(line.currency_id) || '0' },
    );
  } else {
    server.run(
      `INSERT INTO "${kind}" (id, ${kind}_name, ${kind}_no, to_hide, lock_version) VALUES (:id, :name, :id, 1, 1)`,
      { id, name },
    );
  }
  return id;
}

/**
 * An id of "0" means none, as a missing one does. Both become an empty text, which is what lets
 * the callers chain their choices with ||.
 */
function idText(id: unknown): string {
  const text = String(id ?? '').trim();
  return text === '0' ? '' : text;
}
