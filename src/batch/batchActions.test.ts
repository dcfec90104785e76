/*
 * Compares the arithmetic, grouping and line keys of the in-app order with those of the host,
 * running the same product through both. Expected values stand in pairs, order first and host
 * second, because the two differ on purpose in rounding, cartons, warehouses and limits. A change
 * that makes them agree would fail here.
 */
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import type { BatchActionName } from './batchActions';
import { buildBatchPermission } from './batchPermissions';
import * as hostActions from './hostDriven/batchActions';
import * as hostLines from './hostDriven/batchLines';
import * as orderActions from './inApp/batchActions';
import * as orderLines from './inApp/batchLines';

/**
 * Three cartons of 12 are 36 pieces. At 10 each less 15% the order counts 36 × 8.50 = 306.00,
 * while the host counts cartons: 3 × 8.50 = 25.50.
 */
const carton = { product_id: 1, price: '10', discount: '0', quantity: '3', capability: '12' };
const piece = { product_id: 1, price: 10, quantity: 1 };
const returned = { ...piece, quantity: '-2' };

/** Price, discount and amount after one action, as the order's page and as the host would have them. */
function changed(product: BatchProduct, action: BatchActionName, value: number | null, fractionDigits = 2) {
  // Each side builds the cart key with its own function, since the keys can differ. The product
  // lines may be empty because 'sku' mode doesn't read them.
  const results = [
    orderActions.applyBatchAction(
      [product],
      { action, value, mode: 'sku', cartKeys: [orderLines.buildCartLineKey(product)], fractionDigits },
      [],
    ),
    hostActions.applyBatchAction(
      [product],
      { action, value, mode: 'sku', cartKeys: [hostLines.buildCartLineKey(product)], fractionDigits },
      [],
    ),
  ];
  // Compared by identity: an untouched line has to come back as the same object, not as an equal
  // copy.
  return results.map(([row]) => (row === product ? 'unchanged' : [row?.price, row?.discount, row?.money]));
}

// A row without a last column expects the same from both sides. As a binary number 1.005 lies just
// below its decimal value, so the host gets 1.00 where the order rounds the half cent up to 1.01.
// Taking 3 from 2 stops at 0. A discount of 100.5 is refused by the order, but the host takes it:
// 10 × (1 − 1.005) = −0.05.
test.each([
  ['a discount on a carton', carton, 'discount', 15, ['10', '15', '306.00'], ['10', '15', '25.50']],
  ['a price with half a cent', piece, 'price', 1.005, ['1.005', '0', '1.01'], ['1.005', '0', '1.00']],
  ['a price lowered below nothing', { ...piece, price: 2 }, 'sub_price', 3, ['0', '0', '0.00']],
  [
    'nothing added to half a cent',
    { ...piece, price: 10.565 },
    'add_price',
    0,
    ['10.57', '0', '10.57'],
    ['10.56', '0', '10.56'],
  ],
  ['a return', returned, 'price', 12, ['12', '0', '-24.00']],
  ['all taken off', piece, 'discount', 100, ['10', '100', '0.00']],
  ['more than all taken off', piece, 'discount', 100.5, 'unchanged', ['10', '100.5', '-0.05']],
  ['no amount', piece, 'add_price', null, 'unchanged'],
] as const)('%s', (_, product, action, value, asOrder, asHost: unknown = asOrder) => {
  expect(changed(product, action, value)).toEqual([asOrder, asHost]);
});

test('an action on a product reaches its lines, and deleting leaves the others as they were', () => {
  // Lines a and b share product and price and so form one product line; c forms another.
  const rows = [
    { __lineKey: 'a', product_id: 1, price: 10, quantity: 1, remark: 'kept' },
    { __lineKey: 'b', product_id: 1, price: 10, quantity: 2 },
    { __lineKey: 'c', product_id: 2, price: 10, quantity: 2 },
  ];
  const productLines = orderLines.buildProductLines(
    orderLines.cartLinesFromCartProducts(rows),
    () => undefined,
  );
  // The id 'gone' belongs to no product line and must simply have no effect.
  const meant = { mode: 'product', productLineIds: [productLines[0]?.id ?? '', 'gone'] } as const;
  const raised = orderActions.applyBatchAction(
    rows,
    { ...meant, action: 'add_price', value: 1 },
    productLines,
  );
  // Changed prices come back as text and keep the other fields, such as the remark. Line c still
  // has the number 10 because it was not touched.
  expect(raised.map(({ price, remark }) => [price, remark])).toEqual([
    ['11', 'kept'],
    ['11', undefined],
    [10, undefined],
  ]);
  // Uses the first rows again, so it also relies on the price change not having altered them.
  expect(
    orderActions.applyBatchAction(rows, { ...meant, action: 'delete', value: null }, productLines),
  ).toEqual([rows[2]]);
});

test('the order keeps returns and warehouses apart, the host only cartons of different warehouses', () => {
  const rows = [
    { product_id: 1, product_no: 'A', price: '10', discount: '', quantity: 5, w_name: 'Prato' },
    { product_id: 1, product_no: 'A', price: '10', discount: '', quantity: '-2', w_name: 'Prato' },
    { product_id: 1, product_no: 'A', price: '10', discount: '', quantity: 0.1, w_name: 'Roma' },
    { product_id: 1, product_no: 'A', price: '10', discount: '', quantity: 0.2, w_name: 'Roma' },
  ];
  const ofOrder = orderLines.buildProductLines(orderLines.cartLinesFromCartProducts(rows), () => undefined);
  // The return of 2 stays apart from the 5 of the same warehouse. The sum of 0.1 and 0.2 has to
  // come out as 0.3, without the binary remainder.
  expect(ofOrder.map(line => line.quantity)).toEqual([5, -2, 0.3]);
  const ofHost = (configuration: object) =>
    hostLines.buildProductLines(
      hostLines.cartLinesFromCartProducts(rows),
      '',
      { uploads_path: '', sys_path: '', upload_dir: {} },
      buildBatchPermission({ ...configuration }),
    );
  // The host adds up everything here: 5 − 2 + 0.1 + 0.2 = 3.3.
  expect(ofHost({}).map(line => line.quantity)).toEqual([3.3]);
  // With this storage format it splits by warehouse, but still sets the return off: 5 − 2 = 3 for
  // one and 0.3 for the other.
  expect(ofHost({ storage_format: '2' }).map(line => line.quantity)).toEqual([3, 0.3]);
});

// A blank __lineKey is passed over, and the order then uses the order item's id, which the host
// ignores. With a blank w_id the order's key ends in w_no and the host's in w_name. A missing
// product_id is replaced by id, and a quantity that isn't a number counts as positive.
test.each([
  [{ __lineKey: ' ', __orderItemId: 7 }, 'order-item:7', '-0-0-1-1-1---positive-'],
  [
    {
      product_id: 12,
      color_id: 3,
      price: '25.5',
      discount: 0,
      quantity: -2,
      w_id: ' ',
      w_no: 'W1',
      w_name: 'Roma',
    },
    '12-3-0-1-1-1-25.5-0-negative-W1',
    '12-3-0-1-1-1-25.5-0-negative-Roma',
  ],
  [{ id: 5, quantity: 'abc' }, '5-0-0-1-1-1---positive-', '5-0-0-1-1-1---positive-'],
])('a line is known by the order line it stands for, else by its values', (row, ofOrder, ofHost) => {
  expect([orderLines.buildCartLineKey(row), hostLines.buildCartLineKey(row)]).toEqual([ofOrder, ofHost]);
});
