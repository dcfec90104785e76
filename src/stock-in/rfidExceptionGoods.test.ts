/*
 * Follows tags with exceptions from raw records through products and groups to order lines,
 * checking how prices, quantities and tags add up on the way. It also checks how linked numbers
 * become product ids and how a product's supplier is found, both against the sample company's
 * data. The small builder at the top makes the tags, and each test overrides only what it is
 * about.
 */
import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import { withSampleCompany } from '#standin/jest/host';
import {
  associationProductsToOrderItems,
  mergeImportedItemsByDownstreamSku,
  withFreeLineKeys,
} from './associationOrderItems';
import { fetchStockInAssociationProductSupplier, resolveAssociationProductIds } from './associationProducts';
import { rfidExceptionProducts, rfidExceptionsToImportedGroups } from './rfidExceptionGoods';

withSampleCompany();

/**
 * 'A1 A2' gives one record with two tags and quantity 2. What is passed in more is spread last and
 * so wins over the defaults.
 */
function tags(epcs: string, more: Partial<StockInRfidException> = {}): StockInRfidException {
  const epcList = epcs.split(' ');
  const upstream = { orderProductId: '7', orderProductNo: 'S7', orderColorId: '3', orderSizeId: '2' };
  return { ...upstream, supplierId: '9', epc: epcList[0], epcList, quantity: epcList.length, ...more };
}
const own = { productId: '5', productNo: 'P5', colorId: '1', colorName: 'Black', sizeId: '2', sizeName: 'S' };

test('the same unknown goods at two prices become one line at the price that the user confirms', () => {
  // Price doesn't divide products but the supplier does: A1 to A3 become one product of 3, and B1
  // of supplier 10 one of its own.
  const [product, ofAnother] = rfidExceptionProducts(
    [tags('A1 A2', { price: 4 }), tags('A3', { price: 5 }), tags('B1', { supplierId: '10' })],
    true,
  );
  expect([product?.quantity, ofAnother?.quantity]).toEqual([3, 1]);
  const linesAt = (purchaseUnitPrice: string) =>
    associationProductsToOrderItems([{ ...product, purchaseUnitPrice } as never], {
      useProductAssociationValues: true,
    });
  // The confirmed price replaces 4 and 5, so both sources get the same key and join: 3 pieces at 6
  // make 18. productNo is empty because the product is linked to none and the panel's values are
  // used.
  expect(linesAt('6')).toMatchObject([
    {
      ...{ productNo: '', orderProductNo: 'S7', supplierId: '9', capability: 1, mantissa: '1' },
      ...{ price: 6, quantity: 3, amount: 18, epcTags: ['A1', 'A2', 'A3'] },
    },
  ]);
  // Without one, each tag keeps its own.
  expect(linesAt('').map(({ price, quantity }) => [price, quantity])).toEqual([
    [4, 2],
    [5, 1],
  ]);
});

test('received goods stand under their order, and cost one price once they are taken over', () => {
  // The first three records share RK1 and differ in the supplier's colour; C1 has no order number
  // and lands in a group with an empty one.
  const groups = rfidExceptionsToImportedGroups([
    tags('A1 A2', { ...own, price: 4, instockNo: 'RK1', operatorName: 'Anna' }),
    tags('A3', { ...own, price: 5, instockNo: 'RK1', orderColorId: '4' }),
    tags('A4', { ...own, price: 5, instockNo: 'RK1', orderColorId: '5' }),
    tags('C1', { productId: '5' }),
  ]);
  expect(groups.map(({ orderNo, operatorName }) => [orderNo, operatorName])).toEqual([
    ['RK1', 'Anna'],
    ['', ''],
  ]);
  const products = groups[0]?.products ?? [];
  // Three colours of the supplier are all our Black, so one colour stands here with 2 + 1 + 1
  // pieces.
  expect(products).toMatchObject([{ productNo: 'P5', quantity: 4, colors: [{ colorName: 'Black' }] }]);
  // Before merging there are three lines, kept apart by order colours 3, 4 and 5. The merge looks
  // only at our product, colour and size, which are the same for all.
  const lines = mergeImportedItemsByDownstreamSku(associationProductsToOrderItems(products));
  // Of the line prices 4, 5 and 5 the joined line takes 5, and 4 pieces at 5 make 20.
  expect(lines).toMatchObject([{ price: 5, quantity: 4, amount: 20, epcTags: ['A1', 'A2', 'A3', 'A4'] }]);
  // The same line is added to itself, so its id is already taken and the second one must get
  // another. The existing line isn't touched and may lack a lineKey, hence the fallback to id.
  const keys = withFreeLineKeys(lines, lines).map(({ lineKey, id }) => lineKey ?? id);
  expect(new Set(keys).size).toBe(2);
});

// In turn: a number in other letter case is found, an id that merely repeats the number is
// replaced, a number that is only the beginning of another matches nothing, and a real id is kept
// without a search.
test.each([
  ['c26003', '', '3'],
  ['C26003', 'C26003', '3'],
  // Goods of another number.
  ['C2600', '', undefined],
  ['C26003', '77', '77'],
])('goods linked to “%s” with the id “%s” are product %s', async (linkedProductNo, linkedProductId, id) => {
  const product = { productNo: 'S7', linkedProductNo, linkedProductId, quantity: 1, colors: [] };
  const [resolved] = await resolveAssociationProductIds([product]);
  // An unresolved product has an empty id, which is turned into undefined to fit the table.
  expect(resolved?.linkedProductId || undefined).toBe(id);
});

test('a product’s supplier is told, if there is one', async () => {
  expect(await fetchStockInAssociationProductSupplier('3')).toMatchObject({
    supplierId: expect.stringMatching(/^\d+$/),
  });
  // The quotes are escaped, so the whole text is compared as one id and matches no product. Read
  // as a condition, it would match every row.
  expect(await fetchStockInAssociationProductSupplier("3' OR '1'='1")).toBeUndefined();
});
