/*
 * Tests the way from a scanned label to what the cart needs: the lookup, then the product, options
 * and target read from its answer. The first test sends its lookups to the sample company's
 * server, the second replaces httpClient.post to see what is sent, and the third hands records
 * straight to the reading functions.
 */
import type { ApiEnvelope } from '#/network/envelope';
import { httpClient } from '#/network/HttpClient';
import type { OrderType } from '#/order/lines/saleInfo';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import {
  getOrderProductInfoByBarcode,
  productInfoPriceForOrder,
  productInfoToBarcodeCartOptions,
  productInfoToProductListItem,
  resolveProductBarcodeTarget,
} from './barcodeLookup';

const company = withSampleCompany();
// The settings and httpClient each hold an address of their own, so both are pointed at the
// server.
beforeEach(() => {
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  httpClient.setBaseURL(server.apiUrl);
});
const sales = { orderType: 'sales-order', getConfigValue: () => undefined } as const;

test.each([
  ['N26010', '', '', 'product'],
  [' N26010-017 ', '17', '', 'color'],
  ['N26010-017-S4', '17', '4', 'sku'],
])('the label %s names its product, colour and size', async (label, colorId, sizeId, target) => {
  const answer = await getOrderProductInfoByBarcode(label, { ...sales, clientId: '1' });
  const info = answer?.rs as Record<string, unknown>;
  expect(productInfoToProductListItem(info)).toMatchObject({ id: '10', productNo: 'N26010', price: 151 });
  const options = productInfoToBarcodeCartOptions(info);
  expect(options).toEqual({ quantity: 1, colorId, sizeId });
  expect(resolveProductBarcodeTarget(options)).toBe(target);
});

test('a code is looked up as it was printed, with what the order needs and nothing else', async () => {
  // Status 1 and a record in rs are the two things that an answer needs to be cached.
  const post = jest.spyOn(httpClient, 'post').mockResolvedValue({ status: 1, rs: { product_id: 1 } });
  const ask = (text: string, context: object = {}) =>
    getOrderProductInfoByBarcode(text, { ...sales, ...context });
  expect(await ask('  ')).toBeUndefined();
  await ask(' A&#47;5 ', { clientId: ' 3 ', currencyId: '' });
  const purchase = { orderType: 'stock-in-order' as OrderType, cache: new Map<string, ApiEnvelope>() };
  await ask('A5', purchase);
  await ask('A5', purchase);
  await ask('A5', { ...purchase, supplierId: ' 7 ' });
  await ask('B5', { ...purchase, getConfigValue: () => '1' });
  // Six asks make four calls: blank text sends nothing, and the second A5 comes from the cache.
  // With supplier 7 the cache key is another one, so A5 is asked for again.
  expect(post.mock.calls.map(([, body, options]) => [body, options?.params])).toEqual([
    [{ barcode: 'A/5' }, { client_id: '3' }],
    [{ barcode: 'A5', flow: 'instock', factory_id: '' }, undefined],
    [{ barcode: 'A5', flow: 'instock', factory_id: '7' }, undefined],
    [{ barcode: 'B5', flow: 'instock' }, undefined],
  ]);
  post.mockResolvedValue({ status: 0, info: 'No such product' });
  await ask('C5', purchase);
  // A refusal isn't kept. The key has two colons in a row because no supplier was given.
  expect(purchase.cache.has('instock::C5')).toBe(false);
  post.mockRestore();
});

test('incomplete records give what they can', () => {
  expect(productInfoToProductListItem({ product_name: 'Shirt' })).toBeUndefined();
  expect(productInfoToProductListItem({ product_no: ' A5 ', sale_price: '-1', factory_id: '0' })).toEqual({
    id: 'A5',
    productNo: 'A5',
    productName: '',
    inventory: 0,
    sales: 0,
    lastInstockDate: '',
    createTime: '',
    price: 0,
    imageFileUrl: '',
    promotionDiscount: 0,
    promotionStraightDown: 0,
    promotionPrice: 0,
    isPromotion: false,
  });
  // A blank price is unknown, while '0' is a price.
  expect(productInfoPriceForOrder({ sale_price: '', instock_price: '0' }, 'sales-order')).toBeUndefined();
  expect(productInfoPriceForOrder({ sale_price: '', instock_price: '0' }, 'stock-in-order')).toBe(0);
  // The scan quantity of '0' isn't above zero, so the search goes on to quantity. Colour 0 becomes
  // the text '0', which still names no colour.
  expect(productInfoToBarcodeCartOptions({ scan_quantity: '0', quantity: '3', color_id: 0 })).toEqual({
    quantity: 3,
    colorId: '0',
    sizeId: '',
  });
  expect(resolveProductBarcodeTarget({ colorId: '0', sizeId: '4' })).toBeUndefined();
});
