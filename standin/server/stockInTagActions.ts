import { supplierNumbersOf } from '../company/tags';
import type { Action, ServerState } from './businessServer';
import { purchasePriceOf } from './cartActions';
import type { Fields } from './requestBody';
import { linksOfTag } from './tagActions';
import { tagPlaceOf } from './tagPlaces';

const CAME_IN = '/Instock';

/** What the server knows of tags and goods that come in from suppliers. */
export const stockInTagActions: Record<string, Action> = {
  '/App/getCrossInstockByEpc'({ body, server }) {
    const rows = new Map<string, Fields & { epc_list: string[] }>();
    for (const epc of Object.values(body.epc ?? {}).map(String)) {
      const row = rowOfTag(server, epc, String(body.factory_id ?? ''));
      if (!row) continue;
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

/**
 * The goods in the supplier's terms and in the company's own, where they are linked. They come from the wanted supplier,
 * else from the product's own.
 */
function rowOfTag(server: ServerState, epc: string, wantedSupplier: string): Fields | undefined {
  const numbers = supplierNumbersOf(epc);
  const goods = linksOfTag(server, epc);
  if (!numbers || !goods) return undefined;
  const [{ currency_id, ...names } = {}] = server.rows(
    `SELECT p.product_no, s.id AS factory_id, s.comp_name AS factory_name, s.currency_id, c.color_name, z.size_name,
       (SELECT file_url FROM gallery WHERE relation_type = 1 AND relation_id = p.id ORDER BY cover DESC LIMIT 1) AS product_pic
     FROM (SELECT 1) LEFT JOIN product p ON p.id = :product_id
     LEFT JOIN company s ON s.id = COALESCE(NULLIF(:supplier, ''), p.factory_id)
     LEFT JOIN color c ON c.id = :color_id LEFT JOIN size z ON z.id = :size_id`,
    { ...goods, supplier: wantedSupplier },
  );
  const place = tagPlaceOf(server, epc);
  const isIn = place?.controller === CAME_IN;
  return {
    is_related: Object.values(goods).every(Boolean) ? '1' : '0',
    is_instocked: isIn ? '1' : '0',
    ...(isIn && {
      instock_id: place.order.id,
      instock_no: place.order.order_no,
      add_real_name: 'Anna Conti',
    }),
    order_product_id: String(numbers.product),
    order_product_no: `S${numbers.product}`,
    order_color_id: String(numbers.color),
    order_color_name: `C${numbers.color}`,
    order_size_id: String(numbers.size),
    order_size_name: `Z${numbers.size}`,
    ...goods,
    ...names,
    price: purchasePriceOf(server, goods.product_id, { factory_id: names.factory_id, currency_id }) ?? '',
    discount: '1',
  };
}
