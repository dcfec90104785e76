/*
 * Generates order lines purely from their position, so the same key gives the same lines again.
 */
import { colors, garments, sizeGroups } from '../company/names';

const sizes = Object.values(sizeGroups)[0] ?? [];
const COLORS = 5;

/** Lines of an order that the host hands to the batch screen; a key such as "40" names how many it keeps. */
export function batchLines(key: string): Record<string, unknown>[] {
  // A key that is not a number, or is 0, gives no lines.
  return Array.from({ length: Number(key) || 0 }, (_, at) => {
    // Size turns fastest, then colour, then product, so a product fills 4 × 5 = 20 lines. Position
    // 23 has size 3, colour 5 % 5 = 0 and product 1 + 1 = 2.
    const size = at % 4;
    const color = Math.floor(at / 4) % COLORS;
    const product = Math.floor(at / 4 / COLORS) + 1;
    const [product_name, letter, , shape] = garments[product % garments.length] ?? [];
    // Every fourth product is returned in its first colour: positions 60 to 63 are product 4, with
    // quantity -1 and money "-12.50".
    const isReturn = product % 4 === 0 && color === 0;
    const price = [12.5, 129.99, 8, 45.9][product % 4] ?? 0;
    const quantity = isReturn ? -1 : 1 + (at % 7);
    return {
      id: String(at + 1),
      product_id: String(product),
      product_no: `${letter}${26_000 + product}`,
      product_name,
      color_id: String(color + 1),
      color_name: colors[color]?.[1],
      size_id: String(size + 1),
      size_name: sizes[size],
      sort: String(size + 1),
      price: String(price),
      discount: product % 3 === 2 ? '12.50' : '0',
      quantity: String(quantity),
      capability: String(6 * (1 + (at % 2))),
      dozen: '1',
      mantissa: at % 9 === 5 ? '2' : '1',
      money: (price * quantity).toFixed(2),
      w_id: String(1 + (product % 2)),
      w_name: ['Prato', 'Magazzino Osmannoro'][product % 2],
      pics: [
        {
          id: String(product * COLORS + color),
          relation_type: '1',
          target_id: String(color + 1),
          file_url: `p${product}_${color + 1}_${shape}.svg`,
        },
      ],
    };
  });
}
