/*
 * Looks up the present name and type of an order's customer in the local database and returns both
 * as a patch if either differs. A missing id, a missing row, equal names and a failed read all end
 * in undefined, so that the caller can keep what it shows.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { readLocalRows } from '#/order/lines/runLocalSql';

/**
 * The LEFT JOIN keeps a customer without a type; its type then becomes empty text below.
 */
const CUSTOMER_NAME_SQL = [
  'SELECT company.comp_name, client_type.client_type_name FROM company',
  'LEFT JOIN client_type ON client_type.id = company.detail_type',
  'WHERE company.id = :id AND company.to_hide = 1 AND company.comp_type = 1 LIMIT 1',
].join(' ');

/** The names that the shown order's customer has by now, where they differ. */
export async function renamedCustomer(shown: OrderDraft): Promise<OrderDraftPatch | undefined> {
  const { customerId: id, customerName, customerTypeName } = shown;
  if (id === '') return undefined;
  try {
    const [row] = await readLocalRows(CUSTOMER_NAME_SQL, { id }, { scene: 'sales-order-detail-customer' });
    const name = row?.comp_name;
    const type = row?.client_type_name ?? '';
    if (typeof name !== 'string' || typeof type !== 'string') return undefined;
    if (name === customerName && type === customerTypeName) return undefined;
    return { customerName: name, customerTypeName: type };
  } catch (error) {
    console.warn('[SalesOrderScreen] refresh detail customer failed:', error);
    return undefined;
  }
}
