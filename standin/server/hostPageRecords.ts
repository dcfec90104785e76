import type { ServerState } from './businessServer';

/** What the host's pages for a new supplier or product store, and then tell the app in a notice. */
export function storeFromHostPage(server: ServerState, action: string, page: URLSearchParams): object {
  return action === 'newProductAction' ? newProduct(server, page) : newSupplier(server, page);
}

function newSupplier({ rows, run }: ServerState, page: URLSearchParams) {
  const id = nextId(rows, 'company');
  const name = page.get('factoryName') || `Supplier ${id}`;
  run(
    `INSERT INTO company (id, comp_type, comp_name, comp_no, currency_id, to_hide)
     VALUES (:id, 2, :name, :number, 2, 1)`,
    { id, name, number: `F${id}` },
  );
  run('INSERT INTO factory_class_info SELECT :id, id FROM factory_class', { id });
  return { factoryID: String(id), factoryName: name, currency_id: '2' };
}

function newProduct({ rows, run }: ServerState, page: URLSearchParams) {
  const id = nextId(rows, 'product');
  const name = page.get('productName') || `N${id}`;
  run(
    `INSERT INTO product (id, product_no, product_name, factory_id, lock_version, create_time, capability, dozen, to_hide)
     VALUES (:id, :name, :name, :factory_id, 1, datetime('now'), 10, 1, 1)`,
    { id, name, factory_id: Number(page.get('factoryId')) || 0 },
  );
  return { productID: String(id), productNo: name };
}

function nextId(rows: ServerState['rows'], table: 'company' | 'product'): number {
  return Number(rows(`SELECT MAX(id) + 1 AS id FROM ${table}`)[0]?.id);
}
