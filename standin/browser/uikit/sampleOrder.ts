/*
 * Builds order lines for a given configuration type, with no random numbers, so the same arguments
 * give the same order. Products are expanded into colours and these into sizes, one line for each
 * combination, and the nested lists are flattened at the end. Nearly every variation, such as
 * returns, discounts, carton contents and large quantities, follows from remainders of the
 * product's index or of the line's number. A change to the lengths of the lists or to the
 * numbering thus moves which lines show which case.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import type { ProductConfigType } from '#/order/lines/productConfig';

export const configTypes: readonly ProductConfigType[] = [
  'QUANTITY',
  'QUANTITY_COLOR',
  'QUANTITY_COLOR_SIZE',
  'QUANTITY_SIZE',
  'CARTON',
  'CARTON_COLOR',
  'CARTON_SIZE',
  'CARTON_COLOR_SIZE',
  'OTHER',
];

/**
 * Five colours, which the line numbering and the count of colours per product both rely on.
 */
const colors = ['Nero', 'Bianco ottico', 'Blu notte melange 24', '酒红色', 'Sabbia'];
/**
 * Four sizes; a fifth would make line numbers of neighbouring colours collide.
 */
const sizes = ['S', 'M', 'L', 'XL'];
const suppliers = ['Tessitura Bisenzio', 'Maglificio Ombrone e Figli', '温州新华服饰有限公司'];

/** Lines that a shop could order, with everything that a list has a mark for. */
export function sampleOrder(
  configType: ProductConfigType,
  products: number,
  everyColor: boolean,
): OrderItem[] {
  // OTHER counts as having colours but no sizes.
  const hasColors = /COLOR|OTHER/.test(configType);
  // Without sizes, products with index 1, 4, 7 and so on still get four lines per colour, which
  // carry no size fields.
  const hasSizes = /SIZE/.test(configType);
  const inCartons = configType.startsWith('CARTON');
  return Array.from({ length: products }, (_, product) =>
    colors.slice(0, hasColors ? 1 + (everyColor ? 4 : product % 5) : 1).flatMap((colorName, color) =>
      sizes.slice(0, hasSizes || product % 3 === 1 ? sizes.length : 1).map((sizeName, size): OrderItem => {
        // Twenty numbers per product, four per colour, keep ids unique: product 2, colour 3, size
        // 1 gives 40 + 12 + 1 = 53.
        const at = product * 20 + color * 4 + size;
        const isReturn = product === 3;
        const quantity = (isReturn ? -1 : 1) * (1 + (at % 11) * (at % 7 === 0 ? 120 : 1));
        // Cartons hold 12, 24 or 36 pieces; without cartons the factor is 1, so the amount below
        // stays right.
        const capability = inCartons ? 12 + 12 * (at % 3) : 1;
        const price = [12.5, 129.99, 8, 45.9][product % 4] ?? 0;
        const discount = product % 5 === 2 ? 12.5 : 0;
        return {
          id: `line-${at}`,
          productId: String(product + 1),
          productNo: product === 4 ? 'PV26005-MELANGE-XL' : `PV${26_001 + product}`,
          productName: 'Pullover',
          warehouseId: String(1 + (product % 2)),
          warehouseName: ['Prato centro', 'Magazzino Osmannoro'][product % 2],
          supplierId: String(1 + Math.floor(product / 4)),
          supplierName: suppliers[Math.floor(product / 4) % suppliers.length],
          currencyId: '2',
          currencyName: 'EUR',
          currencySymbol: '€',
          ...(hasColors && { colorId: String(color + 1), colorName }),
          ...(hasSizes && { sizeId: String(size + 1), sizeName }),
          priceText: '',
          price,
          compareResult: ['', '1', '2'][product % 3],
          discount,
          quantity,
          amount: Math.round(quantity * capability * price * (100 - discount)) / 100,
          capability,
          mantissa: inCartons && at % 5 === 1 ? '2' : '1',
          ...(inCartons &&
            at % 7 === 3 && { cartonSplit: { groupKey: `split-${at}` } as OrderItem['cartonSplit'] }),
          isReturn,
          isPromotion: product % 3 === 0,
          is_use: product % 2 ? '2' : '1',
        };
      }),
    ),
  ).flat();
}
