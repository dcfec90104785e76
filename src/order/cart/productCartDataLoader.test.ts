/*
 * Checks how stock, prices and sale history from the server and the database reach the cart. The
 * first tests drive a whole cart of the sample company against its test server, which shows what
 * is sent and what the user would see. The later ones call the data loader, the network refresh
 * and the merging of rows directly on a small store, where each starting value can be set.
 * Together they pin down which values an answer may replace and which the order keeps.
 */
import { waitFor } from '@testing-library/react-native';
import { appLogger } from '#/bridge/platform';
import { Network } from '#/network/Network';
import { type SaleInfo, stockInPriceInfo } from '#/order/lines/saleInfo';
import type { SkuRow } from '#/order/lines/skuRow';
import { sampleProduct, testCartStore, testSkuRow } from '#standin/jest/cart';
import { openCompanyCart } from '#standin/jest/companyCart';
import { withSampleCompany } from '#standin/jest/host';
import { setStock } from '#standin/server/cartActions';
import type { OrderProductCartContext } from './cartSettings';
import type { CartChange } from './cartState';
import { createProductCartDataLoader } from './createProductCartDataLoader';
import { mergeLoadedSkuRows } from './loadedSkuRows';
import { applyNetworkRefresh } from './networkRefresh';

const company = withSampleCompany();
/**
 * The same product as in the SQL below, where its id is written as a number.
 */
const shirt = '10';
const { id } = sampleProduct;

test('stock that was sold elsewhere meanwhile shows as soon as the server has answered', async () => {
  const { cart, settled } = await openCompanyCart(company, { orderType: 'return-order', clientId: '1' });
  // Both changes are made after the cart has opened, so that the refresh is what has to bring them
  // in.
  setStock(company.server, shirt, 2, { warehouse_id: 1, color_id: 1 });
  company.server.run('DELETE FROM storage WHERE product_id = 10 AND warehouse_id = 1 AND color_id = 25');
  // Quantity 0 brings the rows without putting anything in the cart.
  await cart().addProductById(shirt, undefined, { quantity: 0, refreshNetwork: true });
  await settled();
  const stock = cart().activeProduct?.skuRows.map(row => `${row.colorName} ${row.stock}`);
  // Keeps the rows at 0, 4 and 8, which are of three colours. The colour whose storage was deleted
  // must stay in the list with stock 0 and not vanish.
  expect(stock?.filter((_, at) => at % 4 === 0)).toEqual(['Black 2', 'Pink 30', 'Old rose 0']);
});

test("the support's log tells where a sale got its price from", async () => {
  // The spy catches the log lines and keeps them out of the test output.
  const info = jest.spyOn(appLogger, 'info').mockImplementation();
  const { cart, settled } = await openCompanyCart(company, { clientId: '1', orderDate: '5/3/26 10:00' });
  await cart().addProductById(shirt, undefined, { quantity: 0, refreshNetwork: true });
  await settled();
  // Each line is an event followed by JSON, and the split falls on the space before the opening
  // brace. That gives tag, event and JSON, in this order.
  const written = info.mock.calls.map(([tag, line]) => [tag, ...line.split(/ (?=\{)/)] as const);
  const [request, response] = written.map(([, , json]) => JSON.parse(json ?? ''));
  expect(written.map(([tag, event]) => [tag, event])).toEqual([
    ['SaleCartPrice', 'POST /App/saleStorage request'],
    ['SaleCartPrice', 'POST /App/saleStorage response'],
  ]);
  // The date is read day first and loses its time: 5/3/26 10:00 is the 5th of March.
  expect(request).toMatchObject({
    body: { order_date: '2026-03-05', query: { 'a.product_id': shirt, 'a.warehouse_id': '1' } },
    query: { client_id: '1' },
  });
  // The shared requestId is what ties a response to its request in the log.
  expect(response).toMatchObject({ requestId: request.requestId, selectedPrice: 151, priceSource: 'api' });
});

test('what the customer bought of a scanned product before is asked for once', async () => {
  const { cart } = await openCompanyCart(company, { clientId: '1' });
  // Set only after the cart has opened, so requests made while opening don't count.
  const post = jest.spyOn(Network.session, 'post');
  const scan = () => cart().addProductById(shirt, undefined, { quantity: 1, skipNetworkRefresh: true });
  // Both scans start before any answer is there, so the second must join the request of the first.
  await Promise.all([scan(), scan()]);
  await waitFor(() => expect(cart().getProductSaleHistory(shirt)?.items).not.toHaveLength(0));
  const history = cart().getProductSaleHistory(shirt);
  await scan();
  expect(post).toHaveBeenCalledTimes(1);
  // Compares identity, not content: a history that was fetched again would be equal but another
  // object.
  expect(cart().getProductSaleHistory(shirt)).toBe(history);
});

test('many product numbers are asked for in several statements, each number once', async () => {
  // Long lists stand in the statement, short ones beside it.
  const run = jest.fn(async (...asked: unknown[]) =>
    (JSON.stringify(asked).match(/\bN\d+/g) ?? []).map(no => ({ id: `id-${no}`, product_no: no })),
  );
  const loader = createProductCartDataLoader(testCartStore(), run);
  // N0 to N900, just enough to need a second statement.
  const numbers = Array.from({ length: 901 }, (_, at) => `N${at}`);
  // The padded N0 is a repeat once trimmed and the empty text is no number, so 901 ids are
  // expected, not 903.
  const ids = await loader.getProductIdsByNos([...numbers, ' N0 ', '']);
  expect([run.mock.calls.length, Object.keys(ids).length, ids.N900]).toEqual([2, 901, 'id-N900']);
  // With only blanks to look up no statement is run, and the count stays at 2.
  expect([await loader.getProductIdsByNos([' ']), run.mock.calls.length]).toEqual([{}, 2]);
});

describe('an answer of the server', () => {
  // Product id and warehouse with a line break between them; the warehouse is empty here, as in
  // the call of applyNetworkRefresh.
  const scope = `${id}\n`;
  const saleInfo: SaleInfo = { ...stockInPriceInfo(8), discountPercent: 5, clientTypePrice: 9 };
  const rows = [
    testSkuRow({ stock: 3, supplierId: 'S', currencyId: '2' }),
    testSkuRow({ sizeId: '2', discountManuallyChanged: true, supplierId: 'S', currencyId: '2' }),
    testSkuRow({ sizeId: '3', supplierId: 'S', currencyId: '1' }),
  ];
  // The empty defaults only satisfy the type checker, as there are three rows.
  const [first = '', second = '', third = ''] = rows.map(({ key }) => key);
  // Starts with a first row that has a quantity but no price, a second with quantity and price 12,
  // and a third with neither. The contents are spread last, so a test can replace any of these.
  const pricesAfter = (context: OrderProductCartContext, contents: CartChange = {}) => {
    const store = testCartStore(context, {
      rows: { [id]: rows },
      quantities: { [id]: { [first]: 1, [second]: 2 } },
      selectedSkuPricesByProductId: { [id]: { [second]: 12 } },
      ...contents,
    });
    store.change(state =>
      applyNetworkRefresh(state, sampleProduct, '', { success: true, rows: [], saleInfo }),
    );
    const { selectedSkuPricesByProductId: prices, selectedSkuDiscountsByProductId: discounts } = store.read();
    return { prices: prices[id], discounts: discounts[id], info: store.read().saleInfoByScope[scope] };
  };

  test('prices what a sale still waits for, and all of a purchase from one supplier in one currency', () => {
    // The first row waits for a price and gets 8, the second keeps its 12, and the third has no
    // quantity and so gets no price. The discount of 5 goes to the third as well, but not to the
    // second, whose discount was changed by hand.
    expect(pricesAfter({})).toEqual({
      prices: { [first]: 8, [second]: 12 },
      discounts: { [first]: 5, [third]: 5 },
      info: saleInfo,
    });
    const purchase = { orderType: 'stock-in-order', supplierId: 'S', currencyId: '2' } as const;
    // In a purchase the answer also replaces a price that is there: the second row goes from 12 to
    // 8.
    expect(pricesAfter(purchase)).toMatchObject({
      prices: { [first]: 8, [second]: 8 },
      discounts: { [first]: 5 },
    });
  });

  test('leaves a price that was set by hand, and offers the others', () => {
    // Stands for what was agreed by hand, price 12 and discount 1, against the 8 and 5 of the
    // answer.
    const byHand = { ...stockInPriceInfo(12), discountPercent: 1 };
    const { prices, info } = pricesAfter(
      {},
      { saleInfoByScope: { [scope]: byHand }, manuallyEditedPriceProductIds: { [scope]: true } },
    );
    // The first row stays without a price although it has a quantity, because the mark covers the
    // whole product in this warehouse.
    expect(prices).toEqual({ [second]: 12 });
    // Of the answer only the customer type's price of 9 gets in; the agreed 12 and 1 stay.
    expect(info).toEqual({ ...byHand, clientTypePrice: 9 });
  });
});

test('rows that are read anew keep what the order holds, each line its own row', () => {
  // Has the specification of the first loaded row but a key of its own, as a line of an order
  // does.
  const bound = testSkuRow({ key: 'line', orderItemKey: '7', stock: 1 });
  // Neither loaded again nor given a quantity, so it is the one row that must disappear.
  const withdrawn = testSkuRow({ sizeId: '2' });
  // Not loaded again either, but its quantity of 2 has to keep it in the cart.
  const filled = testSkuRow({ sizeId: '3' });
  const store = testCartStore(
    {},
    { rows: { [id]: [bound, withdrawn, filled] }, quantities: { [id]: { [filled.key]: 2 } } },
  );
  const loaded = [testSkuRow({ stock: 4 }), testSkuRow({ sizeId: '4' })];
  const keysAndStock = (rows: readonly SkuRow[]) => rows.map(({ key, stock }) => [key, stock]);
  // The loaded row with stock 4 is missing because the order's line already stands for it, with
  // its own stock of 1. The 10 is what testSkuRow gives a row when no stock is named.
  expect(keysAndStock(mergeLoadedSkuRows(store.read(), id, '', loaded))).toEqual([
    ['line', 1],
    [loaded[1]?.key, 10],
    [filled.key, 10],
  ]);
});
