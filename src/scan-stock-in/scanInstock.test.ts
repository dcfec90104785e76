/*
 * Checks the way from a scanned text to the rows in which an order is mapped: reading the code,
 * judging whether an order is fully linked, and building rows with prices and pictures. Most
 * orders are made by line and orderOf, which feed raw server fields through
 * buildSaleOrderFromScanPayload, so the tests cover that step too. rowOf goes on to the mapping
 * row of the first product. Only the picture tests reach for the sample company's data.
 */
import { isProductFullyAssociated } from '#/import-association/associationRules';
import { skuMappingKey } from '#/import-association/skuMapping';
import { useAppStore } from '#/store/useAppStore';
import { callServerOf } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import {
  extractQrcodeTk,
  fetchAssociationContext,
  getSaleOrderByScanParams,
  getSaleOrderScanParams,
  isSaleOrderFullyAssociated,
  saleOrderProductToAssociationRow,
} from './scanInstock';
import { buildSaleOrderFromScanPayload, buildScanPayloadFromResponse } from './scannedSaleOrder';

const CLOTH = 2;
const ACCESSORIES = 3;

const company = withSampleCompany();
callServerOf(company);
beforeAll(() => {
  const fixConfiguration = {
    garment_factory_class_id: '1',
    cloth_factory_class_id: '2',
    accessory_factory_class_id: '3',
  };
  // The mode of a scan is looked up in the store by these ids, so they must be there before the
  // first test and agree with CLOTH and ACCESSORIES.
  useAppStore.setState({ fixConfiguration });
});

// In a full address only the query counts, not the part after "#", and "ntk" is no "tk". A loose
// query may write it "TK", but a space before it doesn't start a parameter. A broken escape gives
// an empty token instead of an error.
test.each([
  ['https://x.example/s?a=1&tk=%20AB12%20', 'AB12'],
  ['https://x.example/s?a=1#tk=AB12', ''],
  ['https://x.example/s?ntk=1&tk=A%2FB#c', 'A/B'],
  [' tk=AB12&x=1 ', 'AB12'],
  ['?TK=ab', 'ab'],
  ['code tk=AB12', ''],
  ['tk=%E0%A4%A', ''],
])('the token of %j is %j', (text, token) => {
  expect(extractQrcodeTk(text)).toBe(token);
});

test('a cloth order has its own record for a code', () => {
  // The id 0 counts as an id. The text is trimmed before it is encoded, so outer spaces don't
  // reach the token.
  expect(getSaleOrderScanParams(' {"id":0,"no":"布"} ', CLOTH)).toEqual({
    tk: Buffer.from('{"id":0,"no":"布"}').toString('base64'),
  });
  // In turn: a blank id, a list, no record, no JSON and nothing at all.
  for (const text of ['{"id":" "}', '[{"id":1}]', 'null', 'tk=AB12', ' ']) {
    expect(getSaleOrderScanParams(text, CLOTH)).toBeUndefined();
  }
  expect(getSaleOrderScanParams('tk=AB12')).toEqual({ tk: 'AB12' });
  expect(getSaleOrderScanParams('  ')).toBeUndefined();
});

const line = (fields: object = {}) => ({
  order_product_id: 1,
  order_color_name: 'Rosso',
  order_size_name: 'M',
  price: '8',
  ...fields,
});
const linked = {
  product_id: 5,
  product_no: 'A5',
  color_id: 1,
  color_name: 'Red',
  size_id: 2,
  size_name: 'M',
};
const orderOf = (...mapped_detail: object[]) => buildSaleOrderFromScanPayload({ mapped_detail });
/**
 * Lines of the same order_product_id form one product, so several details still give one row.
 */
const rowOf = (...details: object[]) => orderOf(...details).products.map(saleOrderProductToAssociationRow)[0];

test.each([
  ['nothing', [], false],
  ['products that are known', [line({ is_related: 1 })], true],
  ['one with a line that is not', [line({ is_related: 1 }), line({ order_size_name: 'L' })], false],
  ['products that are linked in full', [line(linked)], true],
  ['one without a size here', [line({ ...linked, size_id: 0 })], false],
  ['one that has no sizes', [line({ ...linked, size_id: 0, order_size_name: ' ' })], true],
])('an order with %s: %j is fully linked: %j', (_what, details, expected) => {
  expect(isSaleOrderFullyAssociated(orderOf(...details))).toBe(expected);
});

test('what is linked already counts as chosen for its own product', () => {
  const mappings = (...details: object[]) => rowOf(...details)?.local.skuMappings;
  const related = line({ ...linked, is_related: 1 });
  const other = line({ ...linked, order_color_name: 'Nero', size_id: 0 });
  // The second size has a name but no id. It counts as its own choice, so the id 2 of the first
  // line isn't borrowed.
  expect(mappings(related, other)).toMatchObject({
    [skuMappingKey('Rosso', 'M')]: { localColorId: '1', colorTouched: true, sizeTouched: true },
    [skuMappingKey('Nero', 'M')]: { localColorId: '1', localSizeId: '' },
  });
  // "Nero" occurs only in a line that isn't settled, while the row as a whole still lacks a size.
  expect(mappings(related, other)?.[skuMappingKey('Nero', 'M')]).not.toHaveProperty('colorTouched');
  // Nobody sees this row, so that a choice for another product would change it unseen.
  expect(mappings(line(linked))).toMatchObject({ [skuMappingKey('Rosso', 'M')]: { colorTouched: true } });
});

test('a known product that comes in a new size keeps the colours that its card shows', () => {
  const known = line({ ...linked, is_related: 1 });
  const shown = { localColorId: '1', localColorName: 'Red', colorTouched: true };
  const large = line({ order_size_name: 'L' });
  const largeInRed = line({ ...linked, order_size_name: 'L', size_id: 0, size_name: '' });
  // The new size has no colour in the first two cases and its own unsettled one in the third.
  // Either way the known line settles "Rosso", wherever it stands in the order.
  for (const details of [
    [known, large],
    [large, known],
    [largeInRed, known],
  ]) {
    const row = rowOf(...details);
    expect(row?.local.skuMappings[skuMappingKey('Rosso', 'L')]).toMatchObject({ ...shown, localSizeId: '' });
    expect(row && isProductFullyAssociated(row)).toBe(false);
  }
  // Nothing is left to say of a new combination.
  const blue = { order_color_name: 'Blu', color_id: 3, color_name: 'Blue' };
  // "Blu" brings its colour and borrows the size from the known line, as both are "M", so no id is
  // missing.
  expect(isSaleOrderFullyAssociated(orderOf(known, line(blue)))).toBe(true);
});

test("without a price of its own a row has the supplier's highest", () => {
  const row = rowOf(line(), line({ order_size_name: 'L', price: 9.5 }), line({ order_size_name: 'XL' }));
  // Equal prices are named once, in the order they appear: 8, 9.5 and 8 give two. The field below
  // takes 9.5 as the highest.
  expect(row?.upstream.saleUnitPriceLabel).toBe('8、9.5');
  expect(row?.local.priceFields).toEqual([
    { key: 'purchase', label: expect.any(String), value: '9.5', kind: 'purchase' },
  ]);
});

test('an accessory has one picture for all its colours', async () => {
  const answer = await getSaleOrderByScanParams({ tk: 'SO9101' }, '', ACCESSORIES);
  const saleOrder = buildSaleOrderFromScanPayload(buildScanPayloadFromResponse(answer), ACCESSORIES);
  const { products } = await fetchAssociationContext({ saleOrder, factoryClassId: ACCESSORIES });
  expect(products).toHaveLength(2);
  for (const { local } of products) {
    expect(local.autoLinkPicMap?.default).toContain('/accessory/');
    // The default picture replaces the row's own image for accessories.
    expect(local.imageUrl).toBe(local.autoLinkPicMap?.default);
  }
});

test('without its pictures an order can be mapped all the same', async () => {
  // The line needs a local product id: without one no pictures are asked for and the failure below
  // would never occur.
  const saleOrder = orderOf(line(linked));
  jest
    .spyOn(company.host.modules.AppDataRepository ?? {}, 'executeSql' as never)
    .mockRejectedValue(new Error('locked') as never);
  const { products } = await fetchAssociationContext({ saleOrder });
  expect(products).toHaveLength(1);
  expect(console.error).toHaveBeenCalledWith(expect.stringContaining('[scanInstock]'), expect.any(Error));
  // A missing order is refused before the pictures are tried, so it isn't caught like their
  // failure.
  await expect(fetchAssociationContext({ saleOrder: null })).rejects.toThrow(
    'Missing saleOrder from scan flow',
  );
});
