/*
 * Feeds hand-made server answers to the three builders and checks the order, products, SKU lines
 * and supplier that come out. Small helpers wrap a payload, one line or several rows of one
 * product, so that a case spells out just the fields that matter to it. The tables hold odd values
 * such as '', 'abc', null, 0 and '0', since a changed fallback or a looser comparison shows up
 * there as a failing row. The remaining tests cover grouping, the company's own item, the choice
 * of prices and the answer without mapped details.
 */
import {
  buildAutoSupplierFromScanPayload,
  buildSaleOrderFromScanPayload,
  buildScanPayloadFromResponse,
} from './scannedSaleOrder';

/**
 * The class under which `accessory_id` and `accessory_name` are looked at before the product's own
 * fields.
 */
const ACCESSORIES = 3;

const orderOf = (payload: object, factoryClassId?: number) =>
  buildSaleOrderFromScanPayload({ ...payload }, factoryClassId);
const detail = { order_product_id: 7, order_product_no: 'S7', detail_id: 1 };
const skuOf = (line: object) => orderOf({ mapped_detail: [{ ...detail, ...line }] }).products[0]?.skus[0];
/**
 * All rows share `order_product_id` 7 unless a row overrides it, so they end up in one product.
 */
const productOf = (...rows: object[]) =>
  orderOf({ mapped_detail: rows.map(row => ({ ...detail, ...row })) }).products[0];

test('`rs` counts more than `data`, but for the lock version', () => {
  const both = { status: 1, data: { sale_order_no: 'A', w_name: 'W', lock_version: 7 } };
  // `w_name` survives from `data` because `rs` has no such field, and the id falls back to the
  // sale order number as no `sale_order_id` was sent.
  expect(
    orderOf(buildScanPayloadFromResponse({ ...both, rs: { sale_order_no: 'B', lock_version: 9 } })),
  ).toMatchObject({ saleOrderNo: 'B', id: 'B', warehouseName: 'W', lock_version: 7 });
  // Without `data` the lock version of `rs` is still overwritten, with undefined.
  expect(buildScanPayloadFromResponse({ rs: { lock_version: 9 } }).lock_version).toBeUndefined();
  // With neither `rs` nor `data` the answer itself is the payload.
  expect(orderOf(buildScanPayloadFromResponse({ status: 1, sale_order_id: 5 }))).toMatchObject({ id: '5' });
});

// An empty `storage_format` in the source still beats the '2' of the payload, because just null
// and undefined let the payload's value through.
test.each([
  [{ storage_format: '2' }, { storageFormat: 'box' }],
  [{ storage_format: 'BOX' }, { storageFormat: 'box' }],
  [{ storage_format: 'carton' }, { storageFormat: 'quantity' }],
  [{ storage_format: '2', config_match: { source: { storage_format: '1' } } }, { storageFormat: 'quantity' }],
  [{ storage_format: '2', config_match: { source: { storage_format: '' } } }, { storageFormat: 'quantity' }],
  [{ price_length: '2' }, { priceLength: 2 }],
  [{ price_length: 'abc' }, { priceLength: 0 }],
  [{ price_length: null }, { priceLength: undefined }],
  [{}, { permissions: { color: true, size: true, mantissa: false } }],
  [
    { config_match: { source: { color: '0', size: 0, mantissa: '1' } } },
    { permissions: { color: false, size: true, mantissa: true } },
  ],
  [{ mapped_total: {} }, { mapped_total: undefined }],
  [
    { mapped_total: { sku_qn: '3', fdml_sum_capability: '', dml_sum_quantity: '' } },
    { mapped_total: { sku_qn: 3, product_qn: 0, fdml_sum_capability: '', dml_sum_quantity: undefined } },
  ],
])('the head %j is read as %j', (payload, expected) => {
  expect(orderOf(payload)).toMatchObject(expected);
});

// An unreadable `sum_quantity` falls back to the quantity, 4 here, while null counts as 0.
test.each([
  [{ capability: '' }, { capability: undefined, capabilityText: '' }],
  [{ capability: 'abc' }, { capability: 0, capabilityText: 'abc' }],
  [
    { quantity: '4', sum_quantity: 'abc' },
    { quantity: 4, sumQuantity: 4 },
  ],
  [{ quantity: '4', sum_quantity: null }, { sumQuantity: 0 }],
  [
    { dozen: 0, mantissa: '', discount: '0.9' },
    { dozen: undefined, mantissa: undefined, discountShow: '0.9' },
  ],
  [
    { color_id: '0', color_name: 'Red', size_id: 5 },
    { localColorId: '', localColorName: 'Red', localSizeId: '5' },
  ],
  [{ order_product_pic: ' a.jpg ' }, { order_product_pic: { file_url: 'a.jpg', pics_path: '', cover: 0 } }],
  [
    { order_product_pic: { file_url: 'b.jpg', cover: '1' } },
    { order_product_pic: { file_url: 'b.jpg', pics_path: '', cover: 1 } },
  ],
  [{ order_product_pic: ['c.jpg'] }, { order_product_pic: null }],
])('the line %j is read as %j', (line, expected) => {
  expect(skuOf(line)).toMatchObject(expected);
});

// Ids 1 and '1' name the same product. Its line 'c' has no `is_related`, which is enough to make
// the whole product unrelated.
test("a product's lines are found together wherever they stand", () => {
  const { products } = orderOf({
    mapped_detail: [
      { order_product_id: 1, detail_id: 'a', is_related: 1 },
      { order_product_id: 2, detail_id: 'b', is_related: '1' },
      { order_product_id: '1', detail_id: 'c' },
    ],
  });
  expect(
    products.map(({ key, lineIndex, isRelated, skus }) => [
      key,
      lineIndex,
      isRelated,
      skus.map(({ id }) => id),
    ]),
  ).toEqual([
    ['1', 1, false, ['a', 'c']],
    ['2', 2, true, ['b']],
  ]);
});

test("the company's own item is that of the first line with an id, else with a name", () => {
  expect(
    productOf({ product_id: 0 }, { product_id: 5, product_no: 'A5', product_pic: 'a.jpg' }),
  ).toMatchObject({ localProductId: '5', localProductNo: 'A5', localImageUrl: 'a.jpg' });
  // The first row wins by its id, but without a name its id is dropped as well; A6 of the second
  // row is not mixed in.
  expect(productOf({ product_id: 5, product_no: '' }, { product_no: 'A6' })).toMatchObject({
    localProductId: '',
    localProductNo: '',
  });
  // The `accessory_id` 0 is not null, so it stands before `product_id` 5. The row is found by its
  // name, 'Button', instead.
  const accessory = { ...detail, accessory_id: 0, product_id: 5, product_no: 'Button' };
  expect(orderOf({ mapped_detail: [accessory] }, ACCESSORIES).products[0]).toMatchObject({
    localProductId: '0',
    localProductNo: 'Button',
  });
});

test('of prices of one kind the highest counts, in the place of the first', () => {
  const purchase = (price: string) => ({ type: 1, client_type: 0, currency_id: 3, price });
  const sale = { type: 2, client_type: 5, client_type_name: 'Shops', price: '20' };
  // '12' and '12.0' tie and the earlier text stays. The sale price has no currency, so its place
  // in the list, 1, completes its key while `currencyId` remains empty.
  expect(
    productOf(
      { price_list: [purchase('9'), sale] },
      { price_list: [purchase('12'), purchase('12.0'), purchase('')] },
    )?.priceFields,
  ).toEqual([
    { key: '1_0_3', label: '1_0_3', value: '12', kind: 'purchase', clientType: '0', currencyId: '3' },
    { key: '2_5_1', label: 'Shops', value: '20', kind: 'sale', clientType: '5', currencyId: '' },
  ]);
  // The detail has no prices of its own, so the common ones are used. An empty `field_key` is not
  // replaced by the composed key but by `price_1`.
  expect(
    orderOf({ mapped_detail: [detail], price_fields: [{}, { field_key: '' }] }).products[0]?.priceFields,
  ).toMatchObject([{ key: '__0' }, { key: 'price_1', label: 'price_1' }]);
});

test('a server that links nothing sends products with their lines', () => {
  const order = orderOf({
    mapped_detail: [],
    product_list: [
      { product_key: 'k', product_no: 'S1', product_pic: 'p.jpg', sku_lines: [{}, { unit_price: '3.5' }] },
    ],
  });
  expect(order.products).toMatchObject([
    {
      key: 'k',
      lineIndex: 1,
      supplierProductNo: 'S1',
      imageUrl: 'p.jpg',
      skus: [{ id: 'sku_0_0' }, { id: 'sku_0_1', unitPrice: 3.5 }],
    },
  ]);
  // The field must be absent, not just undefined: that is how an unlinked answer differs from a
  // product known to be unrelated.
  expect(order.products[0]).not.toHaveProperty('isRelated');
  expect(orderOf({}).products).toEqual([]);
});

test('the supplier is the one that the answer names', () => {
  expect(buildAutoSupplierFromScanPayload({ factory_id: '12' })).toEqual({
    id: '12',
    comp_name: '',
    currency_id: '',
  });
  for (const factory_id of ['0', undefined, '', 'abc', -1]) {
    expect(buildAutoSupplierFromScanPayload({ factory_id })).toBeNull();
  }
});
