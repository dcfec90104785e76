/*
 * Drafts of stock-ins go through response mapping, payload building, saving and loading here,
 * against the server, database and host of a sample company. The usual path is from `stockIn`,
 * which builds a draft, through `save`, which sends it under a new token, to the stored rows or to
 * a second load that shows what came of it. Settings go back to a plain state before each test,
 * and a test that needs a switch calls `configure` itself. The company and the app store are
 * shared, so tests compare rows and counts from before and after a step instead of relying on
 * fixed totals.
 */
import { httpClient } from '#/network/HttpClient';
import type { StockInDocumentModule } from '#/order/draft/OrderDocumentDescriptor';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderSubmitArgs } from '#/order/draft/orderSubmission';
import type { OrderItem } from '#/order/lines/OrderItem';
import { useAppStore } from '#/store/useAppStore';
import { fixedConfiguration } from '#standin/company/configuration';
import { epcOf } from '#standin/company/tags';
import { installHostModules } from '#standin/host/registry';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { stockInStore } from '#standin/server/stockInActions';
import { confirmCrossInstockByEpc } from './confirmCrossInstockByEpc';
import { loadStockInOrderEditDraft } from './loadStockInOrder';
import { stockInOf, withStockIn } from './stockInModule';
import { stockInOrderConfig } from './stockInOrderConfig';
import { mapStockInOrderEditResponseToDraft, stockInDraftItem } from './stockInResponseMapping';
import { buildStockInOrderSubmitPayload } from './stockInSubmitPayload';
import { saveStockInOrder, submitStockInOrder } from './submitStockInOrder';

const company = withSampleCompany();
/**
 * Counts up so that no two submissions of this run share a token: the first gets "token-1", the
 * next "token-2".
 */
let tokens = 0;
const newSubmission = () => {
  tokens += 1;
  return { apiToken: `token-${tokens}` };
};

/**
 * A line that can be saved as it stands: 2 pieces at 10 make 20. The product number must differ
 * from the product id, because a line with "5" for both is refused, as a test further down shows.
 */
const line: OrderItem = {
  id: '1',
  productId: '5',
  productNo: 'P5',
  colorId: '1',
  sizeId: '2',
  supplierId: '100002',
  currencyId: '2',
  price: 10,
  priceText: '',
  discount: 0,
  quantity: 2,
  capability: 1,
  dozen: 1,
  amount: 20,
};

/**
 * Replaces the whole configuration, so switches that are not passed are gone. As it runs without
 * arguments before each test, a switch set in one test does not leak into the next.
 */
function configure(instock: Record<string, unknown> = {}) {
  const settings = { instock, factory_currency: '1,2' };
  setTestConfig(fixedConfiguration({ serverUrl: '', sessionId: '', locale: 'en', settings }));
}

beforeAll(() => {
  useAppStore.getState().actions.updateSettings({
    apiUrl: company.server.apiUrl,
    baseQuery: company.baseQuery,
  });
  httpClient.setBaseURL(company.server.apiUrl);
});
beforeEach(() => configure());
afterEach(() => jest.restoreAllMocks());

/**
 * Later spreads win: an item's fields replace those of the base line, and `head` may replace
 * warehouse "1", even by a blank. Lines get their position as id, "0", "1" and so on, unless the
 * item brings its own.
 */
function stockIn(items: Partial<OrderItem>[], head: StockInDocumentModule = {}): OrderDraft {
  const draft = stockInOrderConfig.createDefaultDraft();
  const lines = items.map((item, at) => ({ ...line, id: String(at), ...item }));
  return { ...draft, ...withStockIn(draft, { warehouseId: '1', ...head }), items: lines };
}

/**
 * `more` is spread last, so a test can put its own `onSaved` or `routeParams` in place of the
 * empty ones.
 */
function save(
  draft: OrderDraft,
  mode: OrderSubmitArgs['mode'] = 'create',
  more: Partial<OrderSubmitArgs> = {},
) {
  const submission = newSubmission();
  return saveStockInOrder({ mode, draft, submission, routeParams: {}, onSaved: async () => {}, ...more });
}

// The server may write the rate that remains or the percentage itself. "0.9" leaves 90 %, so 10 %
// is off, and "1" leaves everything, so nothing is off, while 15 is taken as a percentage already.
// Results stay within 0 and 100: "120" ends at 100 and "-5" at 0. In the first row a zero
// `fdml_discount` does not hide the `discount` beside it.
test.each([
  [{ fdml_discount: '0', discount: '0.9' }, 10],
  [{ discount: '1' }, 0],
  [{ discount: 15 }, 15],
  [{ fdml_discount: '120' }, 100],
  [{ dml_discount: '-5' }, 0],
])('a line with %j is %d percent off', (row, percent) => {
  expect(stockInDraftItem(row, 0).discount).toBe(percent);
});

// The detail is an object instead of an array, and many fields are absent or written as text; what
// is missing has to come from the order's head or from other lines.
test('an old server’s order is read as far as it goes', () => {
  const draft = mapStockInOrderEditResponseToDraft({
    status: 1,
    data: {
      instock_id: 8,
      factory_id: 9,
      real_arrive_date: '5/3/24 10:00',
      flow_rate: [{ fromCurrencyNo: 'RMB', rate: 0.2 }, { rate: '' }],
      detail: {
        12: {
          product_id: 1,
          quantity: '1,200',
          price: '3.5',
          epc_list: 'A1, b2,A1,',
          currency_id: 1,
          currency_no: 'RMB',
        },
        x: { product_id: 2, factory_name: 'Own', detail_id: 7, order_product_pic: { file_url: 'a.png' } },
        3: { product_id: 3, currency_id: '0' },
      },
    },
  });
  // JavaScript lists whole-number keys in ascending order before other keys, so the lines come as
  // 3, 12, x. A line without a `detail_id` gets an id made of its product and position, and the
  // last one keeps its 7.
  expect(draft.items.map(({ id }) => id)).toEqual(['3-color-size-0', '1-color-size-1', '7']);
  // One line alone names its currency, yet the others show the same symbol, including the one
  // whose currency id is "0".
  expect(draft.items.map(({ currencySymbol }) => currencySymbol)).toEqual(['￥', '￥', '￥']);
  // "1,200" is read as 1200, and 1200 × 3.5 gives 4200. The line has no supplier of its own and
  // takes 9 from the head. The repeated tag A1 and the blank after the last comma are dropped.
  expect(draft.items[1]).toMatchObject({
    serverLineId: '',
    quantity: 1200,
    amount: 4200,
    supplierId: '9',
    epcTags: ['A1', 'b2'],
  });
  expect(draft).toMatchObject({
    saleDate: '5/3/24',
    currencyName: 'RMB',
    productAmount: 4200,
    document: { meta: { id: '8' } },
  });
  // The entry with a blank rate is left out. The other has its number turned into text, the form
  // in which the payload sends rates.
  expect(stockInOf(draft).exchangeRates).toEqual([
    { key: '0', fromCurrencyNo: 'RMB', toCurrencyNo: '', rate: '0.2' },
  ]);
});

// Head and line both say "0" here, and that text must not be taken for a missing currency and sent
// as a blank. The answer also has another shape than above: `rs` instead of `data`, and a detail
// that is an array.
test('lines of an order without any currency keep the "0" that the server wrote', () => {
  const detail = [{ product_id: 3, quantity: 1, currency_id: '0' }];
  const draft = mapStockInOrderEditResponseToDraft({ rs: { id: 8, currency_id: '0', detail } });
  const payload = buildStockInOrderSubmitPayload(draft, { apiToken: 'token' }, {}, 'edit');
  expect(payload.detail).toMatchObject([{ currency_id: '0' }]);
});

// The draft names neither a warehouse nor a colour id, so both values checked at the end were
// filled in on the way to the server. The default colour name must not add a row to the colour
// table, hence the count before and after.
test('with one warehouse and without colours, goods come in where the others are', async () => {
  const colors = () => company.server.rows('SELECT COUNT(*) AS colors FROM color');
  const before = colors();
  const goods = stockIn([{ colorId: '', colorName: '默认' }], { warehouseId: '' });
  const saved = await save(goods);
  const { items, document } = await loadStockInOrderEditDraft({
    orderId: saved.document?.meta.id ?? '',
    routeParams: {},
  });
  expect(document.modules.stockIn?.warehouseId).toBe('1');
  expect(items).toMatchObject([{ warehouseId: '1', colorId: '0' }]);
  expect(colors()).toEqual(before);
});

test('a new order sends what the company’s settings ask for', () => {
  // The first two lines share product and supplier and can fill each other's blanks; the third has
  // another supplier and no product id, so it gets nothing from them.
  const draft = stockIn(
    [
      { discount: 10, deliveryFeeDetail: '', perSize: '0.4', fundState: '1' },
      { deliveryFeeDetail: '3', epcTags: ['a', ' a', ''], mantissa: '2' },
      { supplierId: '100003', productId: '', orderProductId: '77' },
    ],
    {
      freightAmount: '1,234.5',
      freightCurrencyId: '1',
      exchangeRates: [
        { key: '4', fromCurrencyNo: 'RMB', toCurrencyNo: 'EUR', rate: '0.13' },
        { key: '5', fromCurrencyNo: 'USD', toCurrencyNo: 'EUR', rate: ' ' },
      ],
    },
  );
  // A function, so that the same draft is built again under the settings that hold at the time of
  // the call.
  const payload = () => buildStockInOrderSubmitPayload(draft, { apiToken: 'token' });
  // 10 % off is sent as 0.9. The first line's blank fee detail is filled with "3" from the second
  // line, and the tags "a", " a" and "" shrink to a single "a".
  expect(payload()).toMatchObject({
    lock_version: '0',
    factory_id: '100002',
    delivery_fee: 1234.5,
    currency_id: '1',
    detail: [
      { discount: 0.9, delivery_fee_detail: '3' },
      { discount: 1, delivery_fee_detail: '3', epc_list: ['a'], mantissa: '2' },
      { product_id: '', order_product_id: '77', delivery_fee_detail: '' },
    ],
  });
  // The first line has a fund state, but locked suppliers are gathered for edits alone. The rates
  // are missing because their switch is still off.
  for (const name of ['id', 'fund_state', 'flow_rate']) expect(payload()).not.toHaveProperty(name);

  // With the rates switched on, key 4 is sent and key 5 is not, as its rate is just a space. The
  // carton size "0.4" of the first line now reaches the second as well.
  configure({ instock_logistics_funds: '0', delivery: '2', edit_instock_rate: '1' });
  expect(payload()).toMatchObject({
    flow_rate: { 4: '0.13' },
    detail: [{ per_size: '0.4' }, { per_size: '0.4' }, {}],
  });
  for (const name of ['logistics_id', 'delivery_fee', 'currency_id']) {
    expect(payload()).not.toHaveProperty(name);
  }
});

test('saved orders lose nothing when they are loaded and saved again', async () => {
  // Without this switch the payload leaves out the exchange rates, and the comparison below would
  // not cover them.
  configure({ edit_instock_rate: '1' });
  const orders = stockInStore.ordersOf(company.server);
  for (const { id } of orders.slice(0, 20)) {
    const load = () => loadStockInOrderEditDraft({ orderId: id, routeParams: {} });
    const before = await load();
    // The lock version is set aside because saving raises it by one; the remaining meta fields
    // must come back unchanged.
    const { lockVersion, ...meta } = before.document.meta;
    const saved = await submitStockInOrder(before, newSubmission(), {}, 'edit');
    expect(saved.document.meta.lockVersion).toBe(String(Number(lockVersion) + 1));
    const after = await load();
    expect(after).toEqual({ ...before, document: { ...before.document, meta: after.document.meta } });
    expect(after.document.meta).toMatchObject(meta);
  }
});

// Each case changes the second of two lines. In the first, the product number equals the product
// id "5"; in the second, neither id holds more than a blank. One such line is enough to stop the
// save, and the sound line beside it is not stored either.
test.each([
  ['a number in place of a product', { productNo: '5' }],
  ['no product at all', { productId: '', orderProductId: ' ' }],
])('a line with %s stops the save', async (_, change) => {
  const count = stockInStore.ordersOf(company.server).length;
  await expect(save(stockIn([{}, change]))).rejects.toThrow(/P5|5/);
  expect(stockInStore.ordersOf(company.server)).toHaveLength(count);
});

test('a saved order is told to the host, again where that had failed, and refreshes the list beneath', async () => {
  const { host } = company;
  const onRefresh = jest.fn();
  host.answer('AppDataRepository', 'syncDataWithServer', async () => {
    throw new Error('No room on the phone');
  });
  let retry = async () => {};
  const onSaved = async (_: unknown, retryAfterSave: () => Promise<void>) => {
    retry = retryAfterSave;
  };
  // The save is rejected although the server already has the order, since the failure comes from
  // the host afterwards. By then `onSaved` has handed over the function that repeats the host's
  // part, and the list has been refreshed once.
  await expect(save(stockIn([{}]), 'create', { onSaved, routeParams: { onRefresh } })).rejects.toThrow(
    'No room',
  );
  expect(onRefresh).toHaveBeenCalledTimes(1);

  host.answer('AppDataRepository', 'syncDataWithServer', async () => 'sync_success');
  // Emptied in place, so the positions checked below count from the retry.
  host.calls.length = 0;
  await retry();
  const id = stockInStore.ordersOf(company.server).at(-1)?.id;
  expect(host.calls.map(({ method }) => method)).toEqual([
    'syncDataWithServer',
    'syncEpcRelation',
    'notifyChanged',
  ]);
  expect(host.calls[2]?.args).toEqual([{ action: 'created', orderId: id }]);
});

test('nothing can be touched until the host is done; one that never answers holds up no save for good', async () => {
  const loading = () => useAppStore.getState().ui.toast?.type;
  const shown: unknown[] = [];
  // Notes which toast is up at the moment of the call, then leaves the caller waiting on a promise
  // that does not settle.
  const neverAnswers = () => {
    shown.push(loading());
    return new Promise(() => {});
  };
  const { modules } = company.host;
  installHostModules({ AppHostBridge: { call: neverAnswers } });
  // Timers become fake once the order is saved, so the save itself runs in real time and the waits
  // for the host can be skipped.
  const onSaved = async () => void jest.useFakeTimers();
  // As the list beneath does that can't be read.
  const onRefresh = () => useAppStore.getState().actions.hideToast();
  const saving = save(stockIn([{}]), 'create', { onSaved, routeParams: { onRefresh } });
  while (shown.length === 0) await new Promise(setImmediate);
  // 66 seconds of fake time are enough for all three unanswered calls to be given up.
  await jest.advanceTimersByTimeAsync(66_000);
  jest.useRealTimers();
  installHostModules(modules);
  expect((await saving).document.meta.id).toBeTruthy();
  // The loading toast was up at each of the three calls, even though `onRefresh` hides toasts.
  expect(shown).toEqual(['loading', 'loading', 'loading']);
  expect(loading()).toBeUndefined();
});

test('goods of a supplier become the company’s own, and the phone knows their tags after the save', async () => {
  // The supplier's numbers on the tag belong to no product yet.
  const epc = epcOf(300, 1, 2, 5);
  const order_product_id = Number(epc.slice(1, 12));
  const draft = stockIn([
    {
      epcTags: [epc.toLowerCase()],
      orderProductId: String(order_product_id),
      productId: '',
      productNo: 'N-77',
    },
  ]);
  const [item] = await confirmCrossInstockByEpc(draft, newSubmission());
  const [created] = company.server.rows("SELECT id FROM product WHERE product_no = 'N-77'");
  expect(item).toMatchObject({ productId: String(created?.id), productNo: 'N-77' });

  const relations = () =>
    company.host.sql(`SELECT product_id FROM epc_relation WHERE order_product_id = ${order_product_id}`);
  // Confirming creates the product on the server but leaves the phone's table untouched; the
  // relation appears after the save.
  expect(await relations()).toEqual([]);
  await save({ ...draft, items: item ? [item] : [] });
  expect(await relations()).toEqual([{ product_id: created?.id }]);
});
