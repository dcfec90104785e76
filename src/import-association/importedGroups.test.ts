/*
 * Checks how imported goods are grouped, picked, merged, drawn as rows and refreshed, using plain
 * objects alone. Sold tags make a round trip: they become order groups, a product, colour or size
 * is cut out of one, and that part leads back to its tags. Goods named twice are folded into one,
 * and a fresh list of groups is matched with the former one. The expected counts and groupings
 * lean on the defaults of the two builders at the top.
 */
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { importedGroupRows } from './associationListRows';
import type { AssociationProduct, ImportedGroup } from './associationRecords';
import { importedSelection } from './importedSelection';
import { mergeAssociationProducts } from './mergeAssociation';
import { reuseImportedProductGroups } from './reuseImportedProductGroups';
import {
  salesOrderRfidExceptionsForImportedProducts,
  salesOrderRfidExceptionsToImportedGroups,
} from './soldTagGroups';

/**
 * Unless a test says otherwise, a tag is Red, size M, in order 31. `tag` is spread last so that
 * its fields win.
 */
function sold(epc: string, tag: Partial<SoldEpcException> = {}): SoldEpcException {
  return {
    epc,
    productId: '7',
    productNo: 'A-7',
    colorId: '1',
    colorName: 'Red',
    sizeId: '4',
    sizeName: 'M',
    saleOrderId: '31',
    saleOrderNo: 'SO31',
    operatorName: 'Li',
    createdAt: '',
    salePrice: 10,
    isPromotion: false,
    ...tag,
  };
}

/**
 * `quantity` is the product's own count, which merging uses only where the colours add up to
 * nothing.
 */
function goods(productNo: string, quantity = 1, more: Partial<AssociationProduct> = {}): AssociationProduct {
  return { productNo, quantity, colors: [], ...more };
}

describe('sold tags', () => {
  // e1 and E6 fall together; E2 differs in colour, E3 in size and E4 in the order's id alone,
  // while E5 lacks order, product and colour.
  const tags = [
    sold('e1'),
    sold('E2', { colorId: '2', colorName: 'Blue' }),
    sold('E3', { sizeId: '5', sizeName: 'L' }),
    sold('E4', { saleOrderId: '32' }),
    sold('E5', {
      saleOrderId: '',
      saleOrderNo: '',
      productId: '',
      productNo: '',
      colorId: '',
      colorName: '',
    }),
    sold('E6'),
  ];

  test('stand under the order, product, colour and size that they were sold with', () => {
    const groups = salesOrderRfidExceptionsToImportedGroups(tags);
    // E4 gets a group of its own although its number is SO31 too, so the id decides.
    expect(groups.map(({ orderNo }) => orderNo)).toEqual(['SO31', 'SO31', '已售']);
    // Red holds e1, E6 and E3, which makes 3, and the blue E2 brings the product to 4.
    expect(groups[0]).toMatchObject({
      operatorName: 'Li',
      products: [
        {
          productNo: 'A-7',
          quantity: 4,
          colors: [
            {
              colorName: 'Red',
              quantity: 3,
              sizes: [
                { sizeName: 'M', quantity: 2, epcList: ['E1', 'E6'] },
                { sizeName: 'L', quantity: 1 },
              ],
            },
            { colorName: 'Blue', quantity: 1 },
          ],
        },
      ],
    });
    // The EPC stands in for a missing product number.
    expect(groups[2]?.products).toMatchObject([{ productNo: 'E5', colors: [{ colorName: '-' }] }]);
  });

  test('are found again from the product, colour or size that is taken, as far as they still wait', () => {
    const product = salesOrderRfidExceptionsToImportedGroups(tags)[0]?.products[0] as AssociationProduct;
    const [red] = product.colors;
    const epcsOf = (taken: AssociationProduct, waiting = tags) =>
      salesOrderRfidExceptionsForImportedProducts(waiting, [taken]).map(({ epc }) => epc);
    // The order follows the product's colours and sizes, not the tags: E6 precedes E3 because it
    // shares size M with e1. The records come back as given, so e1 keeps its small letter although
    // the group lists E1.
    expect(epcsOf(importedSelection(product))).toEqual(['e1', 'E6', 'E3', 'E2']);
    expect(epcsOf(importedSelection(product, red))).toEqual(['e1', 'E6', 'E3']);
    const size = importedSelection(product, red, red?.sizes[0]);
    expect(size).toMatchObject({ quantity: 2, colors: [{ colorName: 'Red', quantity: 2 }] });
    expect(epcsOf(size, tags.slice(1))).toEqual(['E6']);
  });
});

describe('goods that are named twice', () => {
  const color = (colorName: string, sizes: AssociationProduct['colors'][0]['sizes'], quantity = 0) => ({
    colorName,
    sizes,
    quantity,
  });

  test('become one: each colour and size once, with the later count of a size', () => {
    const merged = mergeAssociationProducts([
      goods(' p1 ', 9, { linkedImageUrl: 'a.png', colors: [color('Red', [{ sizeName: 'M', quantity: 3 }])] }),
      goods('', 4),
      goods('P2', 2),
      goods('P1', 9, {
        linkedProductId: 5,
        colors: [
          color('red ', [
            { sizeName: 'm', quantity: 5, epcList: [' E1', 'E1', ''] },
            { sizeName: 'L', quantity: -1 },
          ]),
          color('', [], 2),
        ],
      }),
    ]);
    // The later 5 replaces the 3 of size M, -1 counts as 0, and the nameless colour brings its own
    // 2: 5 + 0 + 2 = 7, which takes the place of both 9s. The goods without a number are gone.
    expect(merged).toMatchObject([
      {
        productNo: 'p1',
        linkedProductId: 5,
        linkedImageUrl: 'a.png',
        quantity: 7,
        colors: [
          {
            colorName: 'Red',
            quantity: 5,
            sizes: [
              { sizeName: 'M', quantity: 5, epcList: ['E1'] },
              { sizeName: 'L', quantity: 0 },
            ],
          },
          { colorName: '-', quantity: 2 },
        ],
      },
      { productNo: 'P2', quantity: 2 },
    ]);
  });

  test('draw a row for the product, each colour and each size after the first', () => {
    const sizes = ['S', 'M', 'L'].map(sizeName => ({ sizeName, quantity: 1 }));
    const product = goods('P', 3, { colors: [color('Red', sizes)] });
    const rows = importedGroupRows([{ orderNo: 'N1', operatorName: '', products: [product] }]);
    // Three sizes give only two size rows, and the last row closes both product and group.
    expect(rows.map(({ type, endProduct, endGroup }) => [type, endProduct, endGroup])).toEqual([
      ['order', undefined, undefined],
      ['product', undefined, undefined],
      ['color', undefined, undefined],
      ['size', undefined, undefined],
      ['size', true, true],
    ]);
  });
});

describe('groups that come anew', () => {
  const group = (orderNo: string, ...products: AssociationProduct[]): ImportedGroup => ({
    orderNo,
    operatorName: 'Li',
    products,
  });
  const former = [group('A', goods('1'), goods('2')), group('B', goods('3'))];

  test('keep their places, or follow the source', () => {
    const next = [group('C', goods('4')), group('B', goods('3'))];
    const numbers = (order?: 'stable' | 'source') =>
      reuseImportedProductGroups(former, next, order).map(({ orderNo }) => orderNo);
    expect(numbers()).toEqual(['B', 'C']);
    expect(numbers('source')).toEqual(['C', 'B']);
  });

  test('are the same objects as far as they hold the same', () => {
    const next = [group('A', goods('1'), goods('2', 5)), group('B', goods('3'))];
    const [a, b] = reuseImportedProductGroups(former, next);
    // `toBe` compares identity. B is reused whole; A is new because its second product went from 1
    // to 5, yet its first product is still the former object.
    expect(b).toBe(former[1]);
    expect(a).not.toBe(former[0]);
    expect(a?.products[0]).toBe(former[0]?.products[0]);
    expect(a?.products[1]?.quantity).toBe(5);
  });

  test('are all drawn, also two with one number and operator', () => {
    // Number and operator are equal here, so a match by these alone couldn't tell the two groups
    // apart.
    const twins = [group('A', goods('1')), group('A', goods('1'))];
    const shown = reuseImportedProductGroups(twins, [group('A', goods('1')), group('A', goods('2'))]);
    const rows = importedGroupRows(shown);
    expect(rows.flatMap(row => (row.type === 'product' ? row.product.productNo : []))).toEqual(['1', '2']);
    expect(new Set(rows.map(({ key }) => key)).size).toBe(rows.length);
  });
});
