/*
 * Tests the stock-in form from the server's answer to the request body, along with its check
 * before saving, its grouped rows and the picture addresses. Most cases share one order with two
 * lines of the same product, of which the second has no supplier.
 */
import { buildFormFromEdit, buildStorageEditBody, storageEditIssue } from './storageEditForm';
import { storageEditRows, storageEditSummary } from './storageEditGroups';
import { noOption } from './storageEditLine';
import { storagePictureUrl } from './storagePictures';

const order = buildFormFromEdit({
  id: 12,
  lock_version: 3,
  real_arrive_date: '2026-12-01',
  warehouse_name: 'typed only',
  flow_rate: { 5: { rate: '7.10', new_rate: '' }, 6: { rate: '1', new_rate: '1.2' } },
  detail: {
    91: {
      id: 91,
      product_id: 7,
      product_no: 'P7',
      color_id: 1,
      color_name: 'Sand',
      factory_id: 4,
      factory_name: 'Ricci',
      currency_id: 3,
      currency_no: 'USD',
      fdml_quantity: '1,200.00',
      fdml_price: '3.50',
      fdml_discount: '10',
    },
    92: { product_id: 7, product_no: 'P7', currency_no: 'USD', quantity: 1.256, price: 1 },
  },
});

test('an update names the order and its lines as the server wrote them', () => {
  // Keeps the first line, the one with a supplier.
  const { products, ...head } = order;
  const complete = { ...head, products: products.slice(0, 1) };
  // An empty new_rate leaves the old rate, 7.10, while 1.2 replaces 1. The discount of 10 percent
  // is sent as the factor 0.9.
  expect(buildStorageEditBody(complete, true)).toMatchObject({
    id: '12',
    lock_version: '3',
    flow_rate: { 5: '7.10', 6: '1.2' },
    detail: { 10000: { id: '91', quantity: '1,200.00', price: '3.50', discount: 0.9, mantissa: '1' } },
  });
  // A warehouse known by name alone has no id, so the field is left out instead of being sent
  // empty. A lone point as delivery fee is treated likewise.
  expect(buildStorageEditBody(complete, true)).not.toHaveProperty('warehouse_id');
  expect(buildStorageEditBody({ ...complete, deliveryFee: '.' }, true)).not.toHaveProperty('delivery_fee');
  const asNew = JSON.stringify(buildStorageEditBody(complete, false));
  // The quotes in the pattern make it match whole keys at any depth, so "product_id" doesn't count
  // as "id".
  expect(asNew).not.toMatch(/"(id|lock_version|discount)"/);
});

test('a warehouse that was typed and not chosen is asked for, else the goods would go to another one', () => {
  const complete = { ...order, products: order.products.slice(0, 1) };
  expect(storageEditIssue(complete)).toBe('请从列表中选择仓库');
  // With no warehouse at all there is nothing to ask; the typed name alone causes the message.
  expect(storageEditIssue({ ...complete, warehouse: noOption })).toBeUndefined();
});

test('lines stand under supplier, product and colour, with their sums', () => {
  // Each row type keeps its name in a field of its own, so the type picks the field to read.
  const shown = storageEditRows(order.products).map(row => {
    const name = { supplier: 'supplierName', product: 'productNo', color: 'colorName', size: 'sizeName' }[
      row.type
    ];
    return [row[name as keyof typeof row], row.quantity, row.amount].join(' ');
  });
  // 1200 pieces at 3.50 give 4200.00, without the discount. The 1.256 of the second line is shown
  // as 1.26.
  expect(shown).toEqual([
    'Ricci (USD) 1200 4200.00',
    'P7 1200 4200.00',
    'Sand 1200 4200.00',
    '- 1200 4200.00',
    '请选择供应商 (USD) 1.26 1.26',
    'P7 1.26 1.26',
    '- 1.26 1.26',
    '- 1.26 1.26',
  ]);
  // The sum is rounded at the end, 1201.256 to 1201.26, and both lines count as one product.
  expect(storageEditSummary(order.products)).toEqual({ products: 1, quantity: '1201.26', amount: '4201.26' });
});

test('a supplier without a currency can be chosen anew: such lines can’t be saved', () => {
  const [line] = order.products;
  const rows = storageEditRows(line ? [{ ...line, currency: { id: '', value: '' } }] : []);
  // The name stays visible although the row counts as having no supplier.
  expect(rows[0]).toMatchObject({ supplierName: 'Ricci', hasSupplier: false });
});

const settings = {
  apiUrl: 'https://a.b/api.php',
  picPath: { uploads_path: '/uploads/', sys_path: '88/', upload_dir: { 1: 'Product/', 5: 'Cloth/' } },
};
// A path is joined to the server's host, a bare file name to the folder of its kind, and the
// unknown kind 9 falls back to the folder of kind 1. The prefix small_ is added unless the name
// has a size already; a full address or an empty name stays unchanged.
test.each([
  ['/uploads/p/a.jpg', '1', 'https://a.b/uploads/p/small_a.jpg'],
  ['p/medium_a.jpg', '1', 'https://a.b/p/medium_a.jpg'],
  ['a.jpg', '5', 'https://a.b/uploads/88/Cloth/small_a.jpg'],
  ['a.jpg', '9', 'https://a.b/uploads/88/Product/small_a.jpg'],
  ['http://c.d/a.jpg', '1', 'http://c.d/a.jpg'],
  ['', '1', ''],
])('the picture "%s" of kind %s is at "%s"', (file, kind, url) => {
  expect(storagePictureUrl(file, kind, settings)).toBe(url);
});
