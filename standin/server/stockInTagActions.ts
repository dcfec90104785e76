/*
 * Answers two questions asked while goods come in: what the scanned tags stand for, and what
 * products cost to buy. Each tag is decoded into supplier numbers, checked for a stock-in that
 * already holds it, and joined with the goods those numbers are linked with. Tags with equal
 * results are then gathered into one row with a count.
 */
import { supplierNumbersOf } from '../company/tags';
import type { Action, ServerState } from './businessServer';
import { purchasePriceOf } from './cartActions';
import type { Fields } from './requestBody';
import { rowOfNumbers } from './supplierRows';
import { tagPlaceOf } from './tagPlaces';

const CAME_IN = '/Instock';

/** What the server knows of tags and goods that come in from suppliers. */
export const stockInTagActions: Record<string, Action> = {
  '/App/getCrossInstockByEpc'({ body, server }) {
    const rows = new Map<string, Fields & { epc_list: string[] }>();
    for (const epc of Object.values(body.epc ?? {}).map(String)) {
      const row = rowOfTag(server, epc, String(body.factory_id ?? ''));
      if (!row) continue;
      // The key is the row before tags and quantity are added, so tags merge only if goods and
      // stock-in both agree. Two equal tags give one row with quantity 2: the list read here is
      // still the old one, hence the + 1.
      const key = JSON.stringify(row);
      const { epc_list } = rows.get(key) ?? { epc_list: [] };
      rows.set(key, { ...row, epc_list: [...epc_list, epc], quantity: epc_list.length + 1 });
    }
    return { mapped_detail: [...rows.values()] };
  },

  '/App/getInsockPriceList': ({ body, server }) => ({
    rs: String(body.product_id)
      .split(',')
      .map(product_id => ({
        product_id,
        edml_instock_price: purchasePriceOf(server, product_id, body) ?? '',
      })),
  }),
};

function rowOfTag(server: ServerState, epc: string, wantedSupplier: string): Fields | undefined {
  const numbers = supplierNumbersOf(epc);
  if (!numbers) return undefined;
  const place = tagPlaceOf(server, epc);
  // A tag may also be held by another kind of order, such as a sale; only a stock-in marks it as
  // come in and adds that order's number.
  const isIn = place?.controller === CAME_IN;
  return {
    is_instocked: isIn ? '1' : '0',
    ...(isIn && {
      instock_id: place.order.id,
      instock_no: place.order.order_no,
      add_real_name: 'Anna Conti',
    }),
    ...rowOfNumbers(server, numbers, wantedSupplier),
  };
}
