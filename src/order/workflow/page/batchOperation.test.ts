/*
 * Checks both directions of the batch operation: how returned rows are merged into lines that may
 * have changed meanwhile, and which pictures the rows carry on their way out. The merging tests
 * run on plain objects; the outgoing ones use the sample company's database, or a runner that
 * fails.
 */
import { executeSqlWithContext } from '#/bridge/appChannels';
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderItemToBatchProduct } from '#/order/lines/orderItemConversions';
import { withSampleCompany } from '#standin/jest/host';
import { applyBatchProducts, batchProductsOf } from './batchOperation';

/**
 * The amount is 20.004 although 10 × 2 is 20, so a needless recalculation of an untouched line
 * would show.
 */
const line = (id: string, fields: Partial<OrderItem> = {}): OrderItem => ({
  ...{ id, productId: '10', productNo: 'A1', price: 10, priceText: '10×2', discount: 0, quantity: 2 },
  ...{ amount: 20.004, ...fields },
});
/** As the batch screen hands a row back. */
const row = (from: OrderItem, fields = {}) => ({ ...orderItemToBatchProduct(from), ...fields });

test('only price and discount are taken from the rows, whatever the order has become meanwhile', () => {
  const red = line('red', { remark: 'gift', supplierId: '3', capability: 12 } as Partial<OrderItem>);
  const blue = line('blue');
  const gone = line('gone');
  const dropped = line('dropped');
  // Each line stands for one case: red is changed, blue comes back as it was, gone is no longer in
  // the order, and dropped is still there but has no row.
  const handedOut = [red, blue, gone, dropped];
  // Read by the scanner while the rows were away.
  const present = [{ ...red, quantity: 5, epcTags: ['E1'] }, blue, dropped, line('new')];
  const rows = [
    row(blue),
    row(red, { price: '8', discount: '25', money: '1.00', quantity: 2 }),
    row(gone, { price: '1' }),
  ];

  const { lines, removed } = applyBatchProducts(rows, handedOut, present, undefined);

  // The order follows the rows, blue before red, with the line that was never handed out at the
  // end. The row for gone doesn't bring its line back.
  expect(lines.map(({ id }) => id)).toEqual(['blue', 'red', 'new']);
  expect(removed).toEqual([dropped]);
  expect(lines[0]).toBe(blue);
  // The amount uses the present quantity 5, not the row's 2, and the capability: 5 × 12 × 8 less
  // 25 % is 360. The row's own money of 1.00 is ignored.
  expect(lines[1]).toMatchObject({
    ...{ price: 8, discount: 25, discountManuallyChanged: true, quantity: 5, amount: 360 },
    ...{ remark: 'gift', supplierId: '3', capability: 12, epcTags: ['E1'] },
  });
});

// The new price is 8, so it lies below 9 ('2') and above 7 ('1'). A price already on the line wins
// over the map, and null leaves the former result standing.
test.each`
  known        | prices                  | clientTypePrice | compareResult
  ${9}         | ${new Map([['10', 7]])} | ${9}            | ${'2'}
  ${undefined} | ${new Map([['10', 7]])} | ${7}            | ${'1'}
  ${undefined} | ${new Map()}            | ${undefined}    | ${undefined}
  ${undefined} | ${null}                 | ${undefined}    | ${'1'}
`('a new price is compared with the customer type’s $known, $prices', ({ known, prices, ...compared }) => {
  const old = line('red', { clientTypePrice: known, compareResult: '1' });
  const { lines } = applyBatchProducts([row(old, { price: '8' })], [old], [old], prices);
  expect(lines[0]).toMatchObject(compared);
});

describe('on the way out', () => {
  withSampleCompany();
  const executeSql = (sql: string, params?: Record<string, unknown> | null) =>
    executeSqlWithContext({ sql, bindings: params ?? null });

  test('lines of sales take the pictures of their product and colour along', async () => {
    const rows = await batchProductsOf([line('red', { colorId: '1' })], 'sales-order', executeSql);
    expect(rows[0]).toMatchObject({
      __productThumbnailFileUrl: expect.stringContaining('.'),
      __displayImageFileUrl: expect.stringContaining('.'),
    });
    // Other order types get the converted rows as they are, without picture fields.
    expect(await batchProductsOf([line('red')], 'pre-order', executeSql)).toEqual([row(line('red'))]);
  });

  test('without the pictures they go all the same', async () => {
    jest.spyOn(console, 'warn').mockImplementation();
    // A rejected query must not reject the whole call; the line's own image steps in as the
    // thumbnail.
    const offline = () => Promise.reject(new Error('offline'));
    const [plain] = await batchProductsOf([line('red', { imageUrl: 'a.png' })], 'return-order', offline);
    expect(plain).toMatchObject({ __productThumbnailFileUrl: 'a.png', __displayImageFileUrl: null });
  });
});
