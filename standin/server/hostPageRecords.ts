/*
 * Stores a new customer, supplier, yarn, accessory or product from the query of a host page. The
 * action picks a function that takes the next free id, falls back to a name made from it, inserts
 * the row, and returns the fields for the notice. Ids go out as strings, though the tables get
 * numbers.
 */
import type { ServerState } from './businessServer';

type HostPage = (server: ServerState, page: URLSearchParams) => object;

const pages: Record<string, HostPage> = {
  newProductAction: newProduct,
  newClientAction: newClient,
  newClothAction: newCloth,
  newAccessoryAction: newAccessory,
};

/** What the host's pages for new records store, and then tell the app in a notice. */
export function storeFromHostPage(server: ServerState, action: string, page: URLSearchParams): object {
  // An action that isn't in the table stores a supplier, so a new kind of page needs its entry
  // above.
  return (pages[action] ?? newSupplier)(server, page);
}

function newClient({ rows, run }: ServerState, page: URLSearchParams) {
  // Suppliers have higher numbers.
  const [last] = rows('SELECT MAX(id) + 1 AS id FROM company WHERE comp_type = 1');
  const id = Number(last?.id);
  // An empty name gets the fallback as well as a missing one. Customer 58 would be "Customer 58"
  // with the number K00058.
  const name = page.get('clientName') || `Customer ${id}`;
  run(
    `INSERT INTO company (id, comp_type, comp_name, comp_no, currency_id, detail_type, employee_id, discount, to_hide)
     VALUES (:id, 1, :name, :number, 2, 1, 1, 10, 1)`,
    { id, name, number: `K${String(id).padStart(5, '0')}` },
  );
  return { clientID: String(id), clientName: name };
}

function newCloth({ rows, run }: ServerState, page: URLSearchParams) {
  const id = nextId(rows, 'cloth');
  const name = page.get('clothName') || `Yarn ${id}`;
  run('INSERT INTO cloth (id, cloth_name, cloth_type, price, to_hide) VALUES (:id, :name, 1, 4, 1)', {
    id,
    name,
  });
  return { clothID: String(id), clothName: name, clothType: '1' };
}

function newAccessory({ rows, run }: ServerState, page: URLSearchParams) {
  const id = nextId(rows, 'accessory');
  const name = page.get('accessoryName') || `Accessory ${id}`;
  run('INSERT INTO accessory (id, accessory_name, price, to_hide) VALUES (:id, :name, 1, 1)', { id, name });
  return { accessoryID: String(id), accessoryName: name };
}

function newSupplier({ rows, run }: ServerState, page: URLSearchParams) {
  const id = nextId(rows, 'company');
  const name = page.get('factoryName') || `Supplier ${id}`;
  run(
    `INSERT INTO company (id, comp_type, comp_name, comp_no, currency_id, to_hide)
     VALUES (:id, 2, :name, :number, 2, 1)`,
    { id, name, number: `F${id}` },
  );
  // Puts the new supplier into every factory class, so that a search for factories by class finds
  // it whatever the process. The insert names no columns: the supplier's id has to come first.
  run('INSERT INTO factory_class_info SELECT :id, id FROM factory_class', { id });
  return { factoryID: String(id), factoryName: name, currency_id: '2' };
}

function newProduct({ rows, run }: ServerState, page: URLSearchParams) {
  const id = nextId(rows, 'product');
  const name = page.get('productName') || `N${id}`;
  // The one name fills both number and name. A missing or unreadable factory becomes 0.
  run(
    `INSERT INTO product (id, product_no, product_name, factory_id, lock_version, create_time, capability, dozen, to_hide)
     VALUES (:id, :name, :name, :factory_id, 1, datetime('now'), 10, 1, 1)`,
    { id, name, factory_id: Number(page.get('factoryId')) || 0 },
  );
  return { productID: String(id), productNo: name };
}

/**
 * The table's name goes into the SQL as text, since a parameter can't stand for it; the closed
 * type keeps page input out of it.
 */
function nextId(rows: ServerState['rows'], table: 'company' | 'product' | 'cloth' | 'accessory'): number {
  return Number(rows(`SELECT MAX(id) + 1 AS id FROM ${table}`)[0]?.id);
}
