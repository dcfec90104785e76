import { Network } from '#/network/Network';
import type { OrderItem } from '#/order/lines/OrderItem';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import {
  applyStockInRfidImportedPrices,
  fetchStockInRfidAssociationPurchasePrice,
  fetchStockInRfidAssociationPurchasePriceList,
  hydrateStockInRfidItemCurrencies,
  mostFrequentHighestPrice,
} from './stockInRfidPurchasePrices';

const company = withSampleCompany();

beforeAll(() => {
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
});
afterEach(() => jest.restoreAllMocks());

const line = (changes: Partial<OrderItem>): OrderItem => ({
  id: '1',
  productId: '12',
  colorId: '3',
  sizeId: '4',
  supplierId: '7',
  currencyId: '1',
  priceText: '',
  price: 10,
  discount: 0,
  quantity: 2,
  amount: 0,
  ...changes,
});

const pesos = { currencyId: '9', currencyName: 'MXN', currencySymbol: 'M' };

test('lines get the currency of their supplier, and keep their own', async () => {
  const [supplier] = (await company.host.sql(
    'SELECT s.id, c.currency_no FROM company s JOIN currency c ON c.id = s.currency_id WHERE s.id > 100000 LIMIT 1',
  )) as { id: number; currency_no: string }[];
  const without = { supplierId: String(supplier?.id), currencyId: undefined };
  // Supplier '0' counts as none: it is left out of the query, and its line must come back as the
  // same object, not as a copy.
  const lines = [line(without), line({ supplierId: '0', currencyId: undefined })];
  const filled = await hydrateStockInRfidItemCurrencies(lines);
  expect(filled[0]).toMatchObject({ currencyName: supplier?.currency_no });
  expect(filled[1]).toBe(lines[1]);
  // With nothing left to fill in, the same array comes back, so callers can compare by identity.
  expect(await hydrateStockInRfidItemCurrencies(filled)).toBe(filled);
  // This line has currency id 9 but no name. The supplier's name must not be put beside that
  // foreign id, so the line stays as it is.
  const unnamed = line({ ...without, ...pesos, currencyName: '', currencySymbol: '' });
  const others = [line({ ...without, ...pesos }), unnamed, line(without)];
  expect(await hydrateStockInRfidItemCurrencies(others)).toEqual([others[0], unnamed, filled[0]]);
});

test('the server’s purchase prices are the same one by one and as a list', async () => {
  const [product] = (await company.host.sql(
    'SELECT p.id, p.factory_id, s.currency_id FROM product p JOIN company s ON s.id = p.factory_id AND s.currency_id > 0 LIMIT 1',
  )) as { id: number; factory_id: number; currency_id: number }[];
  const [productId, supplierId, currencyId] = [product?.id, product?.factory_id, product?.currency_id].map(
    String,
  );
  const price = await fetchStockInRfidAssociationPurchasePrice({ productId: productId ?? '', supplierId });
  expect(price).toBeGreaterThan(0);
  // The second id stands for a product without a price: it has to be absent from the map, not
  // present as undefined or 0.
  const wanted = {
    productIds: [productId ?? '', '999999'],
    supplierId: supplierId ?? '',
    currencyId: currencyId ?? '',
  };
  expect(await fetchStockInRfidAssociationPurchasePriceList(wanted)).toEqual({
    requestSucceeded: true,
    prices: new Map([[productId, price]]),
  });
  company.server.behave('/App/getInsockPriceList', { status: 0 });
  expect(await fetchStockInRfidAssociationPurchasePriceList(wanted)).toMatchObject({
    requestSucceeded: false,
  });
});

// Product 13 must drop out in each form. In the second form its blank edml_instock_price ends the
// search through the price fields, so the 3 in price isn't used; the empty rs there also shows
// that the search goes on to data.
test.each([
  ['a map of prices', { rs: { 12: '25.5', 13: '' } }],
  ['a map of rows', { rs: [], data: { 12: { price: 25.5 }, 13: { edml_instock_price: '', price: 3 } } }],
  ['a list further in', { rs: { rows: [{ product_id: 12, dml_instock_price: '25.5' }] } }],
])('a price list may also come as %s', async (_form, body) => {
  jest.spyOn(Network.session, 'post').mockResolvedValue({ ok: true, info: '', body } as never);
  const wanted = { productIds: ['12', '13'], supplierId: '7', currencyId: '1' };
  const { prices } = await fetchStockInRfidAssociationPurchasePriceList(wanted);
  expect([...prices]).toEqual([['12', 25.5]]);
});

test('goods that are taken over cost what the same goods mostly cost on the order, unless the server says', () => {
  // 10 and 12 both occur twice, so the higher one wins. The 99 is in another currency and
  // therefore belongs to other goods.
  const order = [10, 12, 12, 10].map(price => line({ price })).concat(line({ price: 99, currencyId: '2' }));
  const priceOf = (imported: Partial<OrderItem>, overrides?: [string, number][]) =>
    applyStockInRfidImportedPrices(order, [line({ price: 5, ...imported })], {
      priceOverrides: overrides && new Map(overrides),
    })[0];
  // 2 × 3 × 12 = 72, less 50 % is 36; the text leaves the capability out.
  expect(priceOf({ capability: 3, discount: 50 })).toMatchObject({
    price: 12,
    priceText: '12×2',
    amount: 36,
  });
  // Without a currency the goods match nothing on the order and keep their own price.
  expect(priceOf({ currencyId: '' })).toMatchObject({ price: 5 });
  // A price of 0 from the server is a price, not a gap to be filled from the order. The discount
  // of 150 is cut to 100.
  expect(priceOf({ discount: 150 }, [['12', 0]])).toMatchObject({ price: 0, amount: 0 });
  expect(mostFrequentHighestPrice([{ price: 'none' }])).toBeUndefined();
});

test('a line’s amount is exact', () => {
  // 7 × 1.15 = 8.05, less 30 % is 5.635, which plain floating-point steps could miss by a tiny
  // fraction.
  const goods = line({ price: 1.15, quantity: 7, discount: 30 });
  expect(applyStockInRfidImportedPrices([], [goods])[0]?.amount).toBe(5.635);
});

test('where the phone doesn’t tell a supplier’s currency, its other lines do', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const filled = (supplierId: string) =>
    hydrateStockInRfidItemCurrencies([
      line({ supplierId, ...pesos }),
      line({ supplierId, currencyId: undefined }),
    ]);
  expect(await filled('999999')).toMatchObject([pesos, pesos]);
  // From here on the query itself fails, where before it just found no such supplier. Both must
  // end with the currency of the other line.
  company.host.answer('AppDataRepository', 'executeSql', () => Promise.reject(new Error('Locked')));
  expect(await filled('100010')).toMatchObject([pesos, pesos]);
});
