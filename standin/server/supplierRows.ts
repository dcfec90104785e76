import { linkedMaterials } from '../company/supplierOrders';
import type { SupplierNumbers } from '../company/tags';
import type { ServerState } from './businessServer';
import { purchasePriceOf } from './cartActions';
import { keptBeside } from './records';
import type { Fields } from './requestBody';
import { linksOfNumbers } from './tagActions';

/**
 * Which of the company's accessories and cloths a supplier's are; the supplier's number comes first. `epc_relation` knows
 * products alone. What a stored stock-in says goes here, and the next scan finds it.
 */
export const materialLinks = keptBeside(() => ({
  accessory: new Map<string, string>(Object.entries(linkedMaterials.accessory)),
  cloth: new Map<string, string>(Object.entries(linkedMaterials.cloth)),
}));

/**
 * The goods in the supplier's terms and in the company's own, where they are linked. They come from the wanted supplier,
 * else from the product's own.
 */
export function rowOfNumbers(server: ServerState, numbers: SupplierNumbers, wantedSupplier: string): Fields {
  const goods = linksOfNumbers(server, numbers);
  const [{ currency_id, ...names } = {}] = server.rows(
    `SELECT p.product_no, s.id AS factory_id, s.comp_name AS factory_name, s.currency_id, c.color_name, z.size_name,
       (SELECT file_url FROM gallery WHERE relation_type = 1 AND relation_id = p.id ORDER BY cover DESC LIMIT 1) AS product_pic
     FROM (SELECT 1) LEFT JOIN product p ON p.id = :product_id
     LEFT JOIN company s ON s.id = COALESCE(NULLIF(:supplier, ''), p.factory_id)
     LEFT JOIN color c ON c.id = :color_id LEFT JOIN size z ON z.id = :size_id`,
    { ...goods, supplier: wantedSupplier },
  );
  return {
    ...supplierNames(numbers, goods),
    ...goods,
    ...names,
    price: purchasePriceOf(server, goods.product_id, { factory_id: names.factory_id, currency_id }) ?? '',
    discount: '1',
  };
}

/** The same for an accessory or a cloth. */
export function materialRow(
  server: ServerState,
  kind: 'accessory' | 'cloth',
  numbers: SupplierNumbers,
): Fields {
  const { color_id, size_id } = linksOfNumbers(server, numbers);
  const id = materialLinks(server)[kind].get(String(numbers.product)) ?? '';
  const [names] = server.rows(
    `SELECT m.${kind}_name, c.color_name, z.size_name,
       (SELECT file_url FROM gallery WHERE relation_type = :pictures AND relation_id = m.id) AS product_pic
     FROM (SELECT 1) LEFT JOIN ${kind} m ON m.id = :id
     LEFT JOIN color c ON c.id = :color_id LEFT JOIN size z ON z.id = :size_id`,
    { id, color_id, size_id, pictures: kind === 'cloth' ? 5 : 6 },
  );
  return {
    ...supplierNames(numbers, { product_id: id, color_id, size_id }),
    [`${kind}_id`]: id,
    color_id,
    size_id,
    ...names,
    discount: '1',
  };
}

/** Goods that come in no colour or size need no link for it. */
export function supplierNames({ product, color, size }: SupplierNumbers, links: Fields): Fields {
  const isLinked = links.product_id && (links.color_id || !color) && (links.size_id || !size);
  return {
    is_related: isLinked ? '1' : '0',
    order_product_id: String(product),
    order_product_no: `S${product}`,
    order_color_id: String(color),
    order_color_name: color ? `C${color}` : '',
    order_size_id: String(size),
    order_size_name: size ? `Z${size}` : '',
  };
}
