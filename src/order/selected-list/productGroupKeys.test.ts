/*
 * Pins down the texts of the product keys for each order type, and the block order that follows
 * from them. The cases share one line builder, so each names only the fields that matter to it.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import {
  buildReturnOrderProductGroupKeys,
  preserveSalesOrderBlockOrder,
  productGroupKey,
} from './productGroupKeys';

/**
 * The product id is the first letter of the line id: A1 and A2 are two lines of product A.
 */
const line = (id: string, fields: Partial<OrderItem> = {}): OrderItem => ({
  id,
  productId: id.slice(0, 1),
  priceText: '',
  price: 1,
  discount: 0,
  quantity: 1,
  amount: 1,
  ...fields,
});

test.each([
  ['sales-order', { supplierId: '5' }, false, 'sale|||A|'],
  ['sales-order', { isReturn: true, warehouseId: '7' }, true, 'return|||A|7'],
  ['sales-order', { warehouseId: '7' }, false, 'sale|||A|'],
  ['pre-order', { supplierId: '5', currencyId: '2' }, false, 'sale|5||A|'],
  ['stock-in-order', { supplierName: 'a:b|c', currencyId: '2' }, false, 'sale|a_b_c|2|A|'],
  ['return-order', { warehouseId: '7', is_use: '1', productRemark: ' torn ' }, false, '["A","7","1","torn"]'],
] as const)('%s line %j with warehouses %s: %s', (orderType, fields, multiStorage, key) => {
  expect(productGroupKey(line('A1', fields), { multiStorage }, orderType)).toBe(key);
});

test('lines of read tags join the first other line of their product', () => {
  const place = { warehouseId: '7', is_use: '1' };
  // A1 has no remark field and takes the key of A2. A3 has one, though empty, so it stands alone,
  // and A4 finds no other line with its `is_use`.
  const keys = buildReturnOrderProductGroupKeys([
    line('A1', { ...place, epcTags: ['E1'] }),
    line('A2', { ...place, productRemark: 'torn' }),
    line('A3', { ...place, epcTags: ['E2'], productRemark: '' }),
    line('A4', { ...place, is_use: '2', epcTags: ['E3'] }),
  ]);
  expect([...keys]).toEqual([
    ['A1', '["A","7","1","torn"]'],
    ['A2', '["A","7","1","torn"]'],
    ['A3', '["A","7","1",""]'],
    ['A4', '["A","7","2",""]'],
  ]);
});

test('new lines stand in the blocks of the former ones', () => {
  const order = (...args: Parameters<typeof preserveSalesOrderBlockOrder>) =>
    preserveSalesOrderBlockOrder(...args).map(({ id }) => id);
  const before = [line('B0'), line('A0')];
  expect(order('sales-order', before, [line('A1'), line('B1'), line('A2')], false)).toEqual([
    'B1',
    'A1',
    'A2',
  ]);
  // Former blocks don't count here: A comes first because A1 does.
  expect(order('return-order', before, [line('A1'), line('B1'), line('A2')], false)).toEqual([
    'A1',
    'A2',
    'B1',
  ]);
  // A3 and A1 trade places within their block, while A2, which the order doesn't name, stays in
  // the middle.
  expect(
    order('sales-order', [], [line('A1'), line('A2'), line('B1'), line('A3')], false, ['A3', 'B1', 'A1']),
  ).toEqual(['A3', 'A2', 'A1', 'B1']);
  // C2 gets the id C through the number it shares with the former line, and so stands in the block
  // that came first.
  const known = line('C1', { productNo: 'no-3' });
  const onlyNumber = line('C2', { productId: undefined, productNo: 'no-3' });
  expect(order('sales-order', [known, line('A0')], [line('A1'), onlyNumber], false)).toEqual(['C2', 'A1']);
});
